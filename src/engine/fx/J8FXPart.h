#pragma once

#include "base/Color.h"
#include "base/Math.h"
#include "engine/core/J8FileObject.h"
#include "engine/core/ResourceRef.h"
#include "engine/fx/FXRenderSwitches.h"
#include "platform/gfx/Vertex.h"

#include <array>
#include <optional>
#include <span>
#include <vector>

class CJ8FXBundle;
class FXColorTable;
class J8Texture;

// The codes that effect files store.
enum class FXPartKind : int32_t
{
    None = 0,
    Particle,
    Billboard,
    Model,
    Decal,
    Lightning,
    VtxAniMesh,
};

enum class FXPartState
{
    Finished = 0,
    Ending,
    Playing,
    Waiting,
};

// What every kind of part stores ahead of its own record. Times are in seconds.
struct FXPartRecord
{
    float lifetime = 0;  // at full strength; 0: endless
    float fadeIn = 0;
    float fadeOut = 0;
    bool loops = false;

    Vector3 position;  // relative to the bundle
    Vector3 velocity;
    Vector3 acceleration;
    Vector3 spin;  // radians a second about x, y and z

    std::string textureBaseName;
    float textureFrameRate = 30;
    FXRenderSwitches render;

    bool kindSwitch = false;           // means something else to each kind
    std::array<uint32_t, 3> extras{};  // likewise
};

// One piece of an effect. Its bundle takes it from waiting through playing and ending to finished.
// A kind's Load, Save, CopyFrom and Reset begin with the ones here.
class CJ8FXPart : public CJ8FileObject
{
public:
    static constexpr size_t kFileNameField = 260;
    // The effect files were made where so many frames a second were drawn, and never more.
    static constexpr float kTunedFrameRate = 60;

    CJ8FXPart(const CJ8FXPart&) = delete;
    CJ8FXPart& operator=(const CJ8FXPart&) = delete;
    ~CJ8FXPart() override;

    bool Load(LoadContext& file) override;
    bool Save(ByteWriter& file) override;
    // Takes what a file would give, from a part of the same kind. Age, speed, state and owner stay.
    virtual void CopyFrom(const CJ8FXPart& source);

    virtual void Reset();
    virtual void Play();
    // Cuts a playing part short. One that still waits never starts.
    void FadeOut();
    // False when the part is not running, or has just finished.
    virtual bool Tick();
    virtual void Render() = 0;

    virtual bool IsEndless() const { return m_common.lifetime == 0; }
    // Where it is in the world, when that is known.
    virtual std::optional<Vector3> GetPosition() = 0;

    FXPartKind GetKind() const { return m_kind; }
    const FXPartRecord& GetRecord() const { return m_common; }
    FXPartState GetState() const { return m_state; }
    void SetState(FXPartState state) { m_state = state; }
    bool IsRunning() const { return m_state == FXPartState::Playing || m_state == FXPartState::Ending; }
    float GetAge() const { return static_cast<float>(m_age); }
    void SetAge(float age) { m_age = age; }
    void SetSpeed(float speed) { m_speed = speed; }
    void SetOwner(const CJ8FXBundle* owner) { m_owner = owner; }

protected:
    // Save writes `newestVersion` as the version of the kind's record.
    CJ8FXPart(FXPartKind kind, uint8_t newestVersion);

    // Called when a looping part starts over.
    virtual void OnLoop() {}
    // Asked while the part is ending. Unless a kind knows better: when the fade-out is over.
    virtual bool IsFinished() const;

    // Effects are made for level ground, whatever the terrain does.
    static constexpr float GetGroundHeight() { return 0.01f; }

    // The version of the kind's record that Load met.
    uint8_t GetKindVersion() const { return m_kindVersion; }
    // False for the older common records, which leave the loop switch to the kind.
    bool HasCommonLoopSwitch() const;

    // The owner's placement. Without an owner: the origin, unturned and unscaled.
    const CJ8FXBundle* GetOwner() const { return m_owner; }
    Vector3 OwnerPosition() const;
    const Matrix44& OwnerRotation() const;
    // The same, but the identity when the owner does not turn its parts' geometry.
    const Matrix44& GeometryRotation() const;
    // 1 while the owner's scale switch is off.
    float OwnerScale() const;

    // The steps of Tick, for a kind that loops or ends at another age. The second is false once finished.
    void AdvanceAge(float endAge);
    bool FinishOrFollowOwner();
    // How far it has turned by now, at so many radians a second, and about all three axes.
    float SpinAngle(float speed) const { return static_cast<float>(std::fmod(speed * m_age, kTwoPi)); }
    Matrix44 SpinRotation() const;
    // Applies one frame's acceleration and velocity.
    void Move();
    // The scale of a growing mesh, with the owner's.
    Vector3 GrowScale(const Vector3& base, Vector3& velocity, const Vector3& acceleration) const;

    // The table's entry for this age when it is in use and the part has a lifetime. Else white, with the
    // alpha of the fade-in or, while ending, of the fade-out.
    Color CurrentColor(const FXColorTable& table) const;
    // 255 times elapsed over duration, kept within a byte; 255 when there is no duration.
    static uint8_t FadeAlpha(float elapsed, float duration);

    int GetTextureCount() const { return static_cast<int>(m_textures.size()); }
    // The frame shown at an age. It runs past the last one unless it loops; 0 when there are none.
    int TextureFrameAt(double age, bool loops) const;
    // Null for a frame that does not exist or could not be loaded.
    const gfx::Texture* GetTexture(int frame) const;

    // Vertices in world space: queued when the part blends, so they must last the frame; else drawn at once.
    void Submit(gfx::Primitive primitive, gfx::VertexSpan vertices, std::span<const uint16_t> indices,
                const gfx::Texture* texture, float depth) const;

    FXPartRecord m_common;
    FXPartState m_state = FXPartState::Waiting;
    // An endless part plays for days, and in a float a frame's time would be lost by then.
    double m_age = 0;
    float m_speed = 1;
    Vector3 m_velocity;
    Vector3 m_position;       // relative to the bundle
    Vector3 m_worldPosition;  // the bundle's, as of the last tick

private:
    void End();
    void LoadTextures(int count, uint32_t option);
    Color FadeColor() const;

    const CJ8FXBundle* m_owner = nullptr;
    std::vector<ResourceRef<J8Texture>> m_textures;
    FXPartKind m_kind;
    uint8_t m_newestVersion;
    uint8_t m_kindVersion;
    uint8_t m_commonVersion;
};
