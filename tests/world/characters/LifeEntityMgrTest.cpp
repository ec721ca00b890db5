/*
 * The tests drive the global character manager inside a simulated world and check which characters
 * it keeps, shows, picks and selects. A test puts in players, NPCs and houses, lets frames or
 * seconds pass where the result needs time, then reads the manager's map, the current target or
 * flags on the characters themselves. The local player lives in the same map as everyone else, so
 * expectations on the whole map or on a range have to count that entry too. Terrain, zone table,
 * camera and pick decal are reached through globals, which some tests change directly.
 */
#include "world/characters/LifeEntityMgr.h"

#include "base/Random.h"
#include "data/TableMgr.h"
#include "engine/character/J8CPart.h"
#include "engine/world/J8PickDecal.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "procedures/GameProc.h"
#include "tests/support/TestWorld.h"
#include "world/GameEng.h"
#include "world/House.h"
#include "world/characters/HouseEntity.h"
#include "world/items/ItemInstance.h"
#include "world/overhead/HouseNamePlate.h"
#include "world/overhead/OverheadLabel.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::Not;

namespace
{
constexpr int kBowman = 2002;
constexpr int kWolf = 2101;
constexpr int kGate = 2901;
constexpr int kMe = TestWorld::kMySid;

class LifeEntityMgr : public testing::Test
{
protected:
    // Ownership moves to the manager, and the returned pointer is whatever Add hands back. It is
    // null when the manager refuses the house, as it does for the local player's sid, so a caller
    // that dereferences it must use a free sid.
    static CHouseEntity* AddHouse(int sid, const Vector3& position, const std::string& owner = "Hana")
    {
        auto house = std::make_unique<CHouseEntity>();
        EXPECT_TRUE(
            house->Create({.sid = sid, .houseId = 77, .tid = 1, .position = position, .ownerName = owner}));
        return static_cast<CHouseEntity*>(g_pLifeEntityMgr->Add(std::move(house)));
    }

    // Projects the middle of the body to the screen and picks at that pixel, as a mouse would. The
    // projection is taken with value(), so the character has to be somewhere the camera can
    // project.
    CLifeEntity* PickAt(const CLifeEntity& character)
    {
        const Point point = ProjectToScreen(character.GetMidPos()).value().point;
        return characters.Pick(point.x, point.y);
    }

    // Members initialise in declaration order, so world is fully built before the reference below
    // reads the global pointer. Swapping the two would bind the reference too early.
    TestWorld world;
    CLifeEntityMgr& characters = *g_pLifeEntityMgr;
};
}  // namespace

// Goes through the ways an entry can vanish or be overwritten: deletion, clearing, a house, an NPC
// or a player under the same sid, and leaving while marked Gone. The two seconds afterwards give
// any delayed removal time to happen before the lookup.
TEST_F(LifeEntityMgr, NothingDeletesOrReplacesTheLocalPlayer)
{
    characters.Delete(kMe);
    characters.Clear();
    EXPECT_EQ(AddHouse(kMe, world.Near(9, 9)), nullptr);
    EXPECT_FALSE(characters.AddOrUpdateNpc(world.NpcRecord(kMe, kWolf, world.Near(1, 1))));
    EXPECT_FALSE(characters.AddOrUpdatePlayer(world.PlayerRecord(kMe, world.Near(1, 1))));
    g_pMyPlayer->m_lifeState = LifeState::Gone;
    g_pMyPlayer->Leave();
    world.RunFor(2);
    EXPECT_EQ(characters.Find(kMe), g_pMyPlayer);
    EXPECT_EQ(g_pMyPlayer->GetName(), "Mira");

    world.AddPlayer(9, world.Near(1, 1));
    // Sid 9 is already taken by another player. The map must end with one entry, so the other
    // player is dropped and the old key disappears along with the move.
    characters.ChangeMySID(kMe, 9);
    EXPECT_THAT(characters.All(), ElementsAre(testing::Pair(9, g_pMyPlayer)));
}

TEST_F(LifeEntityMgr, ARecordRefillsItsOwnClassAndReplacesAnother)
{
    AddHouse(20001, world.Near(9, 9));
    // The sid belongs to a house, which is another class, so the record replaces the object. The
    // second wolf record below finds a matching object and refills it in place, which keeps
    // existing references to it valid.
    CHumanEntity& wolf = world.AddNpc(20001, kWolf, world.Near(2, 2));
    EXPECT_TRUE(wolf.IsNpc());
    EXPECT_EQ(&world.AddNpc(20001, kWolf, world.Near(3, 3)), &wolf);

    world.AddNpc(20002, kWolf, world.Near(4, 3));
    characters.SelectTarget(20002);
    // Wolf and bowman are both NPCs, yet the changed tid counts as somebody else: the new reach
    // applies and the selection of the old one is dropped.
    EXPECT_EQ(world.AddNpc(20002, kBowman, world.Near(4, 3)).m_fReach, 12);
    EXPECT_EQ(characters.GetTargetSID(), kNoSid);
    characters.Delete(20002);

    CPlayer& player = world.AddPlayer(9, world.Near(1, 1));
    // The refill brings the heading from 90.5 to 90 degrees within 0.01, while the object stays
    // the same and fully opaque instead of fading in again.
    player.SetYaw(ToRadians(90.5f), true);
    characters.AddOrUpdatePlayer(world.PlayerRecord(9, world.Near(2, 1)));
    EXPECT_EQ(characters.Find(9), &player);
    EXPECT_EQ(player.GetAlpha(), 1);
    EXPECT_NEAR(ToDegrees(player.GetYaw()), 90, 0.01);

    // A player record with another tid means a different person under a reused sid, so following
    // must stop rather than carry over to the stranger.
    g_pMyPlayer->m_iFollowSid = 9;
    PlayerAppearInfo stranger = world.PlayerRecord(9, world.Near(2, 1));
    stranger.tid = 5;
    characters.AddOrUpdatePlayer(stranger);
    EXPECT_EQ(g_pMyPlayer->m_iFollowSid, kNoSid);

    // The record is refused and adds nothing. What remains is the local player, 9 and 20001, so
    // index 2 is the wolf and index 3 lies past the end, where GetAt gives null.
    EXPECT_FALSE(characters.AddOrUpdatePlayer(world.PlayerRecord(10, world.Near(1, 1), 99)));
    EXPECT_EQ(characters.GetAt(2), &wolf);
    EXPECT_EQ(characters.GetAt(3), nullptr);
}

TEST_F(LifeEntityMgr, CharactersFadeWithSightAndAreDeletedOnceTheyHaveLeft)
{
    // A newcomer fades in: after one second its alpha must lie between 0.29 and 0.51, and after
    // three it counts as Shown.
    characters.AddOrUpdateNpc(world.NpcRecord(20001, kWolf, world.Near(2, 2)));
    CLifeEntity& wolf = *characters.Find(20001);
    world.RunFor(1);
    EXPECT_NEAR(wolf.GetAlpha(), 0.4, 0.11);
    world.RunFor(2);
    EXPECT_EQ(wolf.GetFadeState(), FadeState::Shown);

    characters.SelectTarget(20001);
    // Sixty units away the wolf goes out of sight but stays in the map and can return. The
    // selection ring has to go inactive meanwhile, which is checked after a tick of the active
    // procedure.
    wolf.SetPosition(world.Near(60, 0));
    world.RunFor(2);
    EXPECT_FALSE(wolf.m_bVisible);
    CGameProc::s_pProcActive->Tick();
    EXPECT_TRUE(g_pPickDecal->IsTargetInactive()) << "no ring lies on the empty ground";
    wolf.SetPosition(world.Near(2, 2));
    world.RunFor(3);
    EXPECT_EQ(wolf.GetAlpha(), 1);

    // This wolf is out of sight when it dies, so its removal must not depend on a death that
    // somebody sees.
    CLifeEntity& distant = world.AddNpc(20002, kWolf, world.Near(60, 0));
    world.RunFor(2);
    distant.SetAction({ActionType::Die});
    world.RunFor(6);
    EXPECT_EQ(characters.Find(20002), nullptr) << "it died unseen";

    // A record is still waiting for this sid when it leaves. The character remains for the first
    // half second of its departure and is gone after two, so a pointer to it must not be kept
    // across that time.
    characters.QueueDeferred(20001, 0, {});
    wolf.Leave();
    world.RunFor(0.5);
    EXPECT_NE(characters.Find(20001), nullptr);
    world.RunFor(1.5);
    EXPECT_EQ(characters.Find(20001), nullptr);
}

// Both stand about 60 units off, a distance at which a wolf is hidden. After two seconds the gate
// is fully opaque there.
TEST_F(LifeEntityMgr, AGateIsSeenFromAsFarAsItsWalls)
{
    const CLifeEntity& gate = world.AddNpc(20001, kGate, world.Near(60, 0));
    const CLifeEntity& wolf = world.AddNpc(20002, kWolf, world.Near(60, 2));
    world.RunFor(2);
    EXPECT_TRUE(gate.m_bVisible && gate.GetAlpha() == 1 && !wolf.m_bVisible);
}

// Queues 1, 2, 3 and 3 again. One frame serves the oldest, so 1 can no longer be removed while 2
// still can. Deleting 3 clears both of its entries, although no such character exists.
TEST_F(LifeEntityMgr, OneQueuedRecordIsServedEachFrame)
{
    for (const int sid : {1, 2, 3, 3})
        characters.QueueDeferred(sid, 0, {});
    world.Frames();
    EXPECT_FALSE(characters.RemoveDeferred(1));
    characters.Delete(3);
    EXPECT_FALSE(characters.RemoveDeferred(3));
    EXPECT_TRUE(characters.RemoveDeferred(2));
}

TEST_F(LifeEntityMgr, NewsOfThoseWhoWaitToAppearCannotFillTheMemory)
{
    // The handler captures nothing, so the counter has static storage. It is reset because a
    // static keeps its value when the test is repeated in one process.
    static size_t served;
    served = 0;
    const auto longNews = [] {
        return CLifeEntityMgr::RawPacket{Bytes(60'000), [](ByteReader&) { ++served; }};
    };
    constexpr int kPlayers = 20;
    for (int sid = 1; sid <= kPlayers; ++sid)
        characters.QueueRaw(sid, longNews());
    // With the first round this makes 20 times 21, or 420 records of 60,000 bytes, about 25 MB. No
    // frame runs in between, so the more than 100 handled records were served from within the
    // queueing calls. The earliest sid has left the queue by then and the latest still waits.
    for (int sid = 1; sid <= kPlayers; ++sid)
        for (int i = 0; i < 20; ++i)
            characters.QueueNews(sid, longNews());
    EXPECT_GT(served, 100u);
    EXPECT_FALSE(characters.IsQueued(1));
    EXPECT_TRUE(characters.IsQueued(kPlayers));
    characters.ClearRawQueue();
}

// Player 1 has the lowest sid of the newcomers but stands 20 units off and gets no shadow. The six
// others stand in a row at x offsets -2 to 3. Four of them cast one besides the local player; 10
// and 14 are equally far away, and 10 gets the place.
TEST_F(LifeEntityMgr, AtMostFourNearCharactersCastShadows)
{
    world.AddPlayer(1, world.Near(0, 20));
    for (int sid = 10; sid < 16; ++sid)
        world.AddPlayer(sid, world.Near(static_cast<float>(sid - 12), 3));
    world.Frames();

    std::vector<int> shadowed;
    for (const auto& [sid, character] : characters.All())
    {
        if (character->Model().GetOptions().castShadow)
            shadowed.push_back(sid);
    }
    EXPECT_THAT(shadowed, ElementsAre(kMe, 10, 11, 12, 13));
}

// For direction +z the cone covers the -z side. The first wolf is 4 behind and inside; the second
// is in front; the third is about 4.1 away but some 76 degrees off the axis; the fourth is 9 away,
// beyond the radius of 5. The plain range takes the first three and the local player, who stands
// at the origin.
TEST_F(LifeEntityMgr, TheConeOpensAgainstItsDirection)
{
    const Vector3 origin = g_pMyPlayer->GetPosition();
    const Vector3 offsets[] = {{0, 0, -4}, {0, 0, 4}, {4, 0, -1}, {0, 0, -9}};
    for (int i = 0; i < 4; ++i)
        world.AddNpc(20001 + i, kWolf, origin).SetPosition(origin + offsets[i]);

    std::set<int> cone, range;
    characters.CollectInCone({0, 0, 1}, origin, 5, cone);
    characters.CollectInRange(origin, 5, range);
    EXPECT_THAT(cone, ElementsAre(20001));
    EXPECT_THAT(range, ElementsAre(kMe, 20001, 20002, 20003));
}

TEST_F(LifeEntityMgr, PicksTheNearestLivingCharacterUnderTheMouse)
{
    CPlayer& player = world.AddPlayer(9, world.Near(2, 3));
    // Extends the flat line from the camera through the player by 30 percent, so the house stands
    // right behind the player as seen on the screen.
    const Vector3 behind = player.GetPosition() + (player.GetPosition() - g_CameraState.eye).Flat() * 0.3f;
    CHouseEntity& house = *AddHouse(20005, behind);
    world.Frames(3);

    EXPECT_EQ(PickAt(player), &player);
    EXPECT_TRUE(player.m_bSelectMark);
    // A dead player no longer blocks the pick, so the house behind it is hit. A house shows this
    // by a changed diffuse colour instead of the select mark, and its next Tick restores the
    // colour, so the tint must be renewed by picking again.
    player.m_lifeState = LifeState::Dead;
    const auto blueOf = [&] { return house.Model().GetPart(0)->Material().material.diffuse.b; };
    const float plain = blueOf();
    EXPECT_EQ(PickAt(player), &house);
    EXPECT_FALSE(house.m_bSelectMark);
    EXPECT_NE(blueOf(), plain);
    house.Tick();
    EXPECT_EQ(blueOf(), plain);

    // With the house gone, the local player is under the mouse but is picked just while Ctrl is
    // held. Ctrl is still down for the last check, yet a held camera makes Pick return null.
    characters.Delete(20005);
    EXPECT_EQ(PickAt(*g_pMyPlayer), nullptr);
    world.KeyDown(TestClient::Key::LeftCtrl);
    EXPECT_EQ(PickAt(*g_pMyPlayer), g_pMyPlayer);
    CGameProc::s_pEng->SetCameraMode(CameraMode::Held);
    EXPECT_EQ(characters.Pick(512, 384), nullptr);
}

TEST_F(LifeEntityMgr, PointingAtTheTargetKeepsItsBar)
{
    constexpr int kMonsters = -1;
    CHumanEntity& wolf = world.AddNpc(20001, kWolf, world.Near(2, 3), kMonsters);
    world.Frames(3);
    characters.SelectTarget(20001);

    // Pointing at the wolf must not overwrite the bar mode that selecting it has set.
    ASSERT_EQ(PickAt(wolf), &wolf);
    EXPECT_EQ(wolf.m_iBarMode, MarkMode::Enemy);
}

TEST_F(LifeEntityMgr, SelectingTellsTheServerUnlessItIsAHouseOrDead)
{
    CHumanEntity& wolf = world.AddNpc(20001, kWolf, world.Near(2, 2));
    world.AddPlayer(9, world.Near(1, 1)).m_lifeState = LifeState::Dead;
    AddHouse(20005, world.Near(9, 9));

    characters.SelectTarget(20001);
    EXPECT_EQ(wolf.m_iBarMode, MarkMode::Enemy);
    characters.SelectTarget(20001);
    EXPECT_EQ(wolf.m_iBarMode, MarkMode::EnemyAgain);
    characters.SelectTarget(9);
    EXPECT_EQ(characters.GetTarget(), &wolf);
    characters.SelectTarget(20005);
    EXPECT_EQ(characters.GetTargetSID(), 20005);
    // The two requests come from the two selections of the wolf, the repeated one included. The
    // dead player is refused and leaves the wolf selected; the house becomes the target without a
    // request.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("CF214E", "CF214E"));
}

// The wolves at distance 1 are passed over because they have no camp, are dying or are leaving.
// The one at 3 was last hit by sid 99, so an Enemy search skips it and takes the one at 5. A
// second search passes over the current target and moves on to 9, while Any accepts the claimed
// wolf.
TEST_F(LifeEntityMgr, TheNearestFreeEnemyIsSelected)
{
    EXPECT_FALSE(characters.SelectNearestTarget(TargetSearch::Any));

    constexpr int kMonsters = -1;  // hostile even in the village
    world.AddNpc(20001, kWolf, world.Near(0, 9), kMonsters);
    world.AddNpc(20002, kWolf, world.Near(0, 5), kMonsters);
    world.AddNpc(20003, kWolf, world.Near(0, 1), kNoCamp);
    world.AddNpc(20004, kWolf, world.Near(0, 1), kMonsters).m_lifeState = LifeState::Dying;
    world.AddNpc(20006, kWolf, world.Near(0, 1), kMonsters).Leave();
    CHumanEntity& claimed = world.AddNpc(20005, kWolf, world.Near(0, 3), kMonsters);
    claimed.SetHP(1);
    claimed.m_iLastAttackerSid = 99;

    const std::pair<TargetSearch, int> steps[] = {
        {TargetSearch::Enemy, 20002}, {TargetSearch::Enemy, 20001}, {TargetSearch::Any, 20005}};
    for (const auto& [search, sid] : steps)
    {
        EXPECT_TRUE(characters.SelectNearestTarget(search));
        EXPECT_EQ(characters.GetTargetSID(), sid);
    }

    g_pTableMgr->zones.Find(TestWorld::kZoneId)->zoneType = ZoneType::Battle;
    // A search passes over the current target, and that is the claimed wolf. Without clearing it
    // first, this search could not return it.
    characters.SelectTarget(kNoSid);
    EXPECT_TRUE(characters.SelectNearestTarget(TargetSearch::Enemy));
    EXPECT_EQ(characters.GetTarget(), &claimed) << "in a war an enemy is everybody's";
}

// Against level 96 the borders are tight: 147 is about 1.53 times as high and gives 0, while 146
// gives 1. At the low end 36, a ratio of 0.375, gives 5 and 35 gives 6. Higher levels get lower
// indices.
TEST_F(LifeEntityMgr, NameColoursFollowTheRatioOfLevels)
{
    g_pMyPlayer->m_iLevel = 96;
    const std::pair<int, int> cases[] = {{147, 0}, {146, 1}, {116, 2}, {96, 3},
                                         {86, 3},  {66, 4},  {36, 5},  {35, 6}};
    for (const auto& [level, index] : cases)
        EXPECT_EQ(characters.SetNameColourByLevel(*g_pMyPlayer, level), index) << level;
}

// The arguments are attacker, then victim. An unknown victim gives false, and a hit on the local
// player sets its flash flag.
TEST_F(LifeEntityMgr, AHitMakesAnIdleCharacterFlinchOrGuard)
{
    CPlayer& player = world.AddPlayer(9, world.Near(1, 1));
    EXPECT_FALSE(characters.ReactToHit(kMe, 10));
    EXPECT_TRUE(characters.ReactToHit(kMe, 9));
    EXPECT_EQ(player.GetMotion(), Motion::Hit);
    EXPECT_TRUE(characters.ReactToHit(9, kMe));
    EXPECT_TRUE(g_pMyPlayer->m_bHitFlash);

    // The stored result for this attacker turns the flinch into a guard, and ReactToHit then
    // reports false.
    player.SetHitResult(kMe, 1);
    EXPECT_FALSE(characters.ReactToHit(kMe, 9));
    EXPECT_EQ(player.GetMotion(), Motion::Guard);

    characters.SetActionOf(9, {ActionType::Stand});
    // A character that is approaching is not idle: the hit still counts as true, but the motion
    // stays at Stand.
    player.SetActionState(ActionState::Approaching);
    EXPECT_TRUE(characters.ReactToHit(kMe, 9));
    EXPECT_EQ(player.GetMotion(), Motion::Stand);
}

TEST_F(LifeEntityMgr, StealthHidesAPlayerUntilItIsSeen)
{
    CPlayer& player = world.AddPlayer(9, world.Near(1, 1));
    player.AddBuff(world.Buff(BuffKind::Stealth));
    // The stance change arrives while the player is hidden, so its motion is held back. It starts
    // once the Detection buff makes the player visible at alpha 0.2.
    characters.SetStance(9, true, false);
    EXPECT_TRUE(player.IsHiddenFromMe());
    EXPECT_NE(player.GetMotion(), Motion::StartMeditation);

    g_pMyPlayer->AddBuff(world.Buff(BuffKind::Detection));
    EXPECT_FALSE(player.IsHiddenFromMe());
    EXPECT_FLOAT_EQ(player.GetAlpha(), 0.2f);
    EXPECT_EQ(player.GetMotion(), Motion::StartMeditation);

    // Going out of sight and back runs a full fade, which has to end at the stealth alpha of 0.2
    // and not at 1.
    for (const float distance : {60.0f, 1.0f})
    {
        player.SetPosition(world.Near(distance, 1));
        world.RunFor(3);
    }
    EXPECT_FLOAT_EQ(player.GetAlpha(), 0.2f) << "back from out of sight";
}

TEST_F(LifeEntityMgr, AGateBarsSevenTilesUntilItFallsOrIsOutOfView)
{
    CHumanEntity& gate = world.AddNpc(20001, kGate, world.Near(1, 5));
    const int column = CJ8TileMap::IndexOf(gate.GetPosition().x);
    const int row = CJ8TileMap::IndexOf(gate.GetPosition().z);
    const auto flags = [&] {
        std::vector<int> line;
        for (int i = -4; i <= 4; ++i)
            line.push_back(g_pTerrain->GetTileFlags(column + i, row));
        return line;
    };
    // Nine tiles start at 0x24, one more on either side than the gate covers, so the ends show
    // that nothing outside the seven changes. Barring clears 0x04, giving 0x20; opening sets 0x04
    // and 0x08, giving 0x2C. The 0x20 bit survives both.
    for (int i = -4; i <= 4; ++i)
        g_pTerrain->SetTileFlags(column + i, row, 0x24);

    characters.SelectTarget(20001);
    characters.SetGateState(gate, 1, true, true);
    EXPECT_THAT(flags(), ElementsAre(0x24, 0x20, 0x20, 0x20, 0x20, 0x20, 0x20, 0x20, 0x24));
    EXPECT_EQ(characters.GetTarget(), &gate);

    const auto isOpen = ElementsAre(0x24, 0x2C, 0x2C, 0x2C, 0x2C, 0x2C, 0x2C, 0x2C, 0x24);
    characters.SetGateState(gate, 0, true, false);
    EXPECT_THAT(flags(), isOpen);
    EXPECT_EQ(characters.GetTarget(), nullptr);

    // The gate is barred again first, since the check after Delete would prove nothing on tiles
    // that were already open.
    characters.SetGateState(gate, 1, true, false);
    EXPECT_THAT(flags(), Not(isOpen));
    characters.Delete(20001);
    EXPECT_THAT(flags(), isOpen);
}

TEST_F(LifeEntityMgr, AHousePlateFloatsAboveItAndSelectsIt)
{
    EXPECT_EQ(AddHouse(20004, world.Near(-9, 14), "")->GetPlate(), nullptr);
    CHouseEntity& house = *AddHouse(20005, world.Near(0, 16));
    CHouseEntity& behind = *AddHouse(20006, world.Near(0, -30));
    // The camera is tilted before anything is measured, because the plate's place is compared with
    // the roof as projected by the final view.
    for (int frame = 0; frame < 60; ++frame)
        CGameProc::s_pEng->Tilt(-0.1f);
    world.RunFor(3);

    const Point top = ProjectToScreen(house.GetTopPos()).value().point;
    // The lower edge of the plate sits exactly on the projected top of the house. A house behind
    // the camera must keep its plate hidden.
    EXPECT_EQ(house.GetPlate()->GetRegion().bottom, top.y);
    EXPECT_FALSE(behind.GetPlate()->IsVisible());
    EXPECT_FALSE(world.Log().Contains("CHouseNamePlate"));

    world.Click(*house.GetPlate());
    // The houses here share the id 77, so the target pointer is what proves that the click chose
    // this one.
    EXPECT_EQ(characters.GetTarget(), &house);
    EXPECT_EQ(g_OwnHouse.clickedId, 77);

    house.SetPosition(world.Near(0, 100));
    world.RunFor(3);
    EXPECT_FALSE(house.GetPlate()->IsVisible()) << "its house has faded out of sight";
}

// Two small pools of four sids make deletions, records, hits and attacks collide often, including
// characters acting on ones already gone. The fixed seed makes a failing run repeatable. Nothing
// is asserted inside the loop: a stale pointer would have to show itself as a crash.
TEST_F(LifeEntityMgr, SurvivesCharactersThatGoInTheMiddleOfAnything)
{
    Random::Seed(11);
    const auto anySid = [] { return Random::Below(2) ? 10 + Random::Below(4) : 20001 + Random::Below(4); };
    const auto anyPlace = [] { return TestWorld::Near(Random::Unit() * 10 - 5, Random::Unit() * 10); };
    for (int step = 0; step < 1200; ++step)
    {
        const int sid = anySid();
        switch (Random::Below(9))
        {
        case 0: characters.Delete(sid); break;
        case 1:
        case 2:
            if (IsPlayerSid(sid))
                characters.AddOrUpdatePlayer(world.PlayerRecord(sid, anyPlace()));
            else
                characters.AddOrUpdateNpc(world.NpcRecord(sid, kWolf, anyPlace()));
            break;
        case 3: characters.SelectTarget(sid); break;
        case 4: characters.ReactToHit(anySid(), sid); break;
        case 5: characters.SetActionOf(sid, {ActionType::MeleeAttack, anySid()}); break;
        case 6:
            // Casts numbers from 0 to 54 to action types, so characters also receive actions that
            // make little sense for them.
            characters.SetActionOf(sid,
                                   {static_cast<ActionType>(Random::Below(55)), anySid(), 1, anyPlace()});
            break;
        default: world.Frames();
        }
    }
    EXPECT_EQ(characters.Find(kMe), g_pMyPlayer);
}
