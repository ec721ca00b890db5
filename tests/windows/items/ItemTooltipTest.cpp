/*
 * Builds item icons from made-up table rows and compares their tooltips line by line. The fixture
 * adds one row and one item that refers to it; a test changes the row, the item or the player's
 * global state and then calls Tooltip, which makes a fresh icon and has TooltipLines turn it into
 * strings. A colour name or hex value stands in front of lines that are not in the plain colour.
 * The window passed to Tooltip matters too, since prices and slot numbers are judged by where the
 * icon lies.
 */
#include "data/TableMgr.h"
#include "input/CursorMgr.h"
#include "procedures/GameProc.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "tests/support/TooltipLines.h"
#include "ui/J8UITooltip.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/tooltip/TooltipTexts.h"
#include "windows/shell/UIHandler.h"
#include "world/OwnPet.h"
#include "world/Premium.h"
#include "world/ViewedCharacter.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemPrices.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using namespace testing;

namespace
{
using Lines = std::vector<std::string>;

class ItemTooltips : public Test
{
protected:
    static constexpr int32_t kId = 880000;

    // Of a kind and a place that bring no lines of their own.
    static ItemTableRow& AddRow(int32_t id)
    {
        // The fixture keeps the returned reference while tests add further rows, so Add has to
        // leave earlier rows where they are.
        ItemTableRow& added = g_pTableMgr->items.Add(id);
        added.name = "iron Sword";
        added.description = "null";
        added.iconFile = "icon\\skill_strike.uif";
        added.kind = 131;
        added.equipPos = 5;
        added.groupReq = 1;
        added.tradeRule = trade_rule::kFree;
        return added;
    }

    Lines Tooltip(CJ8UIBase* window = nullptr) { return TooltipLines(*CUIItemIcon::Create(item, window)); }

    // Option 25 set to 2 marks an appraisal, and option 26 is the key of its row in
    // itemJudgements. The key must fit into one byte.
    void Appraise(int32_t key)
    {
        item.options[25] = 2;
        item.options[26] = static_cast<uint8_t>(key);
    }

    // Members are built in this order: the world has to stand before AddRow can reach the table
    // manager.
    TestWorld world;
    ItemTableRow& row = AddRow(kId);
    ItemInstance item{.itemId = kId, .count = 1, .slot = 20};
};
}  // namespace

TEST_F(ItemTooltips, SectionsFollowEachOtherInOrder)
{
    row.kind = item_kind::kGauntlets;
    row.equipPos = 3;
    row.nameGrade = item_grade::kPrecious;
    row.classReq = 54;
    row.statReq = {0, 15, 0, 0, 0, 7};
    row.avgStat = {10, 11, 12};
    // The bounds are given in reverse and come out sorted, as least 30 and greatest 50.
    row.lowStat = 50;
    row.highStat = 30;
    // Milliseconds: 2500 is shown as 2.5s. optUi735 and optUi737 below are tenths of a percent, so
    // 125 reads 12.5% and 120 reads 12%, without a trailing zero.
    row.stats.opt39 = 2500;
    row.stats.opt49 = 5;  // only shown as a set's bonus
    row.stats.optUi735 = 125;
    row.stats.optUi737 = 120;
    row.stats.optFlags = 0x80;
    row.gradeCode = 3;
    row.gradeRateA = 1500;
    row.itemLevel = 200;
    row.chanceA = 35;
    // Bars split the text into lines, and the empty part between two bars gives no line.
    row.description = "one|two||end";
    // Agility 15 meets its requirement and stays plain; fortune 6 falls short of 7 and turns red.
    g_pMyPlayer->m_info.attributes = {0, 15, 0, 0, 0, 6};

    // The whole list is compared, so a missing, extra or misplaced line fails. This is also what
    // keeps the set bonus opt49 out.
    EXPECT_THAT(Tooltip(), ElementsAreArray<std::string>({"green IRON SWORD",
                                                          "Type: Gauntlets",
                                                          "School: Any",
                                                          "red Class: Swordswoman",
                                                          "Agility: 15",
                                                          "red Fortune: 7",
                                                          "Defence : 11",
                                                          "Least damage: 30",
                                                          "Greatest damage: 50",
                                                          "yellow Burns for: 2.5s",
                                                          "yellow Damage to players: 12.5%",
                                                          "yellow Damage from players: 12%",
                                                          "yellow Sees the hidden",
                                                          "A0F0B4 Chance to blind: 150%",
                                                          "A0F0B4 Chance of success: 0%",
                                                          "86008B Fine 100 of 100",
                                                          "FF8000 Steadiness: 65.00%",
                                                          "yellow Can take a costume",
                                                          "E18500 one",
                                                          "E18500 two",
                                                          "E18500 end"}));
}

TEST_F(ItemTooltips, NamesWhatIsSetIntoAnItem)
{
    AddRow(201).affixText = "Hot";
    AddRow(202).affixText = "Cold";
    // Capitalising must skip the byte after 0xB0, or 0x61 would become 0x41 and the character a
    // different one. It is written as an escape because a plain letter a there would be read as
    // one more hex digit.
    row.name = "a\xB0\x61z";  // the second byte of the wide character looks like a small letter
    item.options[0] = 201;
    // Options 0 and 2 share a line and option 9 gets one of its own, while the title counts all
    // three as +3.
    item.options[2] = item.options[9] = 202;
    EXPECT_THAT(Tooltip(), IsSupersetOf({"[+3] A\xB0\x61Z", "green HotCold", "green Cold"}));

    item.options[1] = 203;
    EXPECT_EQ(Tooltip().front(), "School: Any") << "an unknown option ends only the title";
}

TEST_F(ItemTooltips, AnAppraisalAddsToTheItemsOwnValues)
{
    ItemJudgementRow& appraisal = g_pTableMgr->itemJudgements.Add(99);
    appraisal.judgePrefix = "Keen";
    appraisal.judgeColour = 162;
    appraisal.judgeRangeBonus = 4;
    // Both bonuses are 5, but the row itself has a value for opt379 only. Spirit gets the suffix
    // +5; Insight, whose 2 comes from the item in option 0, gets none.
    appraisal.judgeBonus379 = appraisal.judgeBonus380 = 5;
    appraisal.judgeVal3114 = 3;
    row.highStat = 30;
    row.stats.opt379 = 20;
    AddRow(201).stats.opt380 = 2;
    item.options[0] = 201;
    Appraise(99);

    const UIPtr<CUIItemIcon> icon = CUIItemIcon::Create(item, nullptr);
    EXPECT_THAT(TooltipLines(*icon),
                IsSupersetOf({"green [+1] Keen IRON SWORD", "Greatest damage: 30 + 4",
                              "yellow Spirit: +20| +5", "yellow Insight: 2", "green Accuracy: 3"}));

    // A bonus is a child string that starts where its line ends, and the two are centred as one:
    // the space left of the line and right of the suffix may differ by 2 at most. The loop reads
    // the shared tooltip that TooltipLines has just filled.
    for (int index = 0; index < g_pUITooltip->GetLineCount(); ++index)
    {
        const CJ8UIString& line = *g_pUITooltip->GetLine(index);
        for (const CJ8UIBase* suffix : line.GetChildren())
        {
            const Rect& frame = g_pUITooltip->GetRegion();
            EXPECT_EQ(suffix->GetRegion().left, line.GetRegion().right);
            EXPECT_NEAR(line.GetRegion().left - frame.left, frame.right - suffix->GetRegion().right, 2);
        }
    }
}

TEST_F(ItemTooltips, ThePriceLineDependsOnTheWindow)
{
    row.equipPos = 12;
    row.baseValue = 20000;
    row.barterCount = 2'000'000'000;
    item.count = 6;
    // The charge lies in the first two options, low byte first: 0x10 and 0x27 make 0x2710, which
    // is 10000.
    item.options[0] = 0x10;
    item.options[1] = 0x27;
    EXPECT_THAT(Tooltip(g_pUIHandler->GetInventory()), Contains("Charge: 10000 / 20000"));
    EXPECT_THAT(Tooltip(), Not(Contains(HasSubstr("Price"))));

    g_pCursorMgr->SetShowsSellValue(true);
    // 6000000000 does not fit into 32 bits, so the price has to be worked out in a wider type.
    EXPECT_THAT(Tooltip(), Contains("Price: 6000000000"));

    row.barterCount = 1200;
    EXPECT_THAT(Tooltip(g_pUIHandler->GetUIItemShop()), Contains("Price: 1,200 coins"));
    // The charm takes a fifth off: 240 of 1,200.
    g_Premium.activeCharm = PremiumCharm::kDiscount;
    EXPECT_THAT(Tooltip(g_pUIHandler->GetUIItemShop()), Contains("Price: 1,200(-240) coins"));
    g_Premium.activeCharm = 0;
    // 50 thousandths of 1200 are the 60 taken off when buying; 100 thousandths are the 120 that
    // GetPriceSurcharge gives below.
    const BuffTableRow favour{.bonus = {50, 100}};  // in thousandths, of what is bought and sold
    g_pMyPlayer->m_buffs = {{&favour}};
    EXPECT_THAT(Tooltip(g_pUIHandler->GetUIItemShop()), Contains("Price: 1,200(-60) coins"));
    EXPECT_EQ(GetPriceSurcharge(0, 1200, true), 120);
    // The buff list points at favour, a local of this test, so it has to let go of it before the
    // test body ends.
    g_pMyPlayer->m_buffs.clear();
    // With a barter item the price is a number of pieces of that item, named as in its row and not
    // capitalised like a title.
    row.barterItemId = AddRow(201).id;
    EXPECT_THAT(Tooltip(g_pUIHandler->GetUIItemShop()), Contains("Price: iron Sword 1200 pc."));

    g_pUIHandler->GetUIItemShop()->SetVisible(true);
    world.Click("Button_Item_3");
    EXPECT_THAT(Tooltip(g_pUIHandler->GetUIItemShop()), Contains("Price: 240,000 coins")) << "to buy back";
}

TEST_F(ItemTooltips, JudgesAnItemOfAnotherCharacterByThatCharacter)
{
    ItemSetRow& set = g_pTableMgr->itemSets.Add(99);
    set.stageCount = 2;
    set.fullSetOptionId = {203};
    AddRow(203).stats.optUi734 = 3;
    row.setId = 99;
    row.levelReq = 20;
    row.kind = 135;
    ViewedCharacter& partner = g_ViewedCharacter.emplace();
    partner.sheet.weaponSlot = item_slot::kSecondWeapon;
    // stageCount is 2, so these two pieces complete the set: the weapon in the partner's active
    // slot and one piece of pet equipment. The player wears neither.
    for (const uint16_t slot : {item_slot::kSecondWeapon, item_slot::kPetEquipment.first})
        partner.items[slot] = {.itemId = kId, .count = 1, .slot = slot};
    partner.sheet.petLevel = 20;

    const UIPtr<CUIItemIcon> icon =
        CUIItemIcon::Create(partner.items[item_slot::kPetEquipment.first], nullptr);
    // The flag picks whose pet level and worn pieces count. The partner's pet has the 20 that the
    // item asks for and the set is complete; measured by the player, both fail.
    icon->otherCharacter = true;
    EXPECT_THAT(TooltipLines(*icon),
                AllOf(Contains(StartsWith("Level")), Contains(StartsWith("yellow Attack"))));
    icon->otherCharacter = false;
    EXPECT_THAT(TooltipLines(*icon),
                AllOf(Contains(StartsWith("red Level")), Contains(StartsWith("grey Attack"))));
}

TEST_F(ItemTooltips, ShowsTheTimeThatIsLeft)
{
    // Periods 1 and 2 keep minutes in count: 1501 is 1440 + 60 + 1, a day, an hour and a minute.
    // Period 3 shows duration (2880 minutes, two days) until it is started and remainTime
    // afterwards. Period 4 goes by duration even when started: 1445 is a day and 5 minutes. The
    // Filled state has run out, and the unknown period 9 gets a general sentence.
    const struct
    {
        uint8_t period;
        ItemState state;
        uint16_t count;
        int32_t remainTime;
        uint32_t duration;
        const char* line;
    } cases[] = {
        {1, ItemState::Plain, 45, 0, 0, "Time left: 45 min"},
        {2, ItemState::Plain, 1501, 0, 0, "Time left: 1 d 1 h 1 min"},
        {2, ItemState::Plain, 0, 0, 0, "Time left: 0 d 0 h"},
        {3, ItemState::Started, 1, 90, 2880, "green 1 h 30 min"},
        {3, ItemState::Plain, 1, 90, 2880, "green 2 d"},
        {4, ItemState::Started, 1, 0, 1445, "green 1 d 5 min"},
        {4, ItemState::Plain, 1, 0, 0, "green Time left: 0 min"},
        {3, ItemState::Filled, 1, 0, 60, "Its time has run out"},
        {9, ItemState::Plain, 1, 0, 60, "Lasts for a limited time"},
    };
    for (const auto& c : cases)
    {
        row.periodType = c.period;
        row.duration = c.duration;
        item = {.itemId = kId, .state = c.state, .count = c.count, .remainTime = c.remainTime};
        EXPECT_EQ(Tooltip().back(), c.line);
    }

    row.kind = item_kind::kCooldown;
    row.duration = 10;
    item = {.itemId = kId, .state = ItemState::Running, .count = 10};
    // One icon is kept across the step of the clock, as the cool-down runs in the icon. After 61.5
    // of 600 seconds 538.5 are left, a little under nine minutes, and the line says 9.
    const UIPtr<CUIItemIcon> icon = CUIItemIcon::Create(item, nullptr);
    EXPECT_EQ(TooltipLines(*icon).back(), "Time left: 10 min");
    world.GetClock().Advance(61.5);
    EXPECT_EQ(TooltipLines(*icon).back(), "Time left: 9 min");
}

TEST_F(ItemTooltips, FollowsTheItemUnderThePointer)
{
    const UIPtr<CUIItemIcon> icon = CUIItemIcon::Create(item, nullptr);
    icon->SetVisible(true);
    icon->ShowTooltip();
    // A state set on the icon must lengthen the tooltip that is already on screen, and the
    // fixture's unchanged record must shorten it again, both without another ShowTooltip.
    const int unused = g_pUITooltip->GetLineCount();
    icon->SetItemState(ItemState::Running);
    EXPECT_GT(g_pUITooltip->GetLineCount(), unused);
    icon->SetItemInstance(item);
    EXPECT_EQ(g_pUITooltip->GetLineCount(), unused);
}

TEST_F(ItemTooltips, ListsNoMoreExtraOptionsThanTheRecordHolds)
{
    AddRow(201).optionText = "Sharp";
    row.equipPos = 13;
    row.extraOptionSlots = 3;
    EXPECT_THAT(Tooltip(), Contains("green Has room for extra options"));

    // Option 15 holds how many extra options there are, and options 16 to 29 hold them. The 255 is
    // cut to these 14 places: two are Sharp, and the other twelve, still 0, are unknown.
    item.options[15] = 255;
    item.options[16] = item.options[29] = 201;
    EXPECT_THAT(Tooltip(),
                AllOf(Contains("green Sharp").Times(2), Contains("green An unknown option").Times(12)));
}

TEST_F(ItemTooltips, LightsTheSetBonusesThatTheWornPiecesEarn)
{
    ItemSetRow& set = g_pTableMgr->itemSets.Add(99);
    set.stageCount = 3;
    // Two worn pieces earn the first stage and three the second. Three is also stageCount, so they
    // complete the set as well.
    set.stageOptionId = {201, 202};
    set.fullSetOptionId = {203};
    AddRow(201).stats.opt29 = 1;
    AddRow(202).stats.opt30 = 2;
    AddRow(203).stats.optUi734 = 3;
    row.setId = 99;
    const auto wear = [](uint16_t slot) {
        g_pMyPlayer->AddInvenItem({.itemId = kId, .count = 1, .slot = slot});
    };
    const auto bonuses = [this](uint16_t slot) {
        // The slot decides whether the item counts as worn. The last four lines are the set's
        // part: two stages, the heading and the full bonus.
        item.slot = slot;
        const Lines lines = Tooltip();
        return Lines(lines.end() - 4, lines.end());
    };
    const std::string full = "FFCC99 Full set";

    wear(5);
    wear(6);
    wear(4);  // the spare weapon does not count
    EXPECT_THAT(bonuses(5), ElementsAre("yellow Strength: 1", "grey Agility: 2", full, StartsWith("grey")));
    g_pMyPlayer->SetActiveWeaponSlot(4);
    EXPECT_THAT(bonuses(5), Contains("yellow Agility: 2"));
    g_pMyPlayer->SetActiveWeaponSlot(3);
    wear(312);
    EXPECT_THAT(bonuses(5), ElementsAre("yellow Strength: 1", "yellow Agility: 2", full,
                                        "yellow Attack against players: +3"));
    EXPECT_THAT(bonuses(66), ElementsAre("grey Strength: 1", "grey Agility: 2", full, StartsWith("grey")));

    // A slot number means something else in the shop: 7 is a cell there and must not pass for a
    // worn piece.
    const auto goods =
        CUIItemIcon::Create({.itemId = kId, .count = 1, .slot = 7}, g_pUIHandler->GetUIItemShop());
    EXPECT_THAT(TooltipLines(*goods), Contains("grey Attack against players: +3")) << "in the shop's cell 7";

    // Far more stages than the two filled in above, so the count has to be bounded before it is
    // used to read them.
    set.stageCount = 255;
    EXPECT_THAT(bonuses(5), Contains(full)) << "a damaged stage count";
}

TEST_F(ItemTooltips, APetHasALayoutOfItsOwn)
{
    row.kind = item_kind::kPet;
    row.equipPos = 10;
    row.levelMax = 135;
    PetTableRow& pet = g_pTableMgr->pets.Add(kId);
    pet.petName = "Fox";
    pet.petIconFile = row.iconFile;
    pet.petGroupReq = 11;
    pet.petGrade = 200;
    pet.petBaseLevel = 210;
    pet.petValue = 77;
    // Each pair is a start and a gain per level. Grade 212 is two above the base 210, so health is
    // 50 + 2 * 5 = 60, strength 7 + 2 * 1.25 = 9.5 and agility 7 + 2 * 1.2 = 9.4, rounded to 10
    // and 9.
    pet.gauges = {{{50, 5}, {40, 0}}};
    pet.stats = {{{7, 1.25f}, {7, 1.2f}}};
    item.grade = 212;
    // The low byte is how well the pet is fed, the high byte its loyalty. The shift binds before
    // the or.
    item.count = 80 | 95 << 8;
    // These are 16-bit values, low byte first: health 255, which is cut to the greatest possible
    // 60, mana 9 and experience 0x012C, which is 300.
    item.options = {0xFF, 0, 9, 0, 0x2C, 1, 0, 0, 0, 0, 1};
    // The name fills options 16 to 29 with no closing zero, so reading has to stop after 14
    // letters.
    std::fill(item.options.begin() + 16, item.options.end(), 'x');

    EXPECT_THAT(Tooltip(), ElementsAreArray<std::string>(
                               {"green Fox", "green xxxxxxxxxxxxxx", "Type: Pet", "Price: 77", "Type: Mount",
                                "Growth: ", "Health: 60 / 60", "Mana: 9 / 40", "Highest level: 130 + 5",
                                "Strength: 10", "Agility: 9", "Vitality: 0", "Experience: 300 / 1000",
                                "Fed: 80 / 100", "Loyalty: 95 / 100", "red School: Sword Disciple"}));

    // One that is nobody's yet begins where its kind does, without the equipment of the player's own.
    g_OwnPet.equipBonus = {500, 500};
    // Grade 0 adds no levels, so health is now cut to 50 and strength stays at 7.
    item.grade = 0;
    EXPECT_THAT(Tooltip(), IsSupersetOf({"Health: 50 / 50", "Mana: 9 / 40", "Strength: 7"}));
}

TEST_F(ItemTooltips, AChanceCharmAndAScrollReplaceTheUsualSections)
{
    row.kind = item_kind::kChanceCharm;
    row.chanceA = 10;
    row.ratePercent = 30;
    // The size check makes sure that the two sentences replace the usual sections and do not just
    // join them.
    EXPECT_THAT(Tooltip(),
                AllOf(IsSupersetOf({"Attack [10]% higher", "Experience is [30]% higher"}), SizeIs(9)));

    // This id has a row of its own in the tables, so the changes made to the fixture's row no
    // longer count.
    item.itemId = 7401;
    const Lines lines = Tooltip(g_pUIHandler->GetInventory());
    ASSERT_GE(lines.size(), 7u);
    EXPECT_THAT(Lines(lines.begin(), lines.begin() + 7),
                ElementsAre("yellow Right-click to use", "Tiger Fury", "Type: Inner-art scroll", "Price: 500",
                            "green Nothing can hold you back", "green Duration : 20s", "School: Any"));
}

TEST_F(ItemTooltips, NamesTheKindUnlessItHasNoName)
{
    constexpr CodeSet kUnnamed{{1, 20},    {22, 43},   65,         78,         84,         109,
                               {125, 130}, {138, 140}, {142, 145}, 168,        {177, 179}, 199,
                               200,        212,        {214, 215}, {234, 236}, {244, 247}, 252};
    // The counter is an int because a uint8_t never gets past 255 and the loop would not end.
    for (int kind = 0; kind <= 255; ++kind)
        EXPECT_EQ(GetItemKindText(static_cast<uint8_t>(kind)).empty(), kUnnamed.Holds(kind)) << kind;

    row.kind = item_kind::kFirework;
    EXPECT_THAT(Tooltip(), Not(Contains(StartsWith("Type"))));
}
