/*
 * Walks a viewpoint across a grid of 32-unit cells and checks after each move which of three
 * animals exist among the characters. The table rows are repositioned before the regions are
 * built, and each step starts from whatever the previous one left alive.
 */
#include "world/creatures/RegionMgr.h"

#include "data/TableMgr.h"
#include "tests/support/TestClient.h"
#include "world/characters/LifeEntityMgr.h"

#include <gtest/gtest.h>

TEST(RegionMgr, KeepsExactlyTheAnimalsOfTheNineCellsAlive)
{
    TestClient client;
    ASSERT_TRUE(client.Start());
    g_pTableMgr->LoadGameTables(0);
    CLifeEntityMgr characters;
    CRegionMgr regions;

    const GridCell homes[] = {{5, 5}, {7, 4}, {30, 5}};
    const auto middleOf = [](GridCell cell) { return Vector3{cell.x * 32.0f + 16, 0, cell.z * 32.0f + 16}; };
    for (int i = 0; i < 3; ++i)
    {
        AnimalPositionRow& place = *g_pTableMgr->animalPositions.Find(32001 + i);
        place.x = middleOf(homes[i]).x;
        place.z = middleOf(homes[i]).z;
    }

    // The third lives beyond the last whole column.
    regions.Build(990, 990, middleOf({5, 5}));
    // An animal lives while its home is at most one cell away on both axes: {6, 5} touches both
    // homes, {7, 6} is two columns from one and two rows from the other. 990 / 32 leaves whole
    // columns 0 to 29, so even {29, 5} doesn't wake the animal in column 30.
    const struct
    {
        GridCell at;
        bool first, second;
    } walk[] = {
        {{5, 5}, true, false}, {{6, 5}, true, true},          {{7, 6}, false, false},  {{6, 5}, true, true},
        {{6, 6}, true, false}, {{8, 3}, false, true},         {{29, 5}, false, false}, {{4, 4}, true, false},
        {{6, 4}, true, true},  {{1 << 30, -9}, false, false},
    };
    for (const auto& step : walk)
    {
        regions.Update(middleOf(step.at));
        SCOPED_TRACE(testing::Message() << step.at.x << ' ' << step.at.z);
        EXPECT_EQ(characters.Find(32001) != nullptr, step.first);
        EXPECT_EQ(characters.Find(32002) != nullptr, step.second);
        EXPECT_FALSE(characters.Find(32003));
    }
}
