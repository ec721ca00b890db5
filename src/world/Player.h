/*
 * Describes a player's character: its equipment, riding, shop, clips and fighting, on top of what
 * CHumanEntity provides. Much of it overrides virtual methods of the base classes, so code that
 * holds only a CLifeEntity gets the player's behaviour. The state lies in public fields, which
 * other code reads directly, as the harmony grade does with m_iJob.
 */
#pragma once

#include "world/HumanEntity.h"

// Only a pointer to the row is kept here, so the declaration is enough.
struct PlayerTableRow;

// The character of a human player.
class CPlayer : public CHumanEntity
{
public:
    static constexpr int kNoPKState = 10000;
    // The highest value of the type, so it cannot serve as a real mark.
    static constexpr uint16_t kNoMark = 0xFFFF;

    CPlayer();
    ~CPlayer() override;

    using CLifeEntity::AsPlayer;
    // Declaring this override would hide the base's other overloads of the name, which is why the
    // using line stands before it.
    CPlayer* AsPlayer() override { return this; }

    // Set-up. Both fail without a class row or a name.

    bool ApplyAppearInfo(const PlayerAppearInfo& info, bool keepModel);
    bool ApplyCharacterInfo(const CharacterInfo& info, bool keepModel);
    void SetMunpa(int guildId, bool flag);
    void SetPKState(int state, uint8_t side);
    void SetAutoHunting(bool on);
    void SetFormClass(int formClass, int classForTest = 0);
    void TransformToNpc(int npcId) override;
    void ReloadModel() override;
    virtual void ResetFormModel();

    // Equipment

    void SetActiveWeaponSlot(int slot) override { m_iActiveWeaponSlot = slot; }
    void SetEquipPart(const ItemInstance& item, int slot, int level, bool deferred);
    void ResetEquipPart(int slot);
    void RefreshWeaponPose();

    // Riding

    void RefreshPet();
    void StartDismount();
    void Dismount(bool keepRiding);
    void SetPosition(const Vector3& position) override;
    void SetLeaving(bool leaving) override;

    // Personal shop

    void SetShopState(ShopState state, const std::string& title);
    // A shop that is still being prepared counts too.
    bool IsKeepingShop() const
    {
        return m_shopState == ShopState::Selling || m_shopState == ShopState::Preparing;
    }
    void CopyAlphaToStall();

    // Each frame

    void Tick() override;
    void Render() override;
    void PlaceLabels() override;
    void StartStateFX(StateSlot slot) override;
    // The qualified call goes straight to CModelEntity's version, whatever a class in between may
    // override.
    float GetHeight() const override { return CModelEntity::GetHeight(); }

    // Clips. A player walks with GetRunClip and runs with GetPlayerRunClip.

    void PlayClip(const ClipEntry& entry) override;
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

    // Fighting

    int GetHitEffectColumn(size_t column) const override;
    float GetAttackInterval() const override;
    int GetMissileID() const override;

    // Null at first, so check it before reading the row.
    const PlayerTableRow* m_pClassRow = nullptr;
    PlayerInfo m_info;
    uint8_t m_byForm = 0;  // the class whose shape it has taken
    // Used as an index when the party's groups are counted, where only 0 to 255 count.
    int m_iJob = 0;        // the group value of item and technique requirements
    int m_iActiveWeaponSlot = 3;
    int m_iMunpaId = kNoGuild;
    uint8_t m_byGuildGrade = 0;  // the faction
    // A fresh player holds kNoPKState and not 0, so compare with the constant.
    int m_iPKState = kNoPKState;
    uint8_t m_byPKSide = 0;
    bool m_bActionLoop = false;  // meditating
    ShopState m_shopState = ShopState::None;
    bool m_bShopEffect = false;
    // Equals the key of the StallRecord whose effects stand around this player's stall or game
    // board.
    uint16_t m_wMarkId = kNoMark;
    bool m_bAutoHunting = false;

protected:
    void ProcessMotion() override;
    void StartMove(bool interrupt) override;
    void MoveUpdate() override;
    void OnMotionChanged(Motion next) override;
    void StartAttack(bool ready, int kind) override;
    void Die() override;
    void TickDeath() override;
    void TickKnockMove() override;
    // True when the step is refused.
    virtual bool FollowGround(Vector3& position);
};
