#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemUpgrade : public CUIUnbuiltWindow
{
public:
    // 1 for equipment that carries an appraisal, otherwise 0.
    void SetMode(int) { UNBUILT(); }
};
