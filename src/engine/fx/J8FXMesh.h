#pragma once

#include "engine/fx/VtxAniMesh.h"

#include <vector>

// Vertex-animated meshes that play together. Templates come from CJ8Mng<CJ8FXMesh>; every part that
// plays one owns an instance of a single frame, which the template fills each tick.
class CJ8FXMesh : public CJ8FileObject
{
public:
    void Release() override;
    bool Load(LoadContext& file) override;

    CJ8FXMesh CreateInstance() const;

    int GetFrameCount() const { return static_cast<int>(m_bounds.size()); }
    void SetFrame(int frame) { m_frame = frame; }
    // Of the current frame's box; in world space for an instance.
    Vector3 GetCenter() const;

    // These are passed on to every sub-mesh.
    void SetFrameRGB(int frame, Color color);
    void ApplyFrameColour(int frame);
    void SetTexture(const ResourceRef<J8Texture>& texture);
    void SetRenderSwitches(const FXRenderSwitches& switches);
    void SetGroundFollow(bool follow);
    void SetFollowShapes(bool follow);

    // Places the current frame in the world. False when a sub-mesh lacks that frame or is out of view,
    // or the instance is another template's.
    bool UpdateInstance(const Matrix44& world, CJ8FXMesh& instance);
    void Render();

private:
    void ComputeBounds();
    BoundingBox CurrentBounds() const;

    std::vector<vtxanimesh> m_subMeshes;
    std::vector<BoundingBox> m_bounds;  // one for each frame
    int m_frame = 0;
};
