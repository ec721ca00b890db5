#pragma once

#include "procedures/GameProc.h"

// Shows the account's characters, and lets the player choose, make or delete one.
class CGameProcCharacterSelect : public CGameProc
{
public:
    void Init() override;
    void Release() override;
};
