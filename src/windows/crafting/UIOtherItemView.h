#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIOtherItemView : public CUIUnbuiltWindow
{
public:
    void SetOwnerName(std::string_view) { UNBUILT(); }
};
