#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

enum class PetBarMode
{
    Basic = 0,
    Full = 1,
    Hidden = 2,
};

class CUIPetStateButton : public CUIUnbuiltWindow
{
public:
    void SetMode(PetBarMode) { UNBUILT(); }
    void SelectAction(int) { UNBUILT(); }
};
