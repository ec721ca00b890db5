#pragma once

#include "world/AttackSync.h"
#include "world/Player.h"

class CUIItemIcon;
struct SkillTableRow;

enum class MovePurpose : uint8_t
{
    Plain = 0,
    Attack = 1,
    Interaction = 2,
    Skill = 3,
    ChainedLightStep = 5,
};

enum class InteractKind
{
    GroundObject = 0,
    Npc = 1,
    Companion = 2,
    House = 3,
};

// The effects that stand around a player's stall or game board.
struct StallRecord
{
    uint16_t key = 0;  // the m_wMarkId of its players
    std::vector<FXRef> effects{};
};

// What the server adds to the damage of the local player's skills, and multiplies it by.
struct SkillDamageFactors
{
    int32_t skillAddMin = 0;
    int32_t skillAddMax = 0;
    int32_t skillRate = 0;  // in ten-thousandths
    float damageScale1 = 0;
    float damageScale2 = 0;
};

// The character of the person at the keyboard, and all that the client knows only of its own.
class CMyPlayer : public CPlayer
{
public:
    CMyPlayer();
    ~CMyPlayer() override;

    // Set-up and each frame

    bool ApplyOwnCharacterInfo(const CharacterInfo& info);
    void Tick() override;
    void Render() override;
    void UpdateMotion() override;
    void ResetFormModel() override;
    int GetZoneId() const { return m_info.zoneId; }

    // State

    bool IsBusy() const { return IsOnTheMove(); }
    bool CanDetectHidden() const { return m_bDetect1 || m_bDetect2 || HasBuff(BuffKind::Detection); }
    void SetCombatStance(bool on, bool silent) override;
    void OnBuffRemoved(const BuffEntry& buff) override;

    // Relations and targets

    Relation GetTargetRelation(int camp, int sid, bool safeIfUnknown = false) const;
    bool CheckTargetInView(const CLifeEntity* target);
    void MarkId(int id) override;
    void UnmarkId(int id) override;

    // Moving

    bool SetMove(const TrackRecord& track) override;
    bool HasTechniqueMana(bool doubled) const;

    // Commands

    void SetInteractTarget(InteractKind kind, int targetSid, const Vector3& position, int objectType);
    void Interact();
    // Starts the cast of a harvest, from 0.
    void StartHarvest(int houseSid);

    // Skills

    static float SkillRange(const SkillTableRow* row, const std::vector<BuffEntry>& buffs, int level);

    // Items

    // Null for an empty or unknown slot.
    CUIItemIcon* GetInvenItem(int slot) const;

    CAttackSync m_AttackSync;
    Vector3 m_vMoveDest;
    Vector3 m_vServerDest;  // of the last move request
    Vector3 m_vLightStep;   // where a chained light step goes next
    float m_fMoveRequestTime = 0;
    MovePurpose m_byMovePurpose = MovePurpose::Plain;
    bool m_bAutoAttack = false;
    bool m_bSkillReady = true;
    int m_iAttackTarget = kNoSid;
    bool m_bAutoHunt = false;
    int m_iFury = 0;
    bool m_bDetect1 = false;
    bool m_bDetect2 = false;
    bool m_bTransformed = false;  // the class change is being presented
    int m_iHouseSite = 0;         // the id of the house that was clicked last
    std::vector<StallRecord> m_vecStalls;
    int m_iAttackMin = 0;
    int m_iAttackMax = 0;
    SkillDamageFactors m_skillDamage;
    float m_fSkillAreaBonus = 0;  // widens the skills that are aimed at the ground

    void MarkPickUpSent();
    bool HasPendingAction() const;

    // While a return or a warp by item is under way.
    bool IsMovementHeld() const;
    void OnHudHidden(bool hidden);

protected:
    void OnBuffAdded(const BuffEntry& buff) override;
    void ProcessMotion() override;
    void StartMove(bool interrupt) override;
    void OnMotionChanged(Motion next) override;
    void StartAttack(bool ready, int kind) override;
    void Die() override;
    bool FollowGround(Vector3& position) override;
};

inline CMyPlayer* g_pMyPlayer = nullptr;
