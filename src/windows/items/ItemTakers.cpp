/*
 * Finds the open window that is to receive a bag item and hands the item over by that window's own
 * methods. GetOpenItemTakerWindow gives the id, and PutIntoItemWindow turns it into the matching
 * call. Several windows work in two steps, first naming a cell and then filling it, and a negative
 * cell means that there is no place.
 */
#include "windows/items/ItemTakers.h"

#include "windows/character/UIBottle.h"
#include "windows/community/UIPostSub.h"
#include "windows/crafting/UIItemExchange.h"
#include "windows/crafting/UIItemMaking.h"
#include "windows/crafting/UIItemMakingInv.h"
#include "windows/crafting/UIItemSocket.h"
#include "windows/crafting/UIItemUpgrade.h"
#include "windows/crafting/UIItemUpgradeInv.h"
#include "windows/crafting/UIItemUpgradeSocket.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/UIItemLock.h"
#include "windows/items/UIPersonShop.h"
#include "windows/shell/UIHandler.h"

namespace
{
constexpr int kAttachmentCount = 5;

bool OfferForSale(CUIPersonShop& shop, const ItemInstance& item)
{
    if (shop.IsVisitorView())
        return Refuse(item_message::kOtherWindowOpen);
    // From here on a failure is reported by the result alone; this function adds no message of its
    // own.
    if (!shop.CanRegister(item))
        return false;
    const int cell = shop.FindEmptyCell();
    return cell >= 0 && shop.RegisterItem(item, cell);
}

bool Attach(CUIPostSub& letter, const ItemInstance& item)
{
    // A negative place is refused with a message. Places 0 to 4 take the item, and a place of 5 or
    // more gives false without a word from here.
    const int place = letter.GetFreeAttachSlot();
    if (place < 0)
        return Refuse(item_message::kCloseItemWindows);
    if (place < kAttachmentCount)
        letter.AttachFromInventory(place, item.itemId, item.slot);
    return place < kAttachmentCount;
}
}  // namespace

WindowId GetOpenItemTakerWindow()
{
    using enum WindowId;
    // When several are visible the first in this list wins, so the order matters: ItemUpgradeInv
    // comes before ItemUpgrade, for instance. SecondInventory and ItemShop are found here too, but
    // PutIntoItemWindow has no case for them and returns false.
    for (const WindowId id :
         {ItemExchange, SecondInventory, ItemShop, PostSub, PersonShop, ItemUpgradeInv, ItemMakingInv,
          ItemUpgradeSocket, ItemUpgrade, ItemMaking, Bottle, ItemLock, ItemSocket})
        if (g_pUIHandler->IsWindowVisible(id))
            return id;
    return None;
}

bool PutIntoItemWindow(WindowId window, CUIItemIcon& icon)
{
    CUIHandler& ui = *g_pUIHandler;
    // `put` is a pointer to a member function of the taker's class, and generic parameters let one
    // lambda serve unrelated window classes. A negative cell ends it before the window is touched.
    const auto intoCell = [&icon](auto* taker, int cell, auto put) {
        return cell >= 0 && (taker->*put)(&icon, cell);
    };
    const auto findAndPut = [&](auto* taker, auto find, auto put) {
        return intoCell(taker, (taker->*find)(&icon), put);
    };

    switch (window)
    {
    // The windows called directly here choose the cell themselves.
    case WindowId::ItemExchange: return ui.GetUIItemExchange()->AddFromBag(&icon);
    case WindowId::ItemMaking: return ui.GetUIItemMaking()->PutItem(&icon);
    case WindowId::ItemSocket: return ui.GetUIItemSocket()->PlaceItemFromBag(&icon);
    case WindowId::PersonShop: return OfferForSale(*ui.GetUIPersonShop(), icon.item);
    case WindowId::PostSub: return Attach(*ui.GetUIPostSub(), icon.item);
    case WindowId::ItemMakingInv:
        return findAndPut(ui.GetUIItemMakingInv(), &CUIItemMakingInv::GetTargetSlot,
                          &CUIItemMakingInv::PutSlot);
    case WindowId::ItemUpgrade:
        return findAndPut(ui.GetUIItemUpgrade(), &CUIItemUpgrade::FindAreaForItem,
                          &CUIItemUpgrade::PlaceItemFromBag);
    case WindowId::ItemUpgradeInv:
        return findAndPut(ui.GetUIItemUpgradeInv(), &CUIItemUpgradeInv::FindAreaForItem,
                          &CUIItemUpgradeInv::PlaceItemFromBag);
    case WindowId::ItemUpgradeSocket:
        return findAndPut(ui.GetUIItemUpgradeSocket(), &CUIItemUpgradeSocket::FindSlotForItem,
                          &CUIItemUpgradeSocket::PlaceItemFromBag);
    case WindowId::ItemLock:
        return findAndPut(ui.GetUIItemLock(), &CUIItemLock::FindFreeCell, &CUIItemLock::AddItemAt);
    case WindowId::Bottle:
        // The result of CanAccept serves as the cell number, so a negative one turns the item
        // away.
        return intoCell(ui.GetUIBottle(), ui.GetUIBottle()->CanAccept(&icon), &CUIBottle::PutItem);
    default: return false;
    }
}
