#pragma once

#include "base/Geometry.h"
#include "engine/core/J8FileObject.h"
#include "engine/core/ResourceRef.h"
#include "engine/world/GrassTuft.h"

#include <vector>

class J8Texture;

namespace gfx
{
class Texture;
}

struct GrassKind
{
    int32_t id = -1;
    ResourceRef<J8Texture> texture;
};

// A zone's grass and small plants, filed by terrain tile: the ".grs" file.
class CJ8GrassMng : public CJ8FileObject
{
public:
    CJ8GrassMng();
    CJ8GrassMng(const CJ8GrassMng&) = delete;
    CJ8GrassMng& operator=(const CJ8GrassMng&) = delete;
    ~CJ8GrassMng() override;

    void Release() override;
    // A zone may do without the file: a failure is only logged, and leaves no ground cover.
    bool LoadFromFile(std::string_view fileName, uint32_t option = 0) override;
    bool Load(LoadContext& file) override;

    void SetEnabled(bool enabled) { m_enabled = enabled; }
    // In tiles.
    void SetRadius(int radius) { m_radius = radius; }
    int GetRadius() const { return m_radius; }

    // Each chooses the tiles to show, and sways the tufts in view there by the frame time.
    void UpdateWindow(Point centerTile);
    // From the terrain's window origin and view rectangle.
    void UpdatePatchWindow(Point origin, const Rect& blocks);
    const Rect& GetWindow() const { return m_window; }

    // Queues the tufts in view as translucent primitives.
    void Render();

    // The first with this id, or null.
    const GrassKind* FindKind(int32_t id) const;

private:
    struct Drawn
    {
        const GrassTuft* tuft;
        const gfx::Texture* texture;
        float distance;
        int ring;  // tufts of one texture in one ring around the camera are drawn together
    };

    void ReadKinds(LoadContext& file, int32_t version);
    void ReadCells(LoadContext& file, int32_t version);
    void SetWindow(int64_t firstX, int64_t firstZ, int64_t endX, int64_t endZ);
    void CollectDrawn();
    void Queue(size_t first, size_t count) const;

    int m_nMapSize = 0;
    std::vector<GrassKind> m_kinds;
    std::vector<GrassTuft> m_tufts;      // cell after cell, x fastest
    std::vector<uint32_t> m_cellStarts;  // each cell's first tuft, and then the end
    int m_radius = 10;
    bool m_enabled = true;

    Rect m_window;
    std::vector<const GrassTuft*> m_inView;
    std::vector<Drawn> m_drawn;
    std::vector<GrassTuft::Vertex> m_vertices;  // the queue points into these
};

inline CJ8GrassMng* g_pGrassMng = nullptr;
