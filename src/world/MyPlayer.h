#pragma once

#include "base/Unbuilt.h"
#include "data/BoxStyle.h"
#include "windows/items/ItemInstance.h"
#include "world/AttackSync.h"
#include "world/Player.h"

class CUIItemIcon;
struct ItemTableRow;
class CUICastingBar;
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
    bool IsPetLooting() const { return m_bPetFlag1 || m_bPetFlag2; }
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
    // A cleared record without a pet.
    ItemInstance GetPetItem() const;
    // Nothing happens when the slot is taken.
    void AddInvenItem(const ItemInstance& item);
    void DeleteInvenItem(int slot);
    void SetInvenIconsEnabled(bool enabled);
    // Slot -1 stands for the row's own position.
    bool CanUseItem(const ItemTableRow* row, int slot) const;
    // Whether the picked-up item may be dropped there.
    bool CanPutItem(int slot) const;

    // Casting

    CUICastingBar* GetCastingBar();
    // The casting bar is up; for the second, with an appraisal.
    bool IsCastingBarShown() const;
    bool IsAppraising() const;
    bool CancelCasting(bool silent);
    void OnAppraiseConfirmed(BoxAnswer answer);

    // Premium services

    bool IsOwnInfoFlagSet() const { return m_byOwnInfoFlag == 1; }
    uint16_t GetOwnInfoWord() const { return m_wOwnInfoWord; }

    uint8_t m_byOwnInfo = 0;      // the row of the premium ability table
    uint8_t m_byOwnInfoFlag = 0;  // 1: shops give a discount
    uint16_t m_wOwnInfoWord = 0;  // not 0: a second premium entitlement
    float m_fSellSurcharge = 0;   // as a fraction of the price
    float m_fBuySurcharge = 0;
    bool m_bPremiumShop = false;    // a premium charm runs
    bool m_bPremiumCoupon = false;  // as does a premium coupon
    bool m_bBonusCoupon = false;    // or a bonus coupon of either kind

    int64_t m_llMoney = 0;
    std::array<int32_t, 6> m_aiPetEquipBonus{};  // the last two add to the pet's health and mana
    int m_iPetLevel = 0;
    uint16_t m_wAppraiseSlot = 0;
    int64_t m_llAppraiseCost = 0;
    int m_iQuickUseSlot = kNoSid;  // the target of the skill that an item casts
    bool m_bReturning = false;     // a return is under way; this and the next hold the player in place
    bool m_bWarpItemUsed = false;
    int m_iHouseTax = 0;
    int m_iHouseTaxDue = 0;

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
    bool m_bInteractPending = false;  // a pick-up has been asked for
    bool m_bPetFlag1 = false;         // switches of the pet state buttons
    bool m_bPetFlag2 = false;
    int m_iFury = 0;
    bool m_bPKMode = false;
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

    bool IsInSafeZone(const Vector3& /*point*/) const
    {
        UNBUILT();
        return false;
    }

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
