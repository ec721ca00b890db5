#pragma once

#include "procedures/GameProc.h"

// A procedure without a scene of its own: the windows take input while it is active.
class CGameProcOption : public CGameProc
{
public:
    void Init() override { g_bUIInputEnabled = true; }
    void Release() override { g_bUIInputEnabled = false; }
};
