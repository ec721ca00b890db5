/*
 * Compares GetWorldHeight with the terrain and the bridge in a loaded world, at one place where
 * the deck is high above the ground and one where it is close. A case sets the tile's flags, puts
 * a point at a share of the way between the two surfaces and expects one of their heights.
 */
#include "world/movement/WorldHeight.h"

#include "engine/world/J8ShapeMgr.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "engine/world/NoHeight.h"
#include "tests/support/TestWorld.h"

#include <gtest/gtest.h>

TEST(WorldHeight, TheTileAndThePointsOwnHeightChooseBetweenGroundAndBridge)
{
    TestWorld world;
    constexpr float kZ = 230;
    constexpr float kMidStream = 300;
    constexpr float kAtTheBank = 292;
    const auto gapAt = [](float x) {
        return g_pShapeMgr->GetHeight({x, 0, kZ}, 100) - g_pTerrain->GetHeight(x, kZ);
    };
    // The cases below rely on these gaps. With another bridge they would test something else, so
    // the test stops here.
    ASSERT_GT(gapAt(kMidStream), 2.6f);
    ASSERT_GT(gapAt(kAtTheBank), 0);
    ASSERT_LT(gapAt(kAtTheBank), 2.4f);

    using namespace tile_flag;
    const struct
    {
        float x;
        uint8_t flags;
        // Half way decides in mid-stream, between 0.45 and 0.55. At the bank 0.1 is already on the
        // deck.
        float share;  // of the way up from the ground to the deck
        bool onDeck;
    } cases[] = {
        {kMidStream, kWalkable, 1, false},     {kMidStream, kUpperLevel, 0, true},
        {kMidStream, kTwoLevels, -1, false},   {kMidStream, kTwoLevels, 0.45f, false},
        {kMidStream, kTwoLevels, 0.55f, true}, {kMidStream, kTwoLevels, 2, true},
        {kAtTheBank, kTwoLevels, 0.1f, true},  {kAtTheBank, kTwoLevels, -1, false},
    };
    for (const auto& place : cases)
    {
        const float ground = g_pTerrain->GetHeight(place.x, kZ);
        const float deck = g_pShapeMgr->GetHeight({place.x, 0, kZ}, 100);
        g_pTerrain->SetTileFlags(CJ8TileMap::IndexOf(place.x), CJ8TileMap::IndexOf(kZ), place.flags);
        // Shares outside 0 to 1 extrapolate: -1 lies below the ground and 2 above the deck.
        EXPECT_EQ(GetWorldHeight({place.x, Lerp(ground, deck, place.share), kZ}),
                  place.onDeck ? deck : ground)
            << "case " << &place - cases;
    }

    // Off the map there is no height, and OnGround leaves the point's own y as it was.
    EXPECT_EQ(GetWorldHeight({-50, 3, -50}), kNoHeight);
    EXPECT_EQ(OnGround({-50, 3, -50}).y, 3);
}
