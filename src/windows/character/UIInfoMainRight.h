#pragma once

#include "windows/shell/InfoButton.h"
#include "windows/shell/UIUnbuiltWindow.h"

class CUIInfoMainRight : public CUIUnbuiltWindow
{
public:
    void SetInfo(InfoButton, bool) { UNBUILT(); }
    void StoreToggle(InfoButton, bool) { UNBUILT(); }
    void ApplyButton(InfoButton) { UNBUILT(); }
    Point GetButtonPos(InfoButton) const
    {
        UNBUILT();
        return {};
    }
    void AskOpenCashShop() { UNBUILT(); }
    void ResetCashShopConfirm(bool) { UNBUILT(); }
};
