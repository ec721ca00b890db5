#pragma once

#include "ui/UIPtr.h"
#include "world/characters/Appearance.h"
#include "world/characters/LifeEntity.h"
#include "world/characters/NpcClips.h"

class CMoveController;
class CUISelectEntity;
struct PetTableRow;

// What pets and companions share: each belongs to a player, and has a row of the pet table.
class CCreature : public CLifeEntity
{
public:
    ~CCreature() override;

    // Takes an appear record and the row of its TID. With `refresh` the body stays.
    virtual void Apply(const AppearInfo& info, const PetTableRow& row, bool refresh);
    void Tick() override;
    void Render() override;

    int GetOwnerSID() const { return OwnerOfCreature(m_iSID); }
    // Null while the owner is out of view.
    CPlayer* FindOwner() const;
    bool IsCorpse() const { return m_lifeState == LifeState::Dead; }
    // Null for a creature without one.
    CUISelectEntity* GetPlate() const { return m_pPlate.get(); }
    void SetNameColour(Color colour) override;

    int GetIdleClip() const override { return npc_clip::kIdle; }
    int GetStandClip() const override { return npc_clip::kStand; }
    int GetGestureClip() const override { return npc_clip::kStand; }
    int GetWalkClip() const override { return npc_clip::kWalk; }
    int GetRunClip() const override { return npc_clip::kRun; }
    int GetGuardClip() const override { return npc_clip::kGuard; }
    int GetFallClip() const override { return npc_clip::kFall; }
    int GetReadyClip() const override { return GetSkillClip(); }
    int GetCriticalAttackClip() const override { return npc_clip::kSpecialAttack; }
    int GetSkillClip() const override { return npc_clip::kSpecialAttack; }

    bool m_bShown = true;  // drawn, and taking the mouse
    std::array<FXRef, kStateSlotCount> m_aStateFX;

protected:
    static constexpr Color kNameColour = 0xFF32C832;

    explicit CCreature(EntityKind kind);

    void ProcessMotion() override;
    void StartMove(bool interrupt) override;
    virtual void Die();
    // What goes over the head of a creature that has been drawn.
    virtual void DrawOverheads() {}

    // The steps of Apply for a creature that has a body and a plate.

    void BuildBody();
    void TakeZoneLight();
    void MakePlate();
    // The record's name is "owner|creature". Takes the second for its own, and gives the first.
    std::string TakeName(std::string_view both);
    // For the eyes of a game master, with the ids.
    std::string GetPlateName() const;
    static bool IsUnderWay(const AppearInfo& info);
    // Faces as reported, and greets an owner who is there.
    void StartStanding(int16_t facing);

    // At once, past the queues.
    void StartClip(int clip);
    void HidePlate();
    // Over the point of the screen, with the bars of the select mark.
    void ShowPlateAt(Point foot, Color nameColour);

    const PetTableRow* m_pPetRow = nullptr;
    UIPtr<CUISelectEntity> m_pPlate;
    std::unique_ptr<CMoveController> m_pMover;  // a basic pet has none

private:
    void StopStateEffects(StateSlot first);
    void TickStateEffects();
};
