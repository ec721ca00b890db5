#pragma once

#include "windows/items/UIItemIcon.h"

// Where the picked-up item comes from. This decides what a drop does, and what becomes of the source icon
// when the pick ends.
enum class PickMode
{
    None,
    ShopGoods,
    Bag,
    VisitedPersonShop,
    SecondInventory,
    Skill,
    QuickSlot,
    Storage,
    Delete,
    Rags,
    Equipment,
    Jewel,
    ShopBuyBack,
    WasteBasket,
    Bottle,
};

// The base of the windows that hold item icons, and the keeper of the one item that the player has
// picked up. The window under the pointer decides what a drop does, and then ends the pick.
class CUIItemWndBase : public CJ8UIBase
{
public:
    CUIItemWndBase() : CJ8UIBase(Escape::Closes) {}
    ~CUIItemWndBase() override;

    // Ends an earlier pick, unless this one is refused.
    static void PickUpItem(CUIItemIcon* icon, PickMode mode);
    // Ends the pick and gives the source the look that the mode asks for.
    static void CancelPickedItem();
    // Ends the pick and leaves the source alone, as when that is about to be deleted.
    static void DiscardPickedItem();
    static bool IsItemPicked() { return s_pPickedIcon != nullptr; }
    // Centres the dragged copy on the pointer. It is small over a window's cells and large elsewhere.
    static void DragPickedItem(Point pointer, bool overCells);

    void Tick() override;
    // Lets the window's icons take the mouse, or not.
    virtual void SetCellsEnabled(bool) {}
    // Whether what is dragged there, and not taken, is refused. Over a tab, which opens, it can be carried
    // on.
    virtual bool Refuses(Point) const { return true; }
    // A right press in the bag hands the item to the open window whose row says that it takes items.
    virtual void TakeItem(const CUIItemIcon&) {}

    static inline UIPtr<CUIItemIcon> s_pPickedIcon;  // the dragged copy
    static inline UIRef<CUIItemIcon> s_pPickSource;  // may be deleted in the middle of a pick
    static inline PickMode s_iPickMode = PickMode::None;
};
