/*
 * Runs the window of a trade between two players as a client that asks first and shows afterwards.
 * A press or drop ends in Offer, which fills a cell with a hidden icon and sends the request; the
 * server's answer comes in through AddItem or RefuseOffer, which show the icon or give the item
 * back. Locking works alike: RequestLock notes the wish in g_Trade, and SetLock records what the
 * server holds. A change on the partner's side takes the player's lock back. At the end
 * DeleteTradedItems must come before EndTrade, whose Clear gives back whatever still lies in the
 * cells.
 */
#include "windows/crafting/UIItemExchange.h"

#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "input/LocalInput.h"
#include "net/EntryWait.h"
#include "net/commands/TradeCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "ui/UIMsgBox.h"
#include "windows/items/OwnIcons.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/Money.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "world/Trade.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kTextTitle = 82;
constexpr int32_t kTextUnlock = 314;
constexpr int32_t kTextLock = 521;

constexpr int32_t kMessageTakeOffFirst = 10056;

constexpr Color kLockedTint = 0x44FF0000;

// By twenties of levels, from 1 on. A higher level leaves the colour as it was.
constexpr std::array<Color, 5> kLevelColors{0xFFFFFFFF, 0xFFFFFF00, 0xFF11F615, 0xFF3399FF, 0xFFFF00FF};

void ShowName(CJ8UIString& text, const CLifeEntity& player)
{
    text.SetString(player.GetName());
    // Levels 1 to 20 give step 0, and level 45 gives 44 / 20 = 2, the third colour. Level 101
    // gives 5, which is past the table.
    const auto step = static_cast<size_t>(std::max(player.GetLevel() - 1, 0) / 20);
    if (step < kLevelColors.size())
        text.SetColor(kLevelColors[step]);
}

bool IsWornOrCharm(int slot)
{
    return slot < item_slot::kFirstTab.first || item_slot::kCharms.Holds(slot);
}

void AskToCancel()
{
    SendCommand(Request(Command::Trade, TradeSub::Cancel));
}

ByteWriter ItemRequest(TradeSub sub, const ItemInstance& item, size_t cell)
{
    return Request(Command::Trade, sub).U16(item.slot).U16(item.count).U16(static_cast<uint16_t>(cell));
}
}  // namespace

bool CUIItemExchange::Load(LoadContext& file)
{
    if (!CUIItemWndBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemExchange");
    // The word completes the controls' names: "My" leads to Area_MyInven, Image_MyInven,
    // Text_MyName and Text_MyMoney.
    BindSide(bind, m_own, "My");
    BindSide(bind, m_partner, "Your");
    m_lockButton =
        bind.Button("Button_MyOK").Caption(GetUIString(kTextLock)).OnClick([this] { RequestLock(true); });
    m_unlockButton = bind.Button("Button_MyCancel").Caption(GetUIString(kTextUnlock)).OnClick([this] {
        RequestLock(false);
    });
    m_moneyButton = bind.Button("Button_MyMoney").OnClick([this] { OpenMoneyEntry(); });
    bind.Button("Button_YourMoney")->SetUsable(false);
    const auto close = bind.Button("Button_Close").OnClick(AskToCancel);
    close->SetTooltipText(GetUIString(kTextClose));
    bind.Text("uitext_0").Caption(GetUIString(kTextTitle));
    return true;
}

void CUIItemExchange::BindSide(const ChildBinder& bind, Side& side, std::string_view who)
{
    side.area = bind.Area(fmt::format("Area_{}Inven", who));
    side.grid.Bind(*side.area);
    const auto overlay = bind.Image(fmt::format("Image_{}Inven", who)).Hide();
    overlay->SetColor(kLockedTint);
    side.overlay = overlay;
    side.name = bind.Text(fmt::format("Text_{}Name", who));
    side.money = bind.Text(fmt::format("Text_{}Money", who));
}

void CUIItemExchange::SetVisible(bool visible)
{
    if (visible)
    {
        g_pUIHandler->CloseOpenWindows(this);
        Clear();
        m_trading = true;
        UpdateNames();
    }
    else if (IsVisible())
    {
        // Reached only when the window was open, because IsVisible still tells the old state here.
        // Hiding it twice does not cancel twice.
        g_Trade.ownLock = g_Trade.wantedLock = g_Trade.isToConfirm = false;
        // EndTrade clears m_trading, so hiding the window after it sends nothing. Otherwise the
        // flag stays set here, and IsTrading holds until the server has ended the trade.
        if (m_trading)
        {
            AskToCancel();
            g_Trade.opening.Restart();
        }
    }
    CUIItemWndBase::SetVisible(visible);
}

void CUIItemExchange::UpdateNames()
{
    ShowName(*m_own.name, *g_pMyPlayer);
    m_partner.name->SetString("");
    if (const CPlayer* partner = g_pLifeEntityMgr->FindPlayer(g_Trade.partnerSid))
        ShowName(*m_partner.name, *partner);
}

void CUIItemExchange::Clear()
{
    for (PlacedItem& cell : m_ownItems)
        cell.GiveBack();
    for (UIPtr<CUIItemIcon>& icon : m_partnerItems)
        icon.reset();
    // Everything but the partner falls back to its default, the wanted and the granted lock
    // included. The partner must survive, because SetVisible calls Clear on opening and then looks
    // the name up by this SID.
    g_Trade = {.partnerSid = g_Trade.partnerSid};
    for (const Side* side : {&m_own, &m_partner})
    {
        side->overlay->SetVisible(false);
        side->money->SetString("0");
    }
    for (CJ8UIButton* button : {m_lockButton, m_unlockButton, m_moneyButton})
        button->SetUsable(true);
}

void CUIItemExchange::EndTrade()
{
    Clear();
    g_Trade.partnerSid = Trade::kNobody;
    m_trading = false;
}

// ---- Offering

void CUIItemExchange::TakeItem(const CUIItemIcon& icon)
{
    const ItemInstance item = icon.item;
    const std::optional<size_t> cell = FindEmptyCell();
    if (!IsVisible() || !RequireUnlocked(item))
        return;
    if (g_Trade.IsLocked())
        Refuse(kMessageNotDuringTrade);
    else if (!cell)
        Refuse(kMessageNoRoom);
    else if (!g_pUIHandler->RejectItem(OwnIconAt(item.slot)))
    {
        CancelPickedItem();
        if (IsWornOrCharm(item.slot))
            Refuse(kMessageTakeOffFirst);
        else
            Offer(item, *cell);
    }
}

void CUIItemExchange::DropPickedItem()
{
    const std::optional<int> target = m_own.grid.SlotAt(g_pLocalInput->MousePos());
    if (!RequireUnlocked(s_pPickedIcon->item) || !target)
        return;
    if (IsWornOrCharm(s_pPickedIcon->item.slot))
    {
        Refuse(kMessageTakeOffFirst);
        return;
    }

    const auto cell = static_cast<size_t>(*target);
    // A cell whose item still waits for the server has a hidden icon and counts as taken, as it
    // does in FindEmptyCell.
    if (g_pUIHandler->RejectPickedItem() || s_iPickMode != PickMode::Bag || m_ownItems.at(cell).Icon())
        return;
    const ItemInstance item = s_pPickedIcon->item;
    CancelPickedItem();
    Offer(item, cell);
}

void CUIItemExchange::Offer(const ItemInstance& item, size_t cell)
{
    // The order matters: the item is held back before the request leaves, nothing is sent if that
    // fails, and a request that cannot be sent gives the item back. The lock is tested here
    // because DropPickedItem does not test it.
    if (!g_Trade.IsLocked() && HoldBack(item, cell, false) &&
        !SendCommand(ItemRequest(TradeSub::AddItem, item, cell)))
        m_ownItems.at(cell).GiveBack();
}

// What the server has not accepted yet is not seen here.
bool CUIItemExchange::HoldBack(const ItemInstance& item, size_t cell, bool accepted)
{
    PlacedItem& place = m_ownItems.at(cell);
    if (!place.Put(*m_own.area, item, PlacedItem::Hold::Whole))
        return false;
    place.Icon()->SetPos(m_own.grid.PosOf(static_cast<int>(cell)));
    // The visibility of the icon is the only record of the server's consent; IsAccepted reads it.
    // Hiding or showing these icons for another reason would change which items can be taken out,
    // refused or consumed.
    place.Icon()->SetVisible(accepted);
    UpdateAppraisalMark(*place.Icon());
    return true;
}

bool CUIItemExchange::IsAccepted(const PlacedItem& cell)
{
    return cell.Icon() && cell.Icon()->IsVisible();
}

std::optional<size_t> CUIItemExchange::FindEmptyCell() const
{
    const auto empty = std::ranges::find(m_ownItems, nullptr, &PlacedItem::Icon);
    if (empty == m_ownItems.end())
        return std::nullopt;
    return static_cast<size_t>(empty - m_ownItems.begin());
}

// ---- Buttons and the mouse

bool CUIItemExchange::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    if (!IsVisible() || g_pUIHandler->IsAnyVisible<CUICalculation>())
        return true;
    if (message == UIMessage::IconLeftPress && IsItemPicked())
        DropPickedItem();
    return IsItemPicked() || CUIItemWndBase::ReceiveMessage(sender, message);
}

MouseResult CUIItemExchange::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;

    DragPickedItem(point, m_own.grid.IsIn(point));
    if ((flags & mouse::kRightPress) && !g_Trade.IsLocked())
        TakeOutAt(point);
    return CUIItemWndBase::MouseProc(flags, point, previous);
}

void CUIItemExchange::TakeOutAt(Point point) const
{
    // Only asks. The cell is emptied when the server answers with RemoveItem, and an item that
    // still waits for its acceptance cannot be taken out.
    for (size_t cell = 0; cell < kCellCount; ++cell)
        if (const CUIItemIcon* icon = m_ownItems[cell].Icon();
            IsAccepted(m_ownItems[cell]) && icon->IsIn(point))
            SendCommand(ItemRequest(TradeSub::TakeBack, icon->item, cell));
}

void CUIItemExchange::RequestLock(bool lock) const
{
    // The exchange stands first so that the new wish is noted in any case. Nothing is sent when
    // wish and granted lock both equal it already. With a lock still under way, ownLock is false
    // and wantedLock true; taking it back finds true != false and sends, though ownLock alone
    // would show nothing to undo.
    if ((std::exchange(g_Trade.wantedLock, lock) != lock || g_Trade.ownLock != lock) &&
        SendCommand(Request(Command::Trade, TradeSub::Lock).U8(lock)))
        g_Trade.lockAnswer.OnAsked();
}

void CUIItemExchange::OpenMoneyEntry()
{
    if (g_Trade.IsLocked())
        return;
    g_pUIHandler->GetUICalculation()->Ask(*this, KeypadMode::TradeMoney);
}

void CUIItemExchange::EnableMoneyButton()
{
    m_moneyButton->SetUsable(!g_Trade.IsLocked());
}

// ---- Replies

CUIItemExchange::Side& CUIItemExchange::SideOf(int sid)
{
    // Any SID but the player's own counts as the partner's.
    return sid == g_pMyPlayer->GetSID() ? m_own : m_partner;
}

void CUIItemExchange::AddItem(int sid, const ItemInstance& item, size_t cell)
{
    if (cell >= kCellCount)
        return;
    if (&SideOf(sid) == &m_partner)
    {
        if (!ItemTable::Find(item.itemId))
            return;
        m_partnerItems[cell] = ShowItemIn(*m_partner.area, item);
        m_partnerItems[cell]->SetPos(m_partner.grid.PosOf(static_cast<int>(cell)));
        UpdateAppraisalMark(*m_partnerItems[cell]);
        return TakeBackLock();
    }

    // The bag's own item is used, not the one from the message, whose slot merely says where to
    // look.
    const ItemInstance* own = g_pMyPlayer->GetInvenItem(item.slot);
    if (!own)
        return;
    // Offer may have held the item back already, perhaps in another cell than the server names.
    // The cell and any other with the same bag slot are emptied first, so that one slot never lies
    // in two cells.
    m_ownItems[cell].GiveBack();
    for (PlacedItem& place : m_ownItems)
        if (place.Icon() && place.Icon()->item.slot == item.slot)
            place.GiveBack();
    HoldBack(*own, cell, true);
}

void CUIItemExchange::RefuseOffer(int sid, const ItemInstance& item)
{
    if (&SideOf(sid) != &m_own)
        return;
    for (PlacedItem& place : m_ownItems)
        if (place.Icon() && !IsAccepted(place) && place.Icon()->item.slot == item.slot)
            place.GiveBack();
}

void CUIItemExchange::RemoveItem(int sid, size_t cell)
{
    if (cell >= kCellCount)
        return;
    if (&SideOf(sid) == &m_own)
        return m_ownItems[cell].GiveBack();
    m_partnerItems[cell].reset();
    TakeBackLock();
}

void CUIItemExchange::SetMoney(int sid, int64_t amount)
{
    SideOf(sid).money->SetString(FormatMoney(amount));
    if (&SideOf(sid) == &m_partner)
        TakeBackLock();
}

// What the player has agreed to was something else.
void CUIItemExchange::TakeBackLock() const
{
    // Tests the wish and not ownLock, so that a lock still under way to the server is taken back
    // too, and a second change by the partner does not send a second request.
    if (!g_Trade.wantedLock)
        return;
    g_Trade.question.Withdraw();
    RequestLock(false);
}

void CUIItemExchange::SetLock(int sid, bool locked)
{
    const Side& side = SideOf(sid);
    side.overlay->SetVisible(locked);
    // An unlocking by either side also drops a question that AskConfirm has put off.
    g_Trade.isToConfirm &= locked;
    if (!locked && g_Trade.question.IsOpen())
    {
        // What the player was to agree to may change now.
        g_Trade.question.Withdraw();
        // AskConfirm had switched the button off. When the partner unlocks, the function returns
        // below without setting it, so it must be restored here.
        m_unlockButton->SetUsable(true);
    }
    if (&side == &m_partner)
        return;

    // The server's word replaces the wish as well. Arrives stands first in the condition below so
    // that each answer for the player's side reaches it, whether or not a question waits.
    g_Trade.ownLock = g_Trade.wantedLock = locked;
    m_lockButton->SetUsable(!locked);
    m_unlockButton->SetUsable(locked);
    m_moneyButton->SetUsable(!locked);
    // Both sides were locked before it could be taken back.
    if (g_Trade.lockAnswer.Arrives() && g_Trade.isToConfirm)
        AskConfirm();
}

void CUIItemExchange::AskConfirm()
{
    // While the player's lock is being taken back, the server may not know it yet.
    g_Trade.isToConfirm = g_Trade.ownLock && !g_Trade.wantedLock;
    // A question put off here is asked by SetLock once the answer for the player's side shows that
    // the lock still stands.
    if (g_Trade.question.IsOpen() || g_Trade.isToConfirm)
        return;
    m_unlockButton->SetUsable(false);
    g_Trade.question = AskYesNo(
        *this, kMessageAskConfirm, m_partner.name->GetString(),
        [] { SendCommand(Request(Command::Trade, TradeSub::Confirm)); },
        [] { SendCommand(Request(Command::Trade, TradeSub::Cancel)); });
    // Both offers stay in sight while the player decides. The box may still show something else.
    const Asker* asker = g_Trade.question.IsOpen() ? g_pMsgBox->WhoAsks() : nullptr;
    if (asker && asker->IsWithin(*this))
        g_pMsgBox->PlaceNextTo(*this, ui_side::kLeft | ui_side::kCentreY);
}

void CUIItemExchange::DeleteTradedItems()
{
    // Items whose offer was never answered are left for EndTrade to give back.
    for (PlacedItem& place : m_ownItems)
        if (IsAccepted(place))
            place.Consume();
}
