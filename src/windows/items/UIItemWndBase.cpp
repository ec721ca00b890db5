/*
 * Carries one item icon on the pointer, from the press that picks it up to the drop that ends the
 * pick. PickUpItem checks the source, ends an earlier pick and fills three shared statics: the
 * dragged copy, a reference to the source icon, and the mode. The mode decides how MarkAsPicked
 * changes the source, and later how CancelPickedItem gives it back its look and which windows it
 * refreshes. DiscardPickedItem clears the statics and touches nothing else, so a drop must read
 * slot, mode and source before it ends the pick.
 */
#include "windows/items/UIItemWndBase.h"

#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "input/LocalInput.h"
#include "ui/J8UIManager.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/items/OwnItems.h"
#include "windows/items/PlacedItem.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIMunpaInventory.h"
#include "windows/items/UIPersonShop.h"
#include "windows/items/UIWasteBasket.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

namespace
{
bool MayPickUp(const CUIItemIcon& icon, PickMode mode)
{
    if (icon.IsDisabled())
        return Refuse(item_message::kItemInUse);
    // An icon with a count of 0 cannot be carried, except the one in the pet slot, whose count is
    // not looked at.
    if (icon.GetIconKind() == IconKind::Item && icon.item.count == 0 && icon.GetEquipPos() != item_slot::kPet)
        return false;
    if (!RequireNoNumberAsked())
        return false;

    // For a skill icon the itemId field holds the number of a skill, so the kind decides which
    // table must know it.
    if (icon.GetIconKind() == IconKind::Skill)
        return SkillTable::Find(icon.item.itemId) != nullptr;
    // A shortcut can be taken off while its item runs.
    return (mode == PickMode::QuickSlot || !icon.CheckSpecialUse()) && ItemTable::Find(icon.item.itemId);
}

UIPtr<CUIItemIcon> MakeDraggedCopy(const CUIItemIcon& source)
{
    UIPtr<CUIItemIcon> copy = MakeUI<CUIItemIcon>();
    copy->SetItem(source.item, source.GetIconKind() == IconKind::Skill ? IconKind::Skill : IconKind::Item);
    copy->SetParent(g_pJ8UIManager);
    copy->delay.SetState(source.delay.GetState());
    // Lies over the source until the next Tick or DragPickedItem centres it on the pointer.
    copy->SetPos(source.GetPos());
    copy->SetEnabled(false);
    copy->SetVisible(true);
    return copy;
}

// The default hides the source, which is what happens for Storage, QuickSlot and VisitedPersonShop
// among others. A mode added to PickMode without a case here is hidden too, and then needs
// something that shows it again when the pick ends.
void MarkAsPicked(CUIItemIcon& source, PickMode mode)
{
    switch (mode)
    {
    case PickMode::Bag:
    case PickMode::SecondInventory:
        source.SetDisabled(true);
        if (auto* character = g_pUIHandler->IfVisible<CUICharacterInfo>())
            character->ShowEquipTarget(&source);
        break;
    case PickMode::ShopGoods:
    case PickMode::Skill: source.SetDisabled(false); break;
    case PickMode::Equipment:
    case PickMode::Jewel:
    case PickMode::ShopBuyBack:
    case PickMode::WasteBasket:
    case PickMode::Bottle: source.SetDisabled(true); break;
    default: source.SetVisible(false);
    }
}

void RestoreSource(CUIItemIcon& source, PickMode mode)
{
    switch (mode)
    {
    case PickMode::Bag:
    case PickMode::SecondInventory:
    case PickMode::Equipment:
        source.MakeAvailable();
        source.SetVisible(true);
        break;
    // A storehouse icon was hidden by the pick. Its visibility is not set here but left to the
    // RefreshSlots of its window, which RefreshSourceWindows calls next.
    case PickMode::Storage:
    case PickMode::Jewel:
    case PickMode::ShopBuyBack:
    case PickMode::WasteBasket:
    case PickMode::Bottle: source.MakeAvailable(); break;
    default: break;  // its window has given it the look that it shall keep
    }
    // Comes after the switch, so that it has the last word over the look that the mode has just
    // given to an own icon.
    if (IsOwnIcon(source))
        PlacedItem::ShowWhatIsLeft(source.item.slot);
}

void RefreshSourceWindows(PickMode mode)
{
    CUIHandler& ui = *g_pUIHandler;
    switch (mode)
    {
    case PickMode::Bag:
    case PickMode::SecondInventory:
    case PickMode::Equipment:
        if (auto* character = ui.IfVisible<CUICharacterInfo>())
        {
            character->ShowEquipTarget(nullptr);
            character->RefreshEquipSlots();
        }
        if (auto* second = ui.IfVisible<CUIChrInventory2>())
            second->RefreshSlots();
        break;
    case PickMode::ShopGoods:
    case PickMode::ShopBuyBack: ui.GetUIItemShop()->RefreshSlots(); break;
    case PickMode::VisitedPersonShop:
        // The pick has hidden the visited stall's icon and RestoreSource does nothing for this
        // mode, so the cells are shown again here.
        if (auto* shop = ui.IfVisible<CUIPersonShop>())
        {
            shop->ShowAllCells();
            shop->SetCellsEnabled(true);
        }
        break;
    case PickMode::Storage:
        if (auto* storage = ui.IfVisible<CUIMunpaInventory>())
            storage->RefreshSlots();
        break;
    case PickMode::WasteBasket: ui.GetUIWasteBasket()->ShowAll(); break;
    default: break;
    }
    // Reached from each case, so the bag is refreshed last whatever the mode was.
    ui.GetInventory()->RefreshSlots();
}
}  // namespace

CUIItemWndBase::~CUIItemWndBase()
{
    // Runs for whichever window of this base goes away, also when the picked item came from
    // another one.
    DiscardPickedItem();
}

void CUIItemWndBase::PickUpItem(CUIItemIcon* icon, PickMode mode)
{
    if (!icon || !MayPickUp(*icon, mode))
        return;

    // Ending the earlier pick refreshes windows, which may replace their icons.
    const UIRef<CUIItemIcon> source = icon;
    CancelPickedItem();
    // If the refresh has deleted the icon, this reference is empty and the plain pointer must not
    // be used any more.
    if (!source)
        return;

    s_pPickedIcon = MakeDraggedCopy(*icon);
    s_pPickSource = icon;
    s_iPickMode = mode;
    g_pMsgMgr->PlayClickSound(g_pMyPlayer ? &g_pMyPlayer->GetPosition() : nullptr);
    MarkAsPicked(*icon, mode);
}

void CUIItemWndBase::CancelPickedItem()
{
    if (!s_pPickedIcon)
        return;

    // Kept in locals because the discard clears both. It has to come before the refresh: the
    // storehouse, for one, hides the icon that is still s_pPickSource, and would leave the
    // returned item unseen.
    const PickMode mode = s_iPickMode;
    CUIItemIcon* const source = s_pPickSource;
    DiscardPickedItem();
    if (source)
        RestoreSource(*source, mode);
    RefreshSourceWindows(mode);
}

void CUIItemWndBase::DiscardPickedItem()
{
    s_pPickedIcon.reset();
    s_pPickSource = nullptr;
    s_iPickMode = PickMode::None;
}

void CUIItemWndBase::DragPickedItem(Point pointer, bool overCells)
{
    if (!s_pPickedIcon)
        return;
    s_pPickedIcon->SetSelected(!overCells);
    s_pPickedIcon->SetCenter(pointer.x, pointer.y);
}

void CUIItemWndBase::Tick()
{
    // Done before the test for visibility, so a hidden window whose Tick is called also keeps the
    // dragged copy up to date.
    if (s_pPickedIcon)
    {
        // The item may be moved or counted anew while it is on the pointer.
        if (s_pPickSource && s_pPickedIcon->item != s_pPickSource->item)
            s_pPickedIcon->SetItemInstance(s_pPickSource->item);
        s_pPickedIcon->SetCenter(g_pLocalInput->MousePos().x, g_pLocalInput->MousePos().y);
    }
    if (IsVisible())
        CJ8UIBase::Tick();
}
