#pragma once

#include "base/Geometry.h"
#include "engine/world/J8HeightMap.h"
#include "engine/world/Tile.h"
#include "platform/gfx/Vertex.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>

class CJ8TerrainLayer;
class CJ8TerrainPVS;
class CJ8TerrainPatch;
class CJ8TileMap;
class J8Texture;
class LoadContext;
struct TerrainSurface;

namespace gfx
{
class Device;
}

// The ground of a zone. In a Point or a Rect of the grid, y runs along the world's z.
class CJ8Terrain
{
public:
    enum class Mode
    {
        Full,    // blended texture layers
        Simple,  // one detail texture over everything
    };

    CJ8Terrain();
    CJ8Terrain(const CJ8Terrain&) = delete;
    CJ8Terrain& operator=(const CJ8Terrain&) = delete;
    ~CJ8Terrain();

    // Loading. A missing or damaged file is logged and leaves the terrain as it was.

    bool LoadTerrainFile(std::string_view fileName) { return LoadFile(fileName, Mode::Full); }
    bool LoadTerrainFileSimple(std::string_view fileName) { return LoadFile(fileName, Mode::Simple); }
    bool Load(LoadContext& file, Mode mode);
    // After the terrain file.
    bool LoadDetailTextures(std::string_view fileName);
    // Before loading: the visibility set is then looked for under this name.
    void SetName(std::string name) { m_name = std::move(name); }

    // Heights

    // Vertices along a side; 0 before loading.
    int GetSize() const { return m_heights.GetSize(); }
    float GetCellSize() const { return m_heights.GetCellSizeX(); }
    // The length of a side in world units.
    float GetExtent() const { return m_heights.GetExtentX(); }
    float GetVertexHeight(int i, int k) const { return m_heights.GetVertexHeight(i, k); }
    // kNoHeight outside the grid. Up to a cell below zero, the first cell is continued.
    float GetHeight(float x, float z) const { return m_heights.GetHeight(x, z); }
    // The same with every other cell split along its other diagonal.
    float GetHeightAlternating(float x, float z) const { return m_heights.GetHeightAlternating(x, z); }
    bool IsInside(float x, float z) const { return m_heights.IsInside(x, z); }
    // Lifts a position that is not higher than `offset` above the ground; true when it did.
    bool KeepAbove(Vector3& position, float offset) const;
    // Over a water tile, puts the position at the terrain's height; false anywhere else.
    bool PlaceOnTerrainTile(Vector3& position) const;

    // Tiles

    // The map must outlive the terrain, or be taken away again.
    void SetTileMap(CJ8TileMap* tileMap) { m_tileMap = tileMap; }
    CJ8TileMap* GetTileMap() const { return m_tileMap; }
    // A tile_value; kNoTile outside.
    int GetTileValue(int column, int row) const;
    // tile_flag bits; none outside.
    uint8_t GetTileFlags(int column, int row) const;
    void SetTileFlags(int column, int row, uint8_t flags);
    // True when the whole way is open. Otherwise `reached` is the last point that was.
    bool TraceWalkable(const Vector3& start, const Vector3& destination, Vector3& reached) const;
    // A fan that lies just above the tile.
    std::array<gfx::ColorVertex, 4> BuildTileQuad(int column, int row, Color color) const;

    // Picking through g_CameraState. A miss leaves the picked position as it was.

    bool Pick(int screenX, int screenY);
    const Vector3& GetPickedPos() const { return m_pickedPos; }

    // The frame

    // Chooses the patches that g_CameraState sees, and their detail. The focus is what the camera follows.
    bool Tick(const Vector3& focus);
    // Leaves the device's states as they were.
    void Render();
    // The buffers come back by themselves with the next draw.
    void ReleaseDeviceObjects();

    // These two move the view that detail is chosen for, not the ground.
    void SetPosition(const Vector3& position) { m_position = position; }
    void SetRotation(const Vector3& radians) { m_rotation = radians; }

    // The view window, for the ground cover and the river; as of the last tick.

    void SetViewRadius(int blocks) { m_viewRadius = blocks; }
    void SetSightDistance(float distance) { m_sightDistance = distance; }
    float GetSightDistance() const { return m_sightDistance; }
    Point GetFocusVertex() const { return m_focusVertex; }
    Point GetWindowOrigin() const { return m_windowOrigin; }
    // In blocks from the window's origin.
    const Rect& GetViewRect() const { return m_viewRect; }

    // How much error a patch may show before it gets more detail.
    void NudgeErrorThreshold(float by)
    {
        m_errorThreshold = std::clamp(m_errorThreshold + by, -0.01f, 1.01f);
    }

    // Patches

    // Null outside the grid.
    const CJ8TerrainPatch* GetPatch(int column, int row) const;
    size_t GetActivePatchCount() const { return m_active.size(); }

private:
    // The largest error that a patch may show, where the screen is 2 across.
    static constexpr float kErrorThreshold = 0.002f;

    bool LoadFile(std::string_view fileName, Mode mode);
    void BuildPatches();
    void AssignLayers(std::span<const uint32_t> layerMasks);
    void LinkPatches();
    void LoadVisibilitySet();

    void UpdateViewWindow(const Vector3& focus);
    Rect FindExaminedPatches(const Matrix44& world) const;
    void UpdateActivePatches(const Matrix44& world);
    bool IsHiddenByGround(Point patch) const;
    void ChooseLevels(const Vector3& focus, const Matrix44& world);
    void AdjustThreshold(const Vector3& focus, const CJ8TerrainPatch& patch);
    void ApplyNeighbourRule();

    void CollectDrawnPatches();
    void RenderLayers(gfx::Device& device);
    void RenderDetail(gfx::Device& device);
    void RenderPass(gfx::Device& device, size_t layer);
    void FlushBatch(gfx::Device& device);

    std::string m_name;
    Mode m_mode = Mode::Full;
    CJ8HeightMap m_heights;
    CJ8TileMap* m_tileMap = nullptr;
    Vector3 m_pickedPos{};

    std::vector<CJ8TerrainLayer> m_layers;
    std::unique_ptr<J8Texture> m_detailTexture;
    std::unique_ptr<CJ8TerrainPVS> m_visibility;
    std::unique_ptr<TerrainSurface> m_surface;
    std::vector<CJ8TerrainPatch> m_patches;  // row by row
    int m_patchCount = 0;

    std::vector<CJ8TerrainPatch*> m_active;  // the one that came into view last is first
    std::vector<CJ8TerrainPatch*> m_drawn;
    std::vector<gfx::NormalUvVertex> m_batchVertices;
    std::vector<uint16_t> m_batchIndices;
    float m_errorThreshold = kErrorThreshold;
    Vector3 m_position{};
    Vector3 m_rotation{};

    int m_viewRadius = 0;
    float m_sightDistance = 126;
    Point m_focusVertex;
    Point m_windowOrigin;
    Rect m_viewRect;
};

// The terrain that was made last, for as long as it lives.
inline CJ8Terrain* g_pTerrain = nullptr;
