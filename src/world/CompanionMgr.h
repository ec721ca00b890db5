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
};

inline CCompanionMgr* g_pCompanionMgr = nullptr;
