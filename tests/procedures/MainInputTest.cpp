/*
 * Checks how keys, mouse buttons and the wheel become steps, targets and camera movement in the
 * main game. Each test sends input through a TestWorld, lets frames pass and then compares the
 * player's position, the selected target, the camera or the requests sent. The tests about walls,
 * water, fences and bridges first rewrite the tiles around the player in the loaded terrain, so
 * the result depends on where the player stands at that moment.
 */
#include "procedures/MainInput.h"

#include "engine/core/CameraState.h"
#include "engine/world/J8PickDecal.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "input/CursorMgr.h"
#include "procedures/GameProcMain.h"
#include "settings/OptionMgr.h"
#include "tests/support/TestSkills.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIEdit.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "world/GameEng.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/Player.h"
#include "world/overhead/OverheadLabel.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

#include <gmock/gmock.h>

namespace
{
using platform::Key;
using testing::Contains;
using testing::StartsWith;

TEST(MainInput, TheKeysAndAClickOnTheGroundMoveThePlayer)
{
    TestWorld world;
    const Vector3 start = g_pMyPlayer->GetPosition();
    world.KeyDown(Key::W);
    world.RunFor(1);
    world.KeyUp(Key::W);
    // The two seconds let the last step run out, so that stop is a place of rest. The check after
    // the next second can then demand a distance of exactly 0.
    world.RunFor(2);
    const Vector3 stop = g_pMyPlayer->GetPosition();
    EXPECT_GT(stop.Distance(start), 1);
    EXPECT_THAT(world.TakeRequests(), Contains(StartsWith("22")));

    world.RunFor(1);
    EXPECT_EQ(g_pMyPlayer->GetPosition().Distance(stop), 0);

    world.Click(Point{620, 420});
    world.RunFor(2);
    EXPECT_GT(g_pMyPlayer->GetPosition().Distance(stop), 1);
}

TEST(MainInput, AKeyThatIsLetGoInTheChatAsksForNoLastStep)
{
    TestWorld world;
    world.KeyDown(Key::W);
    world.RunFor(0.5);
    // Enter opens the chat while W is still down, so the release goes to the chat and not to the
    // movement. Once the chat is closed again, the game must not make up for the missed release
    // with a final step.
    world.Press(Key::Enter);
    world.KeyUp(Key::W);
    world.RunFor(3);
    const Vector3 stop = g_pMyPlayer->GetPosition();
    world.Press(Key::Enter);
    world.RunFor(2);
    EXPECT_EQ(g_pMyPlayer->GetPosition().Distance(stop), 0);
}

TEST(MainInput, AHeldKeyLeadsStraightOnUnderTheAutomaticCamera)
{
    TestWorld world;
    g_pOptionMgr->autoCamera = true;
    // S and D lead away from where the camera looks. If the way were worked out anew from a camera
    // that swings round behind the player, it would bend into a curve.
    for (const Key key : {Key::S, Key::D})
    {
        const Vector3 start = g_pMyPlayer->GetPosition();
        world.KeyDown(key);
        world.RunFor(1);
        const Vector3 way = g_pMyPlayer->GetPosition();
        world.RunFor(1.5);
        const Vector3 end = g_pMyPlayer->GetPosition();
        // Compares the direction of the first second with that of the next one and a half. A
        // cosine above 0.95 allows a bend of about 18 degrees.
        EXPECT_GT((way - start).Normalized().Dot((end - way).Normalized()), 0.95f);
        world.KeyUp(key);
        world.RunFor(1);
    }
}

TEST(MainInput, HeldKeysLeadOnWithoutAPause)
{
    TestWorld world;
    world.KeyDown(Key::W);
    world.KeyDown(Key::D);
    world.Frames(2);
    for (int frame = 0; frame < 150; ++frame)
    {
        world.Frames();
        // Looked at after every frame, because a single idle frame between two stretches of way
        // would already be seen as a stutter.
        ASSERT_TRUE(g_pMyPlayer->IsBusy()) << "frame " << frame;
    }
}

TEST(MainInput, AKeyThatIsLetGoBeforeAWallLeadsNowhere)
{
    TestWorld world;
    // From the centre of a cell, one tile size further in z is surely the middle of the next one.
    // The blocked tile therefore lies directly in front of the player.
    const Vector3 start = GridCellCentre(world.Near(0, 0));
    g_pMyPlayer->Teleport(start);
    const GridCell ahead = GridCell::Of(start + Vector3{0, 0, kTileSize});
    g_pTerrain->SetTileFlags(ahead.x, ahead.z, 0);
    world.KeyDown(Key::W);
    // The key is let go before the blocked tile is reached. The closing step must not look for a
    // way round it, hence less than 1 unit in the end.
    world.RunFor(0.2);
    world.KeyUp(Key::W);
    world.RunFor(1);
    EXPECT_LT(g_pMyPlayer->GetPosition().FlatDistance(start), 1);
}

TEST(MainInput, AHeldKeyLeadsUpToTheWaterAndNotToTheBridge)
{
    TestWorld world;
    // A river across the way, with a crossing off to one side.
    const Vector3 start = g_pMyPlayer->GetPosition();
    const GridCell bank = GridCell::Of(start + Vector3{0, 0, 12});
    // Rows 0 to 2 are water up to column 4, and from column 5 on they can be walked. So x 0, z 1
    // can only be crossed through the air, while x 5, z 1 is the crossing. Every tile is arc
    // passable, which leaves walkability as the sole difference.
    for (int x = -12; x <= 12; ++x)
        for (int z = -6; z < 20; ++z)
            g_pTerrain->SetTileFlags(bank.x + x, bank.z + z,
                                     tile_flag::kArcPassable |
                                         (x > 4 || z < 0 || z > 2 ? tile_flag::kWalkable : 0));

    g_SkillBook.arts[SkillBook::kMovementSlot] = {.id = sample_skill::kFeatherStep, .level = 7};
    g_pMyPlayer->m_moveMode = MoveMode::Run;
    // Run once without and once with a run level, since a movement art is set in the book and the
    // held key has to behave alike in both cases.
    for (const RunLevel level : {RunLevel::None, RunLevel::Middle})
    {
        SCOPED_TRACE(static_cast<int>(level));
        g_pMyPlayer->m_runLevel = level;
        g_pMyPlayer->Teleport(start);
        world.KeyDown(Key::W);
        float farthest = 0;
        for (int frame = 0; frame < 150; ++frame)
        {
            world.Frames();
            const float way = std::abs(g_pMyPlayer->GetPosition().z - start.z);
            // The player may stand still at the bank but not turn back: half a unit is all that
            // may be lost from the farthest point reached.
            EXPECT_GT(way, farthest - 0.5f);
            farthest = std::max(farthest, way);
        }
        EXPECT_GT(farthest, 8);
        // The way to the crossing would lead further than this to the side, so a path found round
        // the water shows up here.
        EXPECT_LT(std::abs(g_pMyPlayer->GetPosition().x - start.x), 4);
        world.KeyUp(Key::W);
    }
}

TEST(MainInput, AHeldKeyLeadsAlongAFenceUnlessItLeadsStraightAtIt)
{
    TestWorld world;
    const Vector3 start = GridCellCentre(g_pMyPlayer->GetPosition());
    const GridCell fence = GridCell::Of(start + Vector3{0, 0, 6});
    // A closed row of 61 tiles that cannot be walked, with open ground on both sides. It is too
    // long to be walked round in the time given.
    for (int x = -30; x <= 30; ++x)
        for (int z = -3; z <= 30; ++z)
            g_pTerrain->SetTileFlags(fence.x + x, fence.z + z, z == 0 ? 0 : tile_flag::kWalkable);

    struct
    {
        float speed;
        float degrees;  // beside the way straight at it
        bool leadsOn;
    } const cases[] = {{4, 0, false}, {4, 45, true},  {8, 0, false},  {8, 15, false},
                       {8, 45, true}, {8, -60, true}, {16, 0, false}, {16, 45, true}};
    for (const auto& [speed, degrees, leadsOn] : cases)
    {
        SCOPED_TRACE(testing::Message() << degrees << " degrees at " << speed);
        g_pMyPlayer->SetSpeeds(speed, speed);
        g_pMyPlayer->Teleport(start);
        // Half a turn is added so that 0 degrees leads straight at the fence. The camera's yaw
        // decides where W leads, and one frame lets it take effect.
        g_pGameEng->SetYaw(ToRadians(degrees) + kPi);
        world.Frames();
        world.KeyDown(Key::W);
        // Time enough to reach the fence 6 units away: at speed 4 and 45 degrees the player nears
        // it by about 2.8 a second, some 7 units in all.
        world.RunFor(2.5);
        const float before = g_pMyPlayer->GetPosition().x;
        world.RunFor(1);
        const float sideways = (g_pMyPlayer->GetPosition().x - before) * (degrees < 0 ? -1 : 1);
        // At speed 8 and 45 degrees the sideways share of the walk is about 5.7 a second, and 6.4
        // is asked for. So the player must turn along the fence at nearly full speed and not just
        // scrape past it. For negative angles the sign was turned above, so that progress counts
        // as positive.
        EXPECT_EQ(sideways > 0.8f * speed, leadsOn) << sideways;
        world.KeyUp(Key::W);
        world.RunFor(1);
    }
}

TEST(MainInput, AHeldKeyLeadsOntoAHighBridge)
{
    TestWorld world;
    const Vector3 start = g_pMyPlayer->GetPosition();
    const GridCell ramp = GridCell::Of(start + Vector3{0, 0, 8});
    for (int x = -12; x <= 12; ++x)
    {
        for (int z = 0; z < 12; ++z)
        {
            // The first row has the upper level alone and is where the player gets on; the rows
            // behind it have two levels, so the ground below remains a possible way. The flags are
            // added to those the tiles already have.
            Tile& tile = *g_pTerrain->GetTileMap()->GetTile(ramp.x + x, ramp.z + z);
            tile.flags |= tile_flag::kUpperLevel | (z > 0 ? tile_flag::kTwoLevels : 0);
            tile.upperHeight = start.y + 20;
        }
    }

    g_pMyPlayer->m_moveMode = MoveMode::Run;
    world.KeyDown(Key::W);
    world.RunFor(4);
    // Getting this far in four seconds means that the key led on over the rows of the bridge and
    // did not stop at its edge, 20 units high.
    EXPECT_GT(g_pMyPlayer->GetPosition().z - start.z, 20);
}

TEST(MainInput, TheZoomKeysWorkWhereverThePointerIs)
{
    TestWorld world;
    CJ8UIBase& bag = *g_pUIHandler->GetInventory();
    bag.SetVisible(true);
    // The pointer rests on an open window, which takes the mouse for itself. The zoom keys must
    // not be caught with it.
    world.MoveMouse(bag.GetRegion().Center());
    const auto distance = [] {
        return g_pGameEng->GetCamera().GetEye().Distance(g_pMyPlayer->GetPosition());
    };
    const float before = distance();
    world.KeyDown(Key::PageDown);
    world.RunFor(0.2);
    EXPECT_GT(distance(), before + 3);
}

TEST(MainInput, TabSelectsAnEnemy)
{
    TestWorld world;
    world.AddNpc(20001, 2101, world.Near(0, 5), -1);
    world.Frames(2);
    world.Press(Key::Tab);
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), 20001);
}

TEST(MainInput, TheRingFitsTheTargetHoweverThatWasSelected)
{
    TestWorld world;
    world.AddNpc(20001, 2102, world.Near(0, 5), -1);  // a large wolf
    const Vector3 loot = world.Near(3, 2);
    world.DropCoins(1, loot);
    world.RunFor(1);
    world.Press(Key::Tab);
    EXPECT_EQ(g_pPickDecal->GetTargetScale(), 2);

    // The click goes to the pixel at which the coins are drawn. It must ask for the loot but leave
    // the wolf selected, so the ring keeps its size of 2.
    world.Click(ProjectToScreen(loot).value().point);
    EXPECT_THAT(world.TakeRequests(), Contains("5901020100"));
    EXPECT_EQ(g_pPickDecal->GetTargetScale(), 2);
}

TEST(MainInput, ShiftAndTabSelectAFriendAlsoAfterAVisitToTheCashShop)
{
    TestWorld world;
    // Assigned from right to left: the other player is added and given camp 2000, then the own
    // player gets the same one, which makes the two friends.
    g_pMyPlayer->m_iCamp = world.AddPlayer(8, world.Near(0, 5)).m_iCamp = 2000;
    g_pUIHandler->CreateUIZazaCashNew();
    world.Frames(2);
    world.KeyDown(Key::LeftShift);
    world.Press(Key::Tab);
    EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), 8);
}

TEST(MainInput, NobodyBehindAWindowIsPointedAt)
{
    TestWorld world;
    const CHumanEntity& elder = world.AddNpc(20005, 1001, world.Near(0, 5), kNoCamp);
    world.Frames(2);
    const Point pixel = ProjectToScreen(elder.GetMidPos()).value().point;
    const MainInput& input = CGameProc::s_pProcMain->Input();
    world.MoveMouse(pixel);
    EXPECT_EQ(input.ChooseCursor(), CursorKind::Talk);

    CJ8UIBase& bag = *g_pUIHandler->GetInventory();
    bag.SetVisible(true);
    // Puts the middle of the bag exactly over the pixel. The mouse is not moved again, so the
    // cursor can change only because a window now covers the elder.
    bag.SetPos(pixel - Point{bag.GetWidth() / 2, bag.GetHeight() / 2});
    world.Frames(2);
    EXPECT_EQ(input.ChooseCursor(), CursorKind::Normal);
}

TEST(MainInput, TheMouseTiltsAndZoomsTheCameraByHowFarItMovesAndNotHowLong)
{
    TestWorld world;
    const auto pitch = [] {
        // The sign is turned so that looking further down gives a larger value.
        return -std::asin(CGameProc::s_pEng->GetCamera().GetDirection().Normalized().y);
    };
    const float before = pitch();
    world.MoveMouse({500, 200});
    world.MouseDown(platform::MouseButton::Right);
    // Uneven steps of 10, 70 and 112 pixels add up to 192. The tilt has to follow from that sum, a
    // quarter of the height giving 0.25, however the way is divided.
    for (const int y : {210, 280, 392})  // a quarter of the screen
        world.MoveMouse({500, y});
    world.MouseUp(platform::MouseButton::Right);
    world.Frames();
    EXPECT_NEAR(pitch() - before, 0.25f, 0.001f);

    const auto distance = [] { return g_CameraState.eye.Distance(g_CameraState.lookAt); };
    const float near = distance();
    world.Wheel(1);
    // The zoom glides to its new distance, so it is measured after it has had a second to come to
    // rest.
    world.RunFor(1);
    EXPECT_NEAR(distance() - near, 1.15f, 0.1f);
}

TEST(MainInput, WhoeverClicksIntoTheWorldHasDoneWithTyping)
{
    constexpr Point kGround{450, 600};
    TestWorld world;
    g_pUIHandler->SetInfo(InfoButton::Friends, true);
    world.Click("edit_0");
    // Without a focused field the check for lost focus below would hold from the start.
    ASSERT_TRUE(g_pFocusedEdit);
    g_pUIHandler->GetUIPartyMenuTarget()->SetVisible(true);
    world.Click(kGround);
    EXPECT_FALSE(g_pFocusedEdit);
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUIPartyMenuTarget>());
}

TEST(MainInput, AButtonThatIsHeldWhenTheWindowIsLeftTurnsTheCameraNoFurther)
{
    TestWorld world;
    const auto turnAt = [&](int x) {
        const Vector3 before = CGameProc::s_pEng->GetCamera().GetDirection();
        world.MoveMouse({x, 300});
        world.Frames();
        return CGameProc::s_pEng->GetCamera().GetDirection().Distance(before);
    };
    world.MoveMouse({400, 300});
    world.MouseDown(platform::MouseButton::Right);
    EXPECT_GT(turnAt(500), 0.1f);
    // It comes up elsewhere.
    world.Post(platform::FocusEvent{false});
    world.Post(platform::FocusEvent{true});
    // The button's release was never delivered. Losing the focus has to count as one, so another
    // 100 pixels of mouse movement must not turn the camera at all.
    EXPECT_EQ(turnAt(600), 0);
}
}  // namespace
