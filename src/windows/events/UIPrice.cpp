/*
 * Shows one bidding event at a time and carries the player's bids and claims to the server.
 * SetEvents replaces the list, AddBid, SetOpen, SetWinner and SetReceived change single entries,
 * and the window is redrawn through ShowEvent. A bid runs from OnBidButton to StartBid, which
 * opens the keypad, then from ConfirmBid, which asks with the price, to SendBid. These last two
 * take an event id and look it up again, because the list may be replaced while the player types
 * or answers. m_sentBid remembers which bid awaits its answer, so that AddBid can end the request.
 */
#include "windows/events/UIPrice.h"

#include "base/Log.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/GameCommands.h"
#include "ui/ChildBinder.h"
#include "ui/Question.h"
#include "windows/items/ItemCell.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int kRowGap = 5;
constexpr Color kRisingColour = 0xFFFF8040;  // of a price that grows with each bid

constexpr int32_t kTextDone = 169;
constexpr int32_t kTextStart = 1032;
constexpr int32_t kTextEnd = 1033;
constexpr int32_t kTextBid = 1034;
constexpr int32_t kTextClaim = 1035;
constexpr int32_t kTextTitle = 1036;
constexpr int32_t kTextShared = 1037;
constexpr int32_t kTextAlone = 1038;
constexpr int32_t kTextWinner = 1039;
constexpr int32_t kTextWinningBid = 1041;
constexpr int32_t kTextNotYet = 1044;
constexpr int32_t kTextPrice = 1140;
constexpr int32_t kTextBidsLeft = 1141;
constexpr int32_t kTextBidsOver = 1142;

constexpr int32_t kTableTextNoEvent = 3074;
constexpr int32_t kTableTextCoins = 3075;
constexpr int32_t kTableTextAnnounced = 3076;
constexpr int32_t kTableTextOpen = 3078;
constexpr int32_t kTableTextNobodyWon = 3080;
constexpr int32_t kTableTextNoWinningBid = 3081;

constexpr int32_t kMessageNotEnoughCoins = 9002;
constexpr int32_t kMessageTakesNoBids = 9007;
constexpr int32_t kMessageNotTheWinner = 9008;
constexpr int32_t kMessageNoBidsLeft = 9013;
constexpr int32_t kMessageAskBid = 9018;
constexpr int32_t kMessageBadAmount = 53244;

std::string Labelled(int32_t label, std::string_view value)
{
    return fmt::format("{} : {}", GetUIString(label), value);
}

std::string Labelled(int32_t label, int64_t value)
{
    return Labelled(label, std::to_string(value));
}

// Of the next bid, in coins.
int64_t PriceOf(const PriceEvent& event, const PriceTableRow& row)
{
    // With a row price of 3 and four bids made, an escalating event asks 3 * (4 + 1) = 15, a flat
    // one 3.
    return int64_t{row.price} * (row.escalating ? std::ssize(event.bids) + 1 : 1);
}

// The bag's slots that pay; they may hold less.
std::vector<uint16_t> FindCoins(const PriceTableRow& row, int64_t needed)
{
    std::vector<uint16_t> slots;
    // Slots are taken kind by kind in the row's order until the stacks cover the price. With 5
    // needed and stacks of 3 and 4, needed falls to 2 and then to -2, and further slots are passed
    // over.
    for (const int32_t coin : row.coinItemIds)
        for (const int slot : item_slot::kBag)
            if (const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot);
                needed > 0 && item && item->itemId == coin)
            {
                slots.push_back(static_cast<uint16_t>(slot));
                needed -= item->count;
            }
    return slots;
}
}  // namespace

CUIPrice::CUIPrice() : CJ8UIBase(Escape::Closes) {}

CUIPrice::~CUIPrice() = default;

void CUIPrice::Release()
{
    m_prize.reset();
    CJ8UIBase::Release();
}

bool CUIPrice::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIPrice");
    m_itemArea = bind.Control("area_item");
    m_name = bind.Text("text_name");
    m_description = bind.Text("text_describe");
    m_start = bind.Text("text_period_start");
    m_end = bind.Text("text_period_end");
    m_content = bind.Text("text_content");
    m_coins = bind.Text("text_chance");
    m_winner = bind.Text("text_winner");
    m_number = bind.Text("text_number");
    // Kept before ShowState can recolour the text, so that a flat price gets its loaded colour
    // back.
    m_numberColour = m_number->GetColor();
    m_countLabel = bind.Text("text_Bid_Count1");
    m_count = bind.Text("text_Bid_Count2");
    m_bid = bind.Button("button_bid").OnClick([this] { OnBidButton(); });
    m_pages = {bind.Button("button_left").OnEachClick([this] { Page(-1); }),
               bind.Button("button_right").OnEachClick([this] { Page(1); })};
    m_list.Attach(*this, *bind.Control("area_content"), *bind.ScrollBar("scroll"),
                  m_content->GetLineHeight() + kRowGap);

    bind.Text("text_title").Caption(GetUIString(kTextTitle));
    bind.Control("image-coin")->SetTooltipText(GetTableString(kTableTextCoins));
    bind.Button("button_ok").Caption(GetUIString(kTextOk)).OnClick([this] { SetVisible(false); });
    bind.Button("button_close").OnClick([this] { SetVisible(false); });
    // Last, since it writes to the texts, buttons and list bound above.
    ShowEvent(std::nullopt);
    return true;
}

void CUIPrice::Tick()
{
    if (!IsVisible())
        return;
    // Counted anew on each visible tick, so changes in the bag show without any notice to this
    // window.
    const PriceEvent* event = Find(m_eventId);
    m_coins->SetNumber(event ? CountCoins(*event) : 0);
    CJ8UIBase::Tick();
}

MouseResult CUIPrice::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (TakesMouse())
        m_list.TakeWheel(point);
    return CJ8UIBase::MouseProc(flags, point, previous);
}

// ---- The events

PriceEvent* CUIPrice::Find(int32_t eventId)
{
    // The pointer leads into m_events and holds only until SetEvents replaces the vector. Across a
    // question, keep the id instead.
    const auto event = std::ranges::find(m_events, eventId, &PriceEvent::id);
    return event == m_events.end() ? nullptr : &*event;
}

void CUIPrice::SetEvents(std::vector<PriceEvent> events)
{
    m_events = std::move(events);
    // An empty list leaves m_eventId alone; ShowEvent then finds nothing and shows the empty
    // window.
    if (!Find(m_eventId) && !m_events.empty())
        m_eventId = m_events.front().id;
    ShowEvent(m_eventId);
}

bool CUIPrice::IsBidding() const
{
    return std::ranges::any_of(m_events, [](const PriceEvent& event) {
        return event.state == PriceEvent::State::Announced || event.state == PriceEvent::State::Open;
    });
}

void CUIPrice::AddBid(int32_t eventId, const PriceBid& bid)
{
    // The answer to the player's own bid names the same event and amount. The request ends even if
    // the event has meanwhile left the list; otherwise m_request would stay pending and StartBid
    // would do nothing.
    if (m_sentBid == std::pair(eventId, bid.amount))
    {
        m_sentBid.reset();
        EndRequest();
    }
    PriceEvent* event = Find(eventId);
    if (!event)
        return;
    // A known amount is overwritten in place, for instance when it is no longer alone. It keeps
    // its number in the list and does not use up another of the allowed bids.
    if (const auto same = std::ranges::find(event->bids, bid.amount, &PriceBid::amount);
        same != event->bids.end())
        *same = bid;
    else
        event->bids.push_back(bid);
    if (eventId == m_eventId)
        ShowEvent(eventId);
}

void CUIPrice::SetReceived(int32_t eventId)
{
    EndRequest();
    if (PriceEvent* event = Find(eventId))
    {
        event->received = true;
        // This turns the window to the event even if another was shown; AddBid and SetWinner
        // redraw only the one shown.
        ShowEvent(eventId);
    }
}

void CUIPrice::SetOpen(int32_t eventId)
{
    if (PriceEvent* event = Find(eventId))
    {
        event->state = PriceEvent::State::Open;
        ShowEvent(eventId);
    }
}

void CUIPrice::SetWinner(int32_t eventId, const std::string& winner, int64_t amount)
{
    PriceEvent* event = Find(eventId);
    if (!event)
        return;
    event->winner = winner;
    event->winningAmount = amount;
    event->state = PriceEvent::State::Decided;
    // Only the winner has something to claim. For everyone else the matter counts as received, and
    // ShowState captions the button as done.
    event->received = winner != g_pMyPlayer->GetName();
    if (eventId == m_eventId)
        ShowEvent(eventId);
}

void CUIPrice::Page(int by)
{
    EndQuestions();
    // If the shown id is not listed, shown equals the size, and the clamp still gives a valid
    // index. With three events, paging right from index 2 gives 3, clamped back to 2.
    const auto shown = std::ranges::find(m_events, m_eventId, &PriceEvent::id) - m_events.begin();
    if (!m_events.empty())
        ShowEvent(
            m_events[static_cast<size_t>(std::clamp<ptrdiff_t>(shown + by, 0, std::ssize(m_events) - 1))].id);
}

int CUIPrice::CountCoins(const PriceEvent& event)
{
    int count = 0;
    for (const int32_t coin : event.coinItemIds)
        if (coin != 0)
            count += CountItemById(coin, true);
    return count;
}

// ---- Showing one

void CUIPrice::ShowEvent(std::optional<int32_t> eventId)
{
    const PriceEvent* event = eventId ? Find(*eventId) : nullptr;
    if (event)
        m_eventId = event->id;
    ShowPrize(event);
    m_start->SetString(Labelled(kTextStart, event ? event->start : ""));
    m_end->SetString(Labelled(kTextEnd, event ? event->end : ""));
    m_list.Clear();
    // m_content is the message when there is no event, and otherwise the hidden pattern from which
    // ShowBids copies its rows.
    m_content->SetVisible(!event);
    if (event)
    {
        ShowState(*event);
        ShowBids(*event);
    }
    else
        ShowNothing();
    for (CJ8UIButton* page : m_pages)
        page->SetVisible(m_events.size() > 1);
}

void CUIPrice::ShowPrize(const PriceEvent* event)
{
    m_prize.reset();
    const ItemTableRow* row = event ? ItemTable::Find(event->prizeItemId) : nullptr;
    if (row)
        m_prize = ShowItemIn(*m_itemArea, {.itemId = event->prizeItemId, .count = 1}, CellLook::Large);
    m_name->SetString(row ? row->name : "");
    m_description->SetString(event ? event->description : "");
}

void CUIPrice::ShowNothing()
{
    for (CJ8UIString* text : {m_winner, m_number, m_countLabel, m_count})
        text->SetString("");
    m_content->SetString(GetTableString(kTableTextNoEvent));
    m_bid->SetText(GetUIString(kTextBid));
}

void CUIPrice::ShowState(const PriceEvent& event)
{
    const PriceTableRow* row = g_pTableMgr->eventPrices.Find(event.id);
    // Each case fills only what applies; what stays empty clears the text left by the event shown
    // before.
    std::string winner, number, countLabel, count;
    bool rises = false;
    switch (event.state)
    {
    case PriceEvent::State::Decided:
        if (event.winningAmount != 0)
        {
            winner = Labelled(kTextWinner, event.winner);
            number = Labelled(kTextWinningBid, event.winningAmount);
        }
        else
        {
            winner = GetTableString(kTableTextNobodyWon);
            number = GetTableString(kTableTextNoWinningBid);
        }
        countLabel = GetUIString(kTextBidsOver);
        m_bid->SetText(GetUIString(event.received ? kTextDone : kTextClaim));
        break;
    case PriceEvent::State::Announced:
        winner = GetTableString(kTableTextAnnounced);
        countLabel = GetUIString(kTextBidsLeft);
        if (row)
        {
            number = Labelled(kTextPrice, row->price);
            count = std::to_string(row->maxBids);
            rises = row->escalating != 0;
        }
        m_bid->SetText(GetUIString(kTextNotYet));
        break;
    case PriceEvent::State::Open:
        winner = GetTableString(kTableTextOpen);
        countLabel = GetUIString(kTextBidsLeft);
        if (row)
        {
            number = Labelled(kTextPrice, PriceOf(event, *row));
            // With 5 bids allowed and 3 made, 2 are left. More bids than allowed show 0, not a
            // negative number.
            count = std::to_string(std::max<int64_t>(0, row->maxBids - std::ssize(event.bids)));
            rises = row->escalating != 0;
        }
        m_bid->SetText(GetUIString(kTextBid));
        break;
    }
    m_winner->SetString(winner);
    m_number->SetString(number);
    m_number->SetColor(rises ? kRisingColour : m_numberColour);
    m_countLabel->SetString(countLabel);
    m_count->SetString(count);
}

void CUIPrice::RenameWinner(const std::string& oldName, const std::string& newName)
{
    // OnBidButton compares the stored winner with the player's name, so a renamed winner could not
    // claim if the old name stayed.
    for (PriceEvent& event : m_events)
        if (event.winner == oldName)
            event.winner = newName;
    ShowEvent(m_eventId);
}

// The newest first, numbered from the oldest.
void CUIPrice::ShowBids(const PriceEvent& event)
{
    CJ8UIBase& content = m_list.Content();
    const int lineHeight = m_content->GetLineHeight();
    int y = 0;
    // The number runs from the size down to 1, so an empty list is skipped and the unsigned value
    // does not wrap. Three bids give rows 3, 2 and 1 from bids[2], bids[1] and bids[0].
    for (size_t number = event.bids.size(); number > 0; --number)
    {
        const PriceBid& bid = event.bids[number - 1];
        CJ8UIString& row = content.CreateCopyAs<CJ8UIString>(*m_content);
        row.SetVisible(true);
        row.AddStyle(text_style::kSingleLine);
        row.SetString(fmt::format("{} : {} ({})", number, bid.amount,
                                  GetUIString(bid.alone ? kTextAlone : kTextShared)));
        row.SetRegion(Rect::At(content.GetPos() + Point{0, y}, {content.GetWidth(), lineHeight}));
        y += lineHeight + kRowGap;
    }
    m_list.SetContentHeight(y);
}

// ---- Bidding

void CUIPrice::OnBidButton()
{
    const PriceEvent* event = Find(m_eventId);
    if (!event)
        return;
    // The winner is checked before received, which is also true for those who lost. They get a
    // message, whereas a winner who has already claimed gets no reaction.
    if (event->state == PriceEvent::State::Open)
        StartBid(*event);
    else if (event->state == PriceEvent::State::Announced)
        Refuse(kMessageTakesNoBids);
    else if (event->state == PriceEvent::State::Decided && event->winner != g_pMyPlayer->GetName())
        Refuse(kMessageNotTheWinner);
    else if (event->state == PriceEvent::State::Decided && !event->received)
        m_request.Send(Request(Command::Bidding, BiddingSub::Claim).I32(event->id));
}

void CUIPrice::StartBid(const PriceEvent& event)
{
    const PriceTableRow* row = g_pTableMgr->eventPrices.Find(event.id);
    // While a bid or claim awaits its answer no new bid starts, since the answer may change the
    // price and the bids left.
    if (!row || m_request)
        return;
    if (CountCoins(event) < PriceOf(event, *row))
        Refuse(kMessageNotEnoughCoins);
    else if (std::ssize(event.bids) >= row->maxBids)
        Refuse(kMessageNoBidsLeft);
    else
    {
        m_bidEventId = event.id;
        g_pUIHandler->GetUICalculation()->Ask(*this, KeypadMode::Bid);
    }
}

void CUIPrice::ConfirmBid(int32_t eventId, int64_t amount)
{
    const PriceEvent* event = Find(eventId);
    const PriceTableRow* row = g_pTableMgr->eventPrices.Find(eventId);
    if (!event || !row)
        return;
    // The price named in the question is handed on, so that SendBid can tell whether the player
    // agreed to the one that still holds.
    const int64_t price = PriceOf(*event, *row);
    AskYesNo(*this, kMessageAskBid, price, [=, this] { SendBid(eventId, amount, price); });
}

void CUIPrice::SendBid(int32_t eventId, int64_t amount, int64_t price)
{
    const PriceEvent* event = Find(eventId);
    const PriceTableRow* row = g_pTableMgr->eventPrices.Find(eventId);
    if (amount < 0 || amount > std::numeric_limits<int32_t>::max())
        Refuse(kMessageBadAmount);
    else if (!event || CountCoins(*event) == 0)
        Refuse(kMessageNotEnoughCoins);
    else if (row && (m_request || PriceOf(*event, *row) != price))
        ConfirmBid(eventId, amount);  // the bid before may make this one dearer
    else if (row)
    {
        const std::vector<uint16_t> slots = FindCoins(*row, price);
        ByteWriter request = Request(Command::Bidding, BiddingSub::Bid).I32(eventId).I64(amount);
        request.U16(static_cast<uint16_t>(slots.size()));
        for (const uint16_t slot : slots)
            request.U16(slot);
        // Remembered only when Send reports success; AddBid compares this pair with each bid that
        // comes in.
        if (m_request.Send(request))
            m_sentBid = {eventId, amount};
        WriteLog(" 천금당 ID({})   보낸패킷수({})", eventId, slots.size());
        WriteLog("{}", fmt::join(slots, ", "));
    }
}
