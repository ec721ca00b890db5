#pragma once

#include "base/Math.h"
#include "engine/core/J8Texture.h"

// A picture that stands on a point of the world and faces the camera, such as a quest mark.
class CJ8Billboard
{
public:
    // True when the texture is usable; without one nothing is drawn.
    bool Create(std::string_view textureName);

    // Of the middle of its lower edge.
    void SetPosition(const Vector3& position) { m_position = position; }
    void SetScale(float width, float height) { m_scale = {width, height, 1}; }

    void Render(const Matrix44& view);

private:
    J8Texture m_texture;
    Vector3 m_position;
    Vector3 m_scale{0.5f, 0.5f, 1};
};
