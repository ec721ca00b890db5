/*
 * Makes, finds, removes and draws the pets in view, and turns attacks on the local player's side
 * into threat for its pets. Owner and slot are worked out from the SID, so there is no separate
 * list of own pets; until m_nOwnerSID holds a player's SID, the slot lookups find nothing. The
 * constructor publishes the manager as g_pPetMgr and the destructor clears it again.
 */
#include "world/creatures/PetMgr.h"

#include "base/CodeSet.h"
#include "data/TableMgr.h"
#include "settings/OptionMgr.h"
#include "world/Party.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/BasicPet.h"
#include "world/creatures/FighterPetEx.h"
#include "world/player/Relations.h"

namespace
{
// A player's further pets are only half there.
constexpr float kGhostAlpha = 0.5f;
constexpr ColorF kGhostTint{0, 0, 1, 1};

bool IsGhostFadingIn(const CCreature& pet)
{
    // The bound is the first SID after the first slot's block, so pets from the second slot on are
    // ghosts.
    return pet.GetSID() >= kFirstPetSid + kPlayerSidCount && pet.GetFadeState() == FadeState::FadingIn;
}

void ShowAsGhost(CCreature& pet)
{
    pet.SetAlpha(kGhostAlpha);
    pet.Model().SetDiffuse(kGhostTint);
}

void Provoke(CPet& pet, int attackerSid)
{
    // The threat is the gap between the shown and the current HP: 500 shown against 420 left gives
    // 80. Pets set to assist or follow are not provoked.
    if (!pet.IsDyingOrDead() && !IsOneOf(pet.GetMode(), PetMode::Assist, PetMode::Follow))
        pet.AddThreat(attackerSid, ToInt(static_cast<double>(pet.m_iShownHP) - pet.GetHP()));
}
}  // namespace

CPetMgr::CPetMgr()
{
    g_pPetMgr = this;
}

CPetMgr::~CPetMgr()
{
    g_pPetMgr = nullptr;
}

std::unique_ptr<CCreature> CPetMgr::Make(int sid, const PetTableRow& row) const
{
    if (!IsPetSid(sid))
        return nullptr;

    switch (row.petType)
    {
    case PetType::Basic: return std::make_unique<CBasicPet>();
    case PetType::Fighter: return std::make_unique<CFighterPet>();
    case PetType::FighterEx: return std::make_unique<CFighterPetEx>();
    default: return nullptr;
    }
}

// Looking up

CPet* CPetMgr::Find(int sid) const
{
    // The cast relies on Make, which builds only kinds of CPet.
    return static_cast<CPet*>(FindCreature(sid));
}

void CPetMgr::ForEach(const std::function<void(CPet&)>& visit) const
{
    for (const auto& [sid, pet] : m_creatures)
        visit(static_cast<CPet&>(*pet));
}

void CPetMgr::CollectInRange(const Vector3& centre, float radius, std::set<int>& sids) const
{
    for (const auto& [sid, pet] : m_creatures)
    {
        if (SlotOf(sid) == kNotOwn && pet->GetPosition().Distance(centre) <= radius)
            sids.insert(sid);
    }
}

void CPetMgr::CollectInCone(const Vector3& direction, const Vector3& origin, float radius,
                            std::set<int>& sids) const
{
    for (const auto& [sid, pet] : m_creatures)
    {
        if (SlotOf(sid) == kNotOwn && IsInCone(pet->GetPosition(), direction, origin, radius))
            sids.insert(sid);
    }
}

// The local player's pets

int CPetMgr::SlotOf(int sid) const
{
    // The division counts from one: with 2500 SIDs to a slot, owner 7 has its first pet at 2507,
    // which gives 1, and its second at 5007, which gives 2.
    return IsPetSid(sid) && OwnerOfCreature(sid) == m_nOwnerSID ? sid / kPlayerSidCount : kNotOwn;
}

CPet* CPetMgr::FindBySlot(int slot) const
{
    if (slot < 0 || slot >= kSlotCount || !IsPlayerSid(m_nOwnerSID))
        return nullptr;
    return Find(kFirstPetSid + slot * kPlayerSidCount + m_nOwnerSID);
}

int CPetMgr::CountOwnPets() const
{
    int count = 0;
    for (int slot = 0; slot < kSlotCount; ++slot)
        count += FindBySlot(slot) != nullptr;
    return count;
}

void CPetMgr::DeleteOwnPet(int sid)
{
    if (SlotOf(sid) != kNotOwn)
        m_creatures.erase(sid);
}

// The slot counts from zero as in FindBySlot, so 1 keeps the first pet and 0 removes them all.
void CPetMgr::DeleteOwnPetsFrom(int firstSlot)
{
    for (int slot = firstSlot; slot < kSlotCount; ++slot)
    {
        if (const CPet* pet = FindBySlot(slot))
            DeleteOwnPet(pet->GetSID());
    }
}

void CPetMgr::OnAttacked(int attackerSid, int targetSid)
{
    // Pets do not fight each other, and a friend's healing is reported as any other hit.
    if (IsPetSid(attackerSid) || ClassifyTarget(attackerSid, TargetType::Enemy) != TargetVerdict::Allowed)
        return;

    if (targetSid == m_nOwnerSID)
    {
        // Ends at the first empty slot. With all six filled, FindBySlot(6) gives null and ends it
        // too.
        for (int slot = 0; CPet* pet = FindBySlot(slot); ++slot)
            Provoke(*pet, attackerSid);
    }
    else if (CPet* pet = SlotOf(targetSid) != kNotOwn ? Find(targetSid) : nullptr)
    {
        Provoke(*pet, attackerSid);
    }
}

// Acting on one pet

bool CPetMgr::SetAction(int sid, const Action& action)
{
    CPet* pet = Find(sid);
    if (!pet || !pet->IsLifeNormal())
        return false;

    pet->SetAction(action);
    pet->UpdateMotion();
    return true;
}

bool CPetMgr::ReactToHit(int attackerSid, int struckSid)
{
    const CPet* pet = Find(struckSid);
    if (!pet)
        return false;

    const bool guarded = pet->GetHitResult(attackerSid) != 0;
    // A pet on the move keeps its motion, and SetAction refuses one that is not alive; the result
    // below is the same either way.
    if (!pet->IsOnTheMove())
        SetAction(struckSid, {guarded ? ActionType::Guard : ActionType::Hit});
    return !guarded;
}

// Each frame

void CPetMgr::StepFade(CCreature& pet) const
{
    // Asked before the step, which may itself end the fading in.
    const bool wasFadingIn = IsGhostFadingIn(pet);
    pet.StepFade();
    // A ghost stops at half alpha: once a step reaches 0.5 or more, it is set to exactly 0.5 and
    // marked as shown, so that it does not go on to full.
    if (wasFadingIn && pet.GetAlpha() >= kGhostAlpha)
    {
        ShowAsGhost(pet);
        pet.SetFadeState(FadeState::Shown);
    }
}

void CPetMgr::Draw(CCreature& pet) const
{
    // With shadows on, a ghost that is still fading in gets its final alpha and tint before it is
    // rendered.
    if (g_pOptionMgr->characterShadows && IsGhostFadingIn(pet))
        ShowAsGhost(pet);
    pet.Render();
}

void CPetMgr::UpdateMissedMark(CCreature& pet, bool selected) const
{
    if (selected || IsPartyMember(pet.GetSID()))
        pet.SetSelectMark(true, MarkMode::Ally);
    else if (static_cast<CPet&>(pet).HasOwnForm())
        pet.SetSelectMark(false, MarkMode::Hover);
}
