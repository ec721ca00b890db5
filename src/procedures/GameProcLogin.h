#pragma once

#include "procedures/GameProc.h"

// The first procedure: it connects to a log-in server and logs the account in.
class CGameProcLogin : public CGameProc
{
public:
    void Init() override;
    void Release() override;
    void Render() override;
};
