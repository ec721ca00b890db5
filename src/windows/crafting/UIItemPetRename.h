#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

struct ItemInstance;

class CUIItemPetRename : public CUIUnbuiltWindow
{
public:
    void SetPet(const ItemInstance&, int32_t /*renameItemId*/, int /*renameItemSlot*/) { UNBUILT(); }
};
