#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemChangeName : public CUIUnbuiltWindow
{
public:
    void Open(int /*mode*/, int32_t /*itemId*/) { UNBUILT(); }
    void ShowResult() { UNBUILT(); }
};
