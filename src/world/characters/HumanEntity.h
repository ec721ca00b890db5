#pragma once

#include "ui/UIPtr.h"
#include "world/characters/Appearance.h"
#include "world/characters/EffectPlaces.h"
#include "world/characters/LifeEntity.h"
#include "world/characters/NpcClips.h"
#include "world/flight/DamageNumerals.h"
#include "world/flight/PlugStrike.h"
#include "world/overhead/OverheadLabel.h"

class CJ8Billboard;
class CJ8UIBase;
class CMoveController;
class CUIChatBoard;
class CUISelectEntity;
class CUISignBoard;
struct ItemInstance;
struct ItemTableRow;
struct NpcItemRow;
struct PetTableRow;
struct NpcPositionRow;
struct SkillTableRow;

// In a clip entry: the body as it lies after its fall. Only players know what to play for it.
constexpr int kLyingClip = 10000;

// A character with a full body, a plate and the show of a fighter: an NPC, the base of every player, and
// the model of a mount or of a previewed pet. The targets of its skill are its m_hitTargets.
class CHumanEntity : public CLifeEntity
{
public:
    // Of someone unseen, for those who see through it.
    static constexpr float kStealthAlpha = 0.2f;
    // Of m_iAttackRepeat: the attack goes on while the target lives.
    static constexpr int kSingleAttack = 1;
    static constexpr int kRepeatingAttack = 2;

    explicit CHumanEntity(EntityKind kind);
    ~CHumanEntity() override;

    using CLifeEntity::AsHuman;
    CHumanEntity* AsHuman() override { return this; }

    // Set-up and plates (HumanEntitySetUp.cpp)

    // False when the table lacks the TID. With `refresh` the loaded body is kept.
    bool Create(const AppearInfo& info, bool refresh);
    // The row that places this NPC where it stands, or null.
    const NpcPositionRow* FindPlacement() const;
    void SetName(const std::string& name);
    // The name, or for the eyes of a game master the name with the ids.
    void RefreshPlateName();
    void SetNameColour(Color colour) override;
    void UpdateNameColor();
    void SetCamp(int camp);
    void SetQuestMark(uint8_t kind);
    uint8_t GetQuestMark() const { return m_byQuestMark; }
    bool IsInParty() const { return m_bInParty; }
    void SetInParty(bool inParty) { m_bInParty = inParty; }
    // Each is null while the character has none.
    CUISelectEntity* GetPlate() const { return m_pSelectEntity.get(); }
    CUISignBoard* GetSignBoard() const { return m_pSignBoard.get(); }
    CUIChatBoard* GetChatBoard() const { return m_pChatBoard.get(); }

    // As a mount or a pet model (HumanEntityPet.cpp)

    bool CreatePetModel(const AppearInfo& info, bool refresh);
    void SetCostumePart(const ItemInstance& item, int slot, int dye);
    void ResetCostumeParts();
    CHumanEntity* GetMount() const { return m_pMount.get(); }

    // Each frame (HumanEntityFrame.cpp, HumanEntityLabels.cpp)

    void Tick() override;
    void Render() override;
    virtual void PlaceLabels();
    void SetBlink(bool on);
    void ShowChatBoard(const std::string& text, int chatKind);

    // Facing and moving (HumanEntityMotion.cpp)

    void SetYaw(float yaw, bool immediate) override;
    float GetHeight() const override;
    float GetSeatHeight() const;
    bool SetMove(const TrackRecord& track) override { return TakeTrack(track); }
    // Sends the mover to a point at this distance from `from`, in any of the eight directions.
    bool MoveRandomly(const Vector3& from, float distance);
    CMoveController& Mover() const { return *m_pMoveController; }

    // Clips (HumanEntity.cpp)

    void PlayClip(const ClipEntry& entry) override;
    virtual bool IsAttackClip(int clip) const;
    int GetIdleClip() const override { return npc_clip::kIdle; }
    int GetStandClip() const override;
    int GetGestureClip() const override { return GetStandClip(); }
    int GetWalkClip() const override { return npc_clip::kWalk; }
    int GetRunClip() const override;
    int GetAttackClip() override;
    int GetHitClip() override { return m_bCriticalHit ? npc_clip::kCriticalHit : npc_clip::kHit; }
    int GetGuardClip() const override { return npc_clip::kGuard; }
    int GetFallClip() const override { return npc_clip::kFall; }
    int GetReadyClip() const override;
    int GetCriticalAttackClip() const override { return npc_clip::kSpecialAttack; }
    int GetSkillClip() const override { return npc_clip::kSpecialAttack; }

    // Fighting (HumanEntityCombat.cpp, HumanEntitySkill.cpp)

    virtual float GetAttackInterval() const;
    virtual int GetMissileID() const;
    // The step of an attack on everything around, which leaves no mark on its target.
    void SetHitHeight(float y);
    // Until the skill that follows has ended.
    void HoldAfterimage();
    void ShowDamage(int sid, int style) override;
    // The local player marks a skill from its hit until its cast.
    virtual void MarkId(int /*id*/) {}
    virtual void UnmarkId(int /*id*/) {}

    // Buffs and their effects (HumanEntityEffects.cpp)

    void SetBuffs(std::span<const BuffEntry> buffs) override;
    // The buff may have left m_buffs already, or be one of its elements.
    virtual void OnBuffRemoved(const BuffEntry& buff);
    // Held where it stands: rooted, stunned, frozen.
    bool HasBuffFlag() const;
    void StartStateFX(StateSlot slot);
    void StopStateFX(StateSlot slot);
    // Shows the effects of all that the character has, and ends the others.
    virtual void RefreshStateFX();
    // Somebody else in stealth is hidden, or a shade to a local player who sees through it.
    void ShowStealth();
    void StopAllStateFX() { StopStateFX(StateSlot::All); }
    // Null for a slot whose effect is not running.
    CJ8FXBundle* GetStateFX(StateSlot slot) const;
    void ShowEffectTexts(uint32_t flags);
    void ShowEffectText8(uint32_t flags);
    // The column of the weapon in the effect-link table; -1 for a weapon without effects.
    int GetWeaponFXCode() const;
    void StartWeaponFX(WeaponFXSlot slot);
    void StopWeaponFX(WeaponFXSlot slot);

    int m_iExtraHP = 0;  // these two only players have
    int m_iExtraMP = 0;
    int m_iLastAttackerSid = kNoSid;  // who has a claim on this player
    bool m_bInParty = false;          // the local player's
    bool m_bInMasterGroup = false;    // likewise
    int m_iAttackResultCode = 0;
    int m_iHitHeight = 0;
    int m_iAttackRepeat = kSingleAttack;
    int m_iAmmoItemId = 0;  // its row names a player's missile
    const SkillTableRow* m_pSkill = nullptr;
    OverheadLabel m_noteLabel{OverheadLabel::Style::Note};

protected:
    void OnBuffAdded(const BuffEntry& buff) override;
    void ProcessMotion() override;
    void StartMove(bool interrupt) override;
    void MoveUpdate() override;
    // `kind` is 0, 1 or 2 for a melee, a multiple or a ranged attack.
    virtual void StartAttack(bool ready, int kind);
    virtual void Die();
    virtual void TickDeath();
    virtual void TickKnockMove();

    // What the report of the running attack names. Nothing when it has been taken before.
    std::optional<uint8_t> TakeHitNumber();
    // May lift the destination onto a low step.
    bool CheckMoveBlocked(const Vector3& direction, Vector3& destination) const;

    void TakeZoneLight();
    // Makes plugs of the weapons in the NPC's equipment, and returns their rows.
    std::vector<const NpcItemRow*> HoldWeaponsOf(const NpcTableRow& npc);

    // Makes the plate, hidden, or brings the bar of an existing one up to date.
    void SetUpPlate();
    bool HasRunningLabel() const;
    // Draws the skill's name and the word of a hit's result, and moves the spot up past them.
    void PlaceFightLabels(ScreenSpot& spot);
    bool IsBalloonUp() const { return m_fChatBoardTime > 0; }
    void TickBalloon();
    // Does nothing unless the balloon is up.
    void PlaceBalloon(Point foot);
    // The plate, the board and the balloon.
    void HideOverheads();
    static void Hide(CJ8UIBase* window);
    // It is the target, and farther from the local player than characters are seen.
    bool IsTargetOutOfSight() const;

    // False while an effect would give an unseen character away.
    bool CanShowEffects() const;
    virtual bool MayShowStateFX(StateSlot slot) const;
    // The number that the table has for the slot, or a variant of it.
    virtual int ChooseStateEffect(StateSlot /*slot*/, int listed) const { return listed; }
    void SetStateFX(StateSlot slot, bool on);
    // Along the facing.
    CJ8FXBundle* StartEffect(int number, const Vector3& position) const;
    // Plays the effect, if there is one, faster when the attacks are.
    void PaceEffect(CJ8FXBundle* effect) const;
    // Nothing for an anchor that this body lacks.
    virtual std::optional<Vector3> GetStateAnchor(StateAnchor anchor) const;
    FXRef& StateFX(StateSlot slot) { return m_pStateFX.at(static_cast<size_t>(slot)); }

    std::unique_ptr<CMoveController> m_pMoveController;
    std::unique_ptr<CHumanEntity> m_pMount;
    UIPtr<CUISelectEntity> m_pSelectEntity;
    UIPtr<CUISignBoard> m_pSignBoard;  // an NPC's name, or a player's small shop title
    std::array<FXRef, kStateSlotCount> m_pStateFX;
    bool m_bSetUp = false;
    bool m_bStrikeDone = false;      // the hit of the running attack has its report, or what brings it
    bool m_bAfterimageHeld = false;  // a skill has switched the afterimage on
    float m_fSkillMoveSpeed = 0;     // of the dash that belongs to a skill

private:
    static constexpr Color kOwnSideNameColour = 0xFF8BDB7C;
    static constexpr Color kCreatureNameColour = 0xFF32C832;
    // This NPC is measured, and stops turning, only once it has been posed.
    static constexpr int kLateSetUpTid = 44009;

    // HumanEntitySetUp.cpp
    bool SetUpNpc(bool refresh);
    void SetUpSignBoard();
    void BuildNpcBody(const NpcTableRow& row);
    bool SetUpCreature(const AppearInfo& info, bool refresh);
    void SetUpMovement(const AppearInfo& info);
    void StartFirstAction(const AppearInfo& info, bool refresh);
    float ChooseYaw(int facing) const;

    // HumanEntityPet.cpp
    void BuildPetBody(const PetTableRow& row, int sid);

    // HumanEntityFrame.cpp
    void TickBlink();
    void TickActionState();
    void TickTimers();
    void TickHitShake();
    void RenderBody();
    void RenderQuestMark();

    // HumanEntityLabels.cpp
    void PlaceFighterPlate(ScreenSpot& spot);
    void PlaceSignBoard(ScreenSpot& spot);

    // HumanEntityMotion.cpp
    bool CanTurn() const;
    void TickChase();
    void Dash(const Vector3& from);
    void TickWaitMotion();
    void TickLeapOut();
    void TickLeapBack();

    // HumanEntityCombat.cpp
    float GetSeatOffset() const;
    void TickMeleeHit();
    void TickMultiHit();
    void TickShot();
    bool HasWeaponFor(ActionState blow) const;
    void LaunchProjectile(int targetSid);
    void FaceTarget(CLifeEntity& target);
    static bool IsStandingIdle(const CLifeEntity& character);
    void ShakeCameraFor(const CLifeEntity& target) const;
    bool IsReportDue(int motionEvent) const;

    // HumanEntitySkill.cpp
    bool StartSkill();
    bool StartSkillDash();
    bool StartSkillCast();
    void PlaySkillVoice() const;
    bool StartSkillAfterimage();
    void TickSkill();
    void OnSkillEvent();
    void FaceHeldSkill();
    // False when nothing flies.
    bool LaunchHeldSkill();
    bool LaunchChain(const Vector3& origin) const;
    void ApplySkillHits();
    void TurnSkillTarget(CLifeEntity& target) const;
    void LaunchSkillEntity(const SkillTableRow& skill, const CLifeEntity& target,
                           std::optional<uint8_t> hitNumber) const;
    void StartSkillEffect(int number, const Vector3& position, const Vector3& direction) const;

    // HumanEntityEffects.cpp
    void StartGlow();
    void StopGlow();
    Vector3 GetNpcGlowDirection() const;
    void ForgetPassingStateFX();
    void MoveStateFX();
    // Of an NPC that tells by a ring whether it is on the local player's side.
    void ShowSide();
    void ShowResultOf(uint32_t flags);

    DamageNumerals m_DamageTexts;
    std::unique_ptr<CJ8Billboard> m_pQuestMark;
    UIPtr<CUIChatBoard> m_pChatBoard;
    OverheadLabel m_skillLabel{OverheadLabel::Style::SkillName};
    OverheadLabel m_resultLabel{OverheadLabel::Style::Result};
    PlugStrike m_Strike{*this};
    FXRef m_pSideFX;
    int m_sideEffect = 0;
    int64_t m_blinkToggledAt = 0;  // milliseconds
    float m_fChatBoardTime = 0;
    float m_fCastHitTime = 0;  // above 0 while a held skill's weapon is on its way
    float m_fDeathTime = 0;
    uint8_t m_byQuestMark = 0;
    uint8_t m_bySignMode = 0;
    bool m_bRunPosture = false;  // it last ran or fought, and so stands ready
    bool m_bDying = false;
};
