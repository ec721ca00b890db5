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
};

inline CCompanionMgr* g_pCompanionMgr = nullptr;
