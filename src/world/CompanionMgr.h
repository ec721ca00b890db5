/*
 * Offers the calls of a companion manager while holding no companions: lookups give null, `IsMine`
 * gives false, and each method just reaches `UNBUILT()`.
 */
#pragma once

#include "base/Unbuilt.h"

class CLifeEntity;

// Owns every companion in view.
class CCompanionMgr
{
public:
    CLifeEntity* Find(int /*sid*/) const
    {
        UNBUILT();
        return nullptr;
    }
    bool IsMine(int /*sid*/) const
    {
        UNBUILT();
        return false;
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
    void CullByCell(int /*x*/, int /*z*/) { UNBUILT(); }
};

// Starts as null, so it must be set before a method is called through it.
inline CCompanionMgr* g_pCompanionMgr = nullptr;
