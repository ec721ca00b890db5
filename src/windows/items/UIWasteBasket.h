#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;

class CUIWasteBasket : public CUIUnbuiltWindow
{
public:
    void ConfirmRestore(CUIItemIcon*, int /*bagSlot*/) { UNBUILT(); }
    void ShowAll() { UNBUILT(); }
    void RequestContents() { UNBUILT(); }
};
