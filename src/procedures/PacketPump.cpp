#include "procedures/GameProc.h"

#include "base/Unbuilt.h"

void CGameProc::PumpPackets()
{
    UNBUILT();
}
