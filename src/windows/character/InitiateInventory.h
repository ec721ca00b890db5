#pragma once

#include "ui/UIPtr.h"

#include <map>

class CUIItemIcon;
struct ItemInstance;

// The icons of a partner's items. Its views place them and own none.
class CInitiateInventory
{
public:
    CInitiateInventory();
    ~CInitiateInventory();

    // Takes the place of an earlier item in the slot. An unknown item leaves it empty.
    void SetItem(const ItemInstance& item);
    // Null for an empty slot.
    CUIItemIcon* GetItem(int slot) const;

private:
    std::map<int, UIPtr<CUIItemIcon>> m_icons;
};
