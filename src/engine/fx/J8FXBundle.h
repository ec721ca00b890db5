#pragma once

#include "base/Math.h"
#include "engine/core/J8FileObject.h"
#include "engine/core/ObjectPool.h"
#include "engine/core/ResManager.h"

#include <array>
#include <memory>

class CJ8FXPart;
class CJ8FXVtxAniMeshPart;
enum class FXPartKind : int32_t;
enum class FXPartState;

// The handle of no effect.
constexpr int32_t kNoEffect = -1;

enum class FXBundleState
{
    Idle = 0,
    Ending,
    Playing,
};

// One effect, from an ".fxb" file: parts that start at their own times and play at the bundle's place.
class CJ8FXBundle : public CJ8FileObject, public Pooled<CJ8FXBundle, 50>
{
public:
    static constexpr size_t kMaxParts = 16;

    CJ8FXBundle();
    CJ8FXBundle(const CJ8FXBundle&) = delete;
    CJ8FXBundle& operator=(const CJ8FXBundle&) = delete;
    ~CJ8FXBundle() override;

    // A failure leaves the bundle without parts.
    bool Load(LoadContext& file) override;
    bool Save(ByteWriter& file) override;
    // Takes the file name and copies of the parts; without `includeEndless`, only of those with a lifetime.
    void CopyFrom(const CJ8FXBundle& source, bool includeEndless = true);

    // A direction turns the effect's +z towards it.
    void Start(int32_t handle, const Vector3& position, const Vector3* direction = nullptr);
    // Plays where it stands. The clock runs on unless Reset came first.
    void Restart(int32_t handle = kNoEffect);
    // False once the bundle is idle.
    bool Tick();
    void Render();
    // Lets the parts fade out, or cuts them off. False when the bundle was idle.
    bool Stop(bool immediate);
    // Idle, at the origin and at time 0.
    void Reset();

    FXBundleState GetState() const { return m_state; }
    bool IsIdle() const { return m_state == FXBundleState::Idle; }
    bool IsPlaying() const { return m_state == FXBundleState::Playing; }
    // True for a copy that plays until somebody stops it.
    bool IsEndless() const { return m_endless; }
    int32_t GetHandle() const { return m_handle; }

    // Null for an empty slot or one that does not exist.
    CJ8FXPart* GetPart(size_t index) const;
    // Null also for a part of another kind.
    CJ8FXVtxAniMeshPart* GetMeshPart(size_t index) const;
    void SetPartsState(FXPartState state);
    // Seconds from the start of the bundle.
    void SetPartsStartTime(float time);
    bool IsAllPartsFinished() const;

    const Vector3& GetPosition() const { return m_position; }
    void SetPosition(const Vector3& position) { m_position = position; }
    // Only remembered for the owner; it is the rotation that turns the parts.
    const Vector3& GetDirection() const { return m_direction; }
    void SetDirection(const Vector3& direction) { m_direction = direction; }
    const Matrix44& GetRotation() const { return m_rotation; }
    void SetRotation(const Matrix44& rotation) { m_rotation = rotation; }
    // Follows the rotation on the path of a particle emitter.
    const Matrix44& GetAttachment() const { return m_attachment; }
    void SetAttachment(const Matrix44& attachment) { m_attachment = attachment; }
    // False when the parts are only placed by the rotation, and their geometry is not turned by it.
    bool TurnsGeometry() const { return !m_noRotation; }

    // The factor counts only while the switch is on, which the file may have asked for.
    bool IsScaled() const { return m_scaled; }
    void SetScaled(bool scaled) { m_scaled = scaled; }
    float GetScale() const { return m_scale; }
    void SetScale(float scale) { m_scale = scale; }

    void SetPlaySpeed(float speed) { m_playSpeed = speed; }

private:
    struct FXPartSlot
    {
        std::unique_ptr<CJ8FXPart> part;
        float startTime = 0;
    };

    bool LoadSlot(FXPartSlot& slot, LoadContext& file, FXPartKind lastKind);
    std::unique_ptr<CJ8FXPart> NewPart(FXPartKind kind) const;
    void TickSlot(FXPartSlot& slot);
    template <class Action>
    void ForEachPart(Action action);

    std::array<FXPartSlot, kMaxParts> m_slots;
    std::array<float, 2> m_toolValues{};  // of the file's header; only written back
    bool m_noRotation = false;
    bool m_scaled = false;
    bool m_endless = false;

    FXBundleState m_state = FXBundleState::Idle;
    int32_t m_handle = kNoEffect;
    float m_clock = 0;
    float m_playSpeed = 1;
    float m_scale = 1;
    Vector3 m_position;
    Vector3 m_direction{0, 0, 1};
    Matrix44 m_rotation;
    Matrix44 m_attachment;
};

// One prototype for each effect file; running effects are copies of them.
extern CResManager<CJ8FXBundle> g_FXResManager;
