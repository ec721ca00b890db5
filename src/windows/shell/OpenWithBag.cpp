#include "windows/shell/OpenWithBag.h"

#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"

void OpenWithBag(CJ8UIBase& window)
{
    g_pUIHandler->SetInfo(InfoButton::Inventory, true);
    window.SetVisible(true);
    g_pUIHandler->GetInventory()->Dock(window);
}

void CloseAllButBag(const CJ8UIBase& window)
{
    const bool hadBag = g_pUIHandler->GetInventory()->IsVisible();
    g_pUIHandler->CloseOpenWindows(&window);
    // That opens when there is nothing to close.
    g_pUIHandler->SetInfo(InfoButton::SystemMenu, false);
    g_pUIHandler->SetInfo(InfoButton::Inventory, hadBag);
}
