#pragma once

#include "world/characters/Action.h"
#include "world/creatures/CreatureMgr.h"

#include <functional>
#include <set>

class CPet;

// Owns every pet in view. A pet's id is its owner's plus 2500 for each slot, counted from one.
class CPetMgr : public CCreatureMgr
{
public:
    static constexpr int kSlotCount = 6;
    static constexpr int kNotOwn = -1;

    CPetMgr();
    ~CPetMgr() override;

    CPet* Find(int sid) const;
    // By rising SID. The visit must not delete a pet.
    void ForEach(const std::function<void(CPet&)>& visit) const;
    // These two leave the local player's pets out. The cone opens against the direction.
    void CollectInRange(const Vector3& centre, float radius, std::set<int>& sids) const;
    void CollectInCone(const Vector3& direction, const Vector3& origin, float radius,
                       std::set<int>& sids) const;

    // The local player's pets

    void SetOwnerSID(int sid) { m_nOwnerSID = sid; }
    // One more than the slot that FindBySlot takes, or kNotOwn.
    int SlotOf(int sid) const;
    CPet* FindBySlot(int slot) const;
    int CountOwnPets() const;
    void DeleteOwnPet(int sid);
    void DeleteOwnPetsFrom(int firstSlot);
    // An attack on the local player or on one of its pets, which they may answer.
    void OnAttacked(int attackerSid, int targetSid);

    // Acting on one pet

    // False when it is absent or not alive.
    bool SetAction(int sid, const Action& action);
    // False when the struck one is no pet in view, or holds a hit result for the attacker.
    bool ReactToHit(int attackerSid, int struckSid);

private:
    std::unique_ptr<CCreature> Make(int sid, const PetTableRow& row) const override;
    void StepFade(CCreature& pet) const override;
    void Draw(CCreature& pet) const override;
    void UpdateMissedMark(CCreature& pet, bool selected) const override;

    int m_nOwnerSID = kNoSid;
};

inline CPetMgr* g_pPetMgr = nullptr;

inline bool IsOwnPet(int sid)
{
    return g_pPetMgr && g_pPetMgr->SlotOf(sid) != CPetMgr::kNotOwn;
}
