#pragma once

#include "base/TimePoint.h"
#include "engine/character/J8Chr.h"
#include "world/characters/Action.h"

// The yaw that makes a body face along the direction. Bodies face -z.
inline float YawTowards(const Vector3& direction)
{
    return AngleOfVector2(-direction.x, -direction.z);
}

// A body in the world: an engine character, its facing, and the timing of the clip that it plays.
class CModelEntity
{
public:
    CModelEntity() = default;
    CModelEntity(const CModelEntity&) = delete;
    CModelEntity& operator=(const CModelEntity&) = delete;
    virtual ~CModelEntity() = default;

    CJ8Chr& Model() { return m_chr; }
    const CJ8Chr& Model() const { return m_chr; }
    // Copies the cached character, or else loads the file.
    bool LoadModel(const std::string& fileName);
    // The grey of the zone's light, 0 to 255.
    void SetLightLevel(uint8_t level);

    virtual void Render();

    // Place and facing

    const Vector3& GetPosition() const { return m_chr.GetPos(); }
    virtual void SetPosition(const Vector3& position);
    Vector3 GetDirection() const;
    float GetYaw() const { return m_currentYaw; }
    virtual void SetYaw(float yaw, bool immediate);
    virtual void LookAt(const CModelEntity* other, bool immediate);
    virtual void LookAtPos(const Vector3& position, bool immediate);
    void TurnAwayFrom(const Vector3& position, bool immediate);

    // Points of the body

    virtual float GetHeight() const;
    // What is left of it while one sits or lies. The steps of an upright body do not count.
    float GetPosedHeight();
    Vector3 GetTopPos() const;
    Vector3 GetMidPos() const;
    Vector3 GetQuarterPos() const;
    Vector3 GetBodyPos(BodyPoint point) const;
    Vector3 GetHeadPos();
    // Where the class holds its weapon; zero when the skeleton has no such joint.
    Vector3 GetClassJointPos(int classCode) const;
    bool IsPickedAt(int x, int y);

    // Fading

    FadeState GetFadeState() const { return static_cast<FadeState>(m_chr.GetOptions().ownerKind); }
    void SetFadeState(FadeState state) { m_chr.GetOptions().ownerKind = static_cast<int>(state); }
    bool IsFadingOut() const { return GetFadeState() >= FadeState::StartFadeOut; }
    // From fully transparent.
    void BeginFadeIn();
    // One frame of the fade; true when the opacity changed. A quick fade-out is over in a second.
    bool StepFade(bool quick = false);
    float GetAlpha() const { return m_chr.GetOpacity(); }
    void SetAlpha(float alpha) { m_chr.SetOpacity(alpha); }

    // Clips

    virtual void PlayClip(const ClipEntry& entry);
    // Seconds; 0 for a clip that the body lacks.
    float GetClipLength(int clip) const;

    // Ends the hit flash once it has lasted this many seconds.
    void UpdateHitFlash(float length);

    bool m_bVisible = true;      // otherwise the body is neither turned, posed nor drawn
    bool m_bAdvanceNow = false;  // the next clip starts without waiting for the running one
    TimePoint m_fClipStart;
    float m_fClipLength = 0;  // FLT_MAX: open-ended
    bool m_bHitFlash = false;

protected:
    // Turns, poses and plays the clip's sounds and events.
    void TickBody();

    CJ8Chr m_chr;

private:
    void ShowYaw(float yaw);
    void FaceAlong(const Vector3& offset, bool immediate);

    float m_targetYaw = 0;
    float m_currentYaw = 0;
    float m_hitFlashElapsed = 0;
    TimePoint m_fadeClock;
};
