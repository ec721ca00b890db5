#pragma once

#include "engine/core/ObjectPool.h"
#include "engine/fx/FXColorTable.h"
#include "engine/fx/J8FXMesh.h"
#include "engine/fx/J8FXPart.h"

// Plays an effect mesh frame by frame at its bundle's place.
class CJ8FXVtxAniMeshPart final : public CJ8FXPart, public Pooled<CJ8FXVtxAniMeshPart, 100>
{
public:
    CJ8FXVtxAniMeshPart();

    bool Load(LoadContext& file) override;
    bool Save(ByteWriter& file) override;
    void CopyFrom(const CJ8FXPart& source) override;

    void Reset() override;
    void Play() override;
    bool Tick() override;
    void Render() override;

    bool IsEndless() const override { return m_common.loops; }
    std::optional<Vector3> GetPosition() override;

    // Retextures the shared mesh, and so every effect that plays it.
    void SetTexture(const ResourceRef<J8Texture>& texture);
    // Makes a mesh that follows the ground climb the objects on it too.
    void SetFollowShapes(bool follow) { m_instance.SetFollowShapes(follow); }
    const Vector3& GetScale() const { return m_record.scale; }
    void SetScale(const Vector3& scale) { m_record.scale = scale; }

private:
    struct Record
    {
        Vector3 scale{1, 1, 1};
        Vector3 scaleVelocity;
        Vector3 scaleAcceleration;
        Vector3 rotation;  // radians about x, y and z
        float frameRate = 30;
        FXColorTable colors;
    };

    void CreateInstance();
    void ShowCurrentFrame();
    Matrix44 NextPlacement();

    Record m_record;
    ResourceRef<CJ8FXMesh> m_template;
    CJ8FXMesh m_instance;
    Vector3 m_scaleVelocity;
    Color m_color = kWhite;
    bool m_prepared = false;
};
