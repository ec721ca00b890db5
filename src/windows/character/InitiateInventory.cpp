/*
 * Keeps one icon for each slot of a partner's items and replaces it when the slot is set again.
 */
#include "windows/character/InitiateInventory.h"

#include "data/TableMgr.h"
#include "windows/items/UIItemIcon.h"
#include "world/items/ItemSlots.h"

CInitiateInventory::CInitiateInventory() = default;

CInitiateInventory::~CInitiateInventory() = default;

void CInitiateInventory::SetItem(const ItemInstance& item)
{
    if (item.slot >= item_slot::kCount)
        return;
    // Erased before the lookup, so that an unknown item empties the slot too. Pointers that
    // GetItem gave for the old icon must not be used afterwards.
    m_icons.erase(item.slot);
    if (!ItemTable::Find(item.itemId))
        return;

    UIPtr<CUIItemIcon> icon = CUIItemIcon::Create(item, nullptr);
    icon->AddStyle(ui_style::kInFront);
    icon->otherCharacter = true;
    m_icons[item.slot] = std::move(icon);
}

CUIItemIcon* CInitiateInventory::GetItem(int slot) const
{
    const auto found = m_icons.find(slot);
    return found == m_icons.end() ? nullptr : found->second.get();
}
