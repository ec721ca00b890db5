#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;

class CUIItemShop : public CUIUnbuiltWindow
{
public:
    void OpenShop(int32_t /*shopId*/) { UNBUILT(); }
    // Its third tab holds what the player has sold.
    bool IsOnBuyBackTab() const
    {
        UNBUILT();
        return false;
    }
    void BuyItem(CUIItemIcon*, int /*bagSlot*/) { UNBUILT(); }
    void AskBuyBack(CUIItemIcon*, int /*bagSlot*/) { UNBUILT(); }
    void RefreshSlots() { UNBUILT(); }
    void SetCellsEnabled(bool) { UNBUILT(); }
    uint32_t GetPrice(int32_t /*itemId*/) const
    {
        UNBUILT();
        return 0;
    }
    uint32_t GetPageValue() const
    {
        UNBUILT();
        return 0;
    }
};
