#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;
struct ItemInstance;

class CUIQuickSlot : public CUIUnbuiltWindow
{
public:
    void LayoutHUD() { UNBUILT(); }
    void OnSecondTab(bool /*enabled*/) { UNBUILT(); }
    bool IsSaveConfirmed() const
    {
        UNBUILT();
        return true;
    }
    void UseByHotkey(int /*index*/) { UNBUILT(); }
    void SetPage(int) { UNBUILT(); }
    void AddInvenSlot(const CUIItemIcon&) { UNBUILT(); }
    void RemoveInvenSlot(const ItemInstance&) { UNBUILT(); }
    void UpdateItem(const ItemInstance&) { UNBUILT(); }
    void OnItemMoved(const ItemInstance& /*moved*/, const ItemInstance& /*other*/) { UNBUILT(); }
    void RemoveSkillSlots() { UNBUILT(); }
};
