/*
 * Puts items on the ground around the local player and checks how their manager keeps, culls,
 * labels, draws and picks them up. The fixture works on the global manager that TestWorld
 * provides: Drop adds an item the way the tests need it, and TryPickUp moves the clock on, lets
 * the manager choose an item and returns the requests this sent. Pick-up is a dialogue, so the
 * tests feed in the server's refusals before they expect another request.
 */
#include "world/items/DropedItemMgr.h"

#include "engine/core/CameraState.h"
#include "engine/core/Device.h"
#include "engine/fx/J8FXManager.h"
#include "tests/support/TestDevice.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "world/overhead/OverheadLabel.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

namespace
{
using testing::ElementsAre;
using testing::IsEmpty;

class GroundItems : public testing::Test
{
protected:
    CDropedItem& Drop(uint16_t id, const Vector3& at, int owner = kNoSid,
                      int itemId = ItemInstance::kMoneyPileId, uint8_t grade = 0)
    {
        auto item = std::make_unique<CDropedItem>();
        item->Setup({.dropId = id,
                     .itemId = itemId,
                     .grade = grade,
                     .posX = at.x,
                     .posZ = at.z,
                     .posY = at.y,
                     .dropKind = DropKind::Money},
                    true, owner);
        // An item whose id is taken is not kept, so the result comes from Find: for a duplicate it
        // is the item that was there first.
        items.Add(std::move(item));
        return *items.Find(id);
    }

    Vector3 Beside(float distance) const { return g_pMyPlayer->GetPosition() + Vector3{distance, 0, 0}; }

    std::vector<std::string> TryPickUp(double secondsLater = 0.5)
    {
        world.GetClock().Advance(secondsLater);
        items.AutoPickUp(g_pMyPlayer->GetPosition(), false);
        return world.TakeRequests();
    }

    TestWorld world;
    CDropedItemMgr& items = *g_pDropedItemMgr;
};

TEST_F(GroundItems, TheFirstOfAnIdStaysAndItsEffectGoesWithIt)
{
    const size_t effects = g_pFXManager->GetCount();
    Drop(1, Beside(1), 20);
    EXPECT_EQ(Drop(1, Beside(2), 30).GetOwner(), 20);
    // The owner 30 is not taken over for this item id. The effect count below rises by one, so
    // neither this item nor the duplicate shows an effect.
    EXPECT_EQ(Drop(2, Beside(2), 30, 424242).GetOwner(), kNoSid);
    world.RunFor(3);
    EXPECT_EQ(g_pFXManager->GetCount(), effects + 1);

    items.Remove(1);
    items.Remove(1);
    world.RunFor(3);
    EXPECT_EQ(g_pFXManager->GetCount(), effects);
}

TEST_F(GroundItems, CullingKeepsTheCellsAroundAndTheirEdges)
{
    // Cells are 32 units wide. Around cell 4, the cells 3 to 5 reach from 3 * 32 = 96 to 6 * 32 =
    // 192, and both edges still count as inside.
    const std::pair<Vector3, bool> cases[] = {
        {{96, 0, 140}, true},  {{95.9f, 0, 140}, false},  {{192, 0, 140}, true},
        {{140, 0, 192}, true}, {{192.3f, 0, 140}, false}, {{140, 0, 192.3f}, false},
    };
    for (uint16_t id = 0; id < std::size(cases); ++id)
        Drop(id, cases[id].first);

    EXPECT_FALSE(items.Cull(-1, 4));
    EXPECT_FALSE(items.Cull(4, 16));
    EXPECT_TRUE(items.Cull(4, 4));
    for (uint16_t id = 0; id < std::size(cases); ++id)
        EXPECT_EQ(items.Find(id) != nullptr, cases[id].second) << id;
}

TEST_F(GroundItems, PointingLightsTheNearestLabel)
{
    world.Frames(2);
    const Vector3 at = TestWorld::Near(2, 2);
    const CDropedItem& first = Drop(3, at);
    const CDropedItem& twin = Drop(4, at);
    const CDropedItem& fine =
        Drop(5, TestWorld::Near(-2, 2), kNoSid, ItemInstance::kMoneyPileId, item_grade::kFine);
    items.TickAll();

    const Point pixel = ProjectToScreen(at + Vector3{0, 0.1f, 0}).value().point;
    EXPECT_EQ(items.PickNearest(pixel.x, pixel.y), &first);
    // Of two items in the same place the first is picked, and its twin stays dark. The fine one
    // has its label on without being pointed at.
    EXPECT_TRUE(first.IsLabelOn() && !twin.IsLabelOn() && fine.IsLabelOn());
    EXPECT_EQ(items.PickNearest(0, 0), nullptr);
    EXPECT_FALSE(first.IsLabelOn());

    items.SetLabelsShown(true);
    // The new setting reaches the labels with the next pick, even one that finds nothing.
    items.PickNearest(0, 0);
    EXPECT_TRUE(twin.IsLabelOn());

    g_CameraState.characterSight = 1;
    EXPECT_EQ(items.PickNearest(pixel.x, pixel.y), nullptr);
}

TEST_F(GroundItems, NothingInTheWorldIsDrawnOverTheirNames)
{
    const Vector3 at = TestWorld::Near(2, 2);
    Drop(1, at);
    items.SetLabelsShown(true);
    world.KeyDown(platform::Key::LeftAlt);
    const Point name = ProjectToScreen(at + Vector3{0, 0.9f, 0}).value().point;

    // Draws are recorded while this object lives, so it has to exist before the frame runs.
    const DrawRecorder recorder(*g_pD3DDevice);
    world.Frames();
    const auto isName = [name](const RecordedDraw& draw) {
        const auto corners = draw.Vertices<gfx::ScreenUvVertex>();
        return !corners.empty() && std::abs(corners[0].x - name.x) < 60 &&
               std::abs(corners[0].y - name.y) < 20;
    };
    const auto first = std::ranges::find_if(recorder.draws, isName);
    ASSERT_NE(first, recorder.draws.end());
    // Once the first name is drawn, whatever follows must be in screen space. A later draw of the
    // world could cover the name.
    EXPECT_TRUE(
        std::all_of(first, recorder.draws.end(), [](const auto& draw) { return draw.format.screenSpace; }));
}

TEST_F(GroundItems, AutoPickUpAsksForTheLowestIdOfTheInnermostRing)
{
    Drop(1, Beside(7.2f));
    // Neither item is asked for: the first is out of reach at 7.2, and the second belongs to
    // somebody else although it lies at the player's feet.
    Drop(2, Beside(0), TestWorld::kMySid + 1);
    EXPECT_THAT(TryPickUp(), IsEmpty());

    Drop(3, Beside(1.1f));
    Drop(4, Beside(0.9f), TestWorld::kMySid);
    Drop(5, Beside(0.6f));
    // The attempt before this one started the waiting time although it found nothing. After 0.3
    // seconds it is still running, after 0.6 it is over.
    EXPECT_THAT(TryPickUp(0.3), IsEmpty()) << "too soon";
    // Items 4 and 5, at 0.9 and 0.6, share a ring, so the lower id wins over the shorter distance.
    // Item 3 has a lower id still but lies farther out, at 1.1. The request ends in the id, low
    // byte first: 0400 is 4.
    EXPECT_THAT(TryPickUp(0.3), ElementsAre("5901020400"));
    EXPECT_THAT(TryPickUp(), IsEmpty()) << "the answer is still to come";

    world.Receive("59 01 2627");  // refused
    EXPECT_THAT(TryPickUp(), ElementsAre("5901020500")) << "another one may fit";
    world.Receive("59 01 2627");
    // Item 4 was refused and would be passed over, but an item leaving the ground makes it
    // eligible again.
    items.Remove(3);
    EXPECT_THAT(TryPickUp(), ElementsAre("5901020400")) << "there may be room by now";

    world.Receive("59 01 2627");
    g_pMyPlayer->m_iJob = 13;
    Drop(6, Beside(0.2f), kNoSid, sample_item::kPotion);
    EXPECT_THAT(TryPickUp(), ElementsAre("5901020600")) << "what anybody may use suits the promoted, too";
}
}  // namespace
