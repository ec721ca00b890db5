#pragma once

#include "engine/core/ObjectPool.h"
#include "engine/fx/FXColorTable.h"
#include "engine/fx/FXQuad.h"
#include "engine/fx/J8FXPart.h"

// A textured quad that faces the camera, stands upright, or keeps a rotation of its own.
class CJ8FXBillboardPart final : public CJ8FXPart, public Pooled<CJ8FXBillboardPart, 100>
{
public:
    CJ8FXBillboardPart();

    bool Load(LoadContext& file) override;
    bool Save(ByteWriter& file) override;
    void CopyFrom(const CJ8FXPart& source) override;

    void Reset() override;
    bool Tick() override;
    void Render() override;

    // As it was last drawn.
    std::optional<Vector3> GetPosition() override { return m_turnedPosition + m_worldPosition; }

private:
    struct Record
    {
        int32_t quadCount = 1;  // drawn on top of each other, which makes a glow stronger
        Vector2 size{1, 1};
        Vector2 sizeVelocity;
        Vector2 sizeAcceleration;
        bool loopsTextures = false;
        float cameraPull = 0;  // drawn this much nearer, so that what it is attached to does not hide it
        bool upright = false;
        bool hasFixedRotation = false;
        Vector3 fixedRotation;
        FXColorTable colors;
    };

    bool StandsOnGround() const { return m_common.kindSwitch; }
    Vector3 CameraPull(const Vector3& toEye) const;
    Matrix44 Orientation(const Vector3& toEye) const;
    void BuildQuad();

    Record m_record;
    Vector2 m_size{1, 1};
    Vector2 m_sizeVelocity;
    int m_textureFrame = 0;
    Color m_color = kWhite;
    Vector3 m_turnedPosition;
    FXQuad m_quad;
};
