// Buying and selling at the auction house, and what the server says to it.
#include "windows/items/UIAuctionHouse.h"

#include "data/MsgMgr.h"
#include "data/Placeholder.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/commands/AuctionCommands.h"
#include "ui/Question.h"
#include "windows/items/AgreedItems.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/Money.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kMessagePlaceItem = 74;
constexpr int32_t kMessageAskBuy = 75;
constexpr int32_t kMessageAskRegister = 76;
constexpr int32_t kMessageNoItem = 77;
constexpr int32_t kMessageNoPrice = 78;
constexpr int32_t kMessageNoSlotLeft = 80;
constexpr int32_t kMessageBought = 86;
constexpr int32_t kMessageMoneyCollected = 87;
constexpr int32_t kMessageItemReturned = 88;
constexpr int32_t kMessageTooMuchMoney = 202;
constexpr int32_t kMessageFeeTooHigh = 203;
constexpr int32_t kMessageTooExpensive = 206;
constexpr int32_t kMessageAskCancel = 207;
constexpr int32_t kMessageNoRoom = 20016;
constexpr int32_t kMessageNotByAuction = 53246;
constexpr int32_t kTextSecondTabClosed = 759;

constexpr size_t kMostCollected = 19;  // by one request
constexpr size_t kMostFound = 20;

bool RefuseInBox(const std::string& text)
{
    g_pMsgMgr->ShowString(DisplayKind::Box, text);
    return false;
}

bool CanTakeMoney(int64_t amount)
{
    return g_pMyPlayer->m_llMoney + amount <= kMostMoney || Refuse(kMessageTooMuchMoney);
}

bool HasRoomFor(int itemCount)
{
    return CountEmptyBagSlots() >= itemCount || Refuse(kMessageNoRoom);
}
}  // namespace

void CUIAuctionHouse::OnAction(size_t row)
{
    if (m_currentTab == Tab::None)
        return;
    const AuctionEntry* entry = ListOf(m_currentTab).Find(m_rows[row].GetEntryId());
    if (!entry)
        return;
    if (m_currentTab == Tab::Search)
        AskBuy(*entry);
    else if (entry->status == AuctionEntry::Status::OnSale)
        AskCancel(*entry);
    else
        Collect(entry->entryId);
}

// ---- Buying

void CUIAuctionHouse::AskBuy(const AuctionEntry& entry)
{
    if (!HasRoomFor(1))
        return;
    if (g_pMyPlayer->m_llMoney < entry.price)
    {
        Refuse(kMessageTooExpensive);
        return;
    }

    const std::string question =
        FillAfterBrackets(GetMessageText(kMessageAskBuy), {entry.GetName(), FormatMoney(entry.price)});
    AskYesNo(*this, question, [this, id = entry.entryId] { SendBuy(id); });
}

// Unless it has left the list by now.
void CUIAuctionHouse::SendBuy(int32_t id)
{
    const AuctionEntry* entry = m_results.Find(id);
    if (!entry || m_currentTab != Tab::Search)
        return;
    m_selectedEntry = *entry;
    Send(Request(Command::AuctionHouse, AuctionSub::Buy)
             .I32(id)
             .I64(m_selectedEntry.serverKey)
             .I32(m_selectedEntry.sellerId));
    Await();
}

// ---- Selling

void CUIAuctionHouse::PlaceItemForSale(const CUIItemIcon& icon)
{
    if (m_currentTab == Tab::Sales && CanRegister(icon))
        m_registerPanel.Put(icon.item);
}

void CUIAuctionHouse::DropOnSale()
{
    if (!CUIItemWndBase::IsItemPicked())
        return m_registerPanel.Clear();
    PlaceItemForSale(*CUIItemWndBase::s_pPickedIcon);
    CUIItemWndBase::CancelPickedItem();
}

bool CUIAuctionHouse::CanRegister(const CUIItemIcon& icon)
{
    const ItemTableRow* row = icon.GetRow();
    const int slot = icon.item.slot;
    if (!row)
        return Refuse(kMessageNoItem);
    if (IsOnClosedTab(slot))
        return RefuseInBox(GetUIString(kTextSecondTabClosed));
    if (!item_slot::IsInBag(slot))
        return item_slot::IsWorn(slot) && RefuseInBox(GetMessageText(item_message::kTakeOffFirst));

    if (const std::string& reason = GetMessageText(kMessageNotByAuction);
        row->tradeRule == trade_rule::kNoAuction && !reason.empty())
        return RefuseInBox(reason);
    if (row->tradeRule != trade_rule::kFree || row->subKind == item_sub_kind::kPersonal)
        return RefuseInBox(GetMessageText(item_message::kNotTradable));
    if (icon.IsDisabled())
        return RefuseInBox(GetMessageText(item_message::kInWindow));
    if (row->subKind != item_sub_kind::kAlwaysActivates && icon.CheckSpecialUse())
        return false;
    if (StaysWithItsOwner(icon.item) || IsOneOf(icon.item.state, ItemState::Locked, ItemState::Started))
        return RefuseInBox(GetMessageText(item_message::kNotTradable));
    return m_sales.entries.size() < kRegistrationLimit || Refuse(kMessageNoSlotLeft);
}

void CUIAuctionHouse::OpenPriceKeypad()
{
    if (!m_registerPanel.Icon())
    {
        Refuse(kMessagePlaceItem);
        return;
    }
    g_pUIHandler->GetUICalculation()->Ask(*this, KeypadMode::AuctionPrice);
}

void CUIAuctionHouse::AskRegister()
{
    const int64_t price = m_registerPanel.GetPrice();
    int32_t refusal = 0;
    if (!m_registerPanel.Icon())
        refusal = kMessagePlaceItem;
    else if (m_sales.entries.size() >= kRegistrationLimit)
        refusal = kMessageNoSlotLeft;
    else if (price <= 0)
        refusal = kMessageNoPrice;
    else if (g_pMyPlayer->m_llMoney < AuctionFee(price))
        refusal = kMessageFeeTooHigh;
    if (refusal != 0)
    {
        Refuse(refusal);
        return;
    }

    const ItemInstance& item = m_registerPanel.Icon()->item;
    const std::string question = FillAfterBrackets(
        GetMessageText(kMessageAskRegister), {m_registerPanel.Icon()->GetRow()->name, FormatMoney(price)});
    AskYesNo(*this, question, [this, item, price] { SendRegister(item, price); });
}

void CUIAuctionHouse::SendRegister(const ItemInstance& item, int64_t price)
{
    const CUIItemIcon* icon = m_registerPanel.GetPrice() == price ? m_registerPanel.Icon() : nullptr;
    if (m_answer || !RequireSameGoods(item, icon))
        return;
    Send(Request(Command::AuctionHouse, AuctionSub::Register)
             .U16(icon->item.slot)
             .I64(price)
             .U8(m_registerPanel.GetPeriod()));
    Await();
}

// ---- The player's own entries

void CUIAuctionHouse::RequestMySales()
{
    if (m_answer || !Send(Request(Command::AuctionHouse, AuctionSub::OwnEntries)))
        return;
    m_sales.entries.clear();
    ShowList(Tab::Sales);
    AwaitList();
}

void CUIAuctionHouse::AskCancel(const AuctionEntry& entry)
{
    if (g_pMyPlayer->m_llMoney + AuctionFee(entry.price) >= kMostMoney)
    {
        Refuse(kMessageTooMuchMoney);
        return;
    }
    if (const std::string& question = GetMessageText(kMessageAskCancel); !question.empty())
        AskYesNo(*this, question, [this, id = entry.entryId] { Collect(id); });
}

void CUIAuctionHouse::Collect(int32_t id)
{
    const AuctionEntry* entry = m_sales.Find(id);
    if (m_currentTab != Tab::Sales || !entry || entry->status >= AuctionEntry::Status::Found)
        return;
    const bool sold = entry->status == AuctionEntry::Status::Sold;
    if (sold ? CanTakeMoney(entry->price) : HasRoomFor(1) && CanTakeMoney(AuctionFee(entry->price)))
        SendCollect({&entry, 1});
}

void CUIAuctionHouse::CollectAll()
{
    std::vector<const AuctionEntry*> ready;
    int64_t money = 0;
    int items = 0;
    for (const AuctionEntry& entry : m_sales.entries)
    {
        if (ready.size() == kMostCollected)
            break;
        if (entry.status != AuctionEntry::Status::Sold && entry.status != AuctionEntry::Status::Unsold)
            continue;
        if (entry.status == AuctionEntry::Status::Sold)
            money += entry.price;
        else if (!HasRoomFor(++items))
            return;
        if (!CanTakeMoney(money))
            return;
        ready.push_back(&entry);
    }
    if (!ready.empty() && m_currentTab == Tab::Sales)
        SendCollect(ready);
}

void CUIAuctionHouse::SendCollect(std::span<const AuctionEntry* const> entries)
{
    ByteWriter request = Request(Command::AuctionHouse, AuctionSub::Collect).U8(entries.size());
    for (const AuctionEntry* entry : entries)
        request.U8(entry->status).I32(entry->entryId).I64(entry->price);
    Send(request);
    Await();
}

// ---- Replies

void CUIAuctionHouse::OnAuctionPacket(ByteReader& in)
{
    if (!IsVisible())
        return;
    const auto sub = in.Read<AuctionSub>();
    const uint16_t result = in.U16();
    if (in.Failed())
        return;

    if (!IsSuccess(result))
    {
        g_pMsgMgr->ShowMessage(result);
        return sub == AuctionSub::Close ? SetVisible(false) : EndWaiting();
    }
    switch (sub)
    {
    case AuctionSub::Search: OnSearchResult(in); break;
    case AuctionSub::Register: OnRegistered(in); break;
    case AuctionSub::Buy: OnBought(in); break;
    case AuctionSub::OwnEntries: OnMySalesList(in); break;
    case AuctionSub::Collect: OnCollected(in); break;
    case AuctionSub::Close: break;
    }
    EndWaiting();
}

void CUIAuctionHouse::OnSearchResult(ByteReader& in)
{
    const size_t count = in.U16();
    if (count > kMostFound)
        return;

    std::vector<AuctionEntry> found(count);
    int pageCount = 1;
    for (AuctionEntry& entry : found)
    {
        pageCount = in.I32();
        if (pageCount <= 0)
            break;
        entry.ReadOffer(in);
    }
    if (in.Failed())
        return;

    const bool nothing = pageCount <= 0;
    if (nothing)
        found.clear();
    m_pageCount = nothing ? 1 : pageCount;
    m_currentPage = nothing ? 1 : m_lastCriteria.page;
    m_sortOrder = m_lastCriteria.sortOrder;
    m_results.entries = std::move(found);
    ShowList(Tab::Search);
    SetSortMark();
    SetPageButtons();
}

void CUIAuctionHouse::OnRegistered(ByteReader& in)
{
    AuctionEntry entry{.status = AuctionEntry::Status::OnSale};
    entry.daysLeft = GetSaleDays(in.U8());
    entry.entryId = in.I32();
    entry.ReadPrice(in);
    entry.serverKey = in.I64();
    entry.ReadItem(in);
    if (in.Failed())
        return;

    m_registerPanel.OnRegistered();
    m_sales.entries.push_back(std::move(entry));
    SortSales();
}

void CUIAuctionHouse::OnBought(ByteReader& in)
{
    const int32_t id = in.I32();
    if (in.Failed())
        return;
    // It may have scrolled out of the list, or the player may have searched anew.
    const std::optional<AuctionEntry> listed = TakeEntryById(Tab::Search, id);
    g_pMsgMgr->ShowMessage(kMessageBought, (listed ? *listed : m_selectedEntry).GetName());
}

void CUIAuctionHouse::OnMySalesList(ByteReader& in)
{
    constexpr size_t kEntrySize = 107;
    std::vector<AuctionEntry> entries(in.CheckCount(in.U16(), kEntrySize));
    for (AuctionEntry& entry : entries)
    {
        entry.status = in.Read<AuctionEntry::Status>();
        entry.ReadOffer(in);
    }
    if (in.Failed())
        return;
    m_sales.entries = std::move(entries);
    SortSales();
}

// Those on sale first, then the sold, and the dearest of each before the others.
void CUIAuctionHouse::SortSales()
{
    // The entries themselves are too large to be moved about by a sort.
    std::vector<std::tuple<AuctionEntry::Status, int64_t, size_t>> order;
    for (const AuctionEntry& entry : m_sales.entries)
        order.emplace_back(entry.status, -entry.price, order.size());
    std::ranges::sort(order);

    std::vector<AuctionEntry> sorted;
    sorted.reserve(order.size());
    for (const auto& [status, price, index] : order)
        sorted.push_back(std::move(m_sales.entries[index]));
    m_sales.entries = std::move(sorted);
    ShowList(Tab::Sales);
}

void CUIAuctionHouse::OnCollected(ByteReader& in)
{
    std::vector<int32_t> ids(in.U8());
    for (int32_t& id : ids)
    {
        in.Skip(1);
        id = in.I32();
    }
    if (in.Failed())
        return;

    for (const int32_t id : ids)
    {
        const std::optional<AuctionEntry> entry = TakeEntryById(Tab::Sales, id);
        if (!entry)
            continue;
        if (entry->status == AuctionEntry::Status::Sold)
            g_pMsgMgr->ShowMessage(kMessageMoneyCollected, FormatMoney(entry->price));
        else if (entry->status < AuctionEntry::Status::Found)
            g_pMsgMgr->ShowMessage(kMessageItemReturned, entry->GetName());
    }
}
