#pragma once

#include "base/Unbuilt.h"

#include <functional>

class CPet;

// Owns every pet in view.
class CLifeEntity;

class CPetMgr
{
public:
    CPet* Find(int /*sid*/) const
    {
        UNBUILT();
        return nullptr;
    }

    // -1 for an id that is none of the local player's pets.
    int SlotOf(int /*sid*/) const
    {
        UNBUILT();
        return -1;
    }
    CPet* FindBySlot(int /*slot*/) const
    {
        UNBUILT();
        return nullptr;
    }
    void Tick() { UNBUILT(); }
    void UpdateFades() { UNBUILT(); }
    void Render() { UNBUILT(); }
    void Clear() { UNBUILT(); }
    CLifeEntity* PickAt(int /*x*/, int /*y*/) const
    {
        UNBUILT();
        return nullptr;
    }
    void DeleteOwnPet(int /*sid*/) { UNBUILT(); }
    void ForEach(const std::function<void(CPet&)>& /*visit*/) const { UNBUILT(); }
    void SetOwnerSID(int) { UNBUILT(); }
};

inline CPetMgr* g_pPetMgr = nullptr;

inline bool IsOwnPet(int sid)
{
    return g_pPetMgr && g_pPetMgr->SlotOf(sid) != -1;
}
