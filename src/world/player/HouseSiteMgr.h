#pragma once

#include "base/Geometry.h"
#include "base/Math.h"
#include "platform/gfx/Vertex.h"

#include <array>
#include <memory>
#include <optional>
#include <vector>

class CHouseEntity;
class CLocalInput;

// Lets the player choose where a house is to stand: it marks the allowed ground around, moves a preview
// with the mouse, turns it with the wheel and asks the server to build it.
//
// A cell is a tile of the zone. In its Point, y runs along the world's z.
class CHouseSiteMgr
{
public:
    enum class Mode
    {
        Off,
        Placing,
        Turning,
    };

    // A fan just above the ground.
    using Marker = std::array<gfx::ColorVertex, 4>;

    CHouseSiteMgr();
    CHouseSiteMgr(const CHouseSiteMgr&) = delete;
    CHouseSiteMgr& operator=(const CHouseSiteMgr&) = delete;
    ~CHouseSiteMgr();

    // For the deed in that slot of the bag.
    void StartPreview(int tableId, const Vector3& position, int itemSlot);
    void EndPreview();
    bool IsActive() const { return m_mode != Mode::Off; }
    Mode GetMode() const { return m_mode; }
    const CHouseEntity* GetPreview() const { return m_preview.get(); }

    // Null where the house may not stand.
    const Marker* FindSite(Point cell) const;

    void OnMouse(CLocalInput& input);
    void Render() const;
    void RenderPreview();

private:
    void Build(const Vector3& position, int houseKind);
    void BlockOccupiedCells();
    template <class Visit>
    void ForEachSite(const Visit& visit);
    std::optional<size_t> IndexOf(Point cell) const;
    bool IsFootprintAllowed(Point cell) const;
    void Place(Point mouse, bool pressed);
    void Turn(float wheel, bool pressed);
    int FindDeed() const;
    void RequestBuilding() const;

    Mode m_mode = Mode::Off;
    Point m_centre;
    std::vector<std::optional<Marker>> m_sites;  // the square around the centre, row by row
    std::unique_ptr<CHouseEntity> m_preview;
    int m_deedSlot = 0;
    int32_t m_deedId = 0;
};

inline CHouseSiteMgr* g_pHouseSiteMgr = nullptr;
