// Games, bids and other pastimes.

#include "sandbox/server/Script.h"

#include <utility>

namespace stand_in
{
namespace
{

constexpr int32_t kFeastCoin = 14041;
constexpr int32_t kDiceItem = 14043;

// ---- Bids

enum BiddingSub : uint8_t
{
    kAllBids = 0,
    kBid = 1,
    kNewBid = 2,
    kClaim = 3,
    kReceived = 4,
    kWon = 6,
};

constexpr uint8_t kOpenForBids = 5;
constexpr int64_t kSorasBid = 500;
constexpr double kBiddingSeconds = 20;

Body& PutPrize(Body& body, int32_t event, int32_t item, std::string_view text)
{
    body.I32(event).I32(item).I32(kFeastCoin).I32(0).I32(0);
    return body.Text(text).Text("now").Text("20 seconds after your first bid").U8(kOpenForBids);
}

Body& PutBid(Body& body, const Bid& bid)
{
    constexpr int32_t kBidders = 1;  // of that amount
    return body.I32(bid.event).I64(bid.amount).I32(kBidders);
}

Item PrizeOf(int32_t event)
{
    return {event == 1 ? sample_item::kSword : sample_item::kPotion};
}

void DecideBids(Visit& visit, int32_t event)
{
    int64_t best = 0;
    for (const Bid& bid : visit.scene.bids)
        if (bid.event == event && bid.amount <= visit.character.money)
            best = std::max(best, bid.amount);
    std::erase_if(visit.scene.bids, [event](const Bid& bid) { return bid.event == event; });
    const bool won = best > kSorasBid;
    if (won)
    {
        Pay(visit, best);
        visit.character.prizes.insert(event);
    }
    Body body = Body(kBidding).U8(kWon).I32(event).Text(won ? visit.character.name : "Sora");
    visit.Send(body.I64(won ? best : kSorasBid));
}

// Whoever bids more than Sora wins and pays it, so that a bid above what the purse holds does not count.
void OnBidding(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    const int32_t event = in.I32();
    if (sub == kClaim)
    {
        visit.character.prizes.erase(event);
        Give(visit, PrizeOf(event));
        return visit.Send(Body(kBidding).U8(kReceived).I32(event));
    }

    const Bid bid{event, in.I64()};
    for (uint16_t slots = in.U16(); slots > 0; --slots)
        Take(visit, in.U16());
    std::vector<Bid>& bids = visit.scene.bids;
    if (std::ranges::count(bids, event, &Bid::event) == 0)
        visit.After(kBiddingSeconds, [event](Visit& later) { DecideBids(later, event); });
    bids.push_back(bid);
    Body reply = Body(kBidding).U8(kNewBid);
    visit.Send(PutBid(reply, bid));
}

// ---- The board game. Sora is a poor player: she fills the rim.

enum BoardSub : uint8_t
{
    kChallenge = 1,
    kAnswer = 2,
    kMove = 3,
    kOver = 4,
    kGiveUp = 6,
};

class Board
{
public:
    static constexpr int kSide = 17;

    uint8_t& At(int column, int row) { return m_stones.at(static_cast<size_t>(column * kSide + row)); }

    // Five stones of the player's in a row, through that one.
    bool IsWon(int column, int row)
    {
        for (const auto& [x, y] : {std::pair{1, 0}, {0, 1}, {1, 1}, {1, -1}})
            if (Count(column, row, x, y) + Count(column, row, -x, -y) >= 4)
                return true;
        return false;
    }

private:
    int Count(int column, int row, int x, int y)
    {
        int count = 0;
        for (column += x, row += y;
             column >= 0 && column < kSide && row >= 0 && row < kSide && At(column, row) == 1;
             column += x, row += y)
            ++count;
        return count;
    }

    std::array<uint8_t, size_t{kSide} * kSide> m_stones{};
};
Board g_board;

Body BoardReply(BoardSub sub)
{
    return Body(kBoardGame).U8(sub).U16(kDone);
}

void PlaySora(Visit& visit)
{
    for (int16_t row = 0; row < Board::kSide; row += 2)
        if (uint8_t& stone = g_board.At(0, row); stone == 0)
        {
            stone = 2;
            return visit.Send(BoardReply(kMove).I16(0).I16(row));
        }
}

void EndBoardGame(Visit& visit, uint16_t winner)
{
    visit.Send(BoardReply(kOver).U16(1).U16(winner));
}

void OnBoardGame(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    if (sub == kGiveUp)
        return EndBoardGame(visit, Scene::kSora);
    if (sub == kMove)
    {
        const int column = in.I16();
        const int row = in.I16();
        g_board.At(column, row) = 1;
        return g_board.IsWon(column, row) ? EndBoardGame(visit, visit.Sid()) : PlaySora(visit);
    }

    const bool accepted = sub == kChallenge || in.U8() != 0;
    in.U16();
    g_board = {};
    if (sub != kChallenge || !accepted)
        return;
    visit.Send(BoardReply(kAnswer).U8(1));
    PlaySora(visit);
}

void OfferBoardGame(Visit& visit)
{
    visit.Send(BoardReply(kChallenge).U16(Scene::kSora));
}

// ---- The mixing game and the dice

constexpr uint8_t kGranted = 4;
constexpr uint8_t kFurtherTry = 5;
constexpr uint8_t kMixValue = 6;
constexpr uint8_t kMixedItem = 1;

// The first bowl of a visit goes well enough for a further try, and that one has the prize.
void OnMixing(Visit& visit, Fields& in)
{
    constexpr int64_t kGoldenHerbs = 150'000;
    const bool golden = in.U8() != 0;
    in.U8();
    if (golden)
        Pay(visit, kGoldenHerbs);
    if (!std::exchange(visit.scene.hasMixed, true))
        return visit.Send(Body(kMixing).U8(kFurtherTry).U8(1));
    Give(visit, {sample_item::kPotion, 5});
    visit.Send(Body(kMixing).U8(kMixedItem).I32(0).U8(0).I32(sample_item::kPotion).U8(5));
}

// With an even number of dice left the throw is a draw, and with an odd one the player wins.
void OnDice(Visit& visit, Fields& in)
{
    in.U8();
    in.I32();
    const uint16_t slot = in.U16();
    const bool draw = ItemIn(visit, slot).count % 2 == 0;
    const uint16_t free = FreeSlotOf(visit.character);
    Take(visit, slot);
    Body body = Body(kDice).U8(1).U16(kDone);
    if (draw)
        return visit.Send(body.U8(4).U8(4).U8(2));

    const Item prize{sample_item::kPelt, 7};
    visit.character.items[free] = prize;
    PutItem(body.U8(2).U8(7).U8(0), free, prize);
    visit.Send(body.I64(1000).I64(visit.character.money += 1000));
}

void OnAutoHunting(Visit& visit, Fields& in)
{
    constexpr size_t kOptionsSize = 296;
    const uint8_t on = in.U8();
    in.Take(kOptionsSize);
    visit.Send(Body(kAutoHunting).U16(visit.Sid()).U8(on));
}

// Two of the five things that a hunter may look for by name.
void OpenLootingSlots(Visit& visit)
{
    constexpr uint8_t kLootingSlots = 3;
    Body body = Body(kExpansion).U8(kLootingSlots);
    for (int slot = 0; slot < 5; ++slot)
    {
        const std::string until = slot < 2 ? "2023-04-12 11:00:00" : "";
        body.U8(slot < 2).FixedText(until, sizeof(TimedService::until));
    }
    visit.Send(body);
}

}  // namespace

// Two prizes to bid for, and a better hunt. Whoever has not fetched an earlier prize gets it now.
void OpenFeast(Visit& visit)
{
    for (const int32_t event : std::exchange(visit.character.prizes, {}))
        Give(visit, PrizeOf(event));
    Give(visit, {kFeastCoin, 20});
    Give(visit, {kDiceItem, 2});
    Body body = Body(kBidding).U8(kAllBids).I16(2);
    PutPrize(body, 1, sample_item::kSword,
             "As good as new. The highest bid wins it and is paid: Sora offers 500.");
    PutPrize(body, 2, sample_item::kPotion, "It has won three feasts. Sora offers 500 for it, too.");
    body.I16(static_cast<int16_t>(visit.scene.bids.size()));
    for (const Bid& bid : visit.scene.bids)
        PutBid(body, bid);
    visit.Send(body);
    // A bonus that runs already is named with a rate that is higher by one.
    const float rate = std::exchange(visit.character.feasting, true) ? 1.5F : 0.5F;
    visit.Send(Body(kEventProgress).U8(0).F32(rate).I32(1800));
}

void StartMixing(Visit& visit)
{
    visit.Send(Body(kMixing).U8(kMixValue).I32(60));
    visit.Send(Body(kMixing).U8(kGranted));
}

Script GamesScript()
{
    return {.answers = {{kMixing, OnMixing},
                        {kBoardGame, OnBoardGame},
                        {kDice, OnDice},
                        {kBidding, OnBidding},
                        {kEventProgress, Unscripted},
                        {kAutoHunting, OnAutoHunting}},
            .pushes = {{"feast", OpenFeast}, {"mixing", StartMixing}, {"looting", OpenLootingSlots}},
            .invitations = {{"board", OfferBoardGame}}};
}

}  // namespace stand_in
