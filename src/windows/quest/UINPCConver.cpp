#include "windows/quest/UINPCConver.h"

#include "ui/WindowId.h"
#include "windows/shell/UIHandler.h"
#include "world/GameEng.h"

void CUINPCConver::LeaveCloseUp()
{
    g_pGameEng->SetCameraMode(CameraMode::Returning);
    g_pGameEng->ToggleViewFlag();
    g_pUIHandler->ShowHUD(true);
    g_pUIHandler->StopConversationMusic();
}

void CUINPCConver::EndConversation()
{
    LeaveCloseUp();
    g_pUIHandler->CloseAllExcept(WindowId::Map);
    g_pUIHandler->SetConversationNpcState(1);
}
