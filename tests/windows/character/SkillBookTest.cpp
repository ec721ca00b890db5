/*
 * Checks the skill book and the window that shows it. The fixture fills the global book with one
 * technique, its skills and two arts; the tests then change it directly, by clicks or by server
 * packets written in hex, and compare the widgets, tooltips and requests. Locks and widgets follow
 * the book in the next frame, so a direct change is followed by world.Frames() before they are
 * read. Several tests also edit the sample tables to get numbers that are easy to work out.
 */
#include "data/TableMgr.h"
#include "tests/support/TestSkills.h"
#include "tests/support/TestWorld.h"
#include "tests/support/TooltipLines.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIImage.h"
#include "ui/J8UIManager.h"
#include "ui/J8UIString.h"
#include "ui/UIMsgBox.h"
#include "windows/character/UINewChosicInfo.h"
#include "windows/character/UISingong.h"
#include "windows/character/UISkillItem.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/player/LightStep.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace testing;
using namespace sample_skill;

namespace
{
// Of the sample. The Willow Cut opens the Whirling Leaves at level 1 and the Thunder Bolt at level 2.
constexpr int32_t kPassive = 7002;
// Packets and requests carry ids as four bytes, lowest first: 7301 is 0x1C85 and reads 851C0000,
// and 7401 reads E91C0000.
constexpr int32_t kArt = 7301;
constexpr int32_t kFury = 7401;
constexpr int kRow = 2;

class SkillWindow : public Test
{
protected:
    SkillWindow()
    {
        // The book is filled before the window is shown, and the frames let the window take it
        // over.
        Fill(book);
        window.SetVisible(true);
        world.Frames();
    }

    // Takes the book as an argument, so that a partner's book can get the same contents as the
    // player's own.
    static void Fill(SkillBook& book)
    {
        book.SetRow(kRow, kWillowSword);
        // Three points are given here out of an allowance of ten, which is why seven are left in
        // the checks below.
        book.SetRowPoints(kRow, {1, 2, 0}, LearnedTechnique::kPromotedAllowance);
        // Willow Cut lies in cell 0 at level 1 and Thunder Bolt in cell 2 at level 0. Cell 1 is
        // left out on purpose: Whirling Leaves gets there by itself when Willow Cut opens it.
        book.SetRowItem(kRow, 0, kWillowCut, 1);
        book.SetRowItem(kRow, 2, kThunderBolt, 0);
        book.AddArt(8, kFeatherStep, 3);
        book.AddArt(6, kFury);
        book.availablePoints = 4;
        book.experience = 5000;
    }

    CUINewChosicInfo& OpenPanel(CUISingong& of)
    {
        // The number in the id is the row, so it has to change together with kRow.
        Click(of, "Button_Chosic_2");
        return *of.GetPanel(kRow);
    }

    static CUISkillItem& IconOf(int32_t skillId, const CUISingong& of)
    {
        // The three skills have consecutive ids in the order of their cells, so the distance from
        // Willow Cut is the cell: 0, 1 for Whirling Leaves and 2 for Thunder Bolt.
        return *of.GetPanel(kRow)->GetIcon(skillId - kWillowCut);
    }
    CUISkillItem& IconOf(int32_t skillId) const { return IconOf(skillId, window); }

    // As they are in the next frame.
    std::vector<std::string> Tooltip(CUISkillItem& icon)
    {
        world.Frames();
        return TooltipLines(icon);
    }

    void Click(const CJ8UIBase& within, std::string_view id) { world.Click(*within.GetChildByID(id)); }

    static const std::string& Text(const CJ8UIBase& within, std::string_view id)
    {
        return within.GetChildByID<CJ8UIString>(id)->GetString();
    }

    static bool IsUsable(const CJ8UIBase& within, std::string_view id)
    {
        return within.GetChildByID(id)->GetState() != UIState::Disabled;
    }

    void Confirm()
    {
        // A failed ASSERT leaves only this function, not the test that called it, so the requests
        // compared afterwards will differ as well.
        ASSERT_EQ(world.MessageBoxText(), "Forget it for good?");
        world.Click(*TestClient::Find("Button_OK", g_pMsgBox));
    }

    TestWorld world;
    CUISingong& window = *g_pUIHandler->GetUISingong();
    SkillBook& book = g_SkillBook;
};
}  // namespace

// Takes Willow Cut through levels 1, 2, 0 and 10. Level 1 opens only Whirling Leaves, level 2
// opens Thunder Bolt too, level 0 locks both again, and 10 is the highest.
TEST_F(SkillWindow, LevelsLockAndUnlockTheSkillsThatDependOnThem)
{
    const CUINewChosicInfo& panel = OpenPanel(window);
    const auto isOpen = [this](int32_t id) { return book.FindSkill(id)->unlocked; };
    ASSERT_TRUE(book.FindSkill(kWhirlingLeaves)) << "is placed when it opens";
    EXPECT_EQ(book.FindSkill(kWhirlingLeaves)->points.pointB, 2);
    EXPECT_TRUE(isOpen(kWhirlingLeaves));
    EXPECT_FALSE(isOpen(kThunderBolt));
    EXPECT_FALSE(IsUsable(panel, "Button_Inc_4"));

    // A copy, not a reference, so that it still holds the old place when the icon is compared
    // after unlocking.
    const Rect place = IconOf(kThunderBolt).GetRegion();
    book.SetSkillLevel(kRow, 0, 2);
    world.Frames();
    EXPECT_TRUE(isOpen(kThunderBolt) && IsUsable(panel, "Button_Inc_4"));
    EXPECT_EQ(IconOf(kThunderBolt).GetRegion(), place);
    EXPECT_EQ(Text(panel, "String_0"), "2");

    book.SetSkillLevel(kRow, 0, 0);
    world.Frames();
    EXPECT_FALSE(isOpen(kWhirlingLeaves) || isOpen(kThunderBolt));
    EXPECT_EQ(Text(panel, "String_PointRate"), "Next point 50.00%");
    // With no level left the skill can be raised and the technique forgotten, but there is nothing
    // to lower. In the panel the even buttons raise a skill and the odd ones lower it, two for
    // each cell.
    EXPECT_TRUE(IsUsable(panel, "Button_Inc_0") && IsUsable(window, "Button_Delete_2"));
    EXPECT_FALSE(IsUsable(panel, "Button_Inc_1")) << "there is no level to take back";

    book.SetSkillLevel(kRow, 0, 10);
    world.Frames();
    EXPECT_TRUE(IsUsable(panel, "Button_Inc_1"));
    EXPECT_FALSE(IsUsable(panel, "Button_Inc_0") || IsUsable(window, "Button_Delete_2")) << "it is mastered";
}

TEST_F(SkillWindow, WhatNamesNoPlaceChangesNothing)
{
    // A row has 24 cells, so 24 is the first index past the end; 255 is the most that one byte of
    // a packet can hold, and -1 lies below the range.
    for (const int bad : {-1, 24, 255})
    {
        book.SetRow(bad, kWillowSword);
        book.SetRowPoints(bad, {}, 0);
        book.SetRowPoint(kRow, kWillowSword, bad, 9);
        book.SetRowItem(kRow, bad, kWhirlingLeaves, 1);
        book.SetRowItem(bad, 1, kWhirlingLeaves, 1);
        book.SetSkillLevel(kRow, bad, 1);
        book.SetCellCooldown(kRow, bad, 5);
        book.AddArt(bad, kArt);
        book.SetArtLevel(bad, 9);
        book.RemoveArt(bad, kFeatherStep);
    }
    // Here the places exist but hold something else. A removal has to name what really lies there,
    // or it is ignored.
    book.RemoveRow(kRow, kPassive);
    book.RemoveArt(8, kArt);
    // Willow Cut belongs to cell 0. Placing it in cell 3 is refused and leaves one line in the
    // log, counted below by its id.
    book.SetRowItem(kRow, 3, kWillowCut, 5);
    // The extremes of the type have to get through the window's progress text without harm, so a
    // frame is drawn with each.
    for (const int64_t experience : {std::numeric_limits<int64_t>::max(), int64_t{-1}})
    {
        book.experience = experience;
        world.Frames();
    }

    EXPECT_EQ(book.techniques[kRow].SumOfLevels(), 1);
    EXPECT_EQ(book.techniques[kRow].PointsLeft(), 7);
    EXPECT_EQ(book.GetMovementLevel(), 3);
    EXPECT_FALSE(book.FindArt(kArt));
    EXPECT_THAT(world.Log().LinesWith("7101"), SizeIs(1)) << "the skill in the wrong cell";

    // After the book is replaced by an empty one, every lookup has to report nothing instead of an
    // old entry.
    book = {};
    EXPECT_FALSE(book.FindSkill(kWillowCut) || book.MovementArt() || book.FindFuryArt(kFury));
}

TEST_F(SkillWindow, ButtonsSendTheirRequests)
{
    const CUINewChosicInfo& panel = OpenPanel(window);
    for (const char* button :
         {"Button_Inc_0", "Button_Inc_1", "Button_Inc_2", "Button_Inc_3", "Button_Inc_4"})
        Click(panel, button);
    // Five clicks give three requests. Inc_3 would lower Whirling Leaves, which has no level, and
    // Inc_4 would raise Thunder Bolt, which is still locked. The last two bytes are the row and
    // the cell.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("81020200", "81030200", "81020201"));

    for (const char* button : {"Button_21", "Btn20", "Btn21", "Btn22", "Btn00", "Button_Delete_2"})
        Click(window, button);
    // Only three of the six buttons send anything. The first request names row 2, point 1 and the
    // id of the technique; forgetting the technique or an art is not even offered while it has a
    // level.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("81050201591B0000", "820208", "820308"));
    EXPECT_EQ(world.MessageBoxText(), "") << "nothing with a level can be forgotten";

    book.SetSkillLevel(kRow, 0, 0);
    book.SetArtLevel(2, 0);
    // The buttons for forgetting become usable in the frame after the levels have dropped to zero.
    world.Frames();
    for (const char* button : {"Button_Delete_2", "Btn22", "Btn42"})
    {
        Click(window, button);
        Confirm();
    }
    // Nothing is sent before the player confirms. Each request carries the id; for the arts the
    // place follows it, as 06 does for kFury, where Fill has put it.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("810602591B0000", "8204861C000008", "8204E91C000006"));
}

TEST_F(SkillWindow, ShowsPointsLocksAndPassiveTechniques)
{
    book.SetRow(0, kPassive);
    book.SetRowPoints(0, {}, LearnedTechnique::kPromotedAllowance);
    book.SetRowPoint(kRow, kWillowSword, 2, 4);
    book.lockLevel = 1;
    book.levelCount = 2;
    book.availablePoints = 0;
    world.Frames();

    for (const char* shown : {"PassiveImage_0", "Button_20", "img_lock1", "img_lock1_1"})
        EXPECT_TRUE(window.GetChildByID(shown)->IsVisible()) << shown;
    for (const char* hidden : {"Button_00", "PassiveImage_2", "Button_10", "img_lock0", "string_level_0"})
        EXPECT_FALSE(window.GetChildByID(hidden)->IsVisible()) << hidden;
    // Of ten points 1, 2 and now 4 are given, which leaves 3.
    EXPECT_EQ(Text(window, "String_Point_23"), "3");
    EXPECT_EQ(Text(window, "string_add_point"), "9");
    EXPECT_EQ(Text(window, "string_point_level"), "30");
    EXPECT_FALSE(IsUsable(window, "Btn20") || IsUsable(*window.GetPanel(kRow), "Button_Inc_0"));

    // The button spends the row's own allowance, so it works although availablePoints is 0. It
    // stops at 1 + 2 + 7 = 10.
    EXPECT_TRUE(IsUsable(window, "Button_20"));
    book.SetRowPoint(kRow, kWillowSword, 2, 7);
    world.Frames();
    EXPECT_FALSE(IsUsable(window, "Button_20")) << "all points are given";
}

TEST_F(SkillWindow, OnlyALearnedSkillIsPickedUpAndClosingPutsItBack)
{
    const CUINewChosicInfo& panel = OpenPanel(window);
    // Whirling Leaves is unlocked but has level 0, and being unlocked is not enough to be picked
    // up.
    world.Click(IconOf(kWhirlingLeaves));
    EXPECT_FALSE(CUIItemWndBase::IsItemPicked());

    world.Click(IconOf(kWillowCut));
    ASSERT_EQ(CUIItemWndBase::s_iPickMode, PickMode::Skill);
    EXPECT_EQ(CUIItemWndBase::s_pPickedIcon->item.itemId, kWillowCut);
    // Hiding the window has to close its panel and empty the pointer too, or the skill would stay
    // picked up with no window behind it.
    window.SetVisible(false);
    EXPECT_FALSE(panel.IsVisible() || CUIItemWndBase::IsItemPicked());
}

TEST_F(SkillWindow, ASkillThatIsForgottenOnThePointerStaysOffTheBar)
{
    OpenPanel(window);
    world.Click(IconOf(kWillowCut));
    ASSERT_TRUE(CUIItemWndBase::IsItemPicked());
    // The server's answer that the technique in row 2 is forgotten arrives while its skill is on
    // the pointer. The click on the bar must then neither fill the slot nor leave anything picked
    // up.
    world.Receive("81 06 0A00 02 591B0000");
    const CUIQuickSlot& bar = *g_pUIHandler->GetUIQuickSlot();
    Click(bar, "Area_0_3");
    EXPECT_FALSE(bar.GetSlotIcon(3) || CUIItemWndBase::IsItemPicked());
}

TEST_F(SkillWindow, OneHighlightAtATimeLastsFiveSeconds)
{
    OpenPanel(window);
    const auto isLit = [this](int32_t id) { return IconOf(id).GetFirstImage()->GetColor() != kWhite; };
    world.Click(IconOf(kWillowCut), TestClient::MouseButton::Right);
    world.Click(IconOf(kWhirlingLeaves), TestClient::MouseButton::Right);
    EXPECT_TRUE(isLit(kWillowCut) && !isLit(kWhirlingLeaves));

    // Just past the five seconds, so the highlight has run out by the next frame.
    world.GetClock().Advance(5.1);
    world.Frames();
    EXPECT_FALSE(isLit(kWillowCut));
}

TEST_F(SkillWindow, CoolDownsRunInTheBookWhileTheWindowIsHidden)
{
    // With the window hidden, the time has to be kept by the book itself. The icon checked below
    // only repeats what the book says.
    window.SetVisible(false);
    SkillTableRow& strike = *g_pTableMgr->skills.Find(kWillowCut);
    strike.reuseBase = 300;
    strike.reusePerLevel = 20;
    book.SetSkillLevel(kRow, 0, 5);
    book.SetRowPoint(kRow, kWillowSword, 2, 25);
    EXPECT_EQ(book.StartCoolDown(kWillowCut), 50.0f);
    // A fury art gets no cool-down here, which is told apart from a cool-down of zero seconds.
    EXPECT_EQ(book.StartCoolDown(kFury), std::nullopt);

    book.SetCellCooldown(kRow, 1, 25);
    book.SetCellCooldown(kRow, 2, 40);  // not less than its whole delay
    world.GetClock().Advance(2);
    world.Frames();
    // Two of the fifty seconds have passed.
    EXPECT_NEAR(book.FindSkill(kWillowCut)->coolDown.Remaining(), 48, 0.05);
    EXPECT_NEAR(book.FindSkill(kWhirlingLeaves)->coolDown.Remaining(), 0.5, 0.05);
    EXPECT_NEAR(IconOf(kWhirlingLeaves).delay.GetRemaining(), 0.5, 0.05);
    EXPECT_FALSE(book.FindSkill(kThunderBolt)->coolDown.IsRunning());

    // A negative growth pulls the delay down with each level. The result stops at zero and never
    // turns into a negative time.
    strike.reusePerLevel = -100;
    EXPECT_EQ(book.StartCoolDown(kWillowCut), 0.0f);
}

TEST_F(SkillWindow, APartnersBookOnlyShows)
{
    // The player's own window is put away, so that the clicks below reach the partner's.
    window.SetVisible(false);
    bool closed = false;
    // Declared before the partner's window, as is the flag, so both outlive the window that uses
    // them.
    SkillBook skills;
    Fill(skills);
    skills.SetSkillLevel(kRow, 0, 7);
    auto partner = MakeUI<CUISingong>(skills, [&closed] { closed = true; });
    partner->Init(g_pJ8UIManager);
    partner->LoadFromFile(CUISingong::kLayoutFile);
    partner->SetVisible(true);

    Click(OpenPanel(*partner), "Button_Inc_0");
    world.Click(IconOf(kWillowCut, *partner));
    for (const char* button : {"Button_21", "Btn20", "Btn42", "Button_Close"})
        Click(*partner, button);
    partner.reset();

    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    EXPECT_FALSE(CUIItemWndBase::IsItemPicked());
    EXPECT_TRUE(closed);
    // The partner has level 7 and the player still level 1, so the two books have not been mixed
    // up.
    EXPECT_EQ(book.GetSkillLevel(kWillowCut), 1);
}

TEST_F(SkillWindow, ASkillsTooltipHasItsLevelAndTheNext)
{
    // These feed the damage line. With the formula below, 20 x 1.2333 + 1 makes 25.67, which
    // doubled is 51.3 and is shown as 51.
    g_pMyPlayer->m_info.attributes[0] = 20;
    g_pMyPlayer->m_status.attackMin = 5;
    g_pMyPlayer->m_status.attackMax = 8;
    g_pMyPlayer->m_skillDamage = {1, 2, 100, 2, 1};

    // The least damage is ((15 + 5) x (10 / 3 + 20 + 100) x 0.01 + 1) x 2.
    EXPECT_THAT(Tooltip(IconOf(kWillowCut)),
                ElementsAreArray<std::string>(
                    {"66FFFF [Willow Cut]", "One quick, clean cut.", "FFC000 Highest level: 10",
                     "Opens: Whirling Leaves", "At level: 1", "red Opens: Thunder Bolt", "red At level: 2",
                     "Reach:  One target", "Range: 3.0", "Cool-down:   1.9s", "Mana cost: 6",
                     "Damage: 51 ~ 77", "66FFFF Next level", "red Range: 3.0", "red Cool-down:   1.8s",
                     "red Mana cost: 7", "red Damage: 58 ~ 90", "7FBC8D Points needed: 2"}));
    EXPECT_THAT(Tooltip(IconOf(kThunderBolt)),
                IsSupersetOf({"5AA803 Needs: Willow Cut", "5AA803 At level: 2"}));

    // A base and a growth for each level: level 1 gives 4 + 1 = 5 and 8 + 2 = 10, and the next
    // level 6 and 12.
    g_pTableMgr->skills.Find(kWillowCut)->v90 = {.min = {4, 1}, .max = {8, 2}};
    EXPECT_THAT(Tooltip(IconOf(kWillowCut)), IsSupersetOf({"Attack: 5 - 10", "red Attack: 6 - 12"}));
    // Cleared again, so that the attack bonus does not get into the tooltip checked last.
    g_pTableMgr->skills.Find(kWillowCut)->v90 = {};

    g_pTableMgr->zones.Find(TestWorld::kZoneId)->zoneType = ZoneType::Battle;
    book.SetSkillLevel(kRow, 0, 10);
    // At the highest level no lines about the next one follow, so the damage is the last line.
    EXPECT_EQ(Tooltip(IconOf(kWillowCut)).back(), "Damage: 142 ~ 163") << "mastered, in a battle zone";
}

TEST_F(SkillWindow, AnInnerArtsTooltipGrowsFromItsFirstLevel)
{
    // The first number holds for level 1 and the second is added for each level after it: 3% at
    // level 1, 3 + 2 x 2 = 7% at level 3. An art at level 0 shows the values of level 1.
    g_pTableMgr->shinkungs.Find(kArt)->v63Pct = {3, 2};
    book.AddArt(0, kArt);
    const UIPtr<CUISkillItem> shown = MakeUI<CUISkillItem>();
    CUISkillItem& icon = *shown;
    icon.SetSkill({.itemId = kArt}, 0, IconKind::Shinkung);
    EXPECT_THAT(Tooltip(icon), ElementsAre("Golden Core", "Health: +20", "Defence: +2", "Skill defence: 3%",
                                           "7FBC8D Points to learn it: 2"));

    book.SetArtLevel(0, 3);
    EXPECT_THAT(Tooltip(icon),
                IsSupersetOf({"Level: 3", "FFC000 Highest level: 12", "Health: +40", "Skill defence: 7%",
                              "red Level: 4", "red Health: +50", "7FBC8D Points needed: 8"}));

    // Twelve is the highest level, so the red lines of a next level have to be gone.
    book.SetArtLevel(0, 12);
    EXPECT_THAT(Tooltip(icon), Not(Contains(StartsWith("red"))));
}

TEST_F(SkillWindow, TheLightStepCostsWhatItsTooltipSays)
{
    const UIPtr<CUISkillItem> step = MakeUI<CUISkillItem>();
    step->SetSkill({.itemId = kFeatherStep}, 0, IconKind::Shinkung);
    for (const auto& [level, cost] : {std::pair{0, 2}, {3, 3}, {12, 9}})
    {
        book.SetArtLevel(8, level);
        EXPECT_THAT(Tooltip(*step), Contains(fmt::format("Mana cost: {}", cost)));
        // One point below the cost is too little and the exact cost is enough, so the check and
        // the tooltip must agree to the point.
        g_pMyPlayer->SetMP(cost - 1);
        EXPECT_FALSE(HasTechniqueMana(false)) << level;
        g_pMyPlayer->SetMP(cost);
        EXPECT_TRUE(HasTechniqueMana(false)) << level;
    }
}

TEST_F(SkillWindow, AFuryArtHasNoNextLevel)
{
    const UIPtr<CUISkillItem> fury = MakeUI<CUISkillItem>();
    fury->SetSkill({.itemId = kFury}, 0, IconKind::Shinkung);
    // ElementsAre compares the whole list, so a line for a level or for needed points would fail
    // here.
    EXPECT_THAT(Tooltip(*fury), ElementsAre("Tiger Fury", "Duration : 20s", "Attack : 25"));
}

TEST_F(SkillWindow, ATechniquesTooltipHasItsRequirements)
{
    UkungTableRow& row = *g_pTableMgr->ukungs.Find(kWillowSword);
    row.weaponReq = {7, 104};
    row.statReq = {5, 6};
    // Strength 5 meets its requirement of 5 exactly and stays plain, while agility 5 falls short
    // of 6 and turns red.
    g_pMyPlayer->m_info.attributes = {5, 5};
    EXPECT_THAT(Tooltip(*window.GetRowIcon(kRow)),
                ElementsAre("green Willow Sword", "Points needed: 1", "School: Any", "Weapon, Spear",
                            "Strength: 5", "red Agility: 6"));
}

TEST_F(SkillWindow, TheServerChangesTheBook)
{
    CUINewChosicInfo& panel = *window.GetPanel(kRow);
    // After the two command bytes comes the result, 0A00 when the change is granted. Then follow
    // row 2, cell 0, the id of Willow Cut and the new level.
    world.Receive("81 02 0A00 02 00 BD1B0000 02");
    EXPECT_EQ(panel.GetIcon(0)->GetLevel(), 2);
    world.Receive("81 03 0A00 02 00 BD1B0000 01 02 03 01");
    EXPECT_EQ(panel.GetIcon(0)->GetLevel(), 1);
    // A reference into the book, so the packet that sets the second point to 4 shows through it
    // without another lookup.
    const TechniquePoints& points = book.techniques[kRow].points;
    EXPECT_THAT((std::array{points.pointA, points.pointB, points.pointC}), ElementsAre(1, 2, 3));
    world.Receive("81 05 0A00 02 01 591B0000 04");
    EXPECT_EQ(points.pointB, 4);
    // Any change has to wait for a granting result: this one carries D107 instead, and the level
    // stays at 1.
    world.Receive("81 02 D107 02 00 BD1B0000 02");
    EXPECT_EQ(panel.GetIcon(0)->GetLevel(), 1) << "refused";

    world.Receive("13 F401000000000000 00000000");
    EXPECT_EQ(Text(panel, "String_PointRate"), "Next point 25.00%") << "as experience is gained";

    world.Receive("82 01 00 851C0000");
    world.Receive("82 02 0A00 00 05");
    EXPECT_EQ(book.arts[0].level, 5);
    world.Receive("82 04 0A00 851C0000 00");
    EXPECT_EQ(book.arts[0].id, 0);

    world.Receive("81 04 0A00 591B0000 02");
    EXPECT_EQ(book.techniques[kRow].id, 0);
    // One learned skill and 23 empty cells. Each cell is an id of four bytes and a level of one,
    // ten hex digits in all, and together they fill the 24 cells of a row.
    const std::string skills = "BD1B0000 01" + std::string(23 * 10, '0');
    world.Receive("81 01 02 591B0000 01 00 02" + skills);
    EXPECT_EQ(book.FindSkill(kWillowCut)->level, 1);
    world.Receive("81 06 0A00 02 591B0000");
    EXPECT_EQ(book.techniques[kRow].id, 0);
}
