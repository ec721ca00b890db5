#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIQuestHelper : public CUIUnbuiltWindow
{
public:
    void RefreshAll() { UNBUILT(); }
};
