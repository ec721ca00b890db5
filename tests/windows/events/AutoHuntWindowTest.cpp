/*
 * Drives the auto-hunt window with simulated clicks, typing, wheel turns and server packets. A
 * press goes through TestWorld to a control, the window holds the edited value, and Save or Start
 * carries it into g_AutoHunt.options, from where it reaches the account's file or the start
 * request. The tests look at each of these stages, so they show where a value may still be
 * pending. A TestWorld must stand before the window is asked for, and options filled in by hand
 * are set after the window is made. Items and skills also have to be in the bag or skill book
 * first, since the window compares its places with them.
 */
#include "data/TableMgr.h"
#include "platform/Files.h"
#include "settings/Account.h"
#include "tests/support/Hex.h"
#include "tests/support/Messages.h"
#include "tests/support/TestItems.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIString.h"
#include "windows/events/AutoHuntChoices.h"
#include "windows/events/AutoHunter.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/UIItemSearch.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/AutoHunt.h"
#include "world/AutoHuntFile.h"
#include "world/ServerClock.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

#include <gmock/gmock.h>

using Key = TestClient::Key;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace
{
constexpr int32_t kCalmingTea = 14002;
constexpr int32_t kClearPotion = 14003;
constexpr int32_t kBluePotion = 3002;
constexpr int32_t kWillowTea = 12004;

// Calling this also makes the window if need be, and the making reads the account's options. A
// test that fills a place in g_AutoHunt.options therefore calls it beforehand, or its values would
// be overwritten.
CUIAuto2& Window()
{
    return *g_pUIHandler->GetUIAuto2();
}

// The group is needed because ids repeat: base_chr and base_chamhap both have a ckBtn_0. Both
// names must exist, as the results are dereferenced unchecked.
CJ8UIBase& Child(std::string_view group, std::string_view id)
{
    return *TestClient::Find(id, TestClient::Find(group));
}

// The cast is to a reference, so a control that is no CJ8UIString throws std::bad_cast and fails
// the test instead of giving an empty text.
std::string TextIn(std::string_view group, std::string_view id)
{
    return dynamic_cast<CJ8UIString&>(Child(group, id)).GetString();
}

std::vector<int32_t> IdsOf(const std::vector<ItemInstance>& items)
{
    std::vector<int32_t> ids;
    for (const ItemInstance& item : items)
        ids.push_back(item.itemId);
    return ids;
}

// One notch is one event.
void ScrollDown(TestWorld& world, std::string_view group, int notches)
{
    // The wheel acts on what lies under the mouse, so the pointer first goes to the title of a
    // group that is in sight.
    world.MoveMouse(Child(group, "szTitle").GetPos());
    for (; notches > 0; --notches)
        world.Wheel(-1);
}

void BeginHunt(TestWorld& world)
{
    // A hunt needs potency above 0. At 60,000 to the percent this is 30%, far from both the empty
    // and the full gauge.
    g_pMyPlayer->m_info.potency = 1'800'000;
    world.Receive("FA 0700 01");
}

TEST(AutoHuntWindow, TypedValuesAreKeptWithinTheirLimits)
{
    struct Case
    {
        std::string_view group, text, typed, shown;
    };
    // The rows build on each other. "5a" is not taken and leaves the 35 of the row before, and an
    // empty text leaves the 7 that "007" has become. 120 stands as a skill's time but is cut to
    // 100 as a share of health.
    const Case cases[] = {
        {"base_skill_0", "szSkilltime_1", "120", "120"},  {"base_range_fury", "szRange_value", "35", "35"},
        {"base_range_fury", "szRange_value", "5a", "35"}, {"base_chr", "szChrSet_0", "120", "100"},
        {"base_chr", "szChrSet_1", "007", "7"},           {"base_chr", "szChrSet_1", "", "7"},
    };

    TestWorld world;
    Window().SetVisible(true);
    for (const Case& c : cases)
    {
        // The click gives the field the keyboard and Enter closes the entry; only then is the
        // limit applied and the text compared.
        world.Click(Child(c.group, c.text));
        world.Type(c.typed);
        world.Press(Key::Enter);
        EXPECT_EQ(TextIn(c.group, c.text), c.shown) << c.typed;
    }

    // The minutes, which stand further down. A press elsewhere will do in place of Enter.
    ScrollDown(world, "base_chr", 1);
    // The minutes run from 1 to 999, so 0 is raised to 1 and 1500 is cut to 999.
    for (const auto& [typed, shown] : {std::pair{"0", "1"}, {"1500", "999"}})
    {
        world.Click(Child("base_chr", "szChrSet_6"));
        world.Type(typed);
        world.Click("szAutoUse");
        EXPECT_EQ(TextIn("base_chr", "szChrSet_6"), shown);
    }
    // What is typed stays in the window until it is saved: the field shows 999 here while the
    // options still hold the default of 10.
    EXPECT_EQ(g_AutoHunt.options.character.thresholds[6], 10);
    world.Click("Btn_Save");
    EXPECT_EQ(g_AutoHunt.options.character.thresholds[6], 999);
    EXPECT_TRUE(platform::FileExists(UserFilePath("autohunting.ini")));
}

TEST(AutoHuntWindow, AStartCarriesAllOptionsAndAZoneCanRefuseIt)
{
    TestWorld world;
    // Ten potions in slot 12 give the start request values that can be recognised: 0A00 for the
    // count and 0C00 for the slot.
    g_pMyPlayer->AddInvenItem(ItemAt(12, sample_item::kPotion, 10));
    Window().SetVisible(true);
    // The first button opens the list for the place and bs_Area_0 takes the list's first entry.
    world.Click(Child("base_chr", "Btn_Open_0"));
    world.Click("bs_Area_0");
    Messages messages;
    world.Click("Btn_Start");
    EXPECT_THAT(messages.Take(), ElementsAre("Potency: 0%")) << "with which a hunt ends as it begins";
    EXPECT_TRUE(Window().IsVisible());

    // A single unit is well under one percent, yet enough to start, because only an empty gauge is
    // refused.
    g_pMyPlayer->m_info.potency = 1;
    world.TakeRequests();
    world.Click("Btn_Start");

    // Numbers are little-endian. A place for an item takes 12 bytes: threshold, id, count and
    // slot. In "46000000 B90B0000 0A00 0C00" these are 70, item 3001, 10 pieces and slot 12. The
    // places after it hold no item but still carry their thresholds, such as 32000000 for 50, and
    // the seventh has the default of 10 minutes.
    const std::string start = "FA01 01" + std::string(240, '0') + "00000000 01 00 14000000 01010101" +
                              std::string(40, '0') +
                              "02000000 01 01010101010101 01000000"
                              "46000000 B90B0000 0A00 0C00" +
                              "32000000 00000000 0000 0000 46000000 00000000 0000 0000"
                              "32000000 00000000 0000 0000 46000000 00000000 0000 0000"
                              "32000000 00000000 0000 0000 0A000000 00000000 0000 0000"
                              "01010100 46000000 00000000 0000 0000 46000000 00000000 0000 0000"
                              "46000000 00000000 0000 0000 01";
    EXPECT_THAT(world.TakeRequests(), ElementsAre(ToHex(Hex(start))));
    // The length is checked apart from the content, so that a slip in the long text above shows up
    // as such.
    EXPECT_EQ(Hex(start).size(), 298);
    EXPECT_FALSE(Window().IsVisible());

    // The zone is closed to hunting after a start has worked, so nothing else can be the cause of
    // the refusal. The refused start still sends one request, the FA00 of a stop.
    g_pTableMgr->zones.Find(TestWorld::kZoneId)->autoHunting = 0;
    EXPECT_FALSE(CAutoHunter::SendStartStop(true));
    EXPECT_THAT(messages.Take(), ElementsAre("Auto-hunting is not allowed here."));
    EXPECT_THAT(world.TakeRequests(), ElementsAre(StartsWith("FA00")));
}

TEST(AutoHuntWindow, NothingChangesDuringAHunt)
{
    TestWorld world;
    BeginHunt(world);
    Window().SetVisible(true);
    Messages messages;
    // One control of each sort is pressed: a check box, a number field, a button that opens a
    // list, and a box in a group further down.
    for (const auto& [group, id] : {std::pair{"base_chr", "ckBtn_0"},
                                    {"base_chr", "szChrSet_0"},
                                    {"base_chr", "Btn_Open_0"},
                                    {"base_chamhap", "ckBtn_0"}})
    {
        // This group begins out of sight, where a click would not reach it, so the window is
        // scrolled down first.
        if (std::string_view(group) == "base_chamhap")
            ScrollDown(world, "base_range_fury", 30);
        world.Click(Child(group, id));
        EXPECT_THAT(messages.Take(), ElementsAre("Stop the hunt first.")) << id;
    }
    // The refused click must not have toggled the box either, which is checked from the start.
    EXPECT_TRUE(dynamic_cast<CJ8UIButton&>(Child("base_chr", "ckBtn_0")).IsChecked());

    world.TakeRequests();
    // While a hunt runs, the same button asks for its end. The hunt counts as over when the
    // server's packet with the closing 00 has come.
    world.Click("Btn_Start");
    EXPECT_THAT(world.TakeRequests(), ElementsAre(StartsWith("FA00")));
    world.Receive("FA 0700 00");
    EXPECT_THAT(messages.Take(), ElementsAre("The hunt is over."));
    EXPECT_FALSE(g_AutoHunt.running);
}

TEST(AutoHuntWindow, WhatIsHiddenTakesNoClicks)
{
    TestWorld world;
    // The hunt serves as a detector: a click that got through to the box would bring the message
    // "Stop the hunt first."
    BeginHunt(world);
    Window().SetVisible(true);
    Messages messages;
    world.Click(Child("base_chr", "ckBtn_8"));
    EXPECT_THAT(messages.Take(), IsEmpty()) << "it is scrolled out of sight";
    world.Receive("FA 0700 00");

    // The frame of the list lies over the buttons that clear a skill's place.
    g_SkillBook.SetRow(0, 7001);
    // The skill has to be learned, here at level 1, since the window drops skills that the
    // character lacks when it opens.
    g_SkillBook.SetRowItem(0, 0, 7101, 1);
    // Every place is filled, so that a press which slips through to any of the clearing buttons
    // leaves a gap that can be seen.
    for (ItemInstance& skill : g_AutoHunt.options.skills.skills)
        skill.itemId = 7101;
    Window().SetVisible(true);
    world.Click(Child("base_skill_0", "Btn_Slot_0"));
    // Presses run down the list's left edge, one pixel inside it and two pixels apart, and go
    // straight to the window's MouseProc. Saving afterwards brings any place that was cleared into
    // the options, where the check looks.
    const Rect list = TestClient::Find("base_Slot")->GetRegion();
    for (int y = list.top; y < list.bottom; y += 2)
        Window().MouseProc(mouse::kLeftPress, {list.left + 1, y}, {});
    world.Click("Btn_Save");
    EXPECT_THAT(g_AutoHunt.options.skills.skills, testing::Each(testing::Field(&ItemInstance::itemId, 7101)));
}

TEST(AutoHuntWindow, TheListOffersWhatFitsThePlace)
{
    TestWorld world;
    // The bag mixes items for health, mana and other uses with a sword, which no list offers. The
    // potion lies in two stacks, to show that these are joined.
    for (const ItemInstance& item :
         {ItemAt(11, sample_item::kPotion, 10), ItemAt(12, sample_item::kSword), ItemAt(13, kClearPotion, 3),
          ItemAt(14, sample_item::kPotion, 5), ItemAt(15, kCalmingTea), ItemAt(16, 14001),
          ItemAt(17, kBluePotion, 4), ItemAt(18, kWillowTea)})
        g_pMyPlayer->AddInvenItem(item);
    g_SkillBook.SetRow(0, 7001);
    g_SkillBook.SetRowItem(0, 0, 7101, 1);
    g_SkillBook.SetRowItem(0, 1, 7102, 0);  // not learned yet
    g_SkillBook.AddArt(art_code::kFirstFury, 7401);

    // Each number is a place in the window, with the ids that its list must hold in that order.
    // The skill 7102 is missing from place 0 because its level is 0.
    const std::pair<int, std::vector<int32_t>> offers[] = {
        {0, {7101}},   {15, {7401}},        {16, {sample_item::kPotion}}, {18, {kClearPotion, kBluePotion}},
        {20, {14001}}, {21, {kCalmingTea}},
    };
    for (const auto& [choice, ids] : offers)
        EXPECT_EQ(IdsOf(ListAutoHuntChoices(choice, true)), ids) << choice;
    // The stacks of 10 and 5 make one entry of 15.
    EXPECT_EQ(ListAutoHuntChoices(16, true)[0].count, 15);
    // With false the list is no longer narrowed to the purpose of the place, and follows the order
    // of the bag. The sword and the willow tea stay out even so; the tea has its own place, 25.
    EXPECT_THAT(IdsOf(ListAutoHuntChoices(16, false)),
                ElementsAre(sample_item::kPotion, kClearPotion, kCalmingTea, 14001, kBluePotion));
    EXPECT_THAT(IdsOf(ListAutoHuntChoices(25, true)), ElementsAre(kWillowTea));
}

TEST(AutoHuntWindow, AnItemThatIsUsedUpLeavesItsPlace)
{
    TestWorld world;
    g_pMyPlayer->AddInvenItem(ItemAt(12, sample_item::kPotion, 2));
    CUIAuto2& window = Window();
    // The place remembers slot 11 while the potion lies in slot 12. Opening the window finds the
    // item again by its id and corrects the slot.
    g_AutoHunt.options.character.items[0] = ItemAt(11, sample_item::kPotion, 10);
    window.SetVisible(true);
    EXPECT_EQ(g_AutoHunt.options.character.items[0].slot, 12);

    BeginHunt(world);
    Messages messages;
    // Removing the last stack during the hunt must tell the player and empty the place, or the
    // hunt would go on asking for an item that is gone.
    g_pMyPlayer->DeleteInvenItem(12);
    EXPECT_THAT(messages.Take(), ElementsAre("You have run out of Red Potion."));
    EXPECT_EQ(g_AutoHunt.options.character.items[0].itemId, 0);
}

TEST(AutoHuntWindow, WhatOnlyAnotherCharacterHasIsSavedUntilItsPlaceIsTaken)
{
    TestWorld world;
    g_pMyPlayer->AddInvenItem(ItemAt(11, sample_item::kPotion, 5));
    // These stand for options saved by another character of the account: a skill and two teas that
    // this one lacks, and a potion that it has. They are saved before the window is made, because
    // that is when they are read.
    AutoHuntOptions others;
    others.skills.skills[0].itemId = 7101;
    others.character.items[0] = ItemAt(30, kCalmingTea);
    others.character.items[1] = ItemAt(31, kCalmingTea);
    others.character.items[2] = ItemAt(32, sample_item::kPotion);
    ASSERT_TRUE(SaveAutoHuntOptions(others));

    Window().SetVisible(true);
    // Place 0 gets a potion and place 2 is emptied, while place 1 is left alone. In the file this
    // must give the potion, the tea as it was, and 0.
    world.Click(Child("base_chr", "Btn_Open_0"));
    world.Click("bs_Area_0");
    world.Click(Child("base_chr", "Btn_Close_2"));
    world.Click("Btn_Save");
    // The options in use and the file differ on purpose: the skill is gone from the first, as it
    // cannot be used, but stays in the second for the character that has it.
    EXPECT_EQ(g_AutoHunt.options.skills.skills[0].itemId, 0) << "it has not learned that";
    AutoHuntOptions saved;
    ASSERT_TRUE(LoadAutoHuntOptions(saved));
    EXPECT_EQ(saved.skills.skills[0].itemId, 7101);
    EXPECT_THAT(IdsOf({saved.character.items[0], saved.character.items[1], saved.character.items[2]}),
                ElementsAre(sample_item::kPotion, kCalmingTea, 0));

    // What has been used up comes back with the next, unless the player has emptied its place.
    g_pMyPlayer->DeleteInvenItem(11);
    // The order matters. The first save finds the potion used up but its place untouched, and
    // keeps it in the file; the second follows a press on the clearing button and writes 0 for
    // good.
    for (const bool empties : {false, true})
    {
        if (empties)
            world.Click(Child("base_chr", "Btn_Close_0"));
        world.Click("Btn_Save");
        AutoHuntOptions left;
        ASSERT_TRUE(LoadAutoHuntOptions(left));
        EXPECT_EQ(left.character.items[0].itemId, empties ? 0 : sample_item::kPotion);
    }
}

TEST(AutoHuntWindow, AChoiceOutlastsAnotherThatIsTriedInItsPlace)
{
    TestWorld world;
    // The potion goes into slot 11, before the clear potion in slot 12, and is thus the first
    // entry that the list offers.
    for (const int32_t id : {kClearPotion, sample_item::kPotion})
        g_pMyPlayer->AddInvenItem(ItemAt(id == kClearPotion ? 12 : 11, id, 2));
    Window();
    g_AutoHunt.options.character.items[0] = ItemAt(12, kClearPotion, 2);
    Window().SetVisible(true);
    world.Click(Child("base_chr", "Btn_Open_0"));
    world.Click("bs_Area_0");
    // The potion was only tried in the window and not saved. Losing it must not touch the clear
    // potion that the options still hold.
    g_pMyPlayer->DeleteInvenItem(11);
    EXPECT_EQ(g_AutoHunt.options.character.items[0].itemId, kClearPotion);
}

TEST(AutoHuntWindow, EscapeClosesItsListsFirst)
{
    TestWorld world;
    Window().SetVisible(true);
    for (const auto& [group, button, list] :
         {std::tuple{"base_chr", "Btn_Open_0", "base_Slot"}, {"base_pkoption", "sz_pkmsg", "base_pk"}})
    {
        // Each round opens one list, and the first Escape may close only that. The window has to
        // outlive it, since the next round clicks in it again.
        world.Click(Child(group, button));
        EXPECT_TRUE(TestClient::Find(list));
        world.Press(Key::Escape);
        EXPECT_FALSE(TestClient::Find(list));
        ASSERT_TRUE(Window().IsVisible());
    }
    world.Press(Key::Escape);
    EXPECT_FALSE(Window().IsVisible());
}

TEST(AutoHuntWindow, AnItemThatIsTakenOutMovedAndChosenAgainIsFound)
{
    TestWorld world;
    g_pMyPlayer->AddInvenItem(ItemAt(12, sample_item::kPotion, 2));
    CUIAuto2& window = Window();
    g_AutoHunt.options.character.items[0] = ItemAt(12, sample_item::kPotion, 2);
    window.SetVisible(true);
    world.Click(Child("base_chr", "Btn_Close_0"));
    // The server moves item 3001 from slot 12 (0C00) to slot 25 (1900) while no place refers to
    // it. The list must then offer it with its new slot.
    world.Receive("59 03 0A00 B90B0000 0C00 1900");
    world.Click(Child("base_chr", "Btn_Open_0"));
    world.Click(*TestClient::Find("bs_Area_0"));
    // Start carries the window's choices into the options just as Save does.
    world.Click("Btn_Start");
    EXPECT_EQ(g_AutoHunt.options.character.items[0].slot, 25);
}

TEST(AutoHuntWindow, AnItemIsCarriedPastItToTheQuickBar)
{
    TestWorld world;
    g_pMyPlayer->AddInvenItem(ItemAt(12, kClearPotion));
    Window().SetVisible(true);
    g_pUIHandler->GetInventory()->SetVisible(true);
    world.Frames();
    CUIQuickSlot& bar = *g_pUIHandler->GetUIQuickSlot();
    // The first click picks the item up and the second puts it down on the bar, with the hunt's
    // window open all the while. It must neither take the item nor swallow the click.
    world.Click(*OwnIconAt(12));
    world.Click(*bar.GetChildByID("Area_0_0"));
    ASSERT_TRUE(bar.GetSlotIcon(0));
    EXPECT_EQ(bar.GetSlotIcon(0)->item.itemId, kClearPotion);
}

TEST(AutoHuntWindow, AnItemIsLookedForWhereTheServerAllowsIt)
{
    // Builds one entry that is open until the given time; the one named closed has the flag 00 and
    // no time.
    const auto until = [](std::string_view time) { return fmt::format("01 '{}' 00", time); };
    const std::string closed = "00" + std::string(40, '0');
    const std::string expired = until("2025-12-31 23:50:00");

    TestWorld world;
    Window().SetVisible(true);
    g_ServerClock.Set({2025, 12, 31, 23, 55, 0});
    // The 20 minutes left at 23:55 reach to 00:15 of the new year. Permission until 00:10 ends
    // before that and brings a warning, while 00:20 outlasts it. The entry that ended at 23:50
    // must not cause one.
    g_AutoHunt.secondsLeft = 20 * 60;
    g_pMyPlayer->m_info.potency = 1;
    Messages messages;
    // One that is over does not hide the next, and the year may end meanwhile.
    for (const auto& [time, warned] :
         {std::pair{"2026-01-01 00:10:00", true}, {"2026-01-01 00:20:00", false}})
    {
        // A start can close the window, so each round opens it again before it presses the button.
        Window().SetVisible(true);
        world.Receive("A3 03" + expired + until(time) + closed + closed + closed);
        world.Click("Btn_Start");
        EXPECT_EQ(messages.Take().size(), warned ? 1 : 0) << time;
    }

    Window().SetVisible(true);
    ScrollDown(world, "base_range_fury", 15);
    // Row 1 is the entry that is still open and row 2 a closed one. Only the former may open the
    // search, which is closed along with the window that asked for it.
    EXPECT_EQ(TextIn("base_looting", "sz_time_1"), "01-01 00:20");
    EXPECT_EQ(TextIn("base_looting", "sz_time_2"), "No time left");
    world.Click(Child("base_looting", "btn_add_2"));
    EXPECT_THAT(messages.Take(), ElementsAre("You cannot look for another item."));
    world.Click(Child("base_looting", "btn_add_1"));
    EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUIItemSearch>());
    Window().SetSearchedItem(sample_item::kPelt, "Wolf Pelt");
    EXPECT_EQ(TextIn("base_looting", "szItemName_1"), "Wolf Pelt");
    Window().SetVisible(false);
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUIItemSearch>()) << "for nobody";
}

TEST(AutoHuntWindow, TheReactionToAnAttackerGoesByHisLevel)
{
    using enum AutoHuntOptions::Reaction;
    struct Case
    {
        AutoHuntOptions::Reaction reaction;
        int level;
        bool fights;
    };
    // With an own level of 55, FightEquals begins ten levels below: 44 is let go and 45 is fought.
    // FightBack takes on even level 1, and Ignore nobody.
    const Case cases[] = {
        {FightBack, 1, true}, {FightEquals, 44, false}, {FightEquals, 45, true}, {Ignore, 60, false}};

    TestWorld world;
    CPlayer& attacker = world.AddPlayer(8, world.Near(3, 0));
    attacker.m_iCamp = -1;
    g_pMyPlayer->m_iLevel = 55;
    for (const Case& c : cases)
    {
        // The target of the row before is dropped, as it would otherwise pass for the result of
        // this one.
        g_pLifeEntityMgr->SelectTarget(kNoSid);
        g_AutoHunt.options.reaction = c.reaction;
        attacker.m_iLevel = c.level;
        CAutoHunter::CheckTarget(&attacker);
        EXPECT_EQ(g_pLifeEntityMgr->GetTargetSID(), c.fights ? 8 : kNoSid) << &c - cases;
    }

    // With this reaction the answer is an item from the bag, seen as a 5904 request.
    g_AutoHunt.options.reaction = UseItem;
    g_pMyPlayer->AddInvenItem(ItemAt(12, 3004));
    world.TakeRequests();
    CAutoHunter::CheckTarget(&attacker);
    EXPECT_THAT(world.TakeRequests(), ElementsAre(StartsWith("5904")));
}
}  // namespace
