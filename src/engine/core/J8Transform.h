#pragma once

#include "base/Math.h"
#include "engine/core/J8FileObject.h"
#include "engine/core/ResourceRef.h"

#include <cfloat>

class CJ8AnimKeySet;

// As the frame of a Tick: go on by the frame time.
constexpr float kAdvanceFrame = FLT_MIN;

// Something that is placed in the world, perhaps moved by animation keys.
class CJ8Transform : public CJ8FileObject
{
public:
    CJ8Transform() { AddType(ObjectType::Transform); }

    void Release() override;
    bool Load(LoadContext& file) override;
    // Copies placement, keys, frame count and matrix.
    virtual bool CopyTo(CJ8Transform& target) const;

    // Shows the frame, or the next one for kAdvanceFrame, and rebuilds the matrix when something moved.
    virtual void Tick(float frame = kAdvanceFrame);
    // Takes from the keys what they give at this frame; true when they gave anything.
    virtual bool ApplyKeys(float frame);

    // The setters only store: the matrix follows with ReCalcMatrix.
    virtual void PosSet(const Vector3& position) { m_position = position; }
    virtual void RotSet(const Quaternion& rotation) { m_rotation = rotation; }
    virtual void ScaleSet(const Vector3& scale) { m_scale = scale; }
    void PosSet(float x, float y, float z) { PosSet(Vector3{x, y, z}); }
    void RotSet(float x, float y, float z, float w) { RotSet(Quaternion{x, y, z, w}); }
    void ScaleSet(float x, float y, float z) { ScaleSet(Vector3{x, y, z}); }
    // Scale, then rotation, then position.
    virtual void ReCalcMatrix();

    const Vector3& GetPos() const { return m_position; }
    const Quaternion& GetRot() const { return m_rotation; }
    const Vector3& GetScale() const { return m_scale; }
    const Matrix44& GetMatrix() const { return m_matrix; }
    void SetMatrix(const Matrix44& matrix) { m_matrix = matrix; }
    int32_t GetVersion() const { return m_version; }

    const ResourceRef<CJ8AnimKeySet>& GetKeySet() const { return m_keySet; }
    // Also takes the frame count from the keys.
    void SetKeySet(ResourceRef<CJ8AnimKeySet> keySet);
    float GetFrameCount() const { return m_frameCount; }
    float GetFrame() const { return m_frame; }
    void SetFrame(float frame) { m_frame = frame; }

    // Swings back and forth along the direction (the last one, for null), each time `damping` as far.
    void StartSway(float amplitude, float rate, float damping, const Vector3* direction);
    void TickSway();
    bool IsSwaying() const { return m_sway.active; }
    Vector3 GetSwayOffset() const { return m_sway.direction * m_sway.offset; }

protected:
    // The record's other form: no version, and the keys inside it instead of in a file of their own.
    bool LoadWithInlineKeys(LoadContext& file);
    // Writes what Load reads.
    void SaveTransform(ByteWriter& file) const;
    // The file of the key set that the record names.
    virtual std::string KeySetFileName(std::string storedName) const { return storedName; }

    Vector3 m_position{0, 0, 0};
    Quaternion m_rotation{0, 0, 0, 1};
    Vector3 m_scale{1, 1, 1};
    Matrix44 m_matrix = Matrix44::Identity();
    ResourceRef<CJ8AnimKeySet> m_keySet;
    float m_frameCount = 0;
    float m_frame = 0;
    int32_t m_version = 0;

private:
    struct Sway
    {
        Vector3 direction{0, 0, 0};
        float amplitude = 0;
        float rate = 0;
        float damping = 0;
        float offset = 0;
        bool active = false;
    };

    bool LoadPlacement(LoadContext& file);

    Sway m_sway;
};
