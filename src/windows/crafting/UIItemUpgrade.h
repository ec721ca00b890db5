#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;

class CUIItemUpgrade : public CUIUnbuiltWindow
{
public:
    // 1 for equipment that carries an appraisal, otherwise 0.
    void SetMode(int) { UNBUILT(); }
    int FindAreaForItem(CUIItemIcon*)
    {
        UNBUILT();
        return -1;
    }
    bool PlaceItemFromBag(CUIItemIcon*, int /*cell*/)
    {
        UNBUILT();
        return false;
    }
};
