#include "procedures/GameProcCharacterSelect.h"

#include "base/Unbuilt.h"

void CGameProcCharacterSelect::Init()
{
    UNBUILT();
}

void CGameProcCharacterSelect::Release()
{
    UNBUILT();
}
