#include "bench/Figure.h"
#include "tests/support/AuctionBodies.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/UIDraw.h"
#include "windows/items/UIAuctionHouse.h"
#include "windows/shell/UIHandler.h"

#include <benchmark/benchmark.h>

namespace
{
// The longest list that the auction house could be sent: it leaves out what the client does not know, sorts
// the rest by state and price, and draws the first page.
void Filter(benchmark::State& state)
{
    TestWorld world;
    CUIAuctionHouse& house = *g_pUIHandler->GetUIAuctionHouse();
    house.SetVisible(true);
    world.Click("btn_tab_1");

    constexpr int32_t kUnknownItem = 999'999;
    constexpr int32_t kItems[] = {sample_item::kSabre, sample_item::kPotion, kUnknownItem,
                                  sample_item::kPelt};
    std::vector<AuctionOffer> offers;
    for (int32_t id = 0; id < 10'000; ++id)
        offers.push_back({id, kItems[id % 4], id * 7919 % 100'003, 5, static_cast<uint8_t>(id % 3)});
    const Bytes body = OwnOffers(offers);

    for (auto _ : state)
    {
        ByteReader in(body);
        house.OnAuctionPacket(in);
        const UIDrawState drawing;
        house.Render();
    }
}

BENCHMARK(Filter)->Name("Auction/Filter")->Unit(benchmark::kMillisecond);
const Figure kFilter = Figure::Under("Auction/Filter", std::chrono::milliseconds(5));
}  // namespace
