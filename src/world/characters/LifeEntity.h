#pragma once

#include "base/TimePoint.h"
#include "data/BuffEntry.h"
#include "engine/fx/FXRef.h"
#include "world/characters/ModelEntity.h"

#include <deque>
#include <map>
#include <optional>
#include <span>
#include <string>

class CHumanEntity;
class CPlayer;
struct NpcTableRow;

BuffKind KindOf(const BuffEntry& buff);

// Everything that has a body and a life. Keep a character's id rather than its address: any packet or
// tick may delete it.
class CLifeEntity : public CModelEntity
{
public:
    // The eight directions of the ground plane, clockwise from +z.
    static const std::array<Vector3, 8> kCompass;
    static constexpr int kNoDamageWord = -1;
    static constexpr int kAnyAttackClip = 3;
    // The motion event at which a blow is over. An earlier one only shows a hit on the way.
    static constexpr int kLastEvent = 2;

    // What a casting motion plays.
    struct Cast
    {
        int firstClip = kNoClip;
        int secondClip = kNoClip;
        int effectId = 0;  // starts with the second clip
        BodyPoint effectPoint = BodyPoint::Feet;
    };

    explicit CLifeEntity(EntityKind kind) : m_kind(kind) {}
    ~CLifeEntity() override;

    virtual void Tick();

    // Identity

    EntityKind GetKind() const { return m_kind; }
    int GetSID() const { return m_iSID; }
    int GetTID() const { return m_iTID; }
    int GetLevel() const { return m_iLevel; }
    const std::string& GetName() const { return m_strName; }
    bool IsMyPlayer() const { return m_kind == EntityKind::MyPlayer; }
    // The local one or another.
    bool IsPlayer() const { return IsMyPlayer() || m_kind == EntityKind::Player; }
    bool IsNpc() const { return m_kind == EntityKind::Npc; }
    bool IsCreature() const { return m_kind == EntityKind::Pet || m_kind == EntityKind::Companion; }
    bool IsHouse() const { return m_kind == EntityKind::House; }
    bool IsPlayerNpcOrHouse() const { return m_kind == EntityKind::Player || IsNpc() || IsHouse(); }
    bool IsOwnSummonedNpc() const;
    bool IsGameMaster() const { return m_byGMMode == GMMode::Visible || m_byGMMode == GMMode::Invisible; }
    bool HasCamp() const { return m_iCamp != kNoCamp; }
    // Null for a character of another class.
    virtual CHumanEntity* AsHuman() { return nullptr; }
    virtual CPlayer* AsPlayer() { return nullptr; }
    const CHumanEntity* AsHuman() const { return const_cast<CLifeEntity*>(this)->AsHuman(); }
    const CPlayer* AsPlayer() const { return const_cast<CLifeEntity*>(this)->AsPlayer(); }
    // The NPC table's row of the TID, or null.
    const NpcTableRow* GetNpcRow() const;
    // The name with the ids, as game masters see it.
    std::string GetDebugName() const;

    // Life

    LifeState GetLifeState() const { return m_lifeState; }
    virtual bool IsLifeNormal() const { return m_lifeState == LifeState::Normal; }
    bool IsDyingOrDead() const { return m_lifeState == LifeState::Dying || m_lifeState == LifeState::Dead; }
    // Nothing is left of it, and its manager deletes it.
    bool IsDead() const { return m_lifeState == LifeState::Gone; }
    int GetHP() const { return m_iHP; }
    int GetMP() const { return m_iMP; }
    int GetMaxHP() const { return m_iMaxHP; }
    int GetMaxMP() const { return m_iMaxMP; }
    void SetHP(int value) { m_iHP = value; }
    void SetMP(int value) { m_iMP = value; }
    void SetMaxHP(int value) { m_iMaxHP = value; }
    void SetMaxMP(int value) { m_iMaxMP = value; }
    // The hit points before the last change.
    void SetShownHP(int value) { m_iShownHP = value; }

    // Presence

    bool IsLeaving() const { return m_bLeaving; }
    virtual void SetLeaving(bool leaving) { m_bLeaving = leaving; }
    // The server has removed it: it fades out and is deleted.
    void Leave();
    void SetHidden(bool hidden) { m_bHidden = hidden; }
    bool IsHiddenFromMe() const;
    void SetSelectMark(bool show, MarkMode mode);
    virtual void SetNameColour(Color) {}
    virtual void TransformToNpc(int /*npcId*/) {}
    virtual void ReloadModel() {}

    // Buffs (LifeEntityBuffs.cpp)

    void AddBuff(const BuffEntry& buff);
    virtual void SetBuffs(std::span<const BuffEntry> buffs);
    // A combined kind counts as each of its two.
    bool HasBuff(BuffKind kind) const;
    const BuffEntry* FindBuff(BuffKind kind) const;
    // The sum of bonus 0, 1 or 2 over all buffs, as a fraction.
    float GetBuffBonus(int which) const;
    // The class whose shape a form buff gives, or 0.
    uint8_t GetBuffForm() const { return FormOf(m_buffs, m_iClass); }
    static uint8_t FormOf(std::span<const BuffEntry> buffs, int classCode);

    // Fighting

    // Unless silent, it also draws or sheathes the weapon.
    virtual void SetCombatStance(bool on, bool silent);
    void SetWeaponKind(int itemKind);
    virtual void SetActiveWeaponSlot(int /*slot*/) {}
    // The local player or one of its pets, in the middle of a skill or a chase.
    bool IsOwnAndEngaged() const;
    // The effect that a weapon of the kind leaves on this character; the second form is for a critical hit.
    int GetHitEffect(AttackKind attackKind, bool styled) const;
    virtual int GetHitEffectColumn(size_t column) const;
    bool GetHitStyle() const { return m_bCriticalHit; }
    void SetHitStyle(bool critical) { m_bCriticalHit = critical; }
    // What the server decided of an attack, kept until the attacker's clip shows it. 0 is a plain hit.
    uint8_t GetHitResult(int attackerSid) const;
    void SetHitResult(int attackerSid, uint8_t result);
    void ClearHitResult(int attackerSid) { m_HitResults.erase(attackerSid); }
    virtual void ShowDamage(int /*attackerSid*/, int /*value*/) {}
    // 1 is the normal speed.
    float GetAttackSpeed() const;
    void StartHitShake();

    // Actions and motions (LifeEntityMotion.cpp)

    // Whether that may take the place of what the body is doing. Whatever would asks here, but for a death,
    // which always may.
    virtual bool GivesWayTo(ActionType type) const;
    // False when the character is in no state to take it.
    bool SetAction(const Action& action);
    virtual void UpdateMotion();
    void QueueMotion(Motion motion, bool interrupt = false) { m_motionQueue.push_back({motion, interrupt}); }
    void QueueClip(const ClipEntry& entry) { m_clipQueue.push_back(entry); }
    void ClearMotionQueue() { m_motionQueue.clear(); }
    void ClearClipQueue() { m_clipQueue.clear(); }
    Motion GetMotion() const { return m_motion.motion; }
    int GetClip() const { return m_clip.clip; }
    ActionState GetActionState() const { return m_actionState; }
    void SetActionState(ActionState state) { m_actionState = state; }
    // Walking, running, approaching or on a light step.
    bool IsOnTheMove() const;
    // In a skill, a chase, an attack or a mounting.
    bool IsCommitted() const;

    // Moving

    // False when the track is refused.
    virtual bool SetMove(const TrackRecord&) { return false; }
    // An NPC starts this track when its move motion comes up.
    void SetPendingMove(const std::optional<TrackRecord>& track) { m_pendingMove = track; }
    void SetMoveMode(MoveMode mode) { m_moveMode = mode; }
    bool IsRiding() const { return m_bRiding; }
    float GetRideHeight() const { return m_bRiding ? 2.0f : 0.0f; }

    // The clip of each motion

    virtual int GetIdleClip() const { return kNoClip; }
    virtual int GetStandClip() const { return kNoClip; }
    virtual int GetGestureClip() const { return kNoClip; }
    virtual int GetWalkClip() const { return kNoClip; }
    virtual int GetRunClip() const { return kNoClip; }
    // These two may pick a variant and remember it.
    virtual int GetAttackClip() { return kNoClip; }
    virtual int GetHitClip() { return kNoClip; }
    virtual int GetDrawWeaponClip() const { return kNoClip; }
    virtual int GetSheatheWeaponClip() const { return kNoClip; }
    virtual int GetGuardClip() const { return kNoClip; }
    virtual int GetFallClip() const { return kNoClip; }
    virtual int GetReadyClip() const { return kNoClip; }
    virtual int GetCriticalAttackClip() const { return kNoClip; }
    virtual int GetSkillClip() const { return kNoClip; }

    EntityKind m_kind;
    int m_iSID = 0;
    int m_iTID = 0;
    std::string m_strName;
    int m_iLevel = 0;
    int m_iClass = kNoClass;
    int m_iCamp = kNoCamp;
    NpcType m_iNPCType = NpcType::None;
    GMMode m_byGMMode = GMMode::None;
    int m_iTransformNpcId = 0;
    bool m_bNpcLook = false;  // that NPC's model is loaded

    LifeState m_lifeState = LifeState::Normal;
    int m_iHP = 0;
    int m_iMP = 0;
    int m_iMaxHP = 0;
    int m_iMaxMP = 0;
    int m_iShownHP = 0;
    int m_iDamageWord = kNoDamageWord;  // such as a miss, shown instead of a number
    std::vector<BuffEntry> m_buffs;     // each has a row

    bool m_bHidden = false;
    bool m_bBlink = false;  // also makes the next fade-out a quick one
    bool m_bSelectMark = false;
    MarkMode m_iBarMode = MarkMode::Hover;

    bool m_bCombatStance = false;
    AttackKind m_attackKind = AttackKind::Unarmed;
    std::vector<uint16_t> m_hitTargets;  // of the running attack
    float m_fReach = 2;
    uint16_t m_wAttackSpeed = 0;            // thousandths
    int m_iCriticalAttack = 0;              // not 0: it is one
    int m_iAttackVariant = kAnyAttackClip;  // which of the three attack clips
    Cast m_cast;

    Action m_action;
    Action m_actionInProgress;
    MotionEntry m_motion;
    ClipEntry m_clip;
    ClipEntry m_previousClip;
    std::deque<MotionEntry> m_motionQueue;
    std::deque<ClipEntry> m_clipQueue;

    MoveMode m_moveMode = MoveMode::Walk;
    float m_fBaseWalkSpeed = 0;
    float m_fBaseRunSpeed = 0;
    float m_fMoveSpeed = 0;
    bool m_bRiding = false;

protected:
    struct HitShake
    {
        int64_t startMilliseconds = 0;
        Vector3 restingPosition{};
    };

    virtual void OnBuffAdded(const BuffEntry&) {}

    // Turns the current motion into clips.
    virtual void ProcessMotion();
    virtual void StartMove(bool /*interrupt*/) {}
    virtual void MoveUpdate() {}
    virtual void OnMotionChanged(Motion /*next*/) {}

    // What characters and pets that walk and fight have in common (LifeEntitySteps.cpp)

    // Of a facing in degrees, as the server reports it; any yaw for kAnyFacing.
    static float YawOf(int facing);
    // The action becomes the one in progress.
    void BeginAction(ActionState state);
    // False for one that leaves the terrain.
    bool TakeTrack(const TrackRecord& track);
    // Goes to where the track has got by now, at the height that `settle` gives.
    void StepAlongTrack(Vector3 (*settle)(const Vector3&));
    // How far a skill that dashes at this speed carries it in this frame.
    Vector3 GetDashStep(float speed) const;
    bool IsDashAtEnd(const CLifeEntity& target) const;
    // The local player's effects play whatever the setting says.
    bool AreEffectsOn() const;
    // The effect is the one that this weapon leaves on `material`.
    void ShowHitOn(const CLifeEntity& target, const CLifeEntity& material) const;
    void SwayObjectsNear(const Vector3& position) const;
    bool LaunchesProjectile() const;
    Vector3 GetShotPoint();

    // The steps of UpdateMotion, in order, for a class that puts them together differently.
    bool IsMotionDue() const;
    void FinishClip();
    void TakeNextMotion();
    // What it does when there is nothing else to do.
    virtual Motion GetRestingMotion() const;
    // With `replay` it also starts a clip that equals the previous one.
    void TakeNextClip(bool replay);

    ActionState m_actionState = ActionState::Standing;
    TimePoint m_fMoveStart;
    Vector3 m_vMoveStart;
    std::optional<HitShake> m_hitShake;
    bool m_bCriticalHit = false;
    std::map<int, uint8_t> m_HitResults;  // by attacker
    FXRef m_stanceEffect;

private:
    bool IsHitIgnored(const Action& action) const;
    void ReactToAction(const Action& action);
    void QueueMotionsOf(ActionType type);
    Motion PeekNextMotion() const;
    void OnClipEnd();
    void UpdateStanceEffect();

    bool m_bLeaving = false;
    std::optional<TrackRecord> m_pendingMove;
    FXRef m_castEffect;
};
