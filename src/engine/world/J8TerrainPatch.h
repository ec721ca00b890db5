#pragma once

#include "engine/core/BoundingBox.h"
#include "engine/world/J8TerrainLayer.h"
#include "engine/world/PatchMesh.h"

struct CameraState;

// 16 x 16 cells of the terrain, drawn at one level of detail.
class CJ8TerrainPatch
{
public:
    using Neighbours = std::array<const CJ8TerrainPatch*, kSideCount>;

    // It begins without layers. The surface must outlive it.
    CJ8TerrainPatch(const TerrainSurface& surface, Point place);

    // Its column and row.
    Point GetPlace() const { return m_place; }
    const Vector3& GetCenter() const { return m_center; }
    const BoundingBox& GetBounds() const { return m_bounds; }
    void SetNeighbours(const Neighbours& neighbours) { m_neighbours = neighbours; }
    // Lays a layer over those that it has; `coverage` is the whole terrain's.
    void AddLayer(size_t layer, std::span<const CJ8TerrainLayer::Coverage> coverage);

    bool IsActive() const { return m_active; }
    void SetActive(bool active) { m_active = active; }
    // Generous, so that a patch has its detail before it comes on screen.
    bool CullFrustum(const CameraState& camera) const;
    // Tight: whether to draw it.
    bool IsOnScreen(const CameraState& camera) const;

    // An inactive patch keeps its last level.
    int GetLevel() const { return m_level; }
    // Takes the coarsest level whose error, seen through the matrix, stays below the threshold.
    void ChooseLevel(const Matrix44& toScreen, float threshold);
    // Refines the level to within one of every neighbour's; true when that changed it.
    bool FollowNeighbours();
    // Rebuilds the mesh when its own level or a neighbour's asks for it.
    void UpdateLevel();

    // Null before the first UpdateLevel.
    PatchMesh* GetMesh() const { return m_mesh.get(); }

private:
    Point FirstVertex() const { return {m_place.x * kPatchCells, m_place.y * kPatchCells}; }
    float HeightAt(int x, int z) const;
    float ComputeLevelError(int level) const;
    void UpdateBounds();

    const TerrainSurface* m_surface;
    Point m_place;
    Neighbours m_neighbours{};
    CellLayers m_layers{};

    Vector3 m_center;
    BoundingBox m_bounds;
    std::array<float, kCoarsestLevel + 1> m_meanErrors{};  // of each level, in world units

    bool m_active = false;
    int m_level = kCoarsestLevel;
    int m_errorLevel = kCoarsestLevel;  // what the error alone asks for
    std::unique_ptr<PatchMesh> m_mesh;
};
