#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

struct ItemInstance;

class CUISynthesisDataView : public CUIUnbuiltWindow
{
public:
    void ShowGMMark() { UNBUILT(); }
    void AddObtainedItem(const ItemInstance&) { UNBUILT(); }
};
