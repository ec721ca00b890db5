#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIChr_View;

class CUIZazaCashNew : public CUIUnbuiltWindow
{
public:
    void SendCashRequest() { UNBUILT(); }
    void SelectItem(int /*tab*/, int32_t /*itemId*/) { UNBUILT(); }
    void ShowNotice(int32_t /*textId*/) { UNBUILT(); }
    void ShowAmounts(int, int) { UNBUILT(); }
    void SetItemCount(int32_t /*itemId*/, int) { UNBUILT(); }
    bool IsChargePageShown() const
    {
        UNBUILT();
        return false;
    }

    CUIChr_View* GetChrView()
    {
        UNBUILT();
        return nullptr;
    }
};
