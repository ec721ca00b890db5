#pragma once

#include "world/OwnPet.h"
#include "world/creatures/Creature.h"

struct ItemInstance;
struct ItemTableRow;
struct ModelPair;
struct NpcTableRow;
struct PlayerTableRow;

enum class PetForm : uint8_t
{
    Own = 0,
    Human = 1,  // the body of a player's class
    Npc = 2,
};

// A creature in one of a player's pet slots: its shapes, and the clips of each.
class CPet : public CCreature
{
public:
    CPet() : CCreature(EntityKind::Pet) {}

    // Orders and events that only a fighter heeds

    PetMode GetMode() const { return m_nMode; }
    virtual void SetMode(PetMode /*mode*/) {}
    virtual void SetCombatFlag(bool /*on*/) {}
    virtual void AddThreat(int /*sid*/, int /*amount*/) {}
    virtual void ForgetTarget(int /*sid*/) {}
    // Shows the guild's line, or for kNoGuild the faction's.
    virtual void SetPlateInfo(const std::string& /*name*/, uint8_t /*faction*/, int /*guildId*/) {}

    // Looks (PetLooks.cpp)

    bool HasOwnForm() const { return m_byForm == PetForm::Own; }
    void SetCostumePart(const ItemInstance& item, int slot, int level);
    void ResetCostumeParts();
    void TransformToNpc(int npcId) override;
    // Back from the NPC's shape.
    void ReloadModel() override;
    // Its caller has set m_byForm, as it has for an NPC's shape that is to count as one.
    void SetHumanForm(const PlayerAppearInfo& info);
    // `slot` is of a player's equipment. Without an item the class's own parts show.
    void SetHumanPart(const ItemInstance* item, int slot, int level);
    // Gives the factor; 0 when the form has no model.
    float SetScaleStep(int8_t step);

    // Clips

    int GetStandClip() const override;
    int GetGestureClip() const override;
    int GetWalkClip() const override;
    int GetRunClip() const override;
    int GetAttackClip() override;
    int GetHitClip() override;
    int GetGuardClip() const override;
    int GetFallClip() const override;
    int GetCriticalAttackClip() const override;
    int GetSkillClip() const override;

    PetForm m_byForm = PetForm::Own;
    // Only a pet in a player's or an NPC's shape has them.
    std::optional<std::array<uint16_t, 3>> m_shareBars;
    int m_nProjectileNpc = 0;  // its row names the missile of a ranged attack

protected:
    static constexpr int kAttackClipCount = 3;

    bool IsHuman() const { return m_byForm == PetForm::Human; }
    // The bonus of its owner's rank comes on top of what the zone leaves of its size.
    void GrowBy(int steps);

    PetMode m_nMode = PetMode::Defend;

private:
    bool SwapModel(const std::string& fileName);
    void RestartStanding();
    void PlaceHumanForm(const PlayerAppearInfo& info);
    const ModelPair* ChooseHumanPair(const ItemTableRow& item, int part) const;
    void ShowHumanWeapon(const ItemTableRow& item, int level);

    const PlayerTableRow* m_pHumanRow = nullptr;
    const NpcTableRow* m_pNpcRow = nullptr;
    int m_weaponSlot = 0;
    int8_t m_byScaleStep = 0;
    int8_t m_zoneScaleStep = 0;
};
