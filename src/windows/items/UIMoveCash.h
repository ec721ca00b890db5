#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMoveCash : public CUIUnbuiltWindow
{
public:
    void SetItem(int32_t /*itemId*/, int /*slot*/) { UNBUILT(); }
};
