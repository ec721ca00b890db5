#pragma once

#include "windows/items/UIItemIcon.h"

// Where the picked-up item comes from. This decides what a drop does, and what becomes of the source icon
// when the pick ends.
enum class PickMode
{
    None = -1,
    ShopGoods = 0,
    Bag = 1,
    Exchange = 2,
    ExchangePartner = 3,
    Upgrade = 4,
    OwnPersonShop = 6,
    VisitedPersonShop = 7,
    SecondInventory = 8,
    Skill = 9,
    QuickSlot = 10,
    Making = 11,
    PetWindow = 14,
    MakingInv = 15,
    UpgradeInv = 16,
    Storage = 17,
    Mix = 21,
    Delete = 22,
    Rags = 23,
    Change = 24,
    PetUpgrade = 26,
    PetUpgradeResult = 27,
    Mail = 28,
    Socket = 30,
    Cube = 31,
    UpgradeSocket = 33,
    Equipment = 35,
    Jewel = 36,
    ShopBuyBack = 37,
    WasteBasket = 38,
    Bottle = 39,
};

// The base of the windows that hold item icons, and the keeper of the one item that the player has
// picked up. The window under the pointer decides what a drop does, and then ends the pick.
class CUIItemWndBase : public CJ8UIBase
{
public:
    using CJ8UIBase::CJ8UIBase;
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
    // A right press in the bag hands the item to the open window whose row says that it takes items.
    virtual void TakeItem(const CUIItemIcon&) {}

    static inline UIPtr<CUIItemIcon> s_pPickedIcon;  // the dragged copy
    static inline UIRef<CUIItemIcon> s_pPickSource;  // may be deleted in the middle of a pick
    static inline PickMode s_iPickMode = PickMode::None;
};
