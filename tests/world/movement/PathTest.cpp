/*
 * Checks the search for a way across a path grid, the open list behind it, and the follower that
 * leads a walker along the result. FindPath searches in one go and gives up on long ways, while a
 * CPathFollower searches a share in each Tick and afterwards hands out waypoints. The follower is
 * given no grid of its own, so a test builds the grid before calling Start. Routes are compared as
 * text, and an empty text means that no way was found.
 */
#include "tests/support/TempInstallation.h"
#include "tests/world/movement/DrawnGrid.h"
#include "world/movement/PathFollower.h"
#include "world/movement/PathOpenList.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace
{
// A hall four cells wide and five deep, with a passage one cell wide leading on from its last
// column.
const std::vector<std::string> kHallAndPassage = {"S...", "....", "....", "....", "....", "###.", "###G"};

std::string Describe(const PathRoute& route)
{
    std::string text;
    for (const RouteNode& node : route)
        text += fmt::format("{}{},{}", text.empty() ? "" : " ", node.cell.x, node.cell.z);
    return text;
}

// 100 cells east and then north, so that the search takes one step for each cell.
std::vector<std::string> Corridor(int cells)
{
    // Needs more than 99 cells. For 200 it makes 101 rows, the first with 100 open cells and the
    // others with one, which puts the goal at 99,100.
    std::vector<std::string> lines(cells - 99, std::string(99, '#') + '.');
    lines.front() = 'S' + std::string(99, '.');
    lines.back().back() = 'G';
    return lines;
}

PathRoute WalkToEnd(CPathFollower& follower, Vector3 at)
{
    PathRoute visited;
    // The same variable is the walker's place and the waypoint received, so the walker jumps from
    // corner to corner. The start is not among the results.
    for (bool following = false; follower.NextWaypoint(at, at, following); following = true)
        visited.push_back({GridCell::Of(at)});
    return visited;
}
}  // namespace

TEST(Path, RoutesOnDrawnGrids)
{
    const struct
    {
        const char* name;
        std::vector<std::string> drawing;
        // The start cell, the corners and the goal cell, each as x,z.
        const char* route;
    } cases[] = {
        {"in plain sight", {"S..", "...", "..G"}, "0,0 2,2"},
        {"no corner is cut", {"S#", ".G"}, "0,0 0,1 1,1"},
        {"of two equal ways east, the southern", {"...", "S#G", "..."}, "0,1 0,0 2,0 2,1"},
        {"of two equal ways north, the western", {".S.", ".#.", ".G."}, "1,0 0,0 0,2 1,2"},
        {"along the edges", {"S#G", ".#.", "..."}, "0,0 0,2 2,2 2,0"},
        {"the corner nearest to both ends", kHallAndPassage, "0,0 3,3 3,6"},
        {"of two as near, the later", {"S...", "....", "....", "....", "###.", "###G"}, "0,0 3,3 3,5"},
        {"under a bridge", {"S=G"}, "0,0 2,0"},
        {"over a ramp", {"S^G"}, "0,0 2,0"},
        {"not under a bridge and round a corner", {"S=.", "##G"}, ""},
        {"a goal beyond a wall", {"S#G", ".#.", ".#."}, ""},
        {"a goal walled in", {"S.#G"}, ""},
        {"only diagonally adjacent", {"S#", "#G"}, ""},
        {"found in the 200th step", Corridor(200), "0,0 99,0 99,100"},
        {"one step too far", Corridor(201), ""},
    };
    for (const auto& test : cases)
    {
        DrawnGrid grid(test.drawing);
        EXPECT_EQ(Describe(grid.FindPath(grid.start, grid.goal)), test.route) << test.name;
        // Searching again must give the same route, whatever the first search has left behind in
        // the grid.
        EXPECT_EQ(Describe(grid.FindPath(grid.start, grid.goal)), test.route) << test.name << ", again";
    }
}

TEST(Path, OneLeavesABridgeByItsRamp)
{
    DrawnGrid grid({"^=G", "..."});
    // The start's height chooses the level. From the deck the walker has to go back down the ramp
    // and around, while from the ground beneath it goes straight on.
    EXPECT_EQ(Describe(grid.FindPath({3, DrawnGrid::kDeckHeight, 1}, grid.goal)), "1,0 0,0 0,1 2,1 2,0");
    EXPECT_EQ(Describe(grid.FindPath({3, 0, 1}, grid.goal)), "1,0 2,0");
}

TEST(Path, EndsMustLieOnTheGridAndOnlyTheStartMayBeInAWall)
{
    DrawnGrid grid({"#.", ".."});
    EXPECT_EQ(Describe(grid.FindPath({1, 0, 1}, {3.9f, 0, 3.9f})), "0,0 1,1");
    // Start and goal in the same cell still give a route of two nodes.
    EXPECT_EQ(Describe(grid.FindPath({3, 0, 3}, {2.5f, 0, 2.5f})), "1,1 1,1");
    // In turn: in the wall, just past either edge, just before it, and two values that do not
    // convert to a cell. Rounding -0.5 towards zero would give the walkable cell 0,1, so it must
    // be refused before that.
    for (const Vector3 goal :
         {Vector3{1, 0, 1}, {4, 0, 3}, {3, 0, 4}, {-0.5f, 0, 3}, {NAN, 0, 3}, {1e30f, 0, 3}})
        EXPECT_EQ(Describe(grid.FindPath({3, 0, 3}, goal)), "") << goal.x << ' ' << goal.z;
}

TEST(Path, OpenListKeepsOnlyNineInOrder)
{
    CPathOpenList open;
    // The costs 10 to 18 fill the nine ordered places, so what follows has to wait unless it is
    // better.
    for (PathNodeId id = 0; id < 9; ++id)
        open.Push(id, 10 + id);
    open.Push(20, 30);  // these three wait
    open.Push(21, 30);
    open.Push(22, 40);
    open.Resort(22, 10);  // moves in before its equal, and pushes 8 out
    EXPECT_EQ(open.PopBest(), 22);
    // Taking out 22 has left eight in order, 0 to 7, so 23 gets the free place in spite of its
    // cost. It therefore comes out before 8, 20 and 21, which are still waiting.
    open.Push(23, 99);  // finds room, and so comes before better ones

    std::vector<PathNodeId> order;
    for (PathNodeId id; (id = open.PopBest()) != kNoPathNode;)
        order.push_back(id);
    EXPECT_EQ(order, (std::vector<PathNodeId>{0, 1, 2, 3, 4, 5, 6, 7, 23, 8, 20, 21}));
}

TEST(PathFollower, TakesTheFirstCornerThatSeesTheStart)
{
    DrawnGrid grid(kHallAndPassage);
    CPathFollower follower;
    ASSERT_TRUE(follower.Start(grid.start, grid.goal));
    ASSERT_TRUE(follower.Tick());

    Vector3 next;
    // The walker has to stand in the cell where the route starts, and this is the next one. The
    // failed call does not end the route, as the following one shows.
    EXPECT_FALSE(follower.NextWaypoint({3, 0, 1}, next, false));
    ASSERT_TRUE(follower.NextWaypoint({0.1f, 0, 1.9f}, next, false));
    // This is cell 3,4, where FindPath turns at 3,3 in the same hall.
    EXPECT_EQ(next, (Vector3{7, 0, 9}));
    // Being 0.15 short on both axes is not there yet: the call succeeds, but the marker in x says
    // to keep walking. At 0.05 and 0.1 the corner counts as reached.
    ASSERT_TRUE(follower.NextWaypoint({6.85f, 0, 8.85f}, next, true));
    EXPECT_EQ(next.x, CPathFollower::kKeepWalking);
    ASSERT_TRUE(follower.NextWaypoint({6.95f, 0, 8.9f}, next, true));
    EXPECT_EQ(next, (Vector3{7, 0, 13}));
    EXPECT_FALSE(follower.NextWaypoint({7, 0, 13}, next, true));
}

TEST(PathFollower, LeadsOverABridgeWithABend)
{
    DrawnGrid grid({"S^==", "###=", "###^"});
    CPathFollower follower;
    ASSERT_TRUE(follower.Start(grid.start, {7, DrawnGrid::kDeckHeight, 5}));
    ASSERT_TRUE(follower.Tick());

    Vector3 next;
    int legs = 0;
    // Each waypoint is the start of the next leg, so its height matters too: it tells the search
    // whether the walker is on the deck or beneath it.
    for (Vector3 at = grid.start; follower.NextWaypoint(at, next, legs > 0); at = next, ++legs)
        EXPECT_FALSE(grid.FindPath(at, next).empty()) << next.x << ' ' << next.y << ' ' << next.z;
    EXPECT_EQ(legs, 2);
}

TEST(PathFollower, SpreadsItsSearchOverFramesWhileOthersSearch)
{
    DrawnGrid grid(Corridor(256));
    CPathFollower follower;
    ASSERT_TRUE(follower.Start(grid.start, grid.goal));
    for (int frame = 0; frame < 3; ++frame)
    {
        // The corridor needs 256 steps. Three ticks do not suffice and four do, so one tick takes
        // between 64 and 85 steps.
        EXPECT_FALSE(follower.Tick());
        // A search on the same grid between two ticks must not disturb the one in progress. Its
        // own result does not matter here.
        grid.FindPath(grid.start, grid.goal);
    }
    ASSERT_TRUE(follower.Tick());
    EXPECT_EQ(Describe(WalkToEnd(follower, grid.start)), "99,0 99,156");
}

TEST(PathFollower, GivesUpWithoutAWayOrWhenTheZoneChanges)
{
    CPathFollower follower;
    {
        DrawnGrid grid({"S#G", ".#."});
        EXPECT_FALSE(follower.Start(grid.start, {3, 0, 1}));
        EXPECT_FALSE(follower.Start(grid.start, {300, 0, 1}));
        ASSERT_TRUE(follower.Start(grid.start, grid.goal));
        // Tick returns false both while the search goes on and when there is no way. IsActive
        // tells the two apart.
        EXPECT_FALSE(follower.Tick());
        EXPECT_FALSE(follower.IsActive());
    }
    {
        DrawnGrid grid(Corridor(256));
        ASSERT_TRUE(follower.Start(grid.start, grid.goal));
        // One tick leaves the search unfinished when the block ends and the grid is destroyed. The
        // next Tick has to notice this and give up.
        follower.Tick();
    }
    EXPECT_FALSE(follower.Tick());
    EXPECT_FALSE(follower.IsActive());
}

TEST(PathFollower, CrossesTheValleysRiverByItsBridge)
{
    const TempInstallation installation(TempInstallation::Contents::Sample);
    CPathGrid grid;
    ASSERT_TRUE(grid.GetTileMap().LoadFromFile("World\\valley\\valley.cel"));
    grid.OnMapLoaded();

    const Vector3 meadow{232, 10, 292};
    const Vector3 portal{340, 10, 230};
    CPathFollower follower;
    ASSERT_TRUE(follower.Start(meadow, portal));
    // Ends when the route is found or the follower gives up. In the second case WalkToEnd returns
    // nothing and the walker is still in the meadow, which the comparison with the portal's cell
    // catches.
    while (follower.IsActive() && !follower.Tick())
        continue;

    // Each leg must also be one that a move order accepts.
    Vector3 at = meadow;
    bool overBridge = false;
    for (const RouteNode& corner : WalkToEnd(follower, meadow))
    {
        const Vector3 next = corner.cell.Centre();
        EXPECT_FALSE(grid.FindPath(at, next).empty());
        // Samples a hundred points along each leg, because the corners themselves need not lie on
        // the bridge.
        for (int step = 0; step < 100; ++step)
            overBridge |= grid.GetTileAt(Lerp(at, next, step / 100.0f))->Has(tile_flag::kUpperLevel);
        at = next;
    }
    EXPECT_EQ(GridCell::Of(at), GridCell::Of(portal));
    EXPECT_TRUE(overBridge);
    EXPECT_FALSE(grid.FindPath({286, 10, 238}, {316, 10, 238}).empty());
    EXPECT_FALSE(grid.GetTileAt({293, 10, 227})->Has(tile_flag::kWalkable)) << "through the railing";
}
