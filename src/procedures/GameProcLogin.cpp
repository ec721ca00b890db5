#include "procedures/GameProcLogin.h"

#include "base/Unbuilt.h"
#include "procedures/GameEng.h"

void CGameProcLogin::Init()
{
    UNBUILT();
}

void CGameProcLogin::Release()
{
    UNBUILT();
}

void CGameProcLogin::Render()
{
    UNBUILT();
    s_pEng->Clear(kBlack);
    CGameProc::Render();
    s_pEng->Present();
}
