/*
 * Calls off a running exit countdown and hides its waiting window.
 */
#include "world/ExitCountdown.h"

#include "data/MsgMgr.h"

bool ExitCountdown::Cancel()
{
    if (!IsRunning())
        return false;
    start.reset();
    g_pMsgMgr->HideWaitingWindow();
    return true;
}
