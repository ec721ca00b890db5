#pragma once

#include "windows/items/ItemCell.h"

#include <span>
#include <vector>

// A copy of one of the player's items in a window's cell, which holds the item itself back in the bag.
//
//     m_main.Put(*m_areas[0], icon.item, Hold::Whole, CellLook::Large);
//     m_tool.Put(*m_areas[1], icon.item, Hold::Units);
//
// The bag's icon is worked out anew from the item's record and from all that is held of it, so no order of
// events loses a unit or gives one back twice. The copy follows its item to another slot, and vanishes with
// it.
class PlacedItem
{
public:
    enum class Hold
    {
        Whole,    // the bag's icon is dimmed
        Units,    // it counts fewer
        Hidden,   // it is not seen: a result that lies in the bag already
        Listed,   // it is named, but stays free
        Nothing,  // the item need not be the player's own
    };

    PlacedItem();
    ~PlacedItem();
    PlacedItem(const PlacedItem&) = delete;
    PlacedItem& operator=(const PlacedItem&) = delete;

    // False for an occupied cell, an unknown item, or when that much of it is not left in the bag.
    bool Put(const CJ8UIBase& cell, const ItemInstance& item, Hold hold, CellLook look = CellLook::Small,
             int units = 1);
    // Follows an item of the player's that no cell of the window shows: what it works with, or works on.
    bool Follow(CJ8UIBase& window, const ItemInstance& item);
    // The cell shows so many, whatever the bag has.
    void ShowCount(int count);
    void GiveBack();
    // Empties the cell and takes what it held off the bag. For a reply that says that the item is used up and
    // is not followed by the bag's new counts; after a mere request the server may still refuse.
    void Consume();

    // Null when the cell is empty. A window may move and hide it.
    CUIItemIcon* Icon() const { return m_icon.get(); }
    // The same as a record.
    const ItemInstance* Item() const;

    // Whether it is a bag's icon that must not be seen.
    static bool IsHidden(const CUIItemIcon& icon);
    // Whether a window has the slot's item, or a part of it.
    static bool IsHeld(int slot);
    // Whether any window works with one, so that they must lie still.
    static bool IsAnyInUse();

    // The player's items tell of their changes.
    static void OnItemChanged(int slot);
    static void OnItemsMoved(int from, int to);
    // Gives the bag's icon its look again if something of its item is held.
    static void ShowWhatIsLeft(int slot);

private:
    struct Held;

    int Slot() const;
    static Held CountHeld(int slot);
    static void Refresh(int slot);
    static bool IsLeft(const ItemInstance& item, Hold hold, int units);
    void StartHolding(Hold hold);

    UIPtr<CUIItemIcon> m_icon;
    Hold m_hold = Hold::Nothing;
    uint16_t m_ownCount = 0;  // 0: as many as the bag has

    static inline std::vector<PlacedItem*> s_holding;  // the newest last
};

// With an empty record for an empty cell.
std::vector<ItemInstance> ItemsIn(std::span<const PlacedItem> cells);
