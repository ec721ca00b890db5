// The item lock, the guild's storehouse, the jewels and the waste basket.

#include "data/CommonMessages.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "settings/Scramble.h"
#include "tests/support/Hex.h"
#include "tests/support/Messages.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIEdit.h"
#include "ui/UIMsgBox.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemLock.h"
#include "windows/items/UIJewel.h"
#include "windows/items/UIMunpaInvenRental.h"
#include "windows/items/UIMunpaInventory.h"
#include "windows/items/UIWasteBasket.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UILockInven2.h"
#include "windows/shell/UIUnlockInven2.h"
#include "windows/shell/WhileOpen.h"
#include "world/GuildStorehouse.h"
#include "world/OwnGuild.h"
#include "world/SecondInventory.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

#include <random>

using namespace sample_item;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
// Drives the client's item windows as a player and a server would, and checks what goes out and
// what changes. The tests click, type and press keys through a TestWorld, feed it server messages
// written as hex, and compare the requests taken from it with the expected bytes. The helpers
// build item records and passwords in wire form and turn slot numbers into points to click.
// Windows and item stores are reached through globals, so the steps within a test build on each
// other and their order matters. The last test mixes random clicks and replies and counts the
// items after each step.
constexpr int32_t kAmberBead = 10001;  // for the slot 397
constexpr int32_t kCoralBead = 10002;

// The long form of an item on the wire.
std::string Record(int32_t id, int count, int slot)
{
    // The record is 4 + 1 + 1 + 2 + 2 + 34 = 44 bytes, or 88 hex digits. Numbers go low byte
    // first, so slot 11 reads 0B00.
    ByteWriter out;
    out.I32(id).U8(0).U8(0).U16(count).U16(slot).Zeros(34);
    return ToHex(out.Data());
}

// Parses the spaced hex and prints it again, so that "83 1C" takes the form "831C" in which
// requests are compared.
std::string Body(std::string_view hex)
{
    return ToHex(Hex(hex));
}

// Scrambles the text with the client's own ScrambleString, so an expected request holds what the
// player's typing should become on the wire.
std::string Password(std::string_view text)
{
    ByteWriter out;
    out.Text8(ScrambleString(text));
    return ToHex(out.Data());
}

class Storing : public testing::Test
{
protected:
    using Button = TestClient::MouseButton;

    // The bag is open before each test begins, because the points from InBag are clicked on its
    // window.
    Storing() { bag.SetVisible(true); }

    // Cells run row by row, and the 16 pixels put the point inside the cell, not on its edge. With
    // 7 columns of 38 pixels, cell 8 is column 1 of row 1, at 54, 54 from the area's corner.
    static Point CellOf(const CJ8UIBase& window, std::string_view area, int cell, int columns, int size)
    {
        return window.GetChildByID(area)->GetPos() +
               Point{cell % columns * size + 16, cell / columns * size + 16};
    }
    // The first bag cell is slot 11, so slot 12 is cell 1.
    Point InBag(int slot) const { return CellOf(bag, "Area_Base_0", slot - 11, 7, 38); }
    // Takes a cell of the tab on show, which equals the slot number only on the first tab.
    Point InStorehouse(int slot) { return CellOf(storehouse, "Area_Inven", slot, 6, 32); }

    // Empties the field before typing, so an earlier entry can't run into the new one, and clicks
    // it so that the keys go there. A missing field ends only this helper, and the test goes on.
    void TypeInto(std::string_view field, std::string_view text)
    {
        auto* edit = dynamic_cast<CJ8UIEdit*>(TestClient::Find(field));
        ASSERT_TRUE(edit);
        edit->SetString("");
        world.Click(*edit);
        world.Type(text);
    }

    // A button of the lock window, or of the popup in front of it.
    void Press(std::string_view button)
    {
        // The popup is taken to be the last child of the lock window. Both have a Button_0, so the
        // name alone doesn't say which one is meant.
        const CJ8UIBase* window = lock.IsPopupShown() ? lock.GetChildren().back() : &lock;
        world.Click(*window->GetChildByID(button));
    }

    // Takes the requests out as it returns them. A bare call therefore discards what earlier steps
    // have sent, and the next check sees only what follows.
    std::vector<std::string> Sent() { return world.TakeRequests(); }

    // Must stay the first member: members are initialised in order of declaration, and the
    // references below read g_pUIHandler.
    TestWorld world;
    CUIChrInventory_New& bag = *g_pUIHandler->GetInventory();
    CUIItemLock& lock = *g_pUIHandler->GetUIItemLock();
    CUIMunpaInventory& storehouse = *g_pUIHandler->GetUIMunpaInventory();
    CUIWasteBasket& basket = *g_pUIHandler->GetUIWasteBasket();
};

TEST_F(Storing, APasswordLocksAndReleasesWhatIsListed)
{
    for (const int slot : {11, 12})
        g_pMyPlayer->AddInvenItem(ItemAt(slot, kSword));
    world.Click(*bag.GetChildByID("Button_8"));
    // Slot 12 is listed before slot 11, by two different ways in, and the request below must keep
    // that order.
    lock.TakeItem(*OwnIconAt(12));
    world.Click(*OwnIconAt(11), Button::Right);
    EXPECT_TRUE(OwnIconAt(11)->IsDisabled());

    Press("Button_0");
    TypeInto("Edit_Pass_0", "a b");
    TypeInto("Edit_Pass_1", "a b");
    // The two entries agree, yet nothing may go out for a password with a space in it. The next
    // press, with only the first field typed anew, must send nothing either.
    Press("Button_0");
    TypeInto("Edit_Pass_0", "wolf7");
    Press("Button_0");
    EXPECT_THAT(Sent(), IsEmpty());
    g_pMsgBox->Close(BoxAnswer::Ok);
    TypeInto("Edit_Pass_1", "wolf7");
    Press("Button_0");
    // After the count of 2 come slots 12 and 11, then the password once, though it was typed
    // twice.
    EXPECT_THAT(Sent(), ElementsAre(Body("56 01 00 02 0C00 0B00") + Password("wolf7")));
    EXPECT_FALSE(lock.IsPopupShown());

    world.Receive("56 01 8017");
    EXPECT_TRUE(lock.IsPopupShown()) << "the next try must not be typed into the game";
    world.Receive("56 01 0000");
    // Both must be false: the window has closed, and the icon it dimmed is usable again.
    EXPECT_FALSE(lock.IsVisible() || OwnIconAt(11)->IsDisabled());

    // What is locked from now on is listed first; a press marks it for release.
    g_pMyPlayer->SetInvenItemState(11, ItemState::Locked);
    g_pMyPlayer->AddInvenItem(ItemAt(3, kSpear));
    world.Click(*bag.GetChildByID("Button_8"));
    world.Click(CellOf(lock, "Area_0", 0, 7, 38));
    // The item moves after it was marked. The release request below names slot 30 (1E00), so the
    // mark has to follow the item and not stay with the number 11.
    g_pMyPlayer->MoveInvenItem(11, 30);
    Press("Button_5");
    Press("Button_0");
    TypeInto("Edit_Pass_1", "!");  // older passwords may hold anything
    Press("Button_0");
    // One press sends two requests, each with the password: slot 3 is to be locked and slot 30
    // released.
    EXPECT_THAT(Sent(),
                ElementsAre(Body("56 01 01 01 0300") + Password("!"), Body("56 02 01 1E00") + Password("!")));

    Press("Button_3");
    for (const auto& [field, text] :
         {std::pair{"Edit_Pass_0", "!"}, std::pair{"Edit_Pass_1", "owl"}, std::pair{"Edit_Pass_2", "owl"}})
        TypeInto(field, text);
    // The old password goes first and the new one once, after its two entries have agreed.
    Press("Button_0");
    EXPECT_THAT(Sent(), ElementsAre(Body("56 06") + Password("!") + Password("owl")));

    Press("Button_6");
    lock.SetVisible(false);
    EXPECT_FALSE(lock.IsPopupShown());
}

TEST_F(Storing, ALockedBagAsksForItsPassword)
{
    CUIUnlockInven2& unlock = *g_pUIHandler->GetUIUnlockInven2();
    g_PendingItems.use = true;  // the key
    // This message clears the pending use, hides the bag and brings up the unlock window, which
    // takes typing without a click.
    world.Receive("56 05");
    EXPECT_FALSE(g_PendingItems.Any());
    EXPECT_TRUE(unlock.IsVisible());
    EXPECT_FALSE(bag.IsVisible());
    for (const char* const typed : {"owl", "wolf"})
    {
        world.Type(typed);
        world.Press(platform::Key::Enter);
        // The second request holds only the second word, so nothing of the refused first try may
        // be left in the field.
        EXPECT_THAT(Sent(), ElementsAre(Body("56 04") + Password(typed)));
        // The string_view makes this compare the characters, where two plain pointers would
        // compare addresses. The first word is refused and the second accepted.
        world.Receive(typed == std::string_view("owl") ? "56 04 8017" : "56 04 0A00");
    }
    EXPECT_FALSE(unlock.IsVisible());
    world.Receive("56 03 0A00 04 'wolf'");
    EXPECT_EQ(g_SecondInventory.lockCode, "wolf");
}

TEST_F(Storing, MoreLockedItemsThanCellsAreListedAsFarAsTheyGo)
{
    // Slots 11 to 66 are 56 items and fill the list, so the 57th, in slot 341, finds no cell.
    for (int slot = 11; slot <= 66; ++slot)
        g_pMyPlayer->AddInvenItem(ItemAt(slot, kSword, 1, ItemState::Locked));
    g_pMyPlayer->AddInvenItem(ItemAt(341, kSword, 1, ItemState::Locked));
    lock.SetVisible(true);
    EXPECT_TRUE(lock.HoldsSlot(66));
    EXPECT_FALSE(lock.HoldsSlot(341));
    Press("Button_4");
    EXPECT_EQ(lock.GetSlotsToRelease().size(), 56);
}

TEST_F(Storing, ItemsGoIntoTheStorehouseAndOut)
{
    g_pMyPlayer->AddInvenItem(ItemAt(11, kSword));
    // Two records follow the count 0200: potions in slot 0 and pelts in slot 61, which lies on the
    // second tab and so has no visible icon at first.
    const std::string contents = "83 0F 0A00 0000000000000000 0200" + Record(kPotion, 5, 0) +
                                 Record(kPelt, 2, 61) + "'of the White Peak'" + std::string(6, '0');
    world.Receive(contents);
    world.Receive("83 12 0A00 0000000000000000 E803000000000000");
    ASSERT_TRUE(storehouse.IsVisible());
    EXPECT_EQ(g_GuildStorehouse.money, 1000);
    // The player's own money comes first (6400 is 100), then the storehouse's (C800 is 200).
    world.Receive("83 13 0A00 6400000000000000 C800000000000000");
    EXPECT_EQ(std::pair(g_pMyPlayer->m_llMoney, g_GuildStorehouse.money),
              std::pair(int64_t{100}, int64_t{200}));
    EXPECT_FALSE(StorageIconAt(61)->IsVisible());
    Sent();

    // No reply comes between the cases, so the potion stays in storehouse slot 0 for the next one.
    // In the requests, 01 puts in and 02 takes out, both with the bag slot first, whichever way
    // the item goes; 03 moves within the storehouse, from and then to.
    const struct
    {
        const char* name;
        Point from;
        Point to;
        std::string request;
    } cases[] = {
        {"the same number on both sides", InBag(11), InStorehouse(11), "83 10 01 0B00 0B00"},
        {"within", InStorehouse(0), InStorehouse(7), "83 10 03 0000 0700"},
        {"its own cell", InStorehouse(0), InStorehouse(0), ""},
        {"out", InStorehouse(0), InBag(12), "83 10 02 0C00 0000"},
    };
    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.name);
        world.Click(c.from);
        world.Click(c.to);
        // The two branches are matchers of different types, so one is named as a Matcher to give
        // the expression a common type.
        EXPECT_THAT(Sent(), c.request.empty() ? testing::Matcher<std::vector<std::string>>(IsEmpty())
                                              : ElementsAre(Body(c.request)));
        EXPECT_FALSE(CUIItemWndBase::IsItemPicked());
    }

    // Another member has moved something, and the contents come anew.
    world.Click(InStorehouse(0));
    // The icons are renewed while the potion is being carried, and the click on the bag must still
    // take it from slot 0.
    world.Receive(contents);
    world.Click(InBag(12));
    EXPECT_THAT(Sent(), ElementsAre(Body("83 10 02 0C00 0000")));

    // The reply moves what lies in the slot that it names, whatever was asked last, and only once.
    for (int i = 0; i < 2; ++i)
        world.Receive("83 10 0A00 0000000000000000 02 0C00 0000");
    // The second copy of the reply finds storehouse slot 0 empty. Were it carried out as an
    // exchange, the potion would go back.
    ASSERT_TRUE(g_pMyPlayer->GetInvenItem(12));
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(12)->itemId, kPotion);
    EXPECT_FALSE(g_pMyPlayer->GetStorageItem(0));

    g_pMyPlayer->AddStorageItem(ItemAt(1, kSpear));
    world.Click(InStorehouse(1));
    world.Click(*storehouse.GetChildByID("Button_Tab2"));
    // On the second tab the same point is slot 61, which is 3D00 in the reply. The first reply
    // swaps spear and pelt, and a second swap would undo it.
    world.Click(InStorehouse(1));
    for (int i = 0; i < 2; ++i)
        world.Receive("83 10 0A00 0000000000000000 03 0100 3D00");
    world.Click(*storehouse.GetChildByID("Button_Tab1"));

    // The player closes the storehouse before the next reply has come.
    world.Click(InStorehouse(1));
    world.Click(InBag(13));
    Sent();
    // Stops the test here if either slot is empty, since the next line dereferences the first.
    ASSERT_TRUE(g_pMyPlayer->GetStorageItem(1) && g_pMyPlayer->GetStorageItem(61));
    EXPECT_EQ(g_pMyPlayer->GetStorageItem(1)->itemId, kPelt) << "two have changed places";
    storehouse.SetVisible(false);
    // Hiding it again must not send a second 831C.
    storehouse.SetVisible(false);
    EXPECT_THAT(Sent(), ElementsAre("831C"));
    EXPECT_FALSE(g_pMyPlayer->GetStorageItem(61));
    // Closing has emptied the storehouse's slots, yet the pelt asked for before that must still
    // arrive in bag slot 13.
    world.Receive("83 10 0A00 0000000000000000 02 0D00 0100");
    EXPECT_TRUE(g_pMyPlayer->GetInvenItem(13));
}

TEST_F(Storing, WhatIsRefusedLeavesNoGapBehindTheNext)
{
    CUIChrInventory2& own = *g_pUIHandler->GetUIChrInventory2();
    own.SetVisible(true);
    for (const auto& [slot, id] : {std::pair{11, kSword}, {12, kSpear}, {13, kSabre}})
        g_pMyPlayer->AddInvenItem(ItemAt(slot, id));
    // The sword may not leave the bag, so the first of the three moves is refused.
    g_pTableMgr->items.Find(kSword)->tradeRule = trade_rule::kBoundToBag;
    Sent();
    for (const int slot : {11, 12, 13})
        own.ReceiveFromBag(*OwnIconAt(slot));
    // The spear gets the first slot and the sabre the one after it, though no reply has confirmed
    // the spear. The refused sword must not use up a slot. Two hex digits followed by 00 hold for
    // slot numbers below 256.
    const int first = item_slot::kSecondInventory.first;
    EXPECT_THAT(Sent(), ElementsAre(testing::EndsWith(fmt::format("0C00{:02X}00", first)),
                                    testing::EndsWith(fmt::format("0D00{:02X}00", first + 1))));
}

TEST_F(Storing, AClosedStorehouseStaysClosedAndMovesNoMoney)
{
    const std::string contents = "83 0F 0A00 0000000000000000 0000" + std::string(40, '0');
    world.Receive(contents);
    storehouse.MoveOffset(-60, 40);
    const Point place = storehouse.GetPos();
    // Contents that arrive while the window is open renew it without putting it back where it
    // opened.
    world.Receive(contents);
    EXPECT_EQ(storehouse.GetPos(), place);
    // This notice makes the client ask for the contents. The answer is still owed when the window
    // is closed below.
    world.Receive("83 14 0A00");
    EXPECT_THAT(Sent(), ElementsAre("830F")) << "they are out of date";
    world.Click(*storehouse.GetChildByID("Button_Money1"));
    const CJ8UIBase& keypad = *g_pUIHandler->GetUICalculation();
    EXPECT_TRUE(keypad.IsVisible());
    world.Press(platform::Key::Escape);
    // The first click opens the keypad and the second lands where it now stands, which must not
    // close it.
    world.DoubleClick(*storehouse.GetChildByID("Button_Money2"));
    EXPECT_TRUE(keypad.IsVisible()) << "it has opened under the pointer";

    storehouse.SetVisible(false);
    Sent();
    // This is the late answer to the 830F above, so it must not reopen the window. The next
    // contents answer no request and do open it.
    world.Receive(contents);
    EXPECT_FALSE(storehouse.IsVisible() || keypad.IsVisible());
    world.Press(platform::Key::Enter);
    EXPECT_THAT(Sent(), IsEmpty());
    world.Receive(contents);
    EXPECT_TRUE(storehouse.IsVisible()) << "the villager opens it anew";
}

TEST_F(Storing, AStorehouseIsRentedByTheOfficialsOfAStrongGuild)
{
    CUIMunpaInvenRental& rental = *g_pUIHandler->GetUIMunpaInvenRental();
    // Positions 4 and 5 may rent, from a power of 1,000 upwards. The cases sit on both sides of
    // the limits, as 999 and 1,000 or 9,999,999 and 10,000,000 do. A null price means that the
    // window must not open.
    const struct
    {
        int position;
        uint32_t power;
        const char* price;
    } cases[] = {{3, 20'000'000, nullptr},     {5, 999, nullptr},
                 {5, 1'000, "50,000,000"},     {4, 1'000'000, "80,000,000"},
                 {5, 9'999'999, "80,000,000"}, {5, 10'000'000, "1 gold"}};
    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.power);
        g_pMyPlayer->m_iGuildPosition = c.position;
        g_OwnGuild.power = c.power;
        world.Receive("57 24");
        ASSERT_EQ(rental.IsVisible(), c.price != nullptr);
        if (c.price)
        {
            EXPECT_THAT(rental.GetChildByID<CJ8UIString>("Text_Cost")->GetString(),
                        testing::HasSubstr(c.price));
        }
        rental.SetVisible(false);
    }
    Messages said;
    g_pMyPlayer->m_iGuildPosition = 3;
    // Position and power both fall short here, and only the message about the position may appear.
    g_OwnGuild.power = 999;
    world.Receive("57 24");
    EXPECT_THAT(said.Take(), ElementsAre(GetMessageText(kMessageOfficialsOnly)))
        << "before the guild's power";
    g_OwnGuild.power = 10'000'000;
    g_pMyPlayer->m_iGuildPosition = 5;

    // The offer is for who the player is, what the guild is, and where it was made.
    rental.Open();
    g_OwnGuild.power = 1'000;
    // The offer was opened at a power of 10,000,000. The press finds that the guild has changed,
    // so it shows the new price and sends nothing.
    world.Click("Button_OK");
    EXPECT_THAT(rental.GetChildByID<CJ8UIString>("Text_Cost")->GetString(), testing::HasSubstr("50,000,000"));
    g_pMyPlayer->m_iGuildPosition = 3;
    // The player is no longer an official, so this press closes the window. The check below covers
    // both presses.
    world.Click("Button_OK");
    EXPECT_THAT(Sent(), IsEmpty());
    EXPECT_FALSE(rental.IsVisible());
    g_pMyPlayer->m_iGuildPosition = 4;
    rental.Open();
    HideWindows(while_open::kClosesOnLeaving);
    EXPECT_FALSE(rental.IsVisible());
    rental.Open();
    world.Click("Button_OK");
    EXPECT_THAT(Sent(), ElementsAre("831B"));
}

TEST_F(Storing, JewelsComeFromThePlayersOwnSlotsOnly)
{
    CUIJewel& jewels = *g_pUIHandler->GetUIJewel();
    jewels.SetVisible(true);
    const Point first = jewels.GetChildByID("area_0")->GetPos() + Point{16, 16};
    // Slot 397 is 8D01 and item 10001 is 11270000. An exchange names both items with both slots,
    // each way round. A worn item of 0 stands for an empty setting.
    const struct
    {
        const char* name;
        int32_t item;
        int32_t worn;
        const char* request;
        uint8_t appraisal = 0;
    } cases[] = {
        {"into an empty setting", kAmberBead, 0, "59 03 11270000 0B00 8D01"},
        {"in exchange", kAmberBead, kAmberBead, "59 07 00 11270000 0B00 8D01 11270000 8D01 0B00"},
        {"another setting's", kCoralBead, 0, nullptr},
        {"no jewel", kPotion, 0, nullptr},
        {"not yet appraised", kAmberBead, 0, nullptr, 1},
    };
    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.name);
        ItemInstance jewel = ItemAt(11, c.item);
        jewel.options[25] = c.appraisal;
        g_pMyPlayer->AddInvenItem(jewel);
        g_pMyPlayer->AddInvenItem(ItemAt(397, c.worn));
        // No reply comes to these requests, so what they left pending is cleared before the next
        // case.
        g_PendingItems = {};
        world.Click(InBag(11));
        world.Click(first);
        EXPECT_EQ(Sent(), c.request ? std::vector{Body(c.request)} : std::vector<std::string>{});
        g_pMyPlayer->DeleteInvenItem(11);
        g_pMyPlayer->DeleteInvenItem(397);
    }

    // The storehouse counts its slots for itself: its 397 is no jewel's.
    g_pMyPlayer->AddInvenItem(ItemAt(398, kCoralBead));
    g_pMyPlayer->AddStorageItem(ItemAt(398, kPotion));
    // The player's own slot 398 is filled as well, so a lookup that mixed up the two stores would
    // find a bead there.
    g_pUIHandler->PickUpStorageItem(StorageIconAt(398));
    world.Click(first);
    EXPECT_THAT(Sent(), IsEmpty());

    // Nor is its 317 worn by a pet.
    Messages messages;
    g_pMyPlayer->AddInvenItem(ItemAt(11, kSpear));
    g_pMyPlayer->AddStorageItem(ItemAt(317, kPotion));
    g_pUIHandler->PickUpStorageItem(StorageIconAt(317));
    world.Click(InBag(11));
    EXPECT_THAT(messages.Take(), IsEmpty());
}

TEST_F(Storing, TheWasteBasketGivesBackWhatIsStillThere)
{
    g_pMyPlayer->m_llMoney = 2'000'000;
    world.Receive("AF 04 02" + Record(kPotion, 5, 0) + Record(kSword, 1, 1));
    basket.SetVisible(true);
    const Point sword = CellOf(basket, "area_trash", 1, 6, 38);

    world.Click(sword, Button::Right);
    g_pMsgBox->Close(BoxAnswer::Ok);
    // The request names cell 1 of the basket and bag slot 11, the first one free.
    EXPECT_THAT(Sent(), ElementsAre(Body("AF 03 E9030000 01 0B00")));
    world.Click(sword, Button::Right);
    EXPECT_FALSE(g_pMsgBox->IsVisible()) << "another would be given the same slot";
    // A refusal also ends the wait, and the right clicks below can open the question again.
    world.Receive("AF 03 D107");

    // Another has come in its place, or the server has given it away before the player answers.
    std::string upgraded = Record(kSword, 1, 1);
    // Changes one digit in the zeros that end the record. Item, count and cell stay the same, so
    // only a comparison of the whole record tells the two apart.
    upgraded[upgraded.size() - 10] = '1';
    // The order matters: the first message leaves a sword in cell 1 for the second round to click,
    // and the second takes it away.
    for (const std::string& news :
         {"AF 04 02" + Record(kPotion, 5, 0) + upgraded, std::string("AF 03 0A00 01")})
    {
        world.Click(sword, Button::Right);
        EXPECT_TRUE(g_pMsgBox->IsVisible());
        world.Receive(news);
        g_pMsgBox->Close(BoxAnswer::Ok);
        EXPECT_THAT(Sent(), IsEmpty()) << news;
    }

    // What is left need not lie in the first cell.
    EXPECT_TRUE(bag.GetChildByID("Button_7")->IsVisible());
    // The potion in cell 0 was the last item, so the bag's button for the basket goes with it.
    world.Receive("AF 03 0A00 00");
    EXPECT_FALSE(bag.GetChildByID("Button_7")->IsVisible());
    world.Receive("AF 04 02" + Record(kPotion, 5, 0) + Record(kSword, 1, 1));
    // Only the sword in cell 1 is left, and clearing must still be offered.
    world.Receive("AF 03 0A00 00");
    world.Click("btn_clear");
    g_pMsgBox->Close(BoxAnswer::Ok);
    EXPECT_THAT(Sent(), ElementsAre("AF05"));
    world.Receive("AF 05");
    world.Click("btn_clear");
    EXPECT_FALSE(g_pMsgBox->IsVisible());

    // All twelve cells, of which the last has nothing behind it.
    std::string twelve = "AF 04 0C";
    for (int cell = 0; cell < 12; ++cell)
        twelve += Record(kPelt, 1, cell);
    world.Receive(twelve);
    EXPECT_TRUE(bag.GetChildByID("Button_7")->IsVisible());
    // Cell 11 is column 5 of row 1, the last of the twelve. Its record ends exactly where the
    // message does.
    world.Click(CellOf(basket, "area_trash", 11, 6, 38), Button::Right);
    EXPECT_TRUE(g_pMsgBox->IsVisible());
}

// Replies come late, twice, refused or for slots that nobody has asked about, in the middle of anything.
TEST_F(Storing, NoReplyAtAnyMomentLosesDoublesOrDimsAnItem)
{
    constexpr int kSlots = 5;
    const std::array ids{kSword, kSabre, kSpear, kJerkin, kPelt, kRuby};
    // The fixed seed and the plain remainder give the same steps on each run. A standard
    // distribution could differ between libraries.
    std::minstd_rand random(20);
    const auto oneOf = [&random](size_t count) { return static_cast<int>(random() % count); };
    // Six different items fill slots 11 to 16, while the steps choose among slots 11 to 15 and
    // cells 0 to 4, so that moves often meet.
    for (size_t i = 0; i < ids.size(); ++i)
        g_pMyPlayer->AddInvenItem(ItemAt(11 + static_cast<int>(i), ids[i]));
    storehouse.SetVisible(true);

    int stored = 0;
    for (int step = 0; step < 400; ++step)
    {
        const int slot = 11 + oneOf(kSlots);
        const int cell = oneOf(kSlots);
        // Events 9 to 11 all reach the default case, so about a quarter of the steps bring a
        // successful move that may never have been asked for.
        const int event = oneOf(12);
        SCOPED_TRACE(testing::Message() << "step " << step << ", event " << event);
        switch (event)
        {
        case 0: lock.SetVisible(!lock.IsVisible()); break;
        case 1:
            if (CUIItemIcon* icon = OwnIconAt(slot); icon && lock.IsVisible() && !icon->IsDisabled())
                lock.TakeItem(*icon);
            break;
        case 2: world.Click(lock.IsVisible() ? CellOf(lock, "Area_0", cell, 7, 38) : InBag(slot)); break;
        case 3: world.Click(InStorehouse(cell)); break;
        case 4: world.Click(InBag(slot)); break;
        case 5: world.Receive(oneOf(2) ? "56 01 0A00" : "56 02 8017"); break;
        case 6: world.Receive("56 07 0A00"); break;
        case 7: world.Receive("83 10 8017 0000000000000000 01 0B00 0000"); break;
        case 8: bag.SetVisible(oneOf(3) > 0); break;
        default:
        {
            ByteWriter reply;
            reply.U8(0x83).U8(16).U16(10).Zeros(8).U8(1 + oneOf(3));
            // The first slot is drawn from either range whatever the kind of move, so some replies
            // name slots 0 to 4, below the bag's first.
            reply.U16(oneOf(2) ? slot : cell).U16(cell);
            world.Receive(ToHex(reply.Data()));
        }
        }

        // Counts each item over both stores. Fewer than six different ones means a loss, and a
        // count above 1 means a double.
        std::map<int32_t, int> found;
        for (int i = 0; i < item_slot::kStorage.Count(); ++i)
        {
            if (const ItemInstance* item = g_pMyPlayer->GetInvenItem(i))
                ++found[item->itemId];
            if (const ItemInstance* item = g_pMyPlayer->GetStorageItem(i))
            {
                ++found[item->itemId];
                ++stored;
            }
        }
        ASSERT_EQ(found.size(), ids.size());
        for (const auto& [id, count] : found)
            ASSERT_EQ(count, 1) << id;
    }
    // Adds up, over all steps, the items seen in the storehouse. Without it, a run in which
    // nothing moved would pass as well.
    EXPECT_GT(stored, 100);

    // With the lock window closed and nothing picked up, no reason to dim an icon remains, so one
    // still disabled was left behind.
    lock.SetVisible(false);
    CUIItemWndBase::CancelPickedItem();
    for (const int slot : item_slot::kFirstTab)
        ASSERT_FALSE(OwnIconAt(slot) && OwnIconAt(slot)->IsDisabled()) << slot;
}
}  // namespace
