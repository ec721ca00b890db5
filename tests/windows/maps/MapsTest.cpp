/*
 * Covers the large map, the mini map, the map of the zones, the rules for journeys and the options
 * of the battle field. Tests set the global state that the windows read, such as the zone table,
 * the player, the party and the dungeon, then run frames and look at marks, trees and requests.
 * Clicks on the maps go from world to picture coordinates with WorldToMap. The fixture clears
 * party and dungeon at the end, since both outlive a test.
 */
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "input/MouseFlags.h"
#include "tests/support/Hex.h"
#include "tests/support/Messages.h"
#include "tests/support/TestLayout.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIImage.h"
#include "ui/J8UIManager.h"
#include "ui/J8UIString.h"
#include "ui/J8UITree.h"
#include "windows/crafting/UISynthesisDataView.h"
#include "windows/events/UIEventProgress.h"
#include "windows/events/UIHouse.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/maps/UIBFOption.h"
#include "windows/maps/UIDunGeonMission.h"
#include "windows/maps/UIMap.h"
#include "windows/maps/UIMapMax.h"
#include "windows/maps/UIWorldMap.h"
#include "windows/maps/WarpRules.h"
#include "windows/maps/ZoneMonsters.h"
#include "windows/quest/UISurvey.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIClock.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "world/AutoHunt.h"
#include "world/CurrentZone.h"
#include "world/Dungeon.h"
#include "world/House.h"
#include "world/Party.h"
#include "world/WorldChannel.h"
#include "world/characters/Player.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
class Maps : public testing::Test
{
protected:
    // The body of a destructor runs before the members are destroyed, so the world is still there
    // while the globals are emptied.
    ~Maps() override
    {
        g_Party = {};
        g_Dungeon = {};
    }

    // The frame after opening lets the map place its marks and fill its trees before a test looks
    // at them.
    CUIMapMax& OpenLargeMap()
    {
        CUIMapMax& map = *g_pUIHandler->GetUIMapMax();
        map.SetVisible(true);
        world.Frames();
        return map;
    }

    static CJ8UITree& TreeOf(const CJ8UIBase& window, std::string_view id)
    {
        return *window.GetChildByID<CJ8UITree>(id);
    }

    static std::vector<std::string> NodesOf(const CJ8UITree& tree)
    {
        constexpr int32_t kHeader = 30000;
        std::vector<std::string> texts;
        // The entries hang below one header node, which has to be in the tree.
        for (const auto& node : tree.FindItem(kHeader)->children)
            texts.push_back(node->text);
        return texts;
    }

    // The texts of the tooltips of the marks for members that are shown.
    static std::vector<std::string> MembersOn(const CUIMapMax& map)
    {
        std::vector<std::string> names;
        // Goes by the start of the tooltip, so the members in a test have to be called "Member"
        // and something. Marks for other things on the map are passed over that way.
        for (const CJ8UIBase* child : map.GetChildren())
            if (child->IsVisible() && child->GetTooltipText().starts_with("Member"))
                names.push_back(child->GetTooltipText());
        return names;
    }

    TestWorld world;
};

// ---- The large map

TEST_F(Maps, AZoneOfAnySizeFillsTheLargeMap)
{
    CUIMapMax& map = OpenLargeMap();
    const Point corner = map.GetChildByID("Image_Map")->GetPos();
    // Measures from the corner of the picture, so the expected points do not depend on where the
    // window stands.
    const auto offsetOf = [&](float x, float z) {
        const Vector2 pixel = map.WorldToMap(x, z);
        return Point{ToInt(pixel.x), ToInt(pixel.y)} - corner;
    };
    const struct
    {
        uint8_t exponent;
        float side;
        // The picture is 512 wide and high, and z runs upwards. With a side of 256 the scale is 2:
        // x is 100 * 2 = 200 and y is 512 - 50 * 2 = 412.
        Point expected;  // of 100, 50
    } cases[] = {{0, 256, {200, 412}}, {1, 512, {100, 462}}, {2, 1024, {50, 487}}};
    for (const auto& c : cases)
    {
        map.SetWorldSize(c.side, c.side);
        EXPECT_EQ(offsetOf(100, 50), c.expected) << c.side;
    }

    // The first zone's map lies on its side.
    g_pTableMgr->zones.Add(1).mapImage = "UI\\map\\valley.dxt";
    g_iEnterZoneID = 1;
    map.SetWorldSize(512, 512);
    // In this zone x and z change places and nothing is mirrored: 100, 50 becomes 50, 100 at a
    // scale of 1.
    EXPECT_EQ(offsetOf(100, 50), (Point{50, 100}));
    EXPECT_EQ(map.WorldRectToMap({10, 20, 30, 60}).Moved(Point{} - corner), (Rect{20, 10, 60, 30}));
}

TEST_F(Maps, AClickOnTheLargeMapSendsThePlayerThere)
{
    CUIMapMax& map = OpenLargeMap();
    // The point is worked out once, and the same spot of the picture is clicked in the different
    // states below.
    const Vector2 goal = map.WorldToMap(230, 236);
    const auto click = [&] {
        world.Click(Point{ToInt(goal.x), ToInt(goal.y)});
        return g_pMyPlayer->m_autoMove.IsAutoMoving();
    };
    Messages messages;
    g_AutoHunt.running = true;
    // A running hunt refuses the journey and says why.
    EXPECT_FALSE(click());
    EXPECT_THAT(messages.Take(), testing::ElementsAre("Stop the hunt first."));
    g_AutoHunt.running = false;
    CUIGameInfo::RequestModeToggle();
    world.RunFor(3);
    ASSERT_TRUE(g_pMyPlayer->m_bMeditating);
    // The first click ends the meditation and does not start the journey. It takes a second one
    // after the player has stood up.
    EXPECT_FALSE(click());
    EXPECT_FALSE(g_pMyPlayer->m_bMeditating) << "it stands up";
    world.RunFor(3);
    EXPECT_TRUE(click());
    EXPECT_TRUE(world.RunUntil(
        [] {
            return g_pMyPlayer->GetPosition().FlatDistance({230, 0, 236}) < 3;
        },
        30));
    // Reaching the goal is not yet the end of the walk. Without this wait the next click would
    // start in the middle of it.
    EXPECT_TRUE(world.RunUntil([] { return !g_pMyPlayer->m_autoMove.IsAutoMoving(); }, 30));

    // A mark leads to its own place, and not to the well beside that.
    const Vector3 elder{246, 0, 238};
    const Vector2 mark = map.WorldToMap(elder.x, elder.z);
    // Clicks four pixels to the right of the centre of the mark and three above it. The player
    // must still arrive at the elder and not at the point clicked.
    world.Click(Point{ToInt(mark.x) + 4, ToInt(mark.y) - 3});
    EXPECT_TRUE(world.RunUntil([&] { return g_pMyPlayer->GetPosition().FlatDistance(elder) < 2; }, 30));
    EXPECT_TRUE(world.RunUntil([] { return !g_pMyPlayer->m_autoMove.IsAutoMoving(); }, 30));

    // A button may lie over the picture.
    const Vector2 start = map.WorldToMap(250, 230);
    map.GetChildByID("Button_0")->SetCenter(ToInt(start.x), ToInt(start.y));
    // Returns how opaque the picture is after the click, taken from the top byte of its colour.
    // The click itself must not make the player walk.
    const auto press = [&](const char* id) {
        world.Click(*map.GetChildByID(id));
        EXPECT_FALSE(g_pMyPlayer->m_autoMove.IsAutoMoving()) << id;
        return map.GetChildByID<CJ8UIImage>("Image_Map")->GetColor() >> 24;
    };
    // Button_0 makes the picture a little transparent, and Button_1 makes it solid again.
    EXPECT_EQ(press("Button_0"), 235);
    EXPECT_EQ(press("Button_1"), 255);
    press("Button_2");
    // The click is tried only once the map is hidden. On a closed map it must not start a journey.
    EXPECT_FALSE(map.IsVisible() || click());
}

TEST_F(Maps, WhatHangsAroundTheMiniMapMovesAlong)
{
    CUIMap& map = *g_pUIHandler->GetUIMap();
    world.Receive("AC 06 0A00 01000000 01000000 01 00 00006443 00000000 00009243");
    const CJ8UIBase& icon = *g_pUIHandler->GetUIAlramButton()->GetChildByID("Image_8");
    const CJ8UIBase& clock = *g_pUIHandler->GetUIClock();
    // Distances to the mini map and not positions, so they stay the same if all three move
    // together.
    const auto offsets = [&] {
        return std::pair(icon.GetPos() - map.GetPos(), clock.GetPos() - map.GetPos());
    };
    const auto before = offsets();
    // A copy from before the drag, since the position of the map changes with it.
    const Point corner = map.GetPos();
    const Rect& picture = map.GetChildByID("Image_Map")->GetRegion();
    const auto takes = [&](Point point) {
        return map.MouseProc(mouse::kLeftPress, point, point) != kMouseIgnored;
    };
    EXPECT_FALSE(takes(picture.TopLeft() + Point{3, 3})) << "the picture is round";
    // The middle of the left edge is just as close to the frame as the corner above, but lies
    // inside the circle.
    EXPECT_TRUE(takes(picture.Center()) && takes({picture.left + 3, picture.Center().y}));
    EXPECT_TRUE(takes(map.GetChildByID("Text_MyPos")->GetRegion().Center()));
    // Drags by 300 to the left and 200 down.
    world.Drag(corner + Point{30, 10}, corner + Point{-270, 210});
    EXPECT_NE(map.GetPos(), corner);
    EXPECT_EQ(offsets(), before);
}

TEST_F(Maps, MembersAreNamedAndShownWhereTheyAre)
{
    const CUIMapMax& map = OpenLargeMap();
    g_WorldChannel.channel = 3;
    const auto member = [](std::string name, uint8_t zone, uint8_t channel, float x) {
        return PartyMember{
            .id = 1, .name = std::move(name), .zone = zone, .channel = channel, .x = x, .z = 200};
    };
    // Member2 is in another zone, Member3 on another channel and Member4 at 900, beyond the edge
    // of the map. That leaves two.
    g_Party.members = {member("Member1", 2, 3, 200), member("Member2", 3, 3, 200),
                       member("Member3", 2, 4, 200), member("Member4", 2, 3, 900),
                       member("Member5", 2, 3, 220)};
    world.Frames();
    EXPECT_THAT(MembersOn(map), ElementsAre("Member1", "Member5"));

    g_Dungeon.room.leader = DungeonRoom::Leader::Other;
    // The player is a member too, but has no place in the list that is expected, whose names start
    // with "Member".
    g_Dungeon.members.push_back({.id = g_pMyPlayer->GetTID(), .name = "Mira"});
    for (int i = 0; i < 20; ++i)
    {
        const int sid = 100 + i;
        g_Dungeon.members.push_back({.id = 1000 + sid, .name = fmt::format("Member{}", i)});
        // Number 4 belongs to the party but is not in the world, so there is no place to mark.
        if (i != 4)
            world.AddPlayer(sid, TestWorld::Near(static_cast<float>(i), 0));
    }
    world.Frames();
    const std::vector<std::string> names = MembersOn(map);
    // 19 of 20 have a mark, and the party of five from above no longer adds its own.
    ASSERT_EQ(names.size(), 19u);
    EXPECT_EQ(names[4], "Member5");
    EXPECT_EQ(names.back(), "Member19");
}

TEST_F(Maps, MonstersOfTheZoneAreCountedWithTheirAreas)
{
    auto& positions = g_pTableMgr->npcPositions;
    positions.Clear();
    int32_t id = 0;
    // x is the running id, which gives the rows different places and lets the expected areas be
    // told apart.
    const auto add = [&](int32_t zoneId, int32_t npcId, uint8_t kind, float size) {
        const auto x = static_cast<float>(++id);
        positions.Add(id) = {.id = id,
                             .zoneId = zoneId,
                             .npcId = npcId,
                             .x0 = x,
                             .z0 = 50,
                             .x1 = x + size,
                             .z1 = 50 + size,
                             .count = 30,
                             .kind = kind};
    };
    // Twelve rows of 30 are 360 monsters. The total counts them all, while only ten areas are
    // kept.
    for (int i = 0; i < 12; ++i)
        add(2, 2101, 2, 7);
    // An area without size is widened to 10 by 10. This is row 13, so it runs from 13, 50 to 23,
    // 60.
    add(2, 2001, 2, 0);
    add(3, 2102, 2, 7);   // elsewhere
    add(2, 1001, 1, 7);   // no monster
    add(2, 77777, 2, 7);  // unknown

    const std::vector<MonsterKind> monsters = ListMonsters(2);
    ASSERT_EQ(monsters.size(), 2u);
    EXPECT_EQ(monsters[0].name, "Grey Wolf");
    EXPECT_EQ(monsters[0].total, 360);
    EXPECT_EQ(monsters[0].areas.size(), 10u);
    // The second row has x 2 and size 7, hence 2 to 9 and 50 to 57.
    EXPECT_EQ(monsters[0].areas[1], (Rect{2, 50, 9, 57}));
    EXPECT_THAT(monsters[1].areas, ElementsAre(Rect{13, 50, 23, 60}));
}

TEST_F(Maps, DropsOfNestedGroupsAreListedByGradeAndName)
{
    auto& items = g_pTableMgr->items;
    items.Clear();
    // Items get the numbers 1 to 7 in the order below, and the groups refer to them by these.
    int32_t id = 0;
    for (const auto& [name, grade] : std::initializer_list<std::pair<const char*, uint8_t>>{{"Plain", 161},
                                                                                            {"Zebra", 163},
                                                                                            {"Amber", 164},
                                                                                            {"Green", 162},
                                                                                            {"Ash", 161},
                                                                                            {"None", 0},
                                                                                            {"Legend", 167}})
    {
        ItemTableRow& row = items.Add(++id);
        row.name = name;
        row.nameGrade = grade;
    }
    auto& drops = g_pTableMgr->drops;
    drops.Clear();
    // A zero ends the entries, so item 5, Ash, is not reached. The 1 inside the group is the item
    // Plain, not the group itself.
    drops.Add(1).entries = {1, 90000, 0, 5};
    // 888 is neither an item nor a group, and item 6 has grade 0. Both are left out.
    drops.Add(90000).entries = {2, 3, 99999, 6, 888};
    // Leads back to 90000, so the search must not enter a group again that it is already in.
    // Legend is reached here, but its grade 167 keeps it off the list.
    drops.Add(99999).entries = {90000, 4, 7};

    std::vector<std::string> names;
    for (const ItemTableRow* item : ListDrops({1, 12345}))
        names.push_back(item->name);
    // The highest grade comes first: 164, 163, 162 and 161. The unknown group 12345 adds nothing.
    EXPECT_THAT(names, ElementsAre("Amber", "Zebra", "Green", "Plain"));
}

TEST_F(Maps, TheLargeMapOpensWithAllMonsters)
{
    CUIMapMax& map = OpenLargeMap();
    const CJ8UITree& monsters = TreeOf(map, "tree_info_1");
    const CJ8UIBase& area = *map.GetChildByID("image_region_0");
    const CJ8UIBase& drops = *map.GetChildByID("item_search");
    const auto* firstDrop = drops.GetChildByID("item_0")->GetChildByID<CJ8UIString>("sz_item");
    const std::string before = firstDrop->GetString();
    // The wheel goes to what lies under the mouse, so the mouse has to be over the list first.
    world.MoveMouse(drops.GetRegion().Center());
    world.Wheel(-1);
    EXPECT_NE(firstDrop->GetString(), before);

    // 63 below the top of the tree is the third row, the Grey Wolf.
    world.Click(monsters.GetPos() + Point{40, 63});
    EXPECT_TRUE(monsters.GetSelectedNode() && area.IsVisible());
    map.SetVisible(false);
    map.SetVisible(true);
    // Neither the choice nor the area it marked may last beyond closing the map.
    EXPECT_FALSE(monsters.GetSelectedNode() || area.IsVisible());
}

// ---- For game masters

TEST_F(Maps, GameMastersSeeWhoIsInTheZone)
{
    // Has to be set before the map opens, as in the next test for game masters.
    g_pMyPlayer->m_byGMMode = GMMode::Visible;
    const CUIMapMax& map = OpenLargeMap();
    const CJ8UIBase& panel = *map.GetChildByID("GMUI");
    const auto press = [&](std::string_view id) { world.Click(*panel.GetChildByID(id)); };
    const CJ8UITree& users = TreeOf(map, "tree_info_0");

    press("Button_1");
    press("Button_1");  // too soon
    // The two presses make one request. 0F is the length of the command, 15 characters.
    EXPECT_THAT(world.TakeRequests("7107"), ElementsAre(ToHex(Hex("71 07 0F '/distribution 0'"))));
    // Level 10 is 0A000000, the two floats are 123.9 and 45.5, and 65000000 is the id 101. The
    // pairs 20 and 30, then 40 and 60, are lower and upper damage.
    world.Receive("85 25 04 'Sora' 01 0A000000 CDCCF742 00003642 65000000 35 02 1400 1E00 0A000000 0C000000"
                  "0E000000 28000000 3C000000 08000000");
    // A length of 21 is too much. The name stays empty and no bytes are skipped for it, so the
    // level after it still reads as 20.
    world.Receive("85 25 15 02 14000000 00000000 00000000 66000000 35 02 1400 1E00 0A000000 0C000000"
                  "0E000000 28000000 3C000000 08000000");  // with a length that no name has
    // Breaks off after the first coordinate, so Daon must not appear in the tree.
    world.Receive("85 25 04 'Daon' 02 0C000000 0000C842");
    EXPECT_THAT(NodesOf(users), ElementsAre("(Lv.20)", "Sora(Lv.10)"));

    press("Button_2");
    EXPECT_THAT(NodesOf(users), ElementsAre("Sora(Lv.10)", "(Lv.20)"));
    press("Button_3");
    EXPECT_THAT(NodesOf(users), ElementsAre("(Lv.20)", "Sora(Lv.10)"));
    // Pressing the same button again turns its order round. This puts Sora into the first row for
    // the clicks below.
    press("Button_3");
    EXPECT_THAT(NodesOf(users), ElementsAre("Sora(Lv.10)", "(Lv.20)"));

    constexpr Point kFirstRow{40, 27};  // below the header
    world.Click(users.GetPos() + kFirstRow);
    const CJ8UIBase& info = *map.GetChildByID("user_info");
    std::vector<std::string> texts;
    for (const int line : {0, 1, 3, 7, 8, 9, 10})
        texts.push_back(info.GetChildByID<CJ8UIString>(fmt::format("sz_user_{}", line))->GetString());
    // Damage is shown as the middle of its range: (20 + 30) / 2 is 25 and (40 + 60) / 2 is 50.
    EXPECT_THAT(texts, ElementsAre("DBID : 101", "Sora", "X : 123.9\t\tY : 45.5", "Dmg : 25", "Def : 12",
                                   "SkillDmg : 50", "SkillDef : 8"));
    world.Click(users.GetPos() + kFirstRow, TestClient::MouseButton::Right);
    // The command takes whole numbers and cuts off the rest: 123.9 becomes 123 and 45.5 becomes
    // 45.
    EXPECT_THAT(world.TakeRequests("7107"), ElementsAre(ToHex(Hex("71 07 0C '/warp 123 45'"))));
}

TEST_F(Maps, GameMastersSeeWhereMonstersStand)
{
    g_pMyPlayer->m_byGMMode = GMMode::Visible;
    const CUIMapMax& map = OpenLargeMap();
    const CJ8UITree& monsters = TreeOf(map, "tree_info_1");
    world.Receive("85 26 35080000 0000C842 0000C842");  // nobody has asked
    // A place that nobody has asked for must not change the list, which still shows levels and no
    // counts.
    EXPECT_THAT(NodesOf(monsters), ElementsAre("Bandit Chief(Lv.15)", "Bandit(Lv.8)", "Grey Wolf(Lv.4)"));

    world.Click(monsters.GetPos() + Point{40, 63});
    // Choosing the Grey Wolf asks for the places of kind 2101, which is 35080000 in the answers.
    EXPECT_THAT(world.TakeRequests("7107"), ElementsAre(ToHex(Hex("71 07 14 '/distribution 1 2101'"))));
    world.Receive("85 26 35080000 0000C842 0000C842");
    world.Receive("85 26 35080000 0000C842 0000D042");
    // Two places have been reported, out of the three that are expected.
    EXPECT_THAT(NodesOf(monsters), testing::Contains("Grey Wolf( 2 / 3 )"));
    // For a game master the areas from the table stay hidden.
    EXPECT_FALSE(map.GetChildByID("image_region_0")->IsVisible());
}

// ---- Journeys

TEST_F(Maps, AJourneyIsRefusedForItsFirstObstacle)
{
    constexpr int32_t kAllowed = 0;
    CMyPlayer& me = *g_pMyPlayer;
    const struct
    {
        int32_t zone;
        uint8_t rule;
        int32_t zoneLevel;
        int32_t level;
        int classCode;
        uint8_t side;
        int64_t money;
        int32_t refusal;
    } cases[] = {
        {40, 1, 20, 10, 53, 1, 2200, kAllowed},  {40, 1, 20, 10, 53, 1, 2199, 50073},
        {40, 0, 20, 10, 53, 1, 9999, 50077},     {2, 1, 20, 10, 53, 1, 9999, 50077},  // where the player is
        {22, 1, 20, 10, 53, 2, 9999, 50074},     {22, 1, 20, 10, 53, 1, 9999, kAllowed},
        {23, 1, 20, 10, 53, 1, 9999, 50075},     {40, 1, 75, 40, 53, 1, 99999, 50076},
        {40, 1, 75, 45, 53, 1, 99999, kAllowed}, {40, 2, 0, 10, 63, 1, 9999, 50077},
        {40, 3, 0, 10, 53, 1, 9999, 50076},      {40, 3, 0, 10, 73, 1, 9999, kAllowed},
        {40, 4, 0, 10, 63, 1, 9999, 50076},      {40, 5, 0, 10, 63, 1, 9999, kAllowed},
        {40, 5, 0, 10, 73, 1, 9999, 50077},      {40, 6, 0, 10, 53, 1, 9999, 50076},
    };
    Messages messages;
    for (const auto& c : cases)
    {
        // The zone is made up here and not taken from the table, so a case can combine a zone with
        // a rule and a level as it likes.
        ZoneTableRow zone{.id = c.zone, .level = c.zoneLevel, .warpRule = c.rule};
        me.m_iLevel = c.level;
        me.m_iClass = c.classCode;
        me.m_byFaction = c.side;
        me.m_llMoney = c.money;
        // MayWarpTo answers and also tells the player the reason. At most one message is expected,
        // even if several things stand in the way.
        EXPECT_EQ(MayWarpTo(zone), c.refusal == kAllowed);
        std::vector<std::string> expected;
        if (c.refusal != kAllowed)
            expected.push_back(GetMessageText(c.refusal));
        // The braces turn the rule into an int. As a uint8_t it would be printed as a character.
        EXPECT_EQ(messages.Take(), expected) << "zone " << c.zone << " under rule " << int{c.rule};
    }
}

TEST_F(Maps, AJourneyIsAskedForOnceAndConfirmed)
{
    g_pMyPlayer->m_llMoney = 10'000;
    world.Receive("50 01");
    const CUIWorldMap& map = *g_pUIHandler->GetUIWorldMap();
    ASSERT_TRUE(map.IsVisible());
    const auto pressHollow = [&] { world.Click(*map.GetChildByID("Image2_3")); };

    pressHollow();
    // The second press comes while the first request is still open and is dropped.
    pressHollow();
    EXPECT_THAT(world.TakeRequests("01"), ElementsAre("01B903"));
    // Without an answer the map accepts a new request after about three seconds.
    world.RunFor(3.1);
    pressHollow();
    EXPECT_THAT(world.TakeRequests("01"), ElementsAre("01B903"));
    world.Receive("01 B9 2E27");  // refused
    // A refusal ends the waiting at once, so no time has to pass here.
    pressHollow();
    EXPECT_THAT(world.TakeRequests("01"), ElementsAre("01B903"));

    // 0A00 stands for consent. The client asks the player once more before it sends 500203.
    world.Receive("01 B9 0A00 03 00 01");
    EXPECT_THAT(world.MessageBoxText(), testing::HasSubstr("journey"));
    world.RunFor(1);
    world.Click("Button_OK");
    EXPECT_THAT(world.TakeRequests("50"), ElementsAre("500203"));
    EXPECT_FALSE(map.IsVisible());
    // The same answer arrives when the map is closed, and must not open a question any more.
    world.Receive("01 B9 0A00 03 00 01");
    EXPECT_EQ(world.MessageBoxText(), "") << "the map has been closed";
}

TEST_F(Maps, AnImageStandsForTheZoneOfTheOwnSideOrForItsCounterpart)
{
    for (const int32_t id : {14, 15, 16, 18, 99})
    {
        ZoneTableRow& zone = g_pTableMgr->zones.Add(id);
        zone.name = fmt::format("Zone {}", id);
        zone.warpRule = 1;
        // Only zone 16 has a counterpart, 99, which is 63 in hex.
        zone.linkedZone = id == 16 ? 99 : 0;
    }
    constexpr Rect kShared{100, 100, 140, 140};
    constexpr Rect kOther{200, 100, 240, 140};
    // A map of its own with a small layout, so that the images and their places are known.
    auto& map = g_pJ8UIManager->CreateChild<CUIWorldMap>();
    ASSERT_TRUE(
        TestLayout::Window({0, 0, 600, 500}, {TestLayout::Fill("Image_14", kShared, kWhite),
                                              TestLayout::Fill("Image2_14", kShared, kWhite),
                                              TestLayout::Fill("Image_16", kOther, kWhite),
                                              TestLayout::Fill("Image2_16", kOther, kWhite),
                                              TestLayout::Fill("Image_17", {300, 100, 340, 140}, kWhite),
                                              TestLayout::Fill("Image2_18", {400, 100, 440, 140}, kWhite)})
            .LoadInto(map));
    // An image is usable with its Image2 part alone, as number 18 shows, but not without it.
    EXPECT_FALSE(map.GetChildByID("Image_17")->IsVisible()) << "it lacks its plain image";
    map.SetWarpMode(true);
    map.SetVisible(true);
    g_pMyPlayer->m_byGMMode = GMMode::Visible;  // goes where it likes
    const auto press = [&](const Rect& image) {
        // Moves the mouse onto the image before pressing, as a real mouse would. The wait
        // afterwards keeps one request from blocking the next.
        map.MouseProc(0, image.Center(), image.Center());
        map.MouseProc(mouse::kLeftPress, image.Center(), image.Center());
        world.RunFor(3.1);
        return world.TakeRequests("01");
    };

    g_pMyPlayer->m_byFaction = 1;
    // The same image leads side 1 to zone 14, 0E in hex, and side 2 to zone 15.
    EXPECT_THAT(press(kShared), ElementsAre("01B90E"));
    EXPECT_TRUE(map.GetChildByID("Image2_18")->IsVisible()) << "it needs no lit one";
    g_pMyPlayer->m_byFaction = 2;
    EXPECT_THAT(press(kShared), ElementsAre("01B90F"));
    EXPECT_THAT(press(kOther), ElementsAre("01B910"));
    map.SetGameMode(true);
    // In the other mode the image of zone 16 leads to its counterpart.
    EXPECT_THAT(press(kOther), ElementsAre("01B963"));
    EXPECT_THAT(press(kShared), IsEmpty());  // has no counterpart
    EXPECT_FALSE(map.GetChildByID("Image2_14")->IsVisible());
}

TEST_F(Maps, TheOwnHouseStandsOnTheMapsOfItsPlaceAndNotBetweenTheZones)
{
    g_pMyPlayer->m_strName = "Mira";
    g_pTableMgr->zones.Find(TestWorld::kZoneId)->houseClass = 1;
    g_OwnHouse = {.id = 1, .zoneId = TestWorld::kZoneId, .position = TestWorld::Near(5, 5)};
    // The mark is known by its tooltip, the name of the owner. Two frames pass first so that the
    // marks can follow what has just been opened or closed.
    const auto isMarkedOn = [&](const CJ8UIBase& map) {
        world.Frames(2);
        return std::ranges::any_of(map.GetChildren(), [](const CJ8UIBase* child) {
            return child->IsVisible() && child->GetTooltipText() == "Mira";
        });
    };
    EXPECT_TRUE(isMarkedOn(OpenLargeMap()));
    CUIWorldMap& zones = *g_pUIHandler->GetUIWorldMap();
    zones.SetVisible(true);
    EXPECT_FALSE(isMarkedOn(zones));
    const Point valley = zones.GetChildByID("Image_2")->GetRegion().Center();
    // The first click opens the map of the zone with the house on it, and the second goes back to
    // the zones.
    for (const bool opens : {true, false})
    {
        world.Click(valley);
        EXPECT_EQ(isMarkedOn(zones), opens);
    }
}

TEST_F(Maps, ASignBesideTheMiniMapBringsItsWindowToTheFront)
{
    CUIHandler& ui = *g_pUIHandler;
    CJ8UIBase& bag = *ui.GetInventory();
    const std::pair<AlarmKind, CJ8UIBase*> cases[] = {
        {AlarmKind::DungeonMission, ui.GetUIDunGeonMission()},
        {AlarmKind::PlayStatistics, ui.GetUISynthesisDataView()},
        {AlarmKind::Survey, ui.GetUISurvey()},
        {AlarmKind::House, ui.GetUIHouse()},
        {AlarmKind::Events, ui.GetUIEventProgress()},
    };
    // The bag is laid over the window, and showing it anew puts it in front. The assertion makes
    // sure that the window really is covered, as the test would prove nothing otherwise.
    for (const auto& [sign, window] : cases)
    {
        window->SetVisible(true);
        bag.SetVisible(false);
        bag.SetPos(window->GetPos());
        bag.SetVisible(true);
        ASSERT_TRUE(g_pJ8UIManager->IsCovered(*window, window->GetRegion())) << static_cast<int>(sign);
        ui.GetUIAlramButton()->OnAlarmClicked(sign);
        world.Frames();
        EXPECT_FALSE(g_pJ8UIManager->IsCovered(*window, window->GetRegion())) << static_cast<int>(sign);
        // Closed again so that it cannot lie in the way of the next one.
        window->SetVisible(false);
    }
}

TEST_F(Maps, WhoeverHasLookedAtTheLandsAtWarCanLookAtTheOthersAgain)
{
    const CUIWorldMap& map = *g_pUIHandler->GetUIWorldMap();
    const CJ8UIBase& hollowAtWar = *map.GetChildByID("Image2_3");
    const CJ8UIBase& unlinked = *map.GetChildByID("Image2_147");
    world.Receive("50 01");
    world.Click("Area_GameMode_1");
    world.Frames();
    // Image2_147 disappears in this mode, while the image of zone 3 stays.
    EXPECT_TRUE(hollowAtWar.IsVisible() && !unlinked.IsVisible());
    world.Press(TestClient::Key::Escape);

    // It takes two presses of the key to get back to the map of the zones.
    for (int press = 0; press < 2; ++press)
        world.Press(TestClient::Key::M);
    ASSERT_TRUE(map.IsVisible());
    world.Click("Area_GameMode_0");
    world.Frames();
    // The mode can still be left after the map has been closed and opened again by key.
    EXPECT_TRUE(unlinked.IsVisible());
}

// ---- The options of the battle field

TEST_F(Maps, TheOptionsThatAreShownAreThoseSent)
{
    CUIBFOption& options = *g_pUIHandler->GetUIBFOption();
    // Opens the window, makes the choices, presses the button to save and returns the requests
    // that start with 72.
    const auto save = [&](std::initializer_list<std::string_view> choices) {
        options.SetVisible(true);
        world.Frames();
        for (const std::string_view choice : choices)
            world.Click(*options.GetChildByID(choice));
        world.Click(*options.GetChildByID("Button_1"));
        EXPECT_FALSE(options.IsVisible());
        return world.TakeRequests("72");
    };
    // Saving without a change closes the window but sends nothing.
    EXPECT_THAT(save({}), IsEmpty());
    EXPECT_THAT(save({"Area_1", "Area_5"}), ElementsAre("720D14"));

    {
        Messages messages;
        // The server sets other options than the ones just asked for. They are announced once, and
        // the same message again stays silent.
        world.Receive("72 0D 18");
        EXPECT_THAT(messages.Take(), ElementsAre("Experience ( by level ) Loot ( in turn) "));
        world.Receive("72 0D 18");
        EXPECT_THAT(messages.Take(), IsEmpty());
    }
    // The mark has moved to the option that was received and sits 4, 4 inside its corner.
    EXPECT_EQ(options.GetChildByID("Image_1")->GetPos() - options.GetChildByID("Area_3")->GetPos(),
              (Point{4, 4}));
    // Nothing is sent, so the window must have taken over 18 from the server and not kept the 14
    // chosen earlier.
    EXPECT_THAT(save({}), IsEmpty());

    // A plain member may open the window but not save: it stays open and no request goes out.
    g_Party.role = PartyRole::Member;
    g_pMyPlayer->SetInParty(true);
    options.SetVisible(true);
    world.Frames();
    world.Click(*options.GetChildByID("Area_0"));
    world.Click(*options.GetChildByID("Button_1"));
    EXPECT_TRUE(options.IsVisible());
    EXPECT_THAT(world.TakeRequests("72"), IsEmpty());
}
}  // namespace
