/*
 * Runs the bag window: it places the player's icons in the shown tab and the quick strip, and
 * sorts out what a press or a button means. MouseProc turns presses on the tab areas into clicks,
 * while icon messages arrive in ReceiveMessage and go on to the hover, left press or right press
 * handler. Buttons pass through OnButton, which holds them back during an appraisal or while
 * certain windows are in the way, and then RunButton. Destroy mode is a flag that ends whenever
 * the visible slots are refreshed or the window is hidden. A sort needs SaveTimedItems before its
 * request, so that RestoreTimedItems has something to put back.
 */
#include "windows/items/UIChrInventory_New.h"

#include "base/CodeSet.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "input/CursorMgr.h"
#include "input/LocalInput.h"
#include "net/EntryWait.h"
#include "net/commands/CraftingCommands.h"
#include "net/commands/ItemCommands.h"
#include "ui/ChildBinder.h"
#include "ui/UIScreen.h"
#include "windows/character/UIInfoMainRight.h"
#include "windows/community/UIPost.h"
#include "windows/community/UIPostSub.h"
#include "windows/items/OwnItems.h"
#include "windows/items/PlacedItem.h"
#include "windows/items/UIItemLock.h"
#include "windows/items/UIPersonShop.h"
#include "windows/items/UIWasteBasket.h"
#include "windows/shell/Money.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/AutoHunt.h"
#include "world/Premium.h"
#include "world/items/ItemRequests.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextTitle = 62;
constexpr int32_t kTextQuickStrip = 636;
constexpr int32_t kTextFirstTab = 711;
constexpr int32_t kTextSecondTab = 710;
constexpr int32_t kTextSecondTabClosed = 759;
constexpr int32_t kTextSecondTabPremium = 145;
constexpr int32_t kTextSecondTabUntil = 726;
constexpr int32_t kTextCashShop = 148;
constexpr int32_t kTextPersonShop = 707;
constexpr int32_t kTextSort = 687;
constexpr int32_t kTextCube = 562;
constexpr int32_t kTextDestroy = 552;
constexpr int32_t kTextLock = 1086;

constexpr int32_t kMessageNotWhileHunting = 53082;
constexpr int32_t kMessageItemInWindow = 53273;

constexpr int kBottomBarHeight = 42;  // of the info buttons and the experience below them
constexpr Color kClosedTabTint = 0xFF804040;
// Indexed by the tab number that ShowTab takes.
constexpr SlotRange kTabSlots[] = {item_slot::kFirstTab, item_slot::kSecondTab};

// In the bag or worn, and in a state in which something can be done with it.
bool IsReady(const CUIItemIcon& icon)
{
    // The hunt is checked last, so its message appears only for an item that would otherwise be
    // ready.
    const int slot = icon.item.slot;
    const bool isAtHand =
        item_slot::IsInBag(slot) || item_slot::kEquipment.Holds(slot) || item_slot::kCharms.Holds(slot);
    // What opens would end a hunt.
    return isAtHand && IsOwnIcon(icon) && !icon.CheckSpecialUse() &&
           (!g_AutoHunt.running || Refuse(kMessageNotWhileHunting));
}
}  // namespace

bool CUIChrInventory_New::Load(LoadContext& file)
{
    if (!CUIItemWndBase::Load(file))
        return false;

    ChildBinder bind(*this, "CUIChrInventory_New");
    m_background = bind.Image("Image_InvenBg");
    m_tabAreas = bind.Controls<2>("Area_Inven_%d").OnClick([this](int tab) { ShowTab(tab); });
    m_tabImages = bind.Controls<2>("Image_Inven_%d");
    m_tab.Bind(*bind.Area("Area_Base_0"));
    m_quickStrip.Bind(*bind.Area("Area_Base_1"));

    bind.Text("String_0").Caption(GetUIString(kTextTitle));
    bind.Text("String_1").Caption(GetUIString(kTextQuickStrip));
    bind.Text("String_2").Caption(GetUIString(kTextFirstTab));
    bind.Text("String_3").Caption(GetUIString(kTextSecondTab));
    m_money = bind.Text("String_4");
    m_secondTabState = bind.Text("String_5").Caption(GetUIString(kTextSecondTabClosed));

    // The index of a button is cast straight to Button, and GetButton uses the same value as an
    // index. The enum must therefore keep the order of the numbered buttons in the layout: Sort,
    // for example, is index 3.
    m_buttons =
        bind.Buttons<kButtonCount>("Button_%d").OnClick([this](int i) { OnButton(static_cast<Button>(i)); });
    GetButton(Button::CashShop).SetText(GetUIString(kTextCashShop));
    GetButton(Button::PersonShop).SetText(GetUIString(kTextPersonShop));
    GetButton(Button::Sort).SetText(GetUIString(kTextSort));
    GetButton(Button::Cube).SetText(GetUIString(kTextCube));
    GetButton(Button::Destroy).SetText(GetUIString(kTextDestroy));
    GetButton(Button::Lock).SetText(GetUIString(kTextLock));
    SetWasteBasketButtons(false);
    // Comes after the binding, because it uses the images and the background. With m_shownTab
    // still 0, UpdateTabBackground does not reach for g_pMyPlayer.
    ShowTab(m_shownTab);
    return true;
}

void CUIChrInventory_New::SetVisible(bool visible)
{
    CUIItemWndBase::SetVisible(visible);

    CUIHandler& ui = *g_pUIHandler;
    // Both mail windows are repositioned when the bag is shown and when it is hidden, once the new
    // visibility is set.
    if (auto* mail = ui.IfVisible<CUIPost>())
        mail->UpdatePos();
    if (auto* letter = ui.IfVisible<CUIPostSub>())
        letter->UpdatePos();
    // What follows is for hiding only.
    if (visible)
        return RefreshSlots();
    m_destroyMode = false;  // or it would take the next click, wherever that is
    g_pCursorMgr->SetShowsSellValue(false);
    HideWindows(while_open::kClosesWithBag);
}

void CUIChrInventory_New::Tick()
{
    // m_moneyShown starts empty and so differs from any amount: the first visible tick with a
    // player writes the text even for 0.
    if (IsVisible() && g_pMyPlayer && m_moneyShown != g_pMyPlayer->m_llMoney)
    {
        m_moneyShown = g_pMyPlayer->m_llMoney;
        m_money->SetString(FormatMoney(*m_moneyShown));
    }
    CUIItemWndBase::Tick();
}

void CUIChrInventory_New::Render()
{
    if (!IsVisible())
        return;

    CUIItemWndBase::Render();
    // Drawn after the base, so that the highlight lies on top of it.
    m_tab.RenderHighlight();
}

void CUIChrInventory_New::PlaceAtEdge()
{
    const Size screen = g_UIScreen.size;
    // On a screen 768 high, a window of 700 has its middle position at 34 but its lowest at 768 -
    // 42 - 700 = 26, so it goes to 26. At 1080 the two are 190 and 338, and it stays in the
    // middle. A window too tall for the space above the bar starts at 0.
    const int middle = (screen.height - GetHeight()) / 2;
    const int lowest = std::max(0, screen.height - kBottomBarHeight - GetHeight());
    SetPos(screen.width - GetWidth(), std::min(middle, lowest));
}

void CUIChrInventory_New::OnScreenResized()
{
    PlaceAtEdge();
    CJ8UIBase::OnScreenResized();
}

void CUIChrInventory_New::Dock(CJ8UIBase& window, uint32_t height)
{
    // The bag would be pushed away from under the pointer.
    const bool pushes = GetPos().x < window.GetWidth();
    // With the bag from 200 to 600 and a window 300 wide, the left side is too narrow. On a screen
    // 1024 wide the right edge would be at 900, so the window goes right; on one 800 wide it goes
    // left after all.
    const bool fitsRight = GetRegion().right + window.GetWidth() <= g_UIScreen.size.width;
    window.PlaceNextTo(*this, (pushes && fitsRight ? ui_side::kRight : ui_side::kLeft) | height);
}

// ---- Cells and tabs

void CUIChrInventory_New::RefreshSlots()
{
    if (!IsVisible())
        return;

    // Covers both tabs, whichever is shown.
    for (const int slot : item_slot::kBag)
        m_tab.Place(OwnIconAt(slot), slot);
    for (const int slot : item_slot::kQuickStrip)
        m_quickStrip.Place(OwnIconAt(slot), slot);
    // Changing the tab comes through here too, and so also leaves destroy mode. While hidden this
    // line is not reached, which is why SetVisible clears the flag itself.
    m_destroyMode = false;
}

void CUIChrInventory_New::ShowTab(int tab)
{
    // Set first, because UpdateTabBackground reads it.
    m_shownTab = tab;
    m_tab.ShowFrom(kTabSlots[tab].first);
    m_tabImages[0]->SetVisible(tab == 0);
    m_tabImages[1]->SetVisible(tab == 1);
    UpdateTabBackground();
    RefreshSlots();
}

void CUIChrInventory_New::UpdateTabBackground()
{
    m_background->SetColor(m_shownTab == 1 && !g_pMyPlayer->m_bSecondTabOpen ? kClosedTabTint : kWhite);
}

void CUIChrInventory_New::ShowSecondTabState(const std::string& until)
{
    UpdateTabBackground();
    // A closed tab comes before everything else, and the premium entitlement before the date, so
    // `until` is used only when neither applies.
    if (!g_pMyPlayer->m_bSecondTabOpen)
        m_secondTabState->SetString(GetUIString(kTextSecondTabClosed));
    else if (g_Premium.secondEntitlement > 0)
        m_secondTabState->SetString(GetUIString(kTextSecondTabPremium));
    else
        m_secondTabState->SetString(GetUIString(kTextSecondTabUntil) + " : " + until);
}

// ---- The mouse

bool CUIChrInventory_New::Refuses(Point point) const
{
    return m_tab.IsIn(point) || m_quickStrip.IsIn(point);
}

MouseResult CUIChrInventory_New::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    DragPickedItem(point, m_tab.IsIn(point) || m_quickStrip.IsIn(point));
    m_tab.SetHighlight({});
    for (CJ8UIBase* area : m_tabAreas)
    {
        // The press ends here and does not reach the base, so nothing else in the window reacts to
        // it.
        if ((flags & mouse::kLeftPress) && area->IsIn(point))
        {
            ReceiveMessage(area, UIMessage::Click);
            return kMouseTaken;
        }
    }
    return CUIItemWndBase::MouseProc(flags, point, previous);
}

bool CUIChrInventory_New::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    // While a pet is being renamed, all messages are swallowed, the clicks on buttons included.
    if (g_pUIHandler->IsAnyVisible<CUIItemPetRename>())
        return true;

    auto* const icon = dynamic_cast<CUIItemIcon*>(sender);
    switch (message)
    {
    case UIMessage::IconHover: OnHover(sender); return true;
    case UIMessage::IconLeftPress: OnLeftPress(icon); return true;
    case UIMessage::IconRightPress:
        // Holds for both kinds of right press. With Shift the item is never used in the ordinary
        // way, even if neither window opens; the socket window is tried only when the bottle
        // window returns false.
        if (!RequireNoNumberAsked())
            return false;
        if (icon && g_pLocalInput->IsShiftDown())
            return IsReady(*icon) && (OpenBottleWindow(*icon) || OpenSocketWindow(*icon));
        return icon && !IsItemPicked() && OnRightPress(*icon);
    default: return CUIItemWndBase::ReceiveMessage(sender, message);
    }
}

void CUIChrInventory_New::OnHover(const CJ8UIBase* sender)
{
    // A skill on the pointer gets no highlight in the bag.
    if (m_tab.IsArea(sender) && s_pPickedIcon && s_pPickedIcon->GetIconKind() != IconKind::Skill)
        m_tab.HighlightFreeSlot();
}

bool CUIChrInventory_New::InterruptsAppraisal()
{
    // True means that the click has been used up and the caller has to stop, as OnButton does.
    if (!g_pMyPlayer->m_casting.IsAppraising())
        return false;
    g_pMyPlayer->m_casting.CancelCasting(false);
    return true;
}

// ---- Buttons

void CUIChrInventory_New::SetWasteBasketButtons(bool filled)
{
    // Exactly one of the two is visible at a time, and both run ToggleWasteBasket.
    GetButton(Button::EmptyBasket).SetVisible(!filled);
    GetButton(Button::FilledBasket).SetVisible(filled);
}

void CUIChrInventory_New::OnButton(Button button)
{
    // This comes before the exception for Close, so during an appraisal even that button needs a
    // second click.
    if (InterruptsAppraisal())
        return;

    // Close stays available while the other windows are open.
    if (button != Button::Close)
    {
        if (g_pUIHandler->IsAnyVisible<CUIItemChange2, CUIItemLock>())
            return;
        if (g_pUIHandler->IsAnyVisible<CUIAuctionHouse>())
        {
            GetButton(button).SetState(UIState::Normal);
            return g_pMsgMgr->ShowString(DisplayKind::Box, GetMessageText(item_message::kCloseItemWindows));
        }
    }

    // What is on the pointer is dimmed too.
    const auto isInWindow = [](int slot) {
        const CUIItemIcon* icon = OwnIconAt(slot);
        return icon && icon->IsDisabled() && icon != s_pPickSource;
    };
    // Looks at the whole bag, so a dimmed item on the tab that is not shown also holds these three
    // buttons back.
    if (IsOneOf(button, Button::Sort, Button::Cube, Button::Destroy) &&
        std::ranges::any_of(item_slot::kBag, isInWindow))
        Refuse(kMessageItemInWindow);
    else
        RunButton(button);
}

void CUIChrInventory_New::RunButton(Button button)
{
    CUIHandler& ui = *g_pUIHandler;
    switch (button)
    {
    case Button::Close: return Close();
    case Button::CashShop: ui.GetUIInfoMainRight()->AskOpenCashShop(*this); return;
    case Button::PersonShop: CUIPersonShop::AskForStall(); return;
    case Button::Sort: return Sort();
    case Button::Cube: return OpenCube();
    case Button::Destroy:
        // A second click leaves the mode again. With an item on the pointer the click changes
        // nothing.
        if (!IsItemPicked())
            m_destroyMode = !m_destroyMode;
        return;
    case Button::EmptyBasket:
    case Button::FilledBasket: return ToggleWasteBasket();
    case Button::Lock:
        if (!RequireFreeRightPress())
            return;
        // Docked before it is shown, so that it appears in its place.
        Dock(*ui.GetUIItemLock(), ui_side::kTop);
        return ui.GetUIItemLock()->SetVisible(true);
    }
}

void CUIChrInventory_New::Sort()
{
    // While an earlier refill is pending no second sort is sent, as SaveTimedItems would overwrite
    // what was saved for the first.
    if (g_PendingItems.refill || !RequireItemWindowsClosed())
        return;
    if (PlacedItem::IsAnyInUse())
    {
        Refuse(kMessageItemInWindow);
        return;
    }

    // The pick is cancelled and the timers are saved while the old icons still exist; only then
    // does the request go out.
    CancelPickedItem();
    SaveTimedItems();
    g_PendingItems.refill = SendCommand(Request(Command::BagSlot, SortSub::Sort));
}

void CUIChrInventory_New::OpenCube()
{
    if (IsItemPicked() || g_pUIHandler->IsAnyVisible<CUIItemCube>())
        return;
    if (IsAnyOpen(while_open::kWithAnother))
    {
        Refuse(kMessageFinishFirst);  // it would be called off
        return;
    }

    // Everything is closed before the inventory is switched on and the cube is asked for. The cube
    // window is not shown here; only a request is sent.
    g_pUIHandler->CloseAll();
    g_pUIHandler->SetInfo(InfoButton::Inventory, true);
    SendCommand(Request(Command::ItemCraft, ItemCraftSub::OpenCube));
}

void CUIChrInventory_New::ToggleWasteBasket()
{
    CUIWasteBasket& basket = *g_pUIHandler->GetUIWasteBasket();
    // Both conditions apply to closing the basket as well as to opening it, since the toggle comes
    // last.
    if (!RequireItemWindowsClosed() || !RequireFreeRightPress(&basket))
        return;

    Dock(basket);
    basket.SetVisible(!basket.IsVisible());
}
