#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemMix_List : public CUIUnbuiltWindow
{
public:
    void SetMixId(int32_t) { UNBUILT(); }
};
