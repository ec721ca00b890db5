#pragma once

#include "windows/shell/InfoButton.h"
#include "windows/shell/UIUnbuiltWindow.h"

class CUIInfoMainLeft : public CUIUnbuiltWindow
{
public:
    void SetInfo(InfoButton, bool) { UNBUILT(); }
    void StoreToggle(InfoButton, bool) { UNBUILT(); }
    void ApplyButton(InfoButton) { UNBUILT(); }
    void ResetGuildButton() { UNBUILT(); }

    void StartAlert(InfoButton) { UNBUILT(); }
};
