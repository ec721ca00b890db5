// Games, bids and other pastimes.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

constexpr uint8_t kAllBids = 0;
constexpr uint8_t kOpenForBids = 3;
constexpr uint8_t kBiddingEvent = 3;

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
                        {kAutoHunting, Unscripted}},
            .pushes = {{"feast", OpenFeast}, {"mixing", StartMixing}}};
}

}  // namespace stand_in
