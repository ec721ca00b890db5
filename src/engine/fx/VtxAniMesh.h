#pragma once

#include "engine/core/J8IMesh.h"
#include "engine/core/ResourceRef.h"
#include "engine/fx/FXRenderSwitches.h"

#include <vector>

class J8Texture;

// A mesh with geometry and a colour of its own for every frame. A loaded one is a shared template:
// it copies one frame at a time into a one-frame instance, and the instance is drawn.
class vtxanimesh : public CJ8FileObject
{
public:
    void Release() override;
    bool Load(LoadContext& file) override;

    // A blank instance with room for the largest frame.
    vtxanimesh CreateInstance() const;

    int GetFrameCount() const { return static_cast<int>(m_frames.size()); }
    // Null for a frame that does not exist.
    const BoundingBox* GetBounds(int frame) const;

    // The template's side. A frame that does not exist is ignored.

    // Replaces all texture frames; null changes nothing.
    void SetTexture(ResourceRef<J8Texture> texture);
    // Tints a frame, which keeps its stored alpha.
    void SetFrameRGB(int frame, Color color);
    // Gives a frame its stored colour. The last frame is white, whatever tint it had.
    void ApplyFrameColour(int frame);
    // False, with the instance left alone, when the frame does not exist or is out of view.
    bool Prepare(const Matrix44& world, int frame, vtxanimesh& instance);

    // The instance's side.

    void SetRenderSwitches(const FXRenderSwitches& switches) { m_switches = switches; }
    // Lays the vertices on the terrain and, with the second switch too, on the objects that stand on it.
    void SetGroundFollow(bool follow) { m_followsGround = follow; }
    void SetFollowShapes(bool follow) { m_followsShapes = follow; }
    // Once after each Prepare.
    void Draw();

private:
    bool HasFrame(int frame) const { return frame >= 0 && frame < GetFrameCount(); }
    bool LoadFrames(LoadContext& file, int count);
    void LoadTextures(LoadContext& file);
    Color StoredColor(int frame) const;
    ResourceRef<J8Texture> NextTexture(float& time) const;
    void LayOnGround(CJ8IMesh& mesh) const;

    std::vector<CJ8IMesh> m_frames;
    std::vector<Color> m_colors;
    std::vector<ResourceRef<J8Texture>> m_textures;

    // An instance's.
    float m_textureTime = 0;  // in frames
    Matrix44 m_world;
    ResourceRef<J8Texture> m_currentTexture;
    FXRenderSwitches m_switches;
    bool m_followsGround = false;
    bool m_followsShapes = false;
};
