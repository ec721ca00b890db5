#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemIcon;

class CUIBottle : public CUIUnbuiltWindow
{
public:
    void SetBottle(int /*slot*/, int /*kind*/, bool /*force*/) { UNBUILT(); }
    int CanAccept(CUIItemIcon*, int /*wantedCell*/ = -1)
    {
        UNBUILT();
        return -1;
    }
    bool PutItem(CUIItemIcon*, int /*cell*/)
    {
        UNBUILT();
        return false;
    }
    void DropOnBag(int /*slot*/) { UNBUILT(); }
    void OnFillDone() { UNBUILT(); }
};
