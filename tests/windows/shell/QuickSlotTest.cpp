/*
 * Runs the quick slot bar in a simulated world: a fixture fills the bag and the skill book, loads
 * the bar from raw server records, then drives it by hotkeys, mouse and incoming messages. Results
 * are read from the cells' icons and from the requests the world has collected. A cell refers to a
 * bag slot or a skill, so much of this checks what becomes of that reference when the bag is
 * swapped, sorted, emptied or sent again. Taking the requests also clears them, which is why
 * several cases call TakeRequests just before the action they check.
 */
#include "windows/shell/UIQuickSlot.h"

#include "input/HotkeyMgr.h"
#include "net/commands/ItemCommands.h"
#include "tests/support/CharacterBodies.h"
#include "tests/support/Hex.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestSkills.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIString.h"
#include "ui/J8UITooltip.h"
#include "ui/Question.h"
#include "ui/UIMsgBox.h"
#include "windows/character/UIHotkeyOption.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/KeyLabel.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemRequests.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

#include <gmock/gmock.h>

using namespace sample_item;
using platform::Key;
using testing::Contains;
using testing::Pair;
using testing::StartsWith;
using namespace sample_skill;

namespace
{

class QuickSlots : public testing::Test
{
protected:
    QuickSlots()
    {
        // Two stacks of one potion, 5 and 7, let a cell show a total of 12 and give it somewhere
        // to go when one stack disappears.
        for (const ItemInstance& item :
             {ItemAt(11, kPotion, 5), ItemAt(12, kPotion, 7), ItemAt(13, kPelt, 2)})
            g_pMyPlayer->AddInvenItem(item);
        g_SkillBook.SetRow(0, kWillowSword);
        g_SkillBook.SetRowItem(0, 0, kWillowCut, 1);
    }

    // The first records; the others are empty.
    static Bytes Records(std::string_view hex)
    {
        // A record is 7 bytes, little-endian: a kind, a 16-bit slot and a 32-bit id. "00 0B00
        // B90B0000" is an item (kind 0) in slot 11 with id 3001; kind 3 is a skill. The resize
        // adds zeros up to the full number of records.
        Bytes records = Hex(hex);
        records.resize(7 * CUIQuickSlot::kSlotCount);
        return records;
    }

    void Load(const Bytes& records)
    {
        ByteReader in(records);
        bar.LoadFromServer(in);
    }

    // The index runs on across the pages, and a cell without an icon reads as id 0.
    int32_t IdIn(int index) const { return bar.GetSlotIcon(index) ? bar.GetSlotIcon(index)->item.itemId : 0; }
    void ClickCell(std::string_view id) { world.Click(*bar.GetChildByID(id)); }
    static void PickUp(int slot) { g_pUIHandler->PickUpItem(OwnIconAt(slot)); }

    // Members are initialized in the order of declaration, so the world has to stand before bar,
    // which is looked up through g_pUIHandler.
    TestWorld world;
    CUIQuickSlot& bar = *g_pUIHandler->GetUIQuickSlot();
};

TEST_F(QuickSlots, SaveWhatTheServerSentAsTheBagHasItNow)
{
    // The second record names a potion where pelts lie, the fourth a sword that has gone.
    EXPECT_FALSE(bar.SendSlots(QuickSlotSub::Save)) << "the server still has what is to come";
    Load(Records("00 0C00 B90B0000  00 0D00 B90B0000  03 0900 BD1B0000  00 0D00 E9030000"));
    Load(Hex("00 0D00 B90B0000"));  // too short to change anything
    world.TakeRequests();

    // Both potion records are saved as slot 11, the first stack of that id, though they named
    // slots 12 and 13. The skill's slot changes from 9 to 2, and the sword, id 1001 (E9030000), is
    // dropped because the bag has none.
    bar.SendSlots(QuickSlotSub::Save);
    bar.SendSlots(QuickSlotSub::Load);
    EXPECT_THAT(world.TakeRequests(),
                testing::ElementsAre(
                    "CC00" + ToHex(Records("00 0B00 B90B0000  00 0B00 B90B0000  03 0200 BD1B0000")), "CC01"));
}

TEST_F(QuickSlots, FollowTheStacksOfTheBag)
{
    Load(Records("00 0B00 B90B0000"));
    EXPECT_EQ(bar.GetSlotIcon(0)->item.count, 12);

    // The potions of slot 11 move to 13 and the cell goes with them, although slot 12 still holds
    // the same potion.
    g_pMyPlayer->SwapInvenItems(ItemSwap::Of(ItemSwap::Kind::Drag, ItemAt(13, kPelt), ItemAt(11, kPotion)));
    EXPECT_EQ(bar.GetSlotIcon(0)->item.slot, 13);

    g_pMyPlayer->DeleteInvenItem(13);
    // With its own stack gone the cell falls back to the other one, and the total drops from 12 to
    // 7.
    EXPECT_EQ(bar.GetSlotIcon(0)->item.slot, 12);
    EXPECT_EQ(bar.GetSlotIcon(0)->item.count, 7);
    bar.UseByHotkey(0);
    EXPECT_THAT(world.TakeRequests(), Contains(StartsWith("5904")));

    // The last stack goes to the far end of the second inventory.
    g_pMyPlayer->AddInvenItem(ItemAt(300, kPelt));
    g_pMyPlayer->SwapInvenItems(ItemSwap::Of(ItemSwap::Kind::Drag, ItemAt(12, kPotion), ItemAt(300, kPelt)));
    // The potions still exist, but the second tab is not open, so a cell cannot draw on them.
    EXPECT_EQ(IdIn(0), 0);
}

TEST_F(QuickSlots, ExchangeWhatIsDraggedFromOneToAnother)
{
    Load(Records("00 0B00 B90B0000  03 0000 BD1B0000"));
    const auto middleOf = [this](std::string_view id) { return bar.GetChildByID(id)->GetRegion().Center(); };
    // One drag completes the exchange and leaves nothing in hand. With clicks, the displaced icon
    // stays picked up until the next click.
    world.Drag(middleOf("Area_0_0"), middleOf("Area_0_1"));
    EXPECT_EQ(IdIn(0), kWillowCut);
    EXPECT_EQ(IdIn(1), kPotion);
    EXPECT_FALSE(CUIItemWndBase::IsItemPicked());

    // What is refused goes back to where it was.
    world.Drag(middleOf("Area_0_0"), middleOf("Area_Lock"));
    EXPECT_EQ(IdIn(0), kWillowCut);
    EXPECT_FALSE(bar.GetChildByID("Image_Lock_1")->IsVisible()) << "nobody has clicked the lock";
    g_pUIHandler->GetInventory()->SetVisible(true);
    g_pMyPlayer->AddInvenItem(ItemAt(14, kSword));
    // A cell does not take a sword. The refusal has to let go of the icon and enable it in the bag
    // again, or the sword would stay blocked there.
    world.Drag(OwnIconAt(14)->GetRegion().Center(), middleOf("Area_0_2"));
    EXPECT_FALSE(CUIItemWndBase::IsItemPicked() || OwnIconAt(14)->IsDisabled());
}

TEST_F(QuickSlots, KeepTwoGourdsApart)
{
    constexpr int32_t kGourd = 14013;
    const auto gourdWith = [](int slot, uint8_t charge) {
        ItemInstance gourd = ItemAt(slot, kGourd);
        // The first option byte holds the charge, which tells the two gourds apart once their
        // slots have changed.
        gourd.options[0] = charge;
        return gourd;
    };
    const auto slots = [this] {
        return std::pair(bar.GetSlotIcon(0)->item.slot, bar.GetSlotIcon(1)->item.slot);
    };
    g_pMyPlayer->AddInvenItem(gourdWith(20, 90));
    g_pMyPlayer->AddInvenItem(gourdWith(21, 50));
    Load(Records("00 1400 BD360000  00 1500 BD360000  00 1400 BD360000"));
    world.TakeRequests();
    // Potions are saved under their first stack, but each gourd keeps its own slot: 20 (1400) and
    // 21 (1500).
    bar.SendSlots(QuickSlotSub::Save);
    EXPECT_THAT(world.TakeRequests(),
                testing::ElementsAre("CC00" +
                                     ToHex(Records("00 1400 BD360000  00 1500 BD360000  00 1400 BD360000"))));

    // A sort puts the second first.
    g_PendingItems.refill = true;
    // The replies exchange the charges: slot 20 gets 0x32 = 50 and slot 21 gets 0x5A = 90. The
    // charge and 66 more digits make up the 34 option bytes.
    for (const auto& [slot, charge] : {std::pair("1400", "32"), {"1500", "5A"}})
        world.Receive(
            fmt::format("78 02 BD360000 00 00 0100 {} {}{} 00 00 0000", slot, charge, std::string(66, '0')));
    world.Receive("78 02 00000000 00 00 0000 4000" + std::string(68, '0') + "01 01 0000");
    // The cells are checked after the message marked 01 01, which ends the sort. The first cell
    // showed charge 90 and so moves from slot 20 to 21; the second, with 50, goes the other way.
    EXPECT_EQ(slots(), std::pair(uint16_t{21}, uint16_t{20}));
    EXPECT_EQ(bar.GetSlotIcon(2)->item.slot, 21) << "it shows the same as the first";

    g_pMyPlayer->UpdateInvenItem(gourdWith(21, 0));
    EXPECT_TRUE(bar.GetSlotIcon(0)) << "it can be filled again";
    // A potion cell would move on to the next stack here. This one empties instead, since the
    // gourd left in slot 20 is a different one.
    g_pMyPlayer->DeleteInvenItem(21);
    EXPECT_FALSE(bar.GetSlotIcon(0));
    EXPECT_TRUE(bar.GetSlotIcon(1));
}

TEST_F(QuickSlots, RestWithAllHotkeysForAKeypadAndNotForAQuestion)
{
    g_HotkeyMgr.LoadFile(kDefaultHotkeyFile);
    Load(Records("00 0B00 B90B0000"));
    // Presses the first cell's key and tells whether a request followed. The wait and the clearing
    // come first, because an unanswered request would hold back the new one and an old one would
    // be mistaken for it.
    const auto drinks = [this] {
        world.RunFor(6);  // no answer to the last request is awaited any longer
        world.TakeRequests();
        world.Press(Key::Digit1);
        return !world.TakeRequests().empty();
    };

    CUICalculation& keypad = *g_pUIHandler->GetUICalculation();
    keypad.SetVisible(true);
    // It has keys of its own to wait for, and then no longer.
    g_pUIHandler->GetUIHotkeyOption()->SetVisible(true);
    // Closing the option window must end its own hold on the hotkeys without lifting the one the
    // keypad still has.
    g_pUIHandler->GetUIHotkeyOption()->SetVisible(false);
    EXPECT_FALSE(drinks());
    world.Press(Key::I);
    EXPECT_FALSE(g_pUIHandler->GetInventory()->IsVisible());

    // F9 works even while the other hotkeys rest. The first press hides the keypad and frees the
    // potion key; the second brings both the keypad and its hold back.
    world.Press(Key::F9);
    EXPECT_TRUE(drinks()) << "a hidden keypad takes nothing";
    world.Press(Key::F9);
    EXPECT_FALSE(drinks());

    keypad.SetVisible(false);
    const Question question = AskYesNo(Asker::Others, "Somebody asks in the middle of a fight.", [] {});
    EXPECT_TRUE(drinks());
    EXPECT_TRUE(question.IsOpen());
}

TEST_F(QuickSlots, StayWhenTheServerSendsTheCharacterAgain)
{
    const OwnCharacterBody character{.bag = {{.id = kPotion, .slot = 11},
                                             {.id = kTonic, .state = 3, .count = 9, .slot = 12},
                                             {.id = kPelt, .slot = 341}}};
    world.Receive(ToHex(character.Data()));
    Load(Records("00 0B00 B90B0000  00 5501 A10F0000"));
    // The same character arrives again with the bar already filled and no new records for it, so
    // the cells must keep what they refer to while the bag is filled anew. Slot 341 is 0x0155,
    // written 5501.
    world.Receive(ToHex(character.Data()));
    EXPECT_EQ(std::pair(IdIn(0), IdIn(1)), std::pair(kPotion, kPelt));
    EXPECT_GT(OwnIconAt(12)->delay.GetRemaining(), 8 * 60) << "it still cools down";
}

TEST_F(QuickSlots, FollowASortThatIsAnsweredLate)
{
    const std::string noOptions(68, '0');
    Load(Records("00 0D00 A10F0000"));
    g_PendingItems.refill = true;
    // The wait must not end the pending sort. The first reply then empties slot 13 and the second
    // puts the 2 pelts into slot 14 (0E00). Between them the bag has no pelt, yet the cell may not
    // give up its item before the sort is over.
    world.RunFor(6);
    world.Receive("78 02 00000000 00 00 0000 0D00" + noOptions + "00 00 0000");
    world.Receive("78 02 A10F0000 00 A1 0200 0E00" + noOptions + "01 01 0000");
    EXPECT_EQ(IdIn(0), kPelt);
    EXPECT_FALSE(g_PendingItems.Any());
}

TEST_F(QuickSlots, AskAndRefuseAsTheBagDoes)
{
    constexpr int32_t kPadlock = 10033;
    constexpr int32_t kChest = 10042;
    g_pMyPlayer->AddInvenItem(ItemAt(14, kPadlock));
    g_pMyPlayer->AddInvenItem(ItemAt(15, kChest));
    Load(Records("00 0E00 31270000  00 0F00 3A270000  00 0D00 A10F0000"));

    bar.UseByHotkey(0);
    EXPECT_NE(world.MessageBoxText(), "");
    // Closed here so that the empty text checked below means that no second box was opened.
    g_pMsgBox->Close(BoxAnswer::Cancel);

    OwnIconAt(14)->SetDisabled(true);  // it lies in a window
    bar.UseByHotkey(0);
    EXPECT_EQ(world.MessageBoxText(), "");

    // What was in the chest lies where the chest was.
    g_pMyPlayer->UpdateInvenItem(ItemAt(15, kPotion, 4));
    // The cell was bound to the chest's id, not just to slot 15, so it empties instead of taking
    // over the potions now lying there.
    EXPECT_EQ(IdIn(1), 0);
    EXPECT_EQ(IdIn(2), kPelt);
}

TEST_F(QuickSlots, TreatABookLikeAnyOtherItem)
{
    g_pMyPlayer->AddInvenItem(ItemAt(14, kNotes, 2));
    // One filled record and 39 empty ones of 2 * 7 hex digits each make a full set of 40.
    world.Receive("CC 01 00 0E00 611B0000" + std::string(2 * 7 * 39, '0'));
    // The answer names item 7009 (611B0000), slot 14 (0E00) and how many are left: 1 here, and 0
    // in the last message, which clears the cell.
    world.Receive("59 04 0A00 611B0000 0E00 0100");
    ASSERT_EQ(IdIn(0), kNotes);
    EXPECT_EQ(bar.GetSlotIcon(0)->item.count, 1);

    world.TakeRequests();
    bar.SendSlots(QuickSlotSub::Save);
    EXPECT_THAT(world.TakeRequests(), Contains(StartsWith("CC00000E00611B0000")));

    world.Receive("59 04 0A00 611B0000 0E00 0000");
    EXPECT_EQ(IdIn(0), 0);
}

TEST_F(QuickSlots, CountTheSecondTabOnlyWhileItIsOpen)
{
    g_pMyPlayer->AddInvenItem(ItemAt(341, kPotion, 20));
    Load(Records("00 0B00 B90B0000  00 5501 B90B0000"));
    EXPECT_EQ(bar.GetSlotIcon(0)->item.count, 12);
    // The record points into the closed tab, and the cell stays empty even though slots 11 and 12
    // hold the same potion.
    EXPECT_EQ(IdIn(1), 0);

    world.Receive("A3 02 01 '2027-01-31 12:00:00' 00");
    // The third byte opens the tab with 01 and closes it with 00. While it is open its 20 potions
    // count too: 12 + 20 = 32.
    EXPECT_EQ(bar.GetSlotIcon(0)->item.count, 32);
    world.Receive("A3 02 00 '2027-01-31 12:00:00' 00");
    EXPECT_EQ(bar.GetSlotIcon(0)->item.count, 12);
}

TEST_F(QuickSlots, AreFilledSwappedAndLockedWithTheMouse)
{
    bar.SetPage(2);
    OwnIconAt(11)->delay.Start(5, 5, true, 0);
    PickUp(11);
    ClickCell("Area_0_3");
    // A page has ten cells, so on page 2 Area_0_3 is cell 2 * 10 + 3 = 23.
    EXPECT_EQ(IdIn(23), kPotion);
    EXPECT_GT(bar.GetSlotIcon(23)->delay.GetRemaining(), 4) << "it goes on cooling down";
    EXPECT_FALSE(OwnIconAt(11)->IsDisabled());

    PickUp(13);
    ClickCell("Area_0_3");
    // The click before put the pelts down and left the potion in hand; this one puts the potion
    // into the next cell.
    ClickCell("Area_0_4");
    EXPECT_EQ(IdIn(23), kPelt);
    EXPECT_EQ(IdIn(24), kPotion);

    ClickCell("Area_Lock");
    // While the lock is on, a click on a filled cell must not pick up its icon.
    ClickCell("Area_0_4");
    EXPECT_EQ(IdIn(24), kPotion);
    ClickCell("Area_Lock");
    g_pMyPlayer->SetInvenItemState(11, ItemState::Running);
    ClickCell("Area_0_4");
    EXPECT_EQ(IdIn(24), 0) << "also while its item runs";
    EXPECT_TRUE(CUIItemWndBase::IsItemPicked());
}

TEST_F(QuickSlots, KeepTheirTooltipsOffTheFightAfterAPress)
{
    const CJ8UIBase& cell = *bar.GetChildByID("Area_0_3");
    const auto press = [&](platform::MouseButton button) {
        // On entry the left press finds no tooltip, because the pelts are in hand. The right press
        // finds the one that the first call left showing, so the two calls depend on their order.
        EXPECT_EQ(g_pUITooltip->IsVisible(), button == platform::MouseButton::Right);
        world.Click(cell, button);
        world.Frames(3);
        EXPECT_FALSE(g_pUITooltip->IsVisible());
        world.MoveMouse(cell.GetRegion().Center() + Point{1, 0});
        EXPECT_TRUE(g_pUITooltip->IsVisible());
    };
    PickUp(13);
    press(platform::MouseButton::Left);
    press(platform::MouseButton::Right);
}

TEST_F(QuickSlots, LeaveTheGroundBesideTheExtraRowsToOthers)
{
    ClickCell("Button_Add_1");
    const Rect& row = bar.GetChildByID("Image_bg_1")->GetRegion();
    const int left = bar.GetPos().x;
    // Guards the check below: if the row began at the bar's own left edge, left + 1 would lie on
    // the row and not beside it.
    ASSERT_LT(left + 1, row.left);
    for (const auto& [x, taken] : {std::pair{left + 1, false}, {row.left + 1, true}})
        EXPECT_EQ(bar.MouseProc(mouse::kLeftPress, {x, row.Center().y}, {}) != kMouseIgnored, taken) << x;
}

TEST_F(QuickSlots, KeepTheLongerOfTwoCoolDownsAsTheBookDoes)
{
    Load(Records("03 0000 BD1B0000"));
    const auto remaining = [this] {
        return std::pair(bar.GetSlotIcon(0)->delay.GetRemaining(),
                         g_SkillBook.FindSkill(kWillowCut)->coolDown.Remaining());
    };
    bar.StartSkillDelay(kWillowCut, 5);
    bar.StartGlobalDelay(2);
    EXPECT_THAT(remaining(), Pair(5, 5));
    bar.StartGlobalDelay(8);
    EXPECT_THAT(remaining(), Pair(8, 8));
    // Zero is the exception to the longer delay winning: it clears the 8 that is left on the icon
    // and in the book.
    bar.StartGlobalDelay(0);
    EXPECT_THAT(remaining(), Pair(0, 0));
}

TEST_F(QuickSlots, ShowTheirKeysAndTheirPage)
{
    const auto shown = [this](std::string_view id) { return bar.GetChildByID<CJ8UIString>(id)->GetString(); };
    // These cells are the tenth, the eleventh and the fortieth, with the keys 0, Shift+1 and
    // Alt+0.
    EXPECT_EQ(shown("TextNum_9") + " " + shown("TextNum_10") + " " + shown("TextNum_39"), "0 S+1 A+0");

    EXPECT_EQ(shown("Text_Page"), "1");
    world.Press(platform::Key::F8);
    // The text counts pages from 1, and F8 goes from the first straight to the third.
    EXPECT_EQ(shown("Text_Page"), "3");
}

TEST(KeyLabel, ShortensTheFirstOfEachModifier)
{
    EXPECT_EQ(ShortenKeyText("Ctrl+Shift+1"), "C+S+1");
    EXPECT_EQ(ShortenKeyText("Alt+Alt+3"), "A+Alt+3");
}
}  // namespace
