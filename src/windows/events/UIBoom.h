#pragma once

#include "windows/items/ItemInstance.h"
#include "windows/shell/UIUnbuiltWindow.h"

class CUIBoom : public CUIUnbuiltWindow
{
public:
    void ClearCanvas() { UNBUILT(); }
    void LoadPreset() { UNBUILT(); }
    void SendPicture() { UNBUILT(); }

    ItemInstance item;  // the firework that is being used
};
