#pragma once

#include "engine/core/CameraState.h"
#include "engine/core/J8Transform.h"

class CJ8Camera : public CJ8Transform
{
public:
    // Whether the current view (g_CameraState) shows nothing of the sphere.
    static bool IsOutOfView(const Vector3& center, float radius)
    {
        return g_CameraState.IsOutOfView(center, radius);
    }

    void Release() override;
    // Position keys, when there are any, move the eye.
    void Tick(float frame = kAdvanceFrame) override;

    // Sets the device's view, projection and fog, and makes this the view in g_CameraState.
    void Apply();

    void SetVectors(const Vector3& eye, const Vector3& lookAt, const Vector3& up);
    const Vector3& GetEye() const { return m_view.eye; }
    const Vector3& GetLookAt() const { return m_view.lookAt; }
    const Vector3& GetUp() const { return m_view.up; }
    // Of unit length, from the eye to the look-at point.
    Vector3 GetDirection() const;

    // Moves the eye away from the look-at point, or towards it for a negative amount. True when it
    // stopped at the distance `limit`.
    bool Zoom(float amount, float limit);
    // Turns the view about the eye, by radians: up and to the right.
    void FreeLook(float pitchStep, float yawStep);
    // These move the eye and the look-at point together: along the view, to the right, straight up.
    void MoveForward(float distance);
    void MoveSide(float distance);
    void MoveUp(float distance);

    void SetFieldOfView(float radians) { m_view.fieldOfView = radians; }
    void SetFarDistance(float distance) { m_view.farDistance = distance; }
    float GetCharacterSight() const { return m_view.characterSight; }
    void SetCharacterSight(float distance) { m_view.characterSight = distance; }

    void EnableFog(bool enabled) { m_fog.enabled = enabled; }
    void SetFogRange(float start, float end);
    // What the frame is cleared with, and so the colour of the fog.
    Color GetBackColor() const { return m_fog.color; }
    void SetBackColor(Color color) { m_fog.color = color; }

private:
    struct Fog
    {
        bool enabled = false;
        float start = 256;
        float end = 512;
        Color color = 0xFF000000;
    };

    void Move(const Vector3& step);

    CameraState m_view;
    Fog m_fog;
};
