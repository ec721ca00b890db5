/*
 * Gives a CMoveController orders at chosen times and asks where it is at others. The time is
 * passed in with each call, so there is no clock to advance, and a position can be asked for
 * before the start or long after the end of a move. The grids are drawn in text with cells 2 units
 * wide, which puts the centre of the first cell at 1 and that of the fifth at 9.
 */
#include "world/movement/MoveController.h"

#include "tests/world/movement/DrawnGrid.h"

#include <gmock/gmock.h>

namespace
{
MATCHER_P3(IsAt, x, y, z, "")
{
    *result_listener << arg.x << ' ' << arg.y << ' ' << arg.z;
    // The casts let a test pass ints and doubles alike, which the braces would otherwise reject as
    // narrowing.
    return arg.IsNear({static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)}, 0.001f);
}
}  // namespace

TEST(MoveController, StraightMoveIsTimedOnTheGroundPlaneAndSurvivesRefusedOrders)
{
    DrawnGrid grid({".....", "..#.."});
    CMoveController mover(&grid);
    ASSERT_TRUE(mover.MoveTo({MoveKind::Straight, {1, 0, 1}, {1, 0, 1}, 0}, TimePoint{0}));
    // The way is 8 units on the ground and takes 4 seconds at speed 2, from 10 to 14. The climb of
    // 4 does not lengthen it: at 12 the mover is exactly half way, at (5, 2).
    ASSERT_TRUE(mover.MoveTo({MoveKind::Straight, {1, 0, 1}, {9, 4, 1}, 2}, TimePoint{10}));

    // In turn: through the wall, onto x = 10 just past the fifth cell, far off the grid, at a
    // speed that is no number, to a goal inside the wall, and of no kind. The move under way must
    // go on as if none had come.
    const MoveRecord refused[] = {
        {MoveKind::Straight, {1, 0, 3}, {9, 0, 3}, 2},
        {MoveKind::Straight, {1, 0, 1}, {10, 0, 1}, 2},
        {MoveKind::Straight, {-1e30f, 0, 1}, {1e30f, 0, 1}, 2},
        {MoveKind::Straight, {1, 0, 1}, {3, 0, 1}, NAN},
        {MoveKind::Path, {1, 0, 1}, {5, 0, 3}, 2},
        {MoveKind::None, {1, 0, 1}, {3, 0, 1}, 2},
    };
    for (const MoveRecord& order : refused)
        EXPECT_FALSE(mover.MoveTo(order, TimePoint{11}));

    EXPECT_THAT(mover.GetPos(TimePoint{9}), IsAt(1, 0, 1));
    EXPECT_THAT(mover.GetPos(TimePoint{12}), IsAt(5, 2, 1));
    EXPECT_TRUE(mover.IsMoving(TimePoint{13.9}));
    EXPECT_FALSE(mover.IsMoving(TimePoint{14}));
    EXPECT_THAT(mover.GetPos(TimePoint{99}), IsAt(9, 4, 1));

    // At speed 0 the mover is at the end at once.
    ASSERT_TRUE(mover.MoveTo({MoveKind::Straight, {9, 4, 1}, {3, 0, 1}, 0}, TimePoint{20}));
    EXPECT_THAT(mover.GetPos(TimePoint{20}), IsAt(3, 0, 1));
}

TEST(MoveController, RouteIsWalkedFromCentreToCentre)
{
    DrawnGrid grid({"S#G", ".#.", "..."});
    CMoveController mover(&grid);
    // Half a unit ahead of the centre, it slows down to reach the first corner on time.
    const MoveRecord order{MoveKind::Path, {1, 0, 1.5f}, {5.5f, 0, 0.5f}, 2};
    ASSERT_TRUE(mover.MoveTo(order, TimePoint{0}));
    // The first leg is timed from the centre, 4 units at speed 2, and so lasts 2 seconds. From 1.5
    // just 3.5 units remain, covered at 1.75 a second: 1.5 + 1.75 = 3.25.
    EXPECT_THAT(mover.GetPos(TimePoint{1}), IsAt(1, 0, 3.25));
    EXPECT_THAT(mover.GetSegmentAt(TimePoint{0}), IsAt(1, 0, 5));

    ASSERT_TRUE(mover.MoveTo(order, TimePoint{2.5}));  // changes nothing
    EXPECT_THAT(mover.GetPos(TimePoint{3}), IsAt(3, 0, 5));
    EXPECT_THAT(mover.GetSegmentAt(TimePoint{3}), IsAt(5, 0, 5));
    EXPECT_TRUE(mover.IsMoving(TimePoint{5.9}));
    // The walk ends on the centre of the goal's cell, not at the ordered 5.5 and 0.5.
    EXPECT_THAT(mover.GetPos(TimePoint{6.1}), IsAt(5, 0, 1));
}

TEST(MoveController, AStraightWalkGoesOverABridgeOrUnderItAsItCame)
{
    constexpr float kDeck = DrawnGrid::kDeckHeight;
    const struct
    {
        // What counts is the tile before the bridge. From a ramp the walk goes on over the deck;
        // from plain ground it passes beneath, even if it began on a ramp farther back.
        const char* way;
        Vector3 start;
        Vector3 end;
        float onBridge;
    } cases[] = {
        {"..^=====", {1, 0, 1}, {15, kDeck, 1}, kDeck}, {"=====^..", {1, kDeck, 1}, {15, 0, 1}, kDeck},
        {"^.===...", {1, kDeck, 1}, {15, 0, 1}, 0},     {"...===.^", {15, kDeck, 1}, {1, 0, 1}, 0},
        {"..^===^.", {15, 0, 1}, {1, 0, 1}, kDeck},
    };
    for (const auto& walk : cases)
    {
        SCOPED_TRACE(walk.way);
        DrawnGrid grid({walk.way});
        CMoveController mover(&grid);
        ASSERT_TRUE(mover.MoveTo({MoveKind::Path, walk.start, walk.end, 1}, TimePoint{0}));
        // At speed 1 the half seconds give x = 1.5, 2.5 and so on, which never falls on a border
        // between tiles.
        for (float time = 0.5f; time < 14; ++time)
        {
            const Vector3 place = mover.GetPos(TimePoint{time});
            if (grid.GetTileAt(place)->Has(tile_flag::kTwoLevels))
                EXPECT_EQ(place.y, walk.onBridge) << place.x;
        }
        // It can be sent elsewhere on the way.
        EXPECT_TRUE(mover.MoveTo({MoveKind::Path, mover.GetPos(TimePoint{7}), walk.start, 1}, TimePoint{7}));
    }
}

TEST(MoveController, NewOrderStartsFromThePresentPlaceOnlyWhenThatIsNear)
{
    DrawnGrid grid({".........."});
    // The mover stands at x = 1. An order starting 3.9 away is walked from where it stands, one
    // starting 4 away from the ordered place.
    for (const auto& [orderedX, startX] : {std::pair{4.9f, 1.0f}, {5.0f, 5.0f}})
    {
        CMoveController mover(&grid);
        mover.MoveTo(MoveRecord::StandAt({1, 0, 1}), TimePoint{0});
        const MoveRecord order{MoveKind::Path, {orderedX, 0, 1}, {19, 0, 1}, 2};
        ASSERT_TRUE(mover.MoveTo(order, TimePoint{0}));
        EXPECT_THAT(mover.GetPos(TimePoint{0}), IsAt(startX, 0, 1));

        // Starts less than 4 apart are taken as the same, and heights are ignored. A start 4 units
        // off or another speed makes it a different target.
        EXPECT_TRUE(mover.IsSameTarget({MoveKind::Path, {orderedX + 3.9f, 7, 1}, {19, 7, 1}, 2}));
        EXPECT_FALSE(mover.IsSameTarget({MoveKind::Path, {orderedX, 0, 5}, order.end, 2}));
        EXPECT_FALSE(mover.IsSameTarget({MoveKind::Path, order.start, order.end, 3}));
    }
}

TEST(MoveController, JumpRisesAndLandsOnTheNearerFloor)
{
    DrawnGrid grid({".~~~~="});
    CMoveController mover(&grid);
    EXPECT_FALSE(mover.MoveTo({MoveKind::Straight, {1, 0, 1}, {11, 0, 1}, 5}, TimePoint{0}));

    // The ordered height of 2.5 is as far from the ground at 0 as from the deck at 5, and the deck
    // wins.
    ASSERT_TRUE(mover.MoveTo({MoveKind::Arc, {1, 1, 1}, {11, 2.5f, 1}, 5}, TimePoint{0}));
    EXPECT_THAT(mover.GetPos(TimePoint{0}), IsAt(1, 1, 1));
    // Half way, 3 is the mean of the heights 1 and 5, so the jump heads for the deck and not for
    // the ordered 2.5. The rest is the arch, about 1.8.
    EXPECT_THAT(mover.GetPos(TimePoint{1}), IsAt(6, 3 + 1 + 0.5 * (1 + std::sin(2.5)), 1));
    EXPECT_THAT(mover.GetPos(TimePoint{2}), IsAt(11, DrawnGrid::kDeckHeight, 1));
}

TEST(MoveController, WithoutAGridItOnlyStands)
{
    CMoveController mover;
    for (const MoveKind kind : {MoveKind::Straight, MoveKind::Path, MoveKind::Arc})
    {
        EXPECT_FALSE(mover.MoveTo({kind, {1, 0, 1}, {9, 0, 1}, 2}, TimePoint{0}));
        EXPECT_TRUE(mover.MoveTo({kind, {4, 2, 1}, {4, 2, 1}, 2}, TimePoint{0}));
        EXPECT_THAT(mover.GetPos(TimePoint{1}), IsAt(4, 2, 1));
    }
}
