/*
 * Shows a window together with the bag and docks the bag to it. KeepOffBag docks it again when the
 * visible bag overlaps the window.
 */
#include "windows/shell/OpenWithBag.h"

#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"

void OpenWithBag(CJ8UIBase& window)
{
    g_pUIHandler->SetInfo(InfoButton::Inventory, true);
    window.SetVisible(true);
    g_pUIHandler->GetInventory()->Dock(window);
}

void KeepOffBag(CJ8UIBase& window)
{
    CUIChrInventory_New& bag = *g_pUIHandler->GetInventory();
    if (bag.IsVisible() && !window.GetRegion().Intersection(bag.GetRegion()).IsEmpty())
        bag.Dock(window);
}
