#pragma once

#include "engine/core/J8PMesh.h"
#include "engine/core/ResourceRef.h"

// One use of a shared progressive mesh, at a level of detail of its own. Copies share the mesh.
class CJ8PMeshInstance : public CJ8Object
{
public:
    void Release() override;

    // Takes the mesh from the manager of this instance's resource set, at full detail.
    bool Create(std::string_view fileName, uint32_t option = 0);
    // Null without a mesh.
    const CJ8PMesh* GetMesh() const { return m_mesh.get(); }

    // 0 is the most detailed level.
    void SetDetailByDistance(float distance);

    // Both are empty without a mesh. The indices are those of the current level.
    std::span<const gfx::NormalUvVertex> Vertices() const;
    std::span<const uint16_t> Indices() const;

    // With the device's current states.
    void Draw() const;

private:
    ResourceRef<CJ8PMesh> m_mesh;
    size_t m_level = CJ8PMesh::kFullLevel;
};
