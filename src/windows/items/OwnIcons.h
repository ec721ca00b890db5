#pragma once

#include "ui/UIPtr.h"
#include "world/items/ItemHooks.h"
#include "world/items/ItemSlots.h"

#include <array>

class CUIItemIcon;
struct ItemInstance;

// The icons of the local player's items, one for each record. They follow the records, and take the windows,
// the quick slots and the picked-up item along. Windows ask for them with OwnIconAt (OwnItems.h).
class OwnIcons
{
public:
    OwnIcons();
    ~OwnIcons();
    OwnIcons(const OwnIcons&) = delete;
    OwnIcons& operator=(const OwnIcons&) = delete;

    // Null for an empty or unknown slot.
    CUIItemIcon* At(int slot) const;
    CUIItemIcon* StorageAt(int slot) const;

private:
    void OnRecord(int slot);
    void OnCount(int slot);
    void OnState(int slot);
    void OnMoved(int from, int to);
    void OnStorage(int slot);
    void FollowPet();

    UIPtr<CUIItemIcon>& Holder(int slot) { return m_icons[static_cast<size_t>(slot)]; }
    void Add(const ItemInstance& item);
    void Replace(const ItemInstance& item);
    void Remove(int slot);
    // For the icon that has just come into the slot.
    void Settle(int slot);

    std::array<UIPtr<CUIItemIcon>, item_slot::kCount> m_icons;
    std::array<UIPtr<CUIItemIcon>, item_slot::kStorage.Count()> m_storageIcons;
    bool m_hasPet = false;
};

inline OwnIcons* g_pOwnIcons = nullptr;

// Marks an item that has yet to be appraised. For any icon whose record has changed.
void UpdateAppraisalMark(CUIItemIcon& icon);
