#pragma once

#include "base/TimePoint.h"
#include "world/characters/BodyScale.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/PlayerOutfit.h"

class CMyPlayer;
enum class HouseMotion;
struct PlayerTableRow;

// Whether the local player runs with its light step, and how well.
enum class RunLevel
{
    None = 0,
    Low = 1,
    Middle = 2,
    High = 3,
};

// The character of a human player.
class CPlayer : public CHumanEntity
{
public:
    static constexpr int kNoPKState = 10000;
    static constexpr uint16_t kNoGame = 0xFFFF;

    CPlayer();
    ~CPlayer() override;

    using CLifeEntity::AsPlayer;
    CPlayer* AsPlayer() override { return this; }

    // ---- Set-up (PlayerSetUp.cpp)

    // Both fail without a class row or a name.
    bool ApplyAppearInfo(const PlayerAppearInfo& info, bool keepModel);
    bool ApplyCharacterInfo(const CharacterInfo& info, bool keepModel);
    // With `force` the own guild window redraws an emblem that it shows already.
    void SetMunpa(int guildId, bool force);
    void RequestMunpaMark() const;
    void SetPKState(int state, uint8_t titleClass);
    void SetAutoHunting(bool on);

    // ---- Shapes other than its own (PlayerForms.cpp)

    // Only the shape-shifting classes take a form. Its record may have yet to tell the class.
    void SetFormClass(int formClass, int newClass = 0);
    // Takes the form that the buffs give, with its equipment and clips, unless it has it already.
    void RefreshForm();
    // Gives it the body of its class or form, dressed anew, which goes on with what the old one was doing.
    void TakeBody();
    // The same, unless it has that body already.
    void ChangeBody();
    bool IsTransformed() const { return m_iTransformNpcId != 0; }
    void TransformToNpc(int npcId) override;
    void ReloadModel() override;

    // Each steps through what the customisation manager offers, shows the result and returns its name.
    std::string ChangeClass(int step);
    std::string ChangeHead(int step);
    std::string ChangeFace(int step);
    std::string ChangeScale(int step);
    void SetLook(int scaleStep, int32_t headId, int32_t faceId);

    void SetActiveWeaponSlot(int slot) override { m_iActiveWeaponSlot = slot; }

    void RefreshWeaponPose() { m_chr.SwitchPlugMounts(m_bCombatStance); }

    // ---- Size (PlayerScale.cpp)

    // Returns the factor, or 0 when nothing changed.
    float SetScaleStep(int8_t step);
    void RefreshScale();
    int8_t GetZoneScaleStep() const;
    void KeepNaturalScaleStep() { m_byNaturalScaleStep = m_byScaleStep; }
    // Shows the size that a fury state gives. The caller has stored it in m_iFuryState.
    void ApplySizeState(int code);
    bool IsEnlarged() const { return m_iFuryState > kLastPlainSizeState; }
    void SetBodySize(BodySize kind, uint8_t percent);

    // ---- Riding (PlayerRiding.cpp)

    // Mounts the pet that it wears, if that is one to ride.
    void RefreshPet();
    void MountPet(const AppearInfo& pet);
    void StartDismount();
    void Dismount(bool keepRiding);
    // What the local player's light step gives.
    static RunLevel GetLearnedRunLevel();
    void SetRunLevel(RunLevel level, bool running);
    void SetPosition(const Vector3& position) override;
    void SetLeaving(bool leaving) override;

    // ---- The stall and the carried object (PlayerShop.cpp)

    void SetShopState(ShopState state, const std::string& title);
    bool IsKeepingShop() const
    {
        return m_iShopState == ShopState::Selling || m_iShopState == ShopState::Preparing;
    }
    void ShowMarketStall(bool on);
    bool IsStallShown() const { return m_pStallChr != nullptr; }
    void CopyAlphaToStall();
    void ShowCarriedObject(bool on);
    bool IsCarrying() const { return m_bCarryShown; }

    // ---- Each frame (PlayerFrame.cpp, PlayerLabels.cpp, PlayerEffects.cpp)

    void Tick() override;
    void Render() override;
    void PlaceLabels() override;
    void RefreshStateFX() override;
    // The one that its level earns.
    void RefreshLevelAura();
    // NOLINTNEXTLINE(bugprone-parent-virtual-call): the parent's is a row of the NPC table
    float GetHeight() const override { return CModelEntity::GetHeight(); }

    // ---- Clips (PlayerClips.cpp). A player walks with GetRunClip and runs with GetPlayerRunClip.

    bool IsAttackClip(int clip) const override;
    int GetStandClip() const override;
    int GetGestureClip() const override;
    int GetRunClip() const override;
    int GetPlayerRunClip() const;
    int GetAttackClip() override;
    int GetHitClip() override;
    int GetDrawWeaponClip() const override;
    int GetSheatheWeaponClip() const override;
    int GetGuardClip() const override;
    int GetFallClip() const override;
    int GetReadyClip() const override;
    int GetCriticalAttackClip() const override;
    int GetSkillClip() const override;

    // ---- Motions (PlayerMotion.cpp)

    // Drops whatever it does.
    void StandStill();
    void PlayClip(const ClipEntry& entry) override;
    // A seat is taken once the player stands on the cell of the furniture.
    void DoHouseMotion(HouseMotion kind, int furnitureSid, float yaw);
    // On the game board, at a place in the world.
    void PlaceStone(const Vector3& place) const;
    // Sits or lies on it.
    bool RestsOn(const CLifeEntity& furniture) const;

    // ---- Falling (PlayerMovement.cpp)

    // One frame of it; true on landing.
    bool UpdateFall(Vector3& position);
    // Whether the ground is more than a step down all round.
    bool IsAboveGround(const Vector3& position, float height) const;

    // ---- Fighting

    int GetHitEffectColumn(size_t column) const override;
    // Which blow of the combination comes next.
    void SetAttackCombo(uint8_t blow);
    float GetAttackInterval() const override;
    int GetMissileID() const override;

    const PlayerTableRow* m_pClassRow = nullptr;
    PlayerInfo m_info;
    int m_iJob = 0;
    uint8_t m_byForm = 0;  // the class whose shape it has taken
    int m_iGMEffect = -1;  // 1: a visible game master shows its effect

    CPlayerOutfit m_outfit{*this};
    int m_iActiveWeaponSlot = 3;
    uint8_t m_byCostumeMask = 0;
    bool m_bShowsHat = true;   // otherwise the head shows its own look,
    bool m_bShowsMask = true;  // and the face
    int32_t m_iHeadId = 0;
    int32_t m_iFaceId = 0;

    int8_t m_byScaleStep = 0;
    int8_t m_byNaturalScaleStep = 0;  // before the zone, the rank and the size state change it
    int m_iFuryState = 0;
    BodySize m_bodySize = BodySize::Plain;
    uint8_t m_byBodyPercent = 0;

    int m_iMunpaId = kNoGuild;
    int m_iMunpaMarkVer = 0;
    uint8_t m_byFaction = 0;
    uint8_t m_byPlateMark = 0;
    int m_iPKState = kNoPKState;
    uint8_t m_byTitleClass = 0;  // whose titles the rank has

    ShopState m_iShopState = ShopState::None;
    std::string m_strShopTitle;
    bool m_bFineShop = false;      // the large title, and the fine stall
    uint16_t m_wGameId = kNoGame;  // of the board game that it plays
    uint8_t m_byBoardSide = 0;     // 1: with the second colour

    bool m_bMeditating = false;
    RunLevel m_runLevel = RunLevel::None;
    Vector3 m_vJumpTarget;  // where another player's light step ends
    bool m_bArrived = false;
    bool m_bFalling = false;
    bool m_bSwimming = false;

protected:
    void ProcessMotion() override;
    Motion GetRestingMotion() const override;
    void StartMove(bool interrupt) override;
    void MoveUpdate() override;
    void OnMotionChanged(Motion next) override;
    void StartAttack(bool ready, int kind) override;
    void Die() override;
    void TickKnockMove() override;
    bool MayShowStateFX(StateSlot slot) const override;
    int ChooseStateEffect(StateSlot slot, int listed) const override;
    std::optional<Vector3> GetStateAnchor(StateAnchor anchor) const override;
    // One step towards the action's point. True when it is refused.
    virtual bool FollowGround(Vector3& position);

    void EndMeditation();
    // Loads the model of the class row and dresses it.
    void RebuildBody();
    void StartRunTrail();
    // Of the local player, once it has mastered its light step.
    void StartArtAfterimage();

    uint8_t m_byAttackCombo = 0;
    bool m_bLanding = false;  // of a light step

private:
    static constexpr int kLastPlainSizeState = 200;

    bool IsAt(const CLifeEntity& furniture) const;

    struct PendingSeat
    {
        ActionType action = ActionType::Sit;
        int furnitureSid = kNoSid;
        float yaw = 0;
    };

    // PlayerSetUp.cpp
    // True when the model is still an NPC's.
    bool BeginSetUp();
    bool ChooseClassRow(int classCode);
    void LoadClassModel();
    void AllocEquipmentSlots();
    void CopyAppearInfo(const PlayerAppearInfo& info);
    void CopyCharacterInfo(const CharacterInfo& info);
    void ApplyGuild(const PlayerAppearInfo& info);
    void ApplyPlace(const PlayerAppearInfo& info);
    void StopRankEffects();

    // PlayerForms.cpp
    bool SwapModel(const std::string& fileName);
    void GoOnInNewBody();

    // PlayerScale.cpp
    void SetBaseScale(const Vector3& scale);
    Vector3 GetShownScale() const;
    void RefreshSizeFX();
    void SetNaturalScaleStep(int step);
    void ApplyNpcScale();
    void ScaleMount();

    // PlayerRiding.cpp
    void MountStart();
    void MountHold();
    void MountJump();
    void DismountJump();
    bool StartMountingJump(int clip);
    void PlayMountClip();
    void RenderMount();

    // PlayerShop.cpp
    CUISignBoard& GetShopTitle();
    void HideShopTitles();
    void PlaceStall();
    void TickCarriedObject();
    static void TickProp(CJ8Chr& prop);

    // PlayerFrame.cpp
    void TickPendingSeat();
    void TickIdleGesture();
    void UpdateIdleTime(Motion next);
    void RestartIdleTime();
    void RenderFigure();
    static bool IsInView(const CJ8Chr& model);

    // PlayerLabels.cpp
    void PlaceShopTitle(Point foot);
    void PlacePlate(ScreenSpot spot);
    void HideLabels();

    // PlayerEffects.cpp
    void RestartAtFeet(StateSlot slot, int effect);
    void PlaceStateEffects();
    void PlaceBodySizeEffect(CJ8FXBundle& effect) const;
    // False when there is none.
    bool TickMoveTrail();
    int GetTileValue() const;
    void TickWaterEffect();
    // Dust or ripples, as the ground is.
    CJ8FXBundle* StartGroundEffect() const;

    // PlayerMotion.cpp
    int OwnOrNpcClip(int own, int npc) const { return IsTransformed() ? npc : own; }
    void ProcessPastime();
    void StartMeditation();
    // False for a class without one.
    bool StartMeditationAura();
    void ProcessLeap();
    void StartLightStep();

    // PlayerMovement.cpp
    void FollowOwnMove(CMyPlayer& me);
    void SlowToWalk(CMyPlayer& me, const Vector3& heading);
    void Arrive();
    void TickFootsteps();
    // False when the water is refused.
    bool SetSwimming(bool swimming);
    void FlyLightStep(Vector3 position, const Vector3& target);
    void EndLightStep(Vector3 position);

    int m_modelClass = kNoClass;  // whose model is loaded

    Vector3 m_vBaseScale{1, 1, 1};  // what a body size is a percentage of
    Vector3 m_vMountBaseScale{1, 1, 1};
    bool m_bSizeStateShown = false;
    std::optional<int> m_iPKFxPlug;

    std::unique_ptr<CJ8Chr> m_pStallChr;
    bool m_bFineStall = false;
    std::unique_ptr<CJ8Chr> m_pCarryChr;
    bool m_bCarryShown = false;
    UIPtr<CUISignBoard> m_pShopTitleDouble;

    std::optional<PendingSeat> m_pendingSeat;
    std::optional<TimePoint> m_fIdleSince;
    int m_iIdleDelay = 0;  // seconds to the next gesture
    FXRef m_hGroundFx;
};
