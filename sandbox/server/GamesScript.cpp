// Games, bids and other pastimes.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

constexpr uint8_t kAllBids = 0;
constexpr uint8_t kOpenForBids = 3;
constexpr uint8_t kBiddingEvent = 3;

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
        body.U8(slot < 2).Append(Bytes(until.begin(), until.end())).Zeros(20 - until.size());
    }
    visit.Send(body);
}

}  // namespace

// One thing to bid for, paid with potions.
void OpenFeast(Visit& visit)
{
    Body body = Body(kBidding).U8(kAllBids).I16(1).I32(1).I32(sample_item::kFox);
    body.I32(sample_item::kPotion)
        .I32(0)
        .I32(0)
        .Text("A red fox")
        .Text("today")
        .Text("tomorrow")
        .U8(kOpenForBids);
    visit.Send(body.I16(0));
    visit.Send(Body(kEventProgress).U8(kBiddingEvent).F32(0).I32(1));
}

void StartMixing(Visit& visit)
{
    visit.Send(Body(kMixing).U8(4));
}

Script GamesScript()
{
    return {.answers = {{kMixing, Unscripted},
                        {kBoardGame, Unscripted},
                        {kDice, Unscripted},
                        {kBidding, Unscripted},
                        {kEventProgress, Unscripted},
                        {kAutoHunting, OnAutoHunting}},
            .pushes = {{"feast", OpenFeast}, {"mixing", StartMixing}, {"looting", OpenLootingSlots}}};
}

}  // namespace stand_in
