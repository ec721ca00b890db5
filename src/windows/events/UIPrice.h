#pragma once

#include "base/Color.h"
#include "ui/J8UIBase.h"
#include "ui/Pending.h"
#include "ui/ScrolledPane.h"

#include <optional>

class CJ8UIButton;
class CJ8UIString;
class CUIItemIcon;
struct ItemTableRow;

// Its amount tells a bid from the others.
struct PriceBid
{
    int64_t amount = 0;
    bool alone = false;  // nobody else has bid as much
};

// A prize to bid for.
struct PriceEvent
{
    enum class State : uint8_t
    {
        Decided = 2,
        Announced = 3,
        Open = 5,
    };

    int32_t id = 0;
    int32_t prizeItemId = 0;
    std::array<int32_t, 3> coinItemIds{};
    std::string description{};
    std::string start{};
    std::string end{};
    State state{};
    std::string winner{};
    bool received = false;  // also when somebody else has won
    int64_t winningAmount = 0;
    std::vector<PriceBid> bids{};  // the newest last
};

// The bidding events, one at a time. Every bid costs coins from the bag, whatever its amount.
class CUIPrice : public CJ8UIBase
{
public:
    CUIPrice();
    ~CUIPrice() override;

    // The event that was shown before stays, if it is among them. Otherwise the first takes its place.
    void SetEvents(std::vector<PriceEvent> events);
    // Whether there is anything to bid for, now or soon.
    bool IsBidding() const;
    // Events that are not listed are ignored.
    void AddBid(int32_t eventId, const PriceBid& bid);
    void SetReceived(int32_t eventId);
    // A bid or a claim has been answered.
    void EndRequest() { m_request.End(); }
    void SetOpen(int32_t eventId);
    void SetWinner(int32_t eventId, const std::string& winner, int64_t amount);
    void RenameWinner(const std::string& oldName, const std::string& newName);

    // Without a listed event the window says that there is none.
    void ShowEvent(std::optional<int32_t> eventId);
    // That for which an amount is being typed; another may be shown by now.
    int32_t GetBidEventId() const { return m_bidEventId; }
    // Asks, and then bids.
    void ConfirmBid(int32_t eventId, int64_t amount);

    void Release() override;
    bool Load(LoadContext& file) override;
    void Tick() override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    PriceEvent* Find(int32_t eventId);
    static int CountCoins(const PriceEvent& event);
    void ShowPrize(const PriceEvent* event);
    void ShowState(const PriceEvent& event);
    void ShowBids(const PriceEvent& event);
    void ShowNothing();
    void Page(int by);
    void OnBidButton();
    void StartBid(const PriceEvent& event);
    void SendBid(int32_t eventId, int64_t amount, int64_t price);

    CJ8UIBase* m_itemArea = nullptr;
    CJ8UIString* m_name = nullptr;
    CJ8UIString* m_description = nullptr;
    CJ8UIString* m_start = nullptr;
    CJ8UIString* m_end = nullptr;
    CJ8UIString* m_content = nullptr;
    CJ8UIString* m_coins = nullptr;
    CJ8UIString* m_winner = nullptr;
    CJ8UIString* m_number = nullptr;
    CJ8UIString* m_countLabel = nullptr;
    CJ8UIString* m_count = nullptr;
    CJ8UIButton* m_bid = nullptr;
    std::array<CJ8UIButton*, 2> m_pages{};
    ScrolledPane m_list;
    UIPtr<CUIItemIcon> m_prize;
    Color m_numberColour = 0;

    std::vector<PriceEvent> m_events;
    int32_t m_eventId = 0;
    int32_t m_bidEventId = 0;
    std::optional<std::pair<int32_t, int64_t>> m_sentBid;  // the event and the amount, which its answer names
    Pending m_request;
};
