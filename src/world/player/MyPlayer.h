#pragma once

#include "base/TimePoint.h"
#include "world/characters/Player.h"
#include "world/items/ItemInstance.h"
#include "world/items/ItemSlots.h"
#include "world/movement/GridCell.h"
#include "world/movement/MoveRecord.h"
#include "world/player/AttackSync.h"
#include "world/player/AutoMove.h"
#include "world/player/Casting.h"
#include "world/player/ClassChange.h"
#include "world/player/Duel.h"
#include "world/player/Fury.h"
#include "world/player/Interaction.h"
#include "world/player/MyStatus.h"
#include "world/player/OwnAttack.h"
#include "world/player/OwnMove.h"
#include "world/player/SkillInHand.h"
#include "world/player/SkillLocks.h"
#include "world/player/StateLights.h"
#include "world/player/WaitingClick.h"

#include <set>

class CHouseEntity;
struct ItemTableRow;
struct SkillTableRow;

// The character of the person at the keyboard, and all that the client knows only of its own.
class CMyPlayer : public CPlayer
{
public:
    CMyPlayer();
    ~CMyPlayer() override;

    // ---- Set-up and small services (MyPlayer.cpp)

    bool ApplyOwnCharacterInfo(const CharacterInfo& info);
    int GetZoneId() const { return m_info.zoneId; }
    void SetWeaponPartsStyle(uint8_t costumeMask);
    void OnHudHidden(bool hidden);
    void SetPetSlotFlag(size_t index, bool on);

    // Asks for the ground item that the current action names.
    void RequestPickUp();
    void MarkPickUpSent();
    void StartSkillFromItem(int skillId);

    // ---- Each frame (MyPlayerFrame.cpp)

    void Tick() override;
    void Render() override;

    // ---- What the body is doing (MyPlayerMotion.cpp)

    bool GivesWayTo(ActionType type) const override;
    bool IsBusy() const { return IsOnTheMove(); }
    // To where a light step takes off.
    bool IsRunningUp() const { return m_actionState == ActionState::Jumping; }
    // Walking up to something, to attack, use or cast at it.
    bool IsInSpecialAction() const;
    // At something that it finishes first. What the player orders meanwhile waits.
    bool IsMotionLocked() const;
    // On a light step, and yet to land.
    bool IsLeaping() const;
    // For a blow, a skill or a cast. What is ordered meanwhile follows it.
    bool AwaitsAnswer() const;
    // Uses up m_skillInHand.needsOtherWeapon.
    bool HasPendingAction();
    bool IsReadyForCommand() const;
    bool IsUsingSkill() const;
    void UpdateMotion() override;
    void SetCombatStance(bool on, bool silent) override;
    void MarkId(int id) override;
    void UnmarkId(int id) override;
    size_t GetMarkedCount() const { return m_setMarked.size(); }

    // ---- A new start (MyPlayerReset.cpp). What ends a life, a place or a zone goes through one of these.

    // It stands, and nothing goes on that was begun before.
    void ResetToStand();
    // The server that waits for the report of the blow or skill under way is being left, or has cleared the
    // place.
    void ForgetStrike() { m_bStrikeDone = true; }
    // The player falls, and whatever it was asked or was doing is dropped.
    void ForcedStop();
    // Nothing happens to one who lives.
    void Revive();

    // ---- Moving (MyPlayerMovement.cpp)

    bool SetMove(const TrackRecord& track) override;
    bool SetMoveTarget(const MoveRecord& record);
    // Also pulls the record's end back from an obstacle.
    bool MoveWithSlide(MoveRecord& record);
    void StopMoveHere();
    // The same, and the server hears of it. But for a leap: it would end in the river.
    void BreakOffMove();
    // The same. If it is to go on, what the player is moving for waits until the body is free again.
    void InterruptMove(bool isToGoOn);
    void Teleport(const Vector3& position);
    // While a return or a warp by item is under way.
    bool IsMovementHeld() const { return m_bReturning || m_travel; }
    void EndTravel();

    // A walk that is under way goes on at the new speed.
    void SetSpeeds(float walk, float run);
    // The speed of the present move mode, and a track at that speed from where the mover is now.
    float GetModeSpeed() const;
    TrackRecord TrackTo(const Vector3& end, MovePurpose purpose) const;
    // Sends the move request, and notes when.
    void ReportMove(MoveReport report = MoveReport::GoOn);
    // Starts the move, reports it and sets the body walking. False when there is no way.
    bool StartWalk(const Vector3& point, MovePurpose purpose);
    // To somewhere within `spread` of the point.
    void WalkToward(const Vector3& point, int spread);
    // Turns anywhere, and moves the point along to lie ahead.
    void FaceRandomly(Vector3& point);
    bool CanStandAt(const Vector3& point, float height) const;
    // True when the player has come into another 32-unit cell.
    bool UpdateGridCell();
    void CheckAreaRequest();
    // False when it has been asked for already on this visit.
    bool RequestArea(uint16_t area);
    void JumpToStoredPoint();

    // ---- Going where it is told to (MyPlayerWalk.cpp)

    // Tells the player why not.
    bool CanMoveTo(const Vector3& point) const;
    // In the present move mode.
    void WalkTo(Vector3 point);
    // The same, but it drops what it was doing.
    void SetOff(const Vector3& point);
    // False when it is there already or cannot go.
    bool MoveToPoint(const Vector3& point);

    // ---- How it moves and attacks (MyPlayerPace.cpp). A forced switch is made even while it is on the move.

    void ToggleRun(bool forced);
    void ToggleLightStep(bool forced);
    // Between single and repeated attacks.
    void ToggleAttackRepeat();
    // Draws the weapon or sheathes it.
    void ToggleStance();
    void ApplyZoneMoveRule();

    // ---- Attacking and approaching (MyPlayerAttack.cpp)

    // A skill that moves its caster pulls `point` in to the edge of its range.
    RangeResult CheckRange(RangeKind kind, Vector3& point, const CLifeEntity* target,
                           Vector3* approach = nullptr) const;
    RangeResult CheckRange(RangeKind kind, const CLifeEntity& target, Vector3* approach = nullptr) const;
    // Moves a destination that is out of the target's range by one cell, if that brings it in.
    bool AdjustApproachPoint(const Vector3& target, Vector3& destination, float range) const;
    // StartWalk, unless the player is on its way there already, and for that. False when there is no way.
    bool Approach(const Vector3& point, MovePurpose purpose);
    // To the point from which the target is in range or, where that is walled in, up to the target itself.
    bool ApproachTarget(const Vector3& point, const Vector3& target, MovePurpose purpose);
    bool IsOnCellCentre() const;
    // Whoever can't get to the centre of its cell strikes and casts from where it is.
    bool IsInPlaceToAct() const { return IsOnCellCentre() || HasBuffFlag() || GetModeSpeed() <= 0; }
    AttackResult AttackTarget();
    void AutoAttackOrReturn();
    // For all but a skill, which needs more of m_click.
    void SetClickCommand(ClickCommand command, const std::optional<Vector3>& goal = {});
    void ExecuteClickCommand();

    // ---- Using what lies or stands in the world (MyPlayerInteraction.cpp)

    void SetInteractTarget(InteractKind kind, int targetSid, const Vector3& position, int objectType);
    void Interact();

    // ---- Skills (MyPlayerSkills.cpp)

    static float SkillRange(const SkillTableRow* row, const std::vector<BuffEntry>& buffs, int level);
    // At the selected target, now or as soon as the body is free.
    SkillResult UseSkill(int skillId);
    // A skill waits for its point on the ground.
    bool IsAiming() const { return m_skillInHand.aimedId != 0; }
    void StopAiming();
    // At that spot, now or as soon as the body is free. This ends the aiming.
    void UseAimedSkill(const Vector3& spot);
    SkillResult ExecuteSkill(int skillId, const Vector3* aim, int targetSid, bool automatic);

    // ---- Items (MyPlayerItems.cpp). Unknown slots and item ids are ignored. Windows follow by g_ItemHooks.

    // Null for an empty slot.
    const ItemInstance* GetInvenItem(int slot) const;
    const ItemInstance* GetStorageItem(int slot) const;
    // A cleared record without a pet.
    ItemInstance GetPetItem() const;
    // There is no pet, or it has no health left.
    bool IsPetItemIdle() const;
    // Nothing happens when the slot is taken.
    void AddInvenItem(const ItemInstance& item);
    // Makes the item's slot hold what the record says. Returns by how much its count has grown.
    int UpdateInvenItem(ItemInstance item);
    // After a use, which opens the window of an item that has one.
    void SetInvenItemCount(const ItemInstance& item);
    void SetInvenItemTime(int slot, int32_t remaining);
    void SetInvenItemState(int slot, ItemState state);
    void DeleteInvenItem(int slot);
    // Into an empty slot.
    void MoveInvenItem(int from, int to);
    void SwapInvenItems(const ItemSwap& swap);
    void AddStorageItem(const ItemInstance& item);
    void DeleteStorageItem(int slot);
    void FollowPetSlot(int slot);
    void RecalcPetEquipBonus();
    // In what its slots hold, if the player is on one.
    void DressMount();
    // For what nobody does in the saddle, however far the player is with getting on. The server's answer has
    // it get off.
    void PutMountAway();
    // Slot -1 stands for the row's own position.
    bool CanUseItem(const ItemTableRow* row, int slot) const;

    // ---- Status effects (MyPlayerBuffs.cpp)

    // As the server has told it. One whose time is negative ends.
    void UpdateBuff(const BuffEntry& buff);
    void RemoveBuff(int32_t buffId);
    void ShowStatusChange(int32_t buffId, int32_t seconds);
    // Protection does not work where players fight each other: it waits until the player has left.
    void SuspendOrResumeProtection();

    // The character
    int64_t m_llMoney = 0;
    bool m_bSecondTabOpen = false;  // of the bag
    std::array<int32_t, 6> m_attributeBonuses{};
    float m_armourPercent = 0;
    MyStatus m_status;
    SkillDamageFactors m_skillDamage;
    float m_fSkillAreaBonus = 0;  // widens the skills that are aimed at the ground
    int m_iGuildPosition = 0;
    bool m_bGM = false;
    bool m_bSeesHidden = false;
    bool m_bAimsAtHidden = false;

    bool m_bPKMode = false;

    // What it is doing, by subject
    OwnMove m_move;
    StateLights m_stateLights;
    CAutoMove m_autoMove{*this};
    WaitingClick m_click;
    CAttackSync m_AttackSync;
    OwnAttack m_attack;
    SkillInHand m_skillInHand;
    SkillLocks m_skillLocks;
    CCasting m_casting{*this};
    Interaction m_interaction;
    Duel m_duel;
    Fury m_fury{*this};
    CClassChange m_classChange{*this};

    int m_iFollowSid = kNoSid;
    GridCell m_regionCell;
    bool m_bReturning = false;     // by the server's word. This and the next hold the player in place
    Pending m_travel{10};          // asked for with an item
    uint16_t m_requestedArea = 0;  // of the tile that the server has been told of, while the player is there
    std::optional<float> m_pendingYaw;
    bool m_bDropsFarTargets = false;

    // Kept for packets and windows
    uint8_t m_byBFOption = 33;
    int32_t m_iLastSkillSuffered = -1;  // the packet of its death does not name the cause
    uint8_t m_byExitMode = 0;           // 2 and 3: leaving does not wait for the server to hang up
    std::optional<BuffEntry> m_suspendedProtection;  // while in a zone where it does not work
    int m_iMixGameValue = 0;
    bool m_wonExperience = false;  // in the mixing game, and yet to come
    int m_iRevivalMenu = 0;        // 0 while the player lives

protected:
    void OnBuffAdded(const BuffEntry& buff) override;
    void OnBuffRemoved(const BuffEntry& buff) override;
    void ProcessMotion() override;
    void StartMove(bool interrupt) override;
    void OnMotionChanged(Motion next) override;
    void StartAttack(bool ready, int kind) override;
    void Die() override;
    bool FollowGround(Vector3& position) override;

private:
    friend CCasting;
    friend CClassChange;

    // MyPlayerFrame.cpp
    // False when the selected target is gone, which ends the frame's work.
    bool TickOrders();
    // Whoever keeps a stall or trades would walk off and leave it.
    bool IsTiedToPlace() const;
    void TickApproach();
    bool KeepTarget();
    void CarryMount();
    void TickAutoAttack();

    // MyPlayerBuffs.cpp
    BuffEntry* FindOwnBuff(int32_t buffId);
    static void TimeBuff(BuffEntry& buff, int32_t seconds);

    // MyPlayerMotion.cpp
    // What it was walking up for has been done or given up, or makes way for another order.
    bool IsErrandOver() const;
    void FallBackToStanding();
    // Drops what is queued and stands.
    void GoIdle();
    void GiveAction(const Action& action);
    void EndAutoAttack();
    void GiveUpAttack();

    // MyPlayerReset.cpp
    void DropOrders();
    void StandUpFromMeditation();

    // MyPlayerMovement.cpp
    TrackRecord TrackInPlace() const;
    void TickJump();

    // MyPlayerWalk.cpp
    void WalkStraightTo(const Vector3& point, bool inNewMode);
    // From where it is now.
    MoveRecord RecordTo(MoveKind kind, const Vector3& point, float speed) const;
    // False when a walk is left: to `point`, where the light step takes off.
    bool TryLightStep(Vector3& point);
    void Leap(MoveRecord record, MovePurpose purpose, int32_t refusal);

    // MyPlayerPace.cpp
    void RunAfterLightStep(bool forced);
    void EnterLightStep();
    void FallBackToWalk(StateButton out);
    // Lights one of the two buttons for moving.
    void LightPace(StateButton lit);

    // MyPlayerAttack.cpp
    std::optional<float> GetRange(RangeKind kind, const CLifeEntity* target) const;
    // By a buff.
    bool IsHeldFast() const { return HasBuff(BuffKind::Rooted) || HasBuff(BuffKind::Stunned); }
    bool MayAttackNow();
    AttackResult Strike(CLifeEntity& target);
    // True when the command is to stay.
    bool RunClickedSkill();
    void RunClickedWalk();
    void TickFaceTarget();
    void TickAttackApproach();
    // Tells the server of the target first, while the input asks for that.
    static void ReportTarget(int sid);

    // MyPlayerInteraction.cpp
    void ReachForGroundObject();
    void TalkTo(const CLifeEntity& partner);
    void UseHouse(const CHouseEntity& house) const;
    void TickInteractApproach();
    // What it was walking up to has gone.
    void AbandonApproach();

    // MyPlayerSkills.cpp
    void AimAtGround(const SkillTableRow& skill);
    // The steps of ExecuteSkill. One that refuses tells the player why.
    bool IsTooBusyForSkill() const;
    bool IsFreeToUseSkills() const;
    bool MeetsSkillRequirements();
    bool MeetsTechniqueRequirements();
    bool ChooseSkillTarget(bool automatic);
    bool MayUseSkillOn(const CLifeEntity& target) const;
    // Nothing when there is a point to aim at.
    std::optional<SkillResult> AimSkillAt(const CLifeEntity& target);
    SkillResult ApproachOrSendSkill(const CLifeEntity& target, bool automatic);
    std::optional<SkillResult> CastFirst(const CLifeEntity& target);
    SkillResult StepToCellCentre();
    // For the skill in hand.
    bool WalkUpToCast(const Vector3& point, const Vector3& target);
    void EndErrandFor(const SkillTableRow& skill);
    SkillResult RequestCast();
    SkillResult SendSkillOnSelf();
    SkillResult SendSkillOn(const CLifeEntity& target);
    void TickSkillApproach();

    // MyPlayerItems.cpp
    void Overwrite(ItemInstance& own, const ItemInstance& item);
    void TakeOff(int slot);
    void ExchangeSlots(int from, int to);
    void Lose(ItemInstance& own);

    // A record without an item id is an empty slot.
    std::array<ItemInstance, item_slot::kCount> m_invenItems;
    std::array<ItemInstance, item_slot::kStorage.Count()> m_storageItems;

    std::set<int> m_setMarked;  // the area skills that have hit and are yet to be cast
    int m_idleFallbacks = 0;    // frames for which the pose of the last attack has been held
    bool m_bOnObject = false;
};

inline CMyPlayer* g_pMyPlayer = nullptr;
