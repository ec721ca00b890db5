#pragma once

#include "ui/UIPtr.h"
#include "world/Appearance.h"
#include "world/LifeEntity.h"

class CMoveController;
class CUISelectEntity;
struct ItemInstance;
struct SkillTableRow;

// A character with a full body, a plate and the show of a fighter: an NPC, the base of every player, and
// the model of a mount or of a previewed pet.
class CHumanEntity : public CLifeEntity
{
public:
    explicit CHumanEntity(EntityKind kind);
    ~CHumanEntity() override;

    using CLifeEntity::AsHuman;
    CHumanEntity* AsHuman() override { return this; }

    // Set-up and plates

    // False when the table lacks the TID. With `refresh` the loaded body is kept.
    bool Create(const AppearInfo& info, bool refresh);
    void SetName(const std::string& name);
    void SetNameColour(Color colour) override;
    void UpdateNameColor();
    void SetQuestMark(uint8_t kind);
    void ShowChatBoard(const std::string& text, int chatKind);
    bool IsOwnNPC() const { return m_bOwnNPC; }
    void SetOwnNPC(bool own) { m_bOwnNPC = own; }
    CUISelectEntity* GetPlate() const { return m_pSelectEntity.get(); }

    // As a mount or a pet model

    bool CreatePetModel(const AppearInfo& info, bool refresh);
    void SetCostumePart(const ItemInstance& item, int slot, int dye);
    void ResetCostumeParts();
    CHumanEntity* GetMount() const { return m_pMount.get(); }

    // Each frame

    void Tick() override;
    void Render() override;
    virtual void PlaceLabels();
    void SetBlink(bool on);

    // Facing and moving

    void SetYaw(float yaw, bool immediate) override;
    void LookAt(const CModelEntity* other, bool immediate) override;
    void LookAtPos(const Vector3& position, bool immediate) override;
    float GetHeight() const override;
    bool SetMove(const TrackRecord& track) override;
    CMoveController& Mover() const { return *m_pMoveController; }

    // Clips

    void PlayClip(const ClipEntry& entry) override;
    virtual bool IsAttackClip(int clip) const;
    int GetIdleClip() const override;
    int GetStandClip() const override;
    int GetGestureClip() const override;
    int GetWalkClip() const override;
    int GetRunClip() const override;
    int GetAttackClip() override;
    int GetHitClip() override;
    int GetGuardClip() const override;
    int GetFallClip() const override;
    int GetReadyClip() const override;
    int GetCriticalAttackClip() const override;
    int GetSkillClip() const override;

    // Fighting

    float GetAttackDuration();
    float GetSkillDuration(const SkillTableRow& skill) const;
    virtual float GetAttackInterval() const;
    virtual int GetMissileID() const;
    void SetHitHeight(float y);
    void ShowDamage(int attackerSid, int value) override;
    void ShowEffectTexts(uint32_t flags);
    void ShowEffectText8(uint32_t flags);
    virtual void MarkId(int /*id*/) {}
    virtual void UnmarkId(int /*id*/) {}

    // Buffs and their effects

    void SetBuffs(std::span<const BuffEntry> buffs) override;
    virtual void OnBuffRemoved(const BuffEntry& buff);
    bool HasFullBuff() const;
    bool HasBuffFlag() const;
    virtual void StartStateFX(StateSlot slot);
    void StopStateFX(StateSlot slot);
    void StopAllStateFX();
    void ForgetStateFX();

    Vector3 m_ServerPos;
    int m_iExtra1 = 0;  // these two only players have
    int m_iExtra2 = 0;
    int m_iOwnerSid = kNoSid;  // who has a claim on this NPC
    bool m_bOwnNPC = false;
    bool m_bFriendlyNPC = false;
    float m_fReach = 2;
    uint16_t m_wAttackSpeed = 0;  // thousandths
    int m_iAttackStyle = 0;       // not 0: the attack is a critical one
    int m_iAttackResultCode = 0;
    int m_iStandVariant = 3;  // which attack clip; 3 picks one at random
    int m_iHitHeight = 0;
    int m_iAttackRepeat = 1;  // 2: the attack goes on while the target lives
    std::vector<uint16_t> m_SkillTargets;

protected:
    void OnBuffAdded(const BuffEntry& buff) override;
    void ProcessMotion() override;
    void StartMove(bool interrupt) override;
    void MoveUpdate() override;
    void OnMounted() override;
    void OnDismounted() override;
    // `kind` is 0, 1 or 2 for a melee, a multiple or a ranged attack.
    virtual void StartAttack(bool ready, int kind);
    virtual void Die();
    virtual void TickDeath();
    virtual void TickKnockMove();

    std::unique_ptr<CMoveController> m_pMoveController;
    std::unique_ptr<CHumanEntity> m_pMount;
    UIPtr<CUISelectEntity> m_pSelectEntity;
    std::array<FXRef, kStateSlotCount> m_pStateFX;
    float m_fMoveStart = 0;
    Vector3 m_vMoveStart;
};
