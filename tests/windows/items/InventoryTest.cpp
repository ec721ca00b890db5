/*
 * Drives the inventory windows as a player would, with mouse and keyboard, and checks the requests
 * that leave for the server. A test fills the slots, clicks or drags by slot number, and compares
 * the collected request bytes with the expected ones; where an answer matters, it feeds one in as
 * hex. No answer comes by itself, so a request stays pending until the test supplies a reply or
 * resets g_PendingItems. That global, the player's slots and the item on the pointer are shared
 * state, which Fill brings back to a known start. The last test replaces the fixed cases with a
 * long random run against a small model of the server.
 */
#include "windows/items/ItemMoves.h"
#include "windows/items/UIChrInventory_New.h"

#include "data/MessageArg.h"
#include "data/TableMgr.h"
#include "net/EntryWait.h"
#include "tests/support/Hex.h"
#include "tests/support/Messages.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "tests/support/TooltipLines.h"
#include "ui/J8UITooltip.h"
#include "ui/Question.h"
#include "ui/UIMsgBox.h"
#include "ui/UIScreen.h"
#include "windows/character/UIBottle.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/character/UIChr_View.h"
#include "windows/character/UISingong.h"
#include "windows/community/UIPost.h"
#include "windows/community/UIPostSub.h"
#include "windows/crafting/UIItemExchange.h"
#include "windows/crafting/UIItemSocket.h"
#include "windows/events/UIBoom.h"
#include "windows/items/AgreedItems.h"
#include "windows/items/OwnItems.h"
#include "windows/items/PlacedItem.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIItemLock.h"
#include "windows/items/UIMoveCash.h"
#include "windows/items/UIWasteBasket.h"
#include "windows/shell/InfoButton.h"
#include "windows/shell/UICouponInfo.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UILockInven2.h"
#include "world/AutoHunt.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

#include <random>

using namespace sample_item;

namespace
{
// Opens the bag for each test. The second inventory is left as it is, so tests that need it open
// it themselves: what a right press or a drop does depends on whether it is visible.
class Inventory : public testing::Test
{
protected:
    using Button = TestClient::MouseButton;

    // The body runs after the members are initialised, so bag already refers to a window here.
    Inventory() { bag.SetVisible(true); }

    // The middle of the slot's cell, on the first tab or page.
    Point Cell(int slot) const
    {
        // Cells are 38 pixels apart, and 16 more leads to the middle. Slot 19 in the bag is cell 8
        // of 7 columns, so column 1, row 1, and its middle lies at 54, 54 from the area's corner.
        const auto in = [slot](const CJ8UIBase& window, const char* area, int first, int columns) {
            const int cell = slot - first;
            return window.GetChildByID(area)->GetPos() +
                   Point{cell % columns * 38 + 16, cell / columns * 38 + 16};
        };
        if (item_slot::kSecondInventory.Holds(slot))
            return in(second, "Area_Inven", 67, 6);
        // The strip begins at 327, above the slots of the second inventory, so that range has to
        // be ruled out before this comparison.
        return slot >= 327 ? in(bag, "Area_Base_1", 327, 7) : in(bag, "Area_Base_0", 11, 7);
    }

    // Leaves the player with exactly these items, nothing in hand, nothing pending and no requests
    // waiting to be read. Tests call it again between cases, so one case cannot leak into the
    // next.
    void Fill(const std::vector<ItemInstance>& items)
    {
        // Goes first, while the slot of the item in hand still has its item.
        CUIItemWndBase::CancelPickedItem();
        for (int slot = 0; slot < item_slot::kCount; ++slot)
            g_pMyPlayer->DeleteInvenItem(slot);
        for (const ItemInstance& item : items)
            g_pMyPlayer->AddInvenItem(item);
        // Without this, a request left unanswered by the previous case could block the next one.
        g_PendingItems = {};
        world.TakeRequests();
    }

    // Two separate clicks, one to pick up and one to put down. World's own Drag, which holds the
    // button down, is tested separately. The start is a screen position, so if the bag shows its
    // second tab, from 11 means that tab's first cell.
    void Drag(int from, Point to)
    {
        world.Click(Cell(from));
        world.Click(to);
    }

    // The item requests since the last call.
    std::string Sent()
    {
        std::string sent;
        for (const std::string& request : world.TakeRequests())
            if (request.starts_with("59"))
                sent += request;
        return sent;
    }

    // Passes the expected text through bytes and back, which removes the spaces that make it
    // readable. An empty text stays empty and so means that nothing was sent.
    static std::string Body(std::string_view hex) { return ToHex(Hex(hex)); }

    // Must stay the first member: members are initialised in the order of declaration, and the two
    // references below read g_pUIHandler at that moment.
    TestWorld world;
    CUIChrInventory_New& bag = *g_pUIHandler->GetInventory();
    CUIChrInventory2& second = *g_pUIHandler->GetUIChrInventory2();
};

TEST_F(Inventory, DropsAskToMoveSwapOrMerge)
{
    // A potion like the others except for one option byte. In the bag that is enough to keep it
    // from merging; between bag and storage it is not.
    ItemInstance marked = ItemAt(14, kPotion, 2);
    marked.options[29] = 1;
    const std::vector items{ItemAt(11, kSword),     ItemAt(12, kPotion, 5),
                            ItemAt(13, kPotion, 9), marked,
                            ItemAt(15, kKey),       ItemAt(67, kPotion, 3),
                            ItemAt(68, kPelt, 4),   ItemAt(16, kPotion, 4, ItemState::Locked)};
    // In the requests 59 03 moves, 59 07 swaps and 59 06 merges. Numbers have their low byte
    // first, so 0B00 4200 is slot 11 to slot 66. A move names the item once, a swap names both
    // items with their old and new slots, and a merge names just the two slots.
    const struct
    {
        const char* name;
        int from;
        int to;
        const char* request;
    } cases[] = {
        {"empty cell", 11, 66, "59 03 E9030000 0B00 4200"},
        {"other item", 11, 12, "59 07 00 E9030000 0B00 0C00 B90B0000 0C00 0B00"},
        {"same stack", 12, 13, "59 06 0C00 0D00"},
        {"stack with other options", 12, 14, "59 07 00 B90B0000 0C00 0E00 B90B0000 0E00 0C00"},
        {"locked stack", 16, 12, "59 07 00 B90B0000 1000 0C00 B90B0000 0C00 1000"},
        {"own cell", 11, 11, ""},
        {"quick strip", 11, 328, ""},
        {"into storage", 11, 126, "59 03 E9030000 0B00 7E00"},
        {"stored stack, whatever the options", 14, 67, "59 06 0E00 4300"},
        {"out of storage, whatever the options", 67, 14, "59 06 4300 0E00"},
        {"other stored item", 12, 68, "59 07 00 B90B0000 0C00 4400 A10F0000 4400 0C00"},
        {"item bound to the bag", 15, 70, ""},
        {"swap that would store it", 68, 15, ""},
    };

    second.SetVisible(true);
    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.name);
        Fill(items);
        Drag(c.from, Cell(c.to));
        EXPECT_EQ(Sent(), Body(c.request));
        EXPECT_FALSE(CUIItemWndBase::IsItemPicked());
        // The icon is dimmed while its item is in hand. It has to recover after a refused drop
        // too, where no answer will ever come to redraw it.
        EXPECT_FALSE(OwnIconAt(c.from)->IsDisabled());
    }
}

// Here the button stays down from start to end. Letting go over another cell puts the item down,
// while the other targets leave it in hand for a later click.
TEST_F(Inventory, AnItemIsPutDownWhereTheButtonThatHasDraggedItIsLetGo)
{
    const Point ground{300, 500};
    const struct
    {
        const char* what;
        Point to;
        std::string sent;
        bool staysInHand = false;
    } cases[] = {
        {"a cell", Cell(13), Body("59 03 B90B0000 0B00 0D00")},
        {"its own cell, after a short way", Cell(11) + Point{10, 0}, "", true},
        {"the ground", ground, "", true},
        {"the button that closes the bag", bag.GetChildByID("Button_0")->GetRegion().Center(), "", true},
    };
    for (const auto& c : cases)
    {
        Fill({ItemAt(11, kPotion, 3)});
        // Opened again for each case, so that a bag closed by one of them would not spoil the
        // next.
        bag.SetVisible(true);
        world.Drag(Cell(11), c.to);
        EXPECT_EQ(Sent(), c.sent) << c.what;
        EXPECT_EQ(CUIItemWndBase::IsItemPicked(), c.staysInHand) << c.what;
        // Letting go over the close button must not count as a click on it, and letting go over
        // the ground must not bring up the question about throwing the item away.
        EXPECT_TRUE(bag.IsVisible()) << c.what;
        EXPECT_EQ(world.MessageBoxText(), "") << c.what;
    }
}

// Dropping worn gear on a bag item would put that item on the body, so the other item has to pass
// the checks for wearing. If it fails them, nothing is sent and the hand is empty again.
TEST_F(Inventory, WornGearSwapsOnlyWithWhatCanBeWornInItsPlace)
{
    // The same spear as in the first case, with one option byte set, which is what makes it count
    // as not appraised.
    ItemInstance unappraised = ItemAt(11, kSpear);
    unappraised.options[25] = 1;
    const struct
    {
        const char* name;
        ItemInstance other;
        const char* question;
        const char* request;
    } cases[] = {
        {"spear", ItemAt(11, kSpear), "", "59 07 00 E9030000 0300 0B00 EB030000 0B00 0300"},
        {"level too low", ItemAt(11, kSabre), "", ""},
        {"potion", ItemAt(11, kPotion), "", ""},
        {"not appraised", unappraised, "", ""},
        {"limited period", ItemAt(11, kBorrowedSabre), " 12 ",
         "59 22 01 8A130000 0B00 0300 E9030000 0300 0B00"},
        {"the same in storage", ItemAt(67, kBorrowedSabre), " 12 ",
         "59 22 01 8A130000 4300 0300 E9030000 0300 4300"},
    };

    second.SetVisible(true);
    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.name);
        Fill({ItemAt(3, kSword), c.other});
        g_pUIHandler->PickUpItem(OwnIconAt(3));
        world.Click(Cell(c.other.slot));
        // Wearing an item with a limited period asks first. The request may leave only after the
        // yes, hence the check for silence before the button is pressed.
        if (*c.question)
        {
            EXPECT_THAT(world.MessageBoxText(), testing::HasSubstr(c.question));
            EXPECT_EQ(Sent(), "");
            world.Click("Button_OK");
        }
        EXPECT_EQ(Sent(), Body(c.request));
        EXPECT_FALSE(CUIItemWndBase::IsItemPicked());
    }
}

TEST_F(Inventory, TheDraggedItemFollowsThePointerOverAWindowInFront)
{
    CJ8UIBase& front = *g_pUIHandler->GetUISingong();
    Fill({ItemAt(11, kSword)});
    world.Click(Cell(11));
    // Opened after the pick-up, so it comes in front of the bag. The icon in hand still has to
    // follow the pointer there.
    front.SetVisible(true);
    front.SetPos(0, 0);

    const Point title{40, 10};
    world.MoveMouse(title);
    EXPECT_TRUE(CUIItemWndBase::s_pPickedIcon->IsIn(title));
}

TEST_F(Inventory, AClosedSecondTabOnlyGivesItemsBack)
{
    // Sends the server's message that opens or closes the second tab; the rest of it is 20 zero
    // bytes.
    const auto setTab = [this](bool enabled) {
        world.Receive((enabled ? "A3 02 01" : "A3 02 00") + std::string(40, '0'));
    };
    // Both tabs draw their cells in the same places. Once the second tab is shown, the spot of
    // slot 11 belongs to slot 341 and that of slot 12 to slot 342, which the request below writes
    // as 5501 and 5601.
    const Point first = Cell(11);
    const Point next = Cell(12);
    Fill({ItemAt(341, kPotion, 5)});
    world.Click(bag.GetChildByID("Area_Inven_1")->GetRegion().Center());

    setTab(true);
    Drag(11, next);
    EXPECT_EQ(Sent(), Body("59 03 B90B0000 5501 5601"));

    // The move just sent has had no answer. If it stayed pending, the refusal below would prove
    // nothing about the closed tab.
    g_PendingItems = {};
    setTab(false);
    Drag(11, next);
    EXPECT_EQ(Sent(), "");
    world.Click(first, Button::Right);
    // Out of the closed tab the way is still open: the right press sends the potion from 341 to
    // 11, the first free slot of the first tab.
    EXPECT_EQ(Sent(), Body("59 03 B90B0000 5501 0B00"));

    // Not in exchange either.
    Fill({ItemAt(341, kSpear), ItemAt(342, kBorrowedSabre), ItemAt(11, kPelt), ItemAt(3, kSword)});
    // Picks up the spear on the closed tab, changes to the first tab and drops it on the pelt. A
    // swap would put the pelt into the closed tab, so it must not happen.
    world.Click(first);
    world.Click(*bag.GetChildByID("Area_Inven_0"));
    world.Click(first);
    EXPECT_FALSE(CUIItemWndBase::IsItemPicked());
    auto& character = *g_pUIHandler->GetUICharacterInfo();
    character.SetVisible(true);
    for (const Point cell : {first, next})
    {
        world.Click(*bag.GetChildByID("Area_Inven_1"));
        Drag(cell == first ? 11 : 12, character.GetChildByID("Area_3")->GetRegion().Center());
        // A question could be holding a request back. Answering yes makes sure that the silence
        // checked at the end is a real refusal.
        if (world.MessageBoxText() != "")
            world.Click("Button_OK");
    }
    // Covers the drop on the pelt as well as both drops on the worn sword, since nothing has read
    // the requests since Fill.
    EXPECT_EQ(Sent(), "");
}

// Slot 187 is the first cell of page 2, as a page holds 60 cells: 67 + 2 * 60. Clicking where slot
// 67 is drawn therefore picks up the potion, and after the change of page the same spot drops it
// on the pelt. The swap would carry the pelt into the extension.
TEST_F(Inventory, NothingGoesIntoTheClosedExtensionInExchange)
{
    second.SetVisible(true);
    Fill({ItemAt(187, kPotion), ItemAt(67, kPelt)});
    second.ShowPage(2);
    world.Click(Cell(67));
    second.ShowPage(0);
    world.Click(Cell(67));
    EXPECT_EQ(Sent(), "");
    EXPECT_FALSE(CUIItemWndBase::IsItemPicked());
}

// Both swords have the same id, so the ids in a repeated answer fit the slots just as well as the
// first time. The lock tells the two apart: it must arrive in slot 12 and stay there, where a
// second swap would bring it back to 11.
TEST_F(Inventory, AnAnswerThatComesTwiceDoesNotSwapTwoOfAKindBack)
{
    Fill({ItemAt(11, kSword), ItemAt(12, kSword)});
    g_pMyPlayer->SetInvenItemState(11, ItemState::Locked);
    Drag(11, Cell(12));
    for (int i = 0; i < 2; ++i)
        world.Receive("59 07 0A00 00 E9030000 0B00 0C00 E9030000 0C00 0B00");
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(12)->state, ItemState::Locked);
}

TEST_F(Inventory, ARightPressHasOneTakerAndATradeGoesOn)
{
    constexpr int32_t kBottle = 12001;
    Fill({ItemAt(11, kSword), ItemAt(12, kBottle), ItemAt(327, kPotion, 1, ItemState::QuickLocked)});
    CUIHandler& ui = *g_pUIHandler;
    // Tries the ways to open a window that works with an item: two buttons of the bag, a right
    // press with shift on a sword and on a bottle, and writing a letter. True means that at least
    // one window came up, which must not happen beside a shop, the storage or a trade.
    const auto openAll = [&] {
        world.Click(*bag.GetChildByID("Button_8"));
        world.Click(*bag.GetChildByID("Button_6"));
        world.KeyDown(platform::Key::LeftShift);
        world.Click(Cell(11), Button::Right);
        world.Click(Cell(12), Button::Right);
        world.KeyUp(platform::Key::LeftShift);
        ui.GetUIPostSub()->OpenWrite();
        return ui.IsAnyVisible<CUIItemLock, CUIWasteBasket, CUIItemSocket, CUIBottle, CUIPostSub>();
    };
    ui.ShowItemShop(true);
    EXPECT_FALSE(openAll());
    ui.ShowItemShop(false);

    second.SetVisible(true);
    EXPECT_FALSE(openAll());
    // Drops whatever the attempts above have sent, so that the next check sees the right press
    // alone.
    Sent();
    // With the storage open, a right press usually stores an item. One in the quick strip raises
    // the question about its delivery instead, and sends nothing before the answer.
    world.Click(Cell(327), Button::Right);
    EXPECT_EQ(Sent(), "") << "a delivery is asked about";
    EXPECT_NE(world.MessageBoxText(), "");
    // Cancelled, so that neither the box nor a late yes reaches the part about the trade.
    g_pMsgBox->Close(BoxAnswer::Cancel);
    second.SetVisible(false);

    ui.GetUIItemExchange()->SetVisible(true);
    bag.SetVisible(true);
    EXPECT_FALSE(openAll());
    for (const char* button : {"Button_2", "Button_4"})
        world.Click(*bag.GetChildByID(button));
    // Looks at requests of every kind, unlike Sent, because these buttons could send something
    // that does not begin with 59.
    EXPECT_THAT(world.TakeRequests(), testing::IsEmpty());
    EXPECT_TRUE(ui.IsAnyVisible<CUIItemExchange>());
}

// An open letter window gives the right press another possible taker. The check for appraisal has
// to hold on that path too.
TEST_F(Inventory, UnappraisedGearIsNotWornBesideTheLettersEither)
{
    ItemInstance unappraised = ItemAt(11, kSpear);
    unappraised.options[25] = 1;
    Fill({unappraised});
    g_pUIHandler->GetUIPost()->SetVisible(true);
    bag.SetVisible(true);
    world.Click(Cell(11), Button::Right);
    EXPECT_EQ(Sent(), "");
}

TEST_F(Inventory, ASortBlocksUseAndCarriesCooldownsAndPeriodsOver)
{
    Fill({ItemAt(20, kTonic, 20, ItemState::Running), ItemAt(11, kPotion, 5),
          ItemAt(21, kBorrowedSabre, 1, ItemState::Started)});
    g_pMyPlayer->SetInvenItemTime(21, 90);
    // Lets part of the tonic's cooldown pass, so that a cooldown started anew after the sort would
    // differ from the one carried over.
    world.RunFor(2);
    world.Click(bag.GetChildByID("Button_3")->GetRegion().Center());
    EXPECT_THAT(world.TakeRequests(), testing::Contains("7801"));
    // Until the new order has arrived, slot 11 may soon hold something else, so using it is
    // blocked.
    world.Click(Cell(11), Button::Right);
    EXPECT_EQ(Sent(), "");

    // The server counts in whole minutes.
    const float remaining = OwnIconAt(20)->delay.GetRemaining();
    const std::string noOptions(68, '0');
    // The two messages with a count of 0000 empty slots 20 and 21. The next two put one sabre into
    // slot 13 and twenty tonics, 1400, into slot 12. The client has to remember the tonic's
    // cooldown and the sabre's 90 from the emptied slots, as the old icons are gone by the time
    // the items turn up again.
    world.Receive("78 02 BB0B0000 03 00 0000 1400" + noOptions + "00 00 0000");
    world.Receive("78 02 8A130000 05 00 0000 1500" + noOptions + "00 00 0000");
    world.Receive("78 02 8A130000 05 00 0100 0D00" + noOptions + "00 00 0000");
    world.Receive("78 02 BB0B0000 03 00 1400 0C00" + noOptions + "01 01 0900");
    // Just the last of the four messages has 01 behind the options, and with it the refill is
    // over.
    EXPECT_FALSE(g_PendingItems.refill);
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(13)->remainTime, 90);
    EXPECT_EQ(OwnIconAt(12)->item.needCount, 0) << "the bag shows what it holds, not what is needed";
    EXPECT_EQ(OwnIconAt(20), nullptr);
    // The tolerance allows for the little time that passes while the messages are handled.
    EXPECT_NEAR(OwnIconAt(12)->delay.GetRemaining(), remaining, 0.5);

    // The storage has its own sort with messages of its own, 80 02. The period must survive the
    // way from slot 70 to 67 in the same manner.
    second.SetVisible(true);
    Fill({ItemAt(70, kBorrowedSabre, 1, ItemState::Started)});
    g_pMyPlayer->SetInvenItemTime(70, 90);
    world.Click("Button_Sort");
    world.Receive("80 02 8A130000 05 00 0000 4600" + noOptions + "00");
    world.Receive("80 02 8A130000 05 00 0100 4300" + noOptions + "01");
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(67)->remainTime, 90);
}

TEST_F(Inventory, TheFarEdgesOfAGridAreNoCells)
{
    second.SetVisible(true);
    Fill({ItemAt(11, kSword)});
    world.Click(Cell(11));
    // A cell's middle is 16 from its corner, so 22 more gives 38, the first pixel past the cell.
    // Slots 60 and 121 lie in the last rows and 72 in the last column, where no neighbour follows.
    // A click there must not be reckoned as a slot beyond the grid, and the item stays in hand.
    for (const Point edge : {Cell(60) + Point{0, 22}, Cell(121) + Point{0, 22}, Cell(72) + Point{22, 0}})
        world.Click(edge);

    EXPECT_EQ(Sent(), "");
    EXPECT_TRUE(CUIItemWndBase::IsItemPicked());
}

// The first item of a case is the one pressed; the others are its surroundings, such as the sword
// already in hand or a running charm that keeps its twin from starting. A swap by right press has
// 01 after 59 07, where a dropped item has 00.
TEST_F(Inventory, RightPressesWearUseOrAsk)
{
    const struct
    {
        const char* name;
        std::vector<ItemInstance> items;
        const char* question;
        const char* request;
    } cases[] = {
        {"free hand", {ItemAt(11, kSword)}, "", "59 03 E9030000 0B00 0300"},
        {"full hand",
         {ItemAt(11, kSpear), ItemAt(3, kSword)},
         "",
         "59 07 01 EB030000 0B00 0300 E9030000 0300 0B00"},
        {"level too low", {ItemAt(11, kSabre)}, "", ""},
        {"potion", {ItemAt(11, kPotion, 5)}, "", "59 04 B90B0000 0B00 00"},
        {"sealed", {ItemAt(11, kPotion, 5, ItemState::Sealed)}, "", ""},
        {"timed", {ItemAt(11, kCharm, 120)}, "120 ", "59 04 89130000 0B00 00"},
        {"its twin runs", {ItemAt(11, kCharm, 120), ItemAt(12, kCharm, 9, ItemState::Running)}, "", ""},
        {"limited period", {ItemAt(11, kBorrowedSabre)}, " 12 ", "59 21 0B00 8A130000 0300"},
        {"delivery", {ItemAt(327, kPelt)}, "Wolf Pelt", "59 40 A10F0000 4701 0B00"},
    };

    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.name);
        Fill(c.items);
        world.Click(Cell(c.items[0].slot), Button::Right);
        if (*c.question)
        {
            EXPECT_THAT(world.MessageBoxText(), testing::HasSubstr(c.question));
            EXPECT_EQ(Sent(), "");
            world.Click("Button_OK");
        }
        // Holds for refused cases and for answered ones: a refusal raises no box, and a yes leaves
        // none behind.
        EXPECT_EQ(world.MessageBoxText(), "");
        EXPECT_EQ(Sent(), Body(c.request));
    }
}

TEST_F(Inventory, ADoubleClickDoesNotUndoItsFirstPress)
{
    Fill({ItemAt(3, kSword), ItemAt(11, kSpear)});
    world.Click(Cell(11), Button::Right);
    EXPECT_EQ(Sent(), Body("59 07 01 EB030000 0B00 0300 E9030000 0300 0B00"));
    // The answer arrives between the two presses, so slot 11 now holds the sword. Taken as a fresh
    // press, the second one would put the sword on again and undo the change.
    world.Receive("59 07 0A00 01 EB030000 0B00 0300 E9030000 0300 0B00");
    world.ClickAgain(Button::Right);
    EXPECT_EQ(Sent(), "");

    constexpr int32_t kCoupon = 880000;
    // Makes a coupon from the charm's row by changing its id and kind, so the remaining fields
    // keep usable values. A double click on a running one opens its window.
    ItemTableRow coupon = *ItemTable::Find(kCharm);
    coupon.id = kCoupon;
    coupon.kind = item_kind::kCoupon;
    g_pTableMgr->items.Add(kCoupon) = coupon;
    Fill({ItemAt(12, kCoupon, 9, ItemState::Running)});
    world.DoubleClick(*OwnIconAt(12));
    EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUICouponInfo>());
}

TEST_F(Inventory, ARentedWeaponGoesIntoTheHandThatFights)
{
    Fill({ItemAt(3, kSword), ItemAt(11, kBorrowedSabre)});
    // Slot 3 is taken and the second hand is the active one, so the request must end in 0400 and
    // not replace the sword in slot 3.
    g_pMyPlayer->SetActiveWeaponSlot(item_slot::kSecondWeapon);
    world.Click(Cell(11), Button::Right);
    world.Click("Button_OK");
    EXPECT_EQ(Sent(), Body("59 21 0B00 8A130000 0400"));
}

// The fox has grade 4. One bridle requires 5 and is too much for it, the other requires 1 and
// fits.
TEST_F(Inventory, APetGetsOnlyWhatItCanWear)
{
    constexpr int32_t kBridle = 880000;
    constexpr int kPetGear = item_slot::kPetEquipment.first;
    ItemTableRow bridle = *ItemTable::Find(kBorrowedSabre);
    bridle.id = kBridle;
    bridle.equipPos = kPetGear;
    bridle.levelReq = 5;
    g_pTableMgr->items.Add(kBridle) = bridle;
    // The assignment yields the row inside the table, so the two changes below reach the table
    // itself and not a copy.
    ItemTableRow& plain = g_pTableMgr->items.Add(kBridle + 1) = bridle;
    plain.id = kBridle + 1;
    plain.levelReq = 1;
    ItemInstance fox = ItemAt(item_slot::kPet, kFox);
    fox.grade = 4;

    Fill({fox, ItemAt(11, kBridle)});
    world.Click(Cell(11), Button::Right);
    // Saying yes to the question would start the item's limited period, so a bridle that the pet
    // cannot wear must be refused before anything is asked.
    EXPECT_EQ(world.MessageBoxText(), "") << "its time must not begin";

    second.SetVisible(true);
    // Here the unsuitable bridle would come in by the back way: dropping the worn one on it in
    // storage asks for a swap that would put it on the pet.
    Fill({fox, ItemAt(kPetGear, kBridle + 1, 1, ItemState::Started),
          ItemAt(67, kBridle, 1, ItemState::Started)});
    g_pUIHandler->PickUpItem(OwnIconAt(kPetGear));
    world.Click(Cell(67));
    EXPECT_EQ(Sent(), "");
}

TEST_F(Inventory, ThePetThatCarriesThePlayerStaysInItsPlace)
{
    ItemInstance wolf = ItemAt(item_slot::kPet, kSnowWolf);
    wolf.options[0] = 100;
    Fill({wolf, ItemAt(11, kSnowWolf)});
    g_pMyPlayer->RefreshPet();
    // Riding does not begin at once. The assertion below stops the test if it has not begun, since
    // the refusals would then mean nothing.
    world.RunFor(3);
    ASSERT_TRUE(g_pMyPlayer->IsRiding());
    world.TakeRequests();
    CUICharacterInfo& character = *g_pUIHandler->GetUICharacterInfo();
    character.SetVisible(true);
    character.SetPos(0, 0);
    const CJ8UIBase& place = *character.GetChildByID("Area_10");

    // Two ways to take the pet away are tried: dropping another wolf on its place, and a right
    // press that would store it. The cancel between them frees the pointer, so the second is
    // tested by itself.
    world.Click(Cell(11));
    world.Click(place);
    CUIItemWndBase::CancelPickedItem();
    second.SetVisible(true);
    world.Click(place, Button::Right);
    EXPECT_EQ(Sent(), "");
}

TEST_F(Inventory, AnItemSoundsLikeItsKind)
{
    // Keeps the last sound asked for. It is not reset between rounds, but the three expected ids
    // differ, so a round that stays silent would fail as well.
    struct : Messages
    {
        void PlaySound(int32_t id, const Vector3*) override { played = id; }
        int32_t played = 0;
    } sounds;
    for (const auto& [itemId, sound] : {std::pair{kSpear, 9002}, {kPotion, 9011}, {kCharm, 9017}})
    {
        PlayOwnItemSound(itemId);
        EXPECT_EQ(sounds.played, sound) << itemId;
    }
}

// Between question and answer the slot may change. The asked item is kept with the callback and
// compared when the yes comes: another id, option, grade or a new lock stops the request, while a
// pet's first option may have moved on. The count is the smaller of both, so 5 asked and 9 there
// destroys 5, and 5 asked and 2 there destroys 2.
TEST_F(Inventory, AYesIsForTheItemThatWasAskedAbout)
{
    ItemInstance fineSword = ItemAt(11, kSword);
    fineSword.options[0] = 1;
    ItemInstance trainedFox = ItemAt(11, kFox);
    trainedFox.grade = 30;
    ItemInstance hungryFox = ItemAt(11, kFox);
    hungryFox.options[0] = 50;
    const struct
    {
        const char* name;
        ItemInstance asked;
        ItemInstance now;
        const char* request;
    } cases[] = {
        {"still there", ItemAt(11, kPotion, 5), ItemAt(11, kPotion, 5), "59 30 B90B0000 0B00 0500"},
        {"more of it", ItemAt(11, kPotion, 5), ItemAt(11, kPotion, 9), "59 30 B90B0000 0B00 0500"},
        {"less of it", ItemAt(11, kPotion, 5), ItemAt(11, kPotion, 2), "59 30 B90B0000 0B00 0200"},
        {"another item", ItemAt(11, kPotion, 5), ItemAt(11, kPelt, 5), ""},
        {"a better one of its name", ItemAt(11, kSword), fineSword, ""},
        {"a trained pet of its name", ItemAt(11, kFox), trainedFox, ""},
        {"the same pet, which has lived on", ItemAt(11, kFox), hungryFox, "59 30 71170000 0B00 0100"},
        {"locked meanwhile", ItemAt(11, kSword), ItemAt(11, kSword, 1, ItemState::Locked), ""},
        {"gone", ItemAt(11, kSword), ItemAt(12, kSword), ""},
    };
    Messages said;
    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.name);
        Fill({c.asked});
        // The first Fill sets the scene for the question, the second replaces it before the answer
        // is given.
        AskYesNo(Asker::Player, 30013, {}, IfStillThere(c.asked, DestroyItem));
        Fill({c.now});
        // Drops what was said so far, so that the last check counts just what the answer brings.
        said.Take();
        said.TakeAnswer()(BoxAnswer::Ok);
        EXPECT_EQ(Sent(), Body(c.request));
        // Either a request goes out and the player hears nothing, or none goes out and a message
        // says so.
        EXPECT_EQ(said.Take().empty(), *c.request != 0) << "the player is told";
    }
}

// Runs four ways of getting rid of an item against four states of it. Being held back has to count
// twice, once before the question is asked and once more when the yes arrives.
TEST_F(Inventory, WhatIsLockedOrLiesInPartInAWindowIsNeitherSoldNorThrownAway)
{
    PlacedItem part;
    const std::function<void()> ways[] = {
        [this] {
            world.Click(Cell(11));
            bag.ConfirmThrowAway();
        },
        [this] {
            g_pUIHandler->ShowItemShop(true);
            world.Click(Cell(11), Button::Right);
        },
        [this] {
            g_pUIHandler->GetUIWasteBasket()->SetVisible(true);
            world.Click(Cell(11), Button::Right);
            g_pUIHandler->GetUIWasteBasket()->SetVisible(false);
        },
        [this] {
            world.Click(*bag.GetChildByID("Button_5"));
            world.Click(Cell(11));
        },
    };
    // Lays one of the three pelts into a window's area. A part is enough to hold back the whole
    // stack.
    const auto putIn = [&] {
        return part.Put(*bag.GetChildByID("Area_Base_1"), ItemAt(11, kPelt), PlacedItem::Hold::Units);
    };
    for (const auto& way : ways)
        for (const char* state : {"free", "locked", "held", "held before the answer"})
        {
            // A string_view compares the text; comparing the plain pointers would depend on where
            // the literals are stored.
            const std::string_view is = state;
            SCOPED_TRACE(testing::Message() << "way " << &way - ways << ", " << state);
            bag.SetVisible(true);
            Fill({ItemAt(11, kPelt, 3, is == "locked" ? ItemState::Locked : ItemState::Plain)});
            // The right side runs only when the state is held, so this both puts the part in and
            // checks that it went in.
            EXPECT_TRUE(is != "held" || putIn());
            way();
            // An item that is locked or held already must not even raise the question. The last
            // state does raise it, as the part is put in afterwards.
            EXPECT_EQ(world.MessageBoxText() == "", is == "locked" || is == "held");
            EXPECT_TRUE(is != "held before the answer" || putIn());
            g_pMsgBox->Close(BoxAnswer::Ok);
            EXPECT_EQ(world.TakeRequests().empty(), is != "free");
            // Undone before the next round, as the same part is used throughout and would
            // otherwise still hold the pelt.
            part.GiveBack();
            g_pUIHandler->ShowItemShop(false);
        }
}

TEST_F(Inventory, ASortWaitsForTheWindowsThatWorkWithAnItem)
{
    constexpr int32_t kPadlock = 10033;
    CUIHandler& ui = *g_pUIHandler;
    Fill({ItemAt(11, kPadlock), ItemAt(12, kPelt)});
    const ItemInstance item = ItemAt(11, kPadlock);
    // The three windows are given the padlock while closed. That alone must not stop a sort; an
    // open window does.
    ui.GetUILockInven2()->SetPadlock(item);
    ui.GetUIMoveCash()->SetItem(item);
    ui.GetUIBoom()->SetFirework(item);
    // The null entry is the counter-check: with none of the windows open, the same press does send
    // the sort.
    for (CJ8UIBase* window :
         std::initializer_list<CJ8UIBase*>{ui.GetUILockInven2(), ui.GetUIMoveCash(), ui.GetUIBoom(), nullptr})
    {
        if (window)
            window->SetVisible(true);
        world.TakeRequests();
        // Sent to the bag directly, so it makes no difference whether an open window covers the
        // button.
        bag.ReceiveMessage(bag.GetChildByID("Button_3"), UIMessage::Click);
        EXPECT_EQ(world.TakeRequests("7801").empty(), window != nullptr);
        if (window)
            window->SetVisible(false);
    }

    // One that comes unasked leaves no window with another item of the same name.
    ui.GetUILockInven2()->SetPadlock(item);
    // Nobody has asked for this sort. It puts an item with the padlock's id, 10033, into the same
    // slot but with its first option byte set, so it is a different item, and the lock window may
    // not go on with it.
    world.Receive("78 02 31270000 00 00 0100 0B00 01" + std::string(66, '0') + "00 00 0000");
    CJ8UIBase& lock = *ui.GetUILockInven2();
    lock.SetVisible(true);
    lock.ReceiveMessage(lock.GetChildByID("Button_OK"), UIMessage::Click);
    EXPECT_FALSE(lock.IsVisible());
}

// A stack holds at most 999. Ten more would make 1000 in slot 67 but exactly 999 in slot 69, so
// the pelts skip the first stack. The sword takes the first empty slot, 68. On the way back the
// 990 do not fit on the ten in slot 11, so they go to 13.
TEST_F(Inventory, ARightPressStoresOnTheFirstStackWithRoom)
{
    second.SetVisible(true);
    Fill({ItemAt(11, kPelt, 10), ItemAt(12, kSword), ItemAt(67, kPelt, 990), ItemAt(69, kPelt, 989)});

    world.Click(Cell(11), Button::Right);
    EXPECT_EQ(Sent(), Body("59 06 0B00 4500"));
    world.Click(Cell(12), Button::Right);
    EXPECT_EQ(Sent(), Body("59 03 E9030000 0C00 4400"));
    world.Click(Cell(67), Button::Right);
    EXPECT_EQ(Sent(), Body("59 03 A10F0000 4300 0D00"));
}

// No answer has come when the spear is stored, so slot 68 still looks empty. It has to count as
// taken by the sword on its way, which sends the spear to 69. The repeated press on the sword must
// not store it twice.
TEST_F(Inventory, QuickRightPressesStoreOneItemBehindTheOther)
{
    second.SetVisible(true);
    Fill({ItemAt(11, kSword), ItemAt(12, kSpear), ItemAt(67, kPelt)});
    world.Click(Cell(11), Button::Right);
    world.ClickAgain(Button::Right);
    world.Click(Cell(12), Button::Right);
    EXPECT_EQ(Sent(), Body("59 03 E9030000 0B00 4400 59 03 EB030000 0C00 4500"));
}

TEST_F(Inventory, WhatIsOnThePointerStaysTheSameItemWhereverItIsMoved)
{
    second.SetVisible(true);
    Fill({ItemAt(67, kSword), ItemAt(68, kSpear), ItemAt(11, kPelt)});
    Drag(67, Cell(68));
    // Picks the sword up again before the swap is answered, which sends nothing further.
    world.Click(Cell(67));
    EXPECT_EQ(Sent(), Body("59 07 00 E9030000 4300 4400 EB030000 4400 4300"));
    world.Receive("59 07 0A00 00 E9030000 4300 4400 EB030000 4400 4300");
    // The answer has moved the sword to 68 while it was in hand. The pointer has to follow it, so
    // the dimmed icon is there now and the next drop starts from 4400, not from 4300.
    EXPECT_TRUE(OwnIconAt(68)->IsDisabled());
    world.Click(Cell(80));
    EXPECT_EQ(Sent(), Body("59 03 E9030000 4400 5000"));

    // A sort puts other items into the slots.
    second.SetVisible(false);
    world.Click("Button_3");
    world.Click(Cell(11));
    EXPECT_FALSE(CUIItemWndBase::IsItemPicked());
}

// The same request begins and ends a timed item. The second question is raised while the charm is
// still idle, and by the time of the yes it runs, so sending the request then would end it.
TEST_F(Inventory, AYesToBeginDoesNotEndWhatHasBegunMeanwhile)
{
    Fill({ItemAt(11, kCharm, 120)});
    world.Click(Cell(11), Button::Right);
    world.Click("Button_OK");
    EXPECT_EQ(Sent(), Body("59 04 89130000 0B00 00"));
    world.Click(Cell(11), Button::Right);
    world.Receive("59 04 0A00 89130000 0B00 7800");
    g_pMyPlayer->SetInvenItemState(11, ItemState::Running);
    world.Click("Button_OK");
    EXPECT_EQ(Sent(), "");
}

TEST_F(Inventory, ARentedItemThatIsDraggedOnAsksToo)
{
    auto& character = *g_pUIHandler->GetUICharacterInfo();
    character.SetVisible(true);
    // Slot 3 holds a sword, so that drop is a swap, 59 22; slot 4 is empty and takes the sabre
    // alone, 59 21. Both have to wait for the yes.
    for (const auto& [area, request] : {std::pair("Area_3", "59 22 01 8A130000 0B00 0300 E9030000 0300 0B00"),
                                        std::pair("Area_4", "59 21 0B00 8A130000 0400")})
    {
        Fill({ItemAt(11, kBorrowedSabre), ItemAt(item_slot::kWeapon, kSword)});
        Drag(11, character.GetChildByID(area)->GetRegion().Center());
        EXPECT_EQ(Sent(), "");
        world.Click("Button_OK");
        EXPECT_EQ(Sent(), Body(request)) << area;
    }
}

TEST_F(Inventory, ARequestThatStaysHomeBlocksNothing)
{
    Fill({ItemAt(11, kSword), ItemAt(12, kPelt)});
    // While this is set the request is not sent. It must not be noted as pending either, or the
    // drag to slot 21 would be blocked by an answer that never comes.
    g_EntryWait.awaitsAnswer = true;
    Drag(11, Cell(20));
    g_EntryWait.awaitsAnswer = false;
    Drag(11, Cell(21));
    EXPECT_EQ(Sent(), Body("59 03 E9030000 0B00 1500"));

    // The move to 21 has really gone out and is unanswered, so a further one is refused, and the
    // pelt cannot be picked up.
    EXPECT_FALSE(RequestMove(ItemAt(12, kPelt).Towards(22)));
    world.Click(Cell(12));
    EXPECT_FALSE(CUIItemWndBase::IsItemPicked());
}

TEST_F(Inventory, TheQuickStripReleasesTheItemThatTheServerNames)
{
    constexpr int kInStrip = 327;
    ItemInstance potion = ItemAt(kInStrip, kPotion, 3);
    potion.state = ItemState::QuickLocked;
    Fill({potion});
    // Names slot 327 but a sword's id, while a potion lies there. The lock may open only when id
    // and slot both fit, as they do in the second message.
    world.Receive("59 40 0A00 E9030000 4701");
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(kInStrip)->state, ItemState::QuickLocked);
    world.Receive("59 40 0A00 B90B0000 4701");
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(kInStrip)->state, ItemState::Plain);
}

TEST_F(Inventory, ALaterRequestChangesNeitherAQuestionNorAReply)
{
    Fill({ItemAt(item_slot::kWeapon, kSword), ItemAt(11, kSpear), ItemAt(12, kPotion, 5)});
    world.Receive("59 20 0A00 0B00");
    ASSERT_NE(world.MessageBoxText(), "");
    // Between the question about slot 11 and its answer, a reply about the potion comes in. The
    // yes must still send slot 11.
    world.Receive("59 04 0A00 B90B0000 0C00 0400");
    world.RunFor(1);
    world.Click("Button_OK");
    EXPECT_EQ(Sent(), Body("59 16 0B00"));

    const auto& character = *g_pUIHandler->GetUICharacterInfo();
    const std::string spear = ToHex(ByteWriter().I32(kSpear).Data());
    // Whether the character window opens must follow from the slots in the reply, not from the
    // latest request. Here the last request concerns the bag alone, but the reply puts the spear
    // into slot 3, so the window opens.
    RequestMove(ItemAt(12, kPotion).Towards(20));
    world.Receive("59 22 0A00 3C000000 01" + spear + "0B00 0300 E9030000 0300 0B00");
    EXPECT_TRUE(character.IsVisible());

    g_pUIHandler->SetInfo(InfoButton::Character, false);
    // The other way round: the latest request is for a worn slot, while the reply swaps slots 11
    // and 12 within the bag. The window stays closed.
    RequestMove(ItemAt(11, kSword).Towards(item_slot::kWeapon));
    world.Receive("59 22 0A00 3C000000 00 B90B0000 0C00 0B00 E9030000 0B00 0C00");
    EXPECT_FALSE(character.IsVisible());
}

// The state Filled means a full bottle only on a bottle. The sword carries it too and must pass
// without that message.
TEST_F(Inventory, OnlyABottleIsRefusedAsOne)
{
    constexpr int32_t kBottle = 12001;
    Fill({ItemAt(11, kSword, 1, ItemState::Filled), ItemAt(12, kBottle, 1, ItemState::Filled)});
    Messages messages;
    world.KeyDown(platform::Key::LeftShift);
    world.Click(Cell(11), Button::Right);
    EXPECT_THAT(messages.Take(), testing::IsEmpty());
    world.Click(Cell(12), Button::Right);
    EXPECT_THAT(messages.Take(), testing::ElementsAre("This bottle takes no more."));
    // Clears the socket window away, so that the check during the hunt does not find one from
    // before.
    g_pUIHandler->HideExisting<CUIItemSocket>();
    g_AutoHunt.running = true;
    for (const int slot : {11, 12})
        world.Click(Cell(slot), Button::Right);
    EXPECT_EQ(messages.Take().size(), 2u) << "a hunt goes on";
    // The extra brackets are needed: the preprocessor would otherwise split the macro's argument
    // at the comma in the template list.
    EXPECT_FALSE((g_pUIHandler->IsAnyVisible<CUIBottle, CUIItemSocket>()));
    world.KeyUp(platform::Key::LeftShift);
}

TEST_F(Inventory, ARefusedKeyToTheSecondInventoryCanBeUsedAgain)
{
    Fill({ItemAt(11, kKey)});
    // Presses the key and tells whether a request left. An attempt that works leaves a request
    // pending, so the next one fails until a reply comes.
    const auto works = [&] {
        world.Click(Cell(11), Button::Right);
        return !Sent().empty();
    };
    EXPECT_TRUE(works());
    EXPECT_FALSE(works());
    world.Receive("59 04 D107");
    EXPECT_TRUE(works());
    // The last attempt worked and is pending. Resetting it makes the open second inventory the one
    // reason left for the refusal below.
    g_PendingItems = {};
    second.SetVisible(true);
    EXPECT_FALSE(works());
}

TEST_F(Inventory, AComparisonFollowsThePointerAndAPinnedTooltipStaysOnTheScreen)
{
    Fill({ItemAt(3, kSword), ItemAt(60, kSpear), ItemAt(66, kSpear)});
    const CJ8UITooltip& tooltip = *g_pUIHandler->GetJ8UITooltip();
    world.MoveMouse(Cell(66));
    ASSERT_TRUE(tooltip.IsVisible());
    // The comparison with the worn sword stands to the left of the item's own tooltip and may not
    // overlap it.
    EXPECT_LE(tooltip.GetRegion().right, g_pUITooltip->GetRegion().left);
    const Point home = bag.GetPos();
    bag.SetPos(Point{});
    world.MoveMouse(Cell(60));
    // A changed time has the tooltip filled anew while the pointer rests. The comparison must be
    // placed again to match, so the two edges still meet.
    g_pMyPlayer->SetInvenItemTime(60, 5);
    world.Frames(1);
    EXPECT_EQ(tooltip.GetRegion().right, g_pUITooltip->GetRegion().left) << "filled anew";
    bag.SetPos(home);
    world.MoveMouse(Cell(11));
    EXPECT_FALSE(tooltip.IsVisible());

    // Neither stays when another window opens over the item.
    world.MoveMouse(Cell(66));
    CJ8UIBase& other = *g_pUIHandler->GetUISingong();
    other.SetPos(Cell(66) - Point{10, 10});
    other.SetVisible(true);
    world.Frames(2);
    EXPECT_FALSE(tooltip.IsVisible() || g_pUITooltip->IsVisible());
    other.SetVisible(false);

    constexpr int32_t kPetGear = 6101;
    // Gear for a pet, with no pet there. Pinning still works, but the view for trying on stays
    // closed, and the line about not being able to belongs to a pinned tooltip alone.
    Fill({ItemAt(66, kPetGear)});
    ASSERT_TRUE(OwnIconAt(66)->PinTooltip());
    EXPECT_FALSE(g_pUIHandler->GetUIChr_View()->IsVisible()) << "there is no pet to show it on";
    const std::string cannotTryOn = "red You cannot try this on";
    EXPECT_THAT(TooltipLines(*OwnIconAt(66)), testing::Not(testing::Contains(cannotTryOn))) << "not pinned";

    Fill({ItemAt(66, kSpear)});
    // A click with shift pins the tooltip, which then stays when the pointer leaves. Slot 66 is
    // the last cell of the tab, a corner from which a tooltip can easily run off the screen.
    world.KeyDown(platform::Key::LeftShift);
    world.Click(Cell(66));
    world.KeyUp(platform::Key::LeftShift);
    world.MoveMouse(Cell(11));
    ASSERT_TRUE(tooltip.IsPinned());
    EXPECT_LE(tooltip.GetRegion().right, g_UIScreen.size.width);
    EXPECT_LE(tooltip.GetRegion().bottom, g_UIScreen.size.height);

    g_pUIHandler->CloseOpenWindows();
    EXPECT_FALSE(tooltip.IsVisible());
}

TEST_F(Inventory, AnItemThatIsGoneIsNotOfferedForThrowingAway)
{
    Fill({ItemAt(11, kPelt), ItemAt(12, kPelt)});
    world.Click(Cell(11));
    // The server takes the item while it is in hand. The question must then not come up for a slot
    // that is empty.
    g_pMyPlayer->DeleteInvenItem(11);
    bag.ConfirmThrowAway();
    EXPECT_EQ(world.MessageBoxText(), "");

    world.Click(Cell(12));
    bag.ConfirmThrowAway();
    EXPECT_THAT(world.MessageBoxText(), testing::HasSubstr("Wolf Pelt"));

    Fill({ItemAt(3, kSword)});
    bag.SetVisible(false);
    g_pUIHandler->PickUpItem(OwnIconAt(3));
    bag.ConfirmThrowAway();
    EXPECT_THAT(world.MessageBoxText(), testing::HasSubstr("Iron Sword")) << "worn, so the bag may be closed";
}

// If the mode outlived the bag, the first click after opening it again would be taken as a choice
// of what to destroy.
TEST_F(Inventory, AClosedBagTakesNoClickForDestroying)
{
    world.Click(*bag.GetChildByID("Button_5"));
    EXPECT_TRUE(bag.IsInDestroyMode());
    bag.SetVisible(false);
    EXPECT_FALSE(bag.IsInDestroyMode());
}

TEST_F(Inventory, TheReplyToAGameOfDiceFreesTheBag)
{
    constexpr int32_t kDice = 14043;
    Fill({ItemAt(11, kDice)});
    world.Click(Cell(11), Button::Right);
    world.Click("Button_OK");
    // The yes has sent a request, so the bag is blocked. The reply names no item or slot, yet it
    // has to clear the pending state.
    EXPECT_TRUE(g_PendingItems.Any());
    world.Receive("59 15 0A00");
    EXPECT_FALSE(g_PendingItems.Any());
}

// Sorting, the cube and destroying are pressed with the sword in hand. None of them may complain,
// as the item counts as being on the pointer and not as lying in some window.
TEST_F(Inventory, TheItemOnThePointerIsInNoOtherWindow)
{
    Messages messages;
    for (const char* button : {"Button_3", "Button_4", "Button_5"})  // sort, cube, destroy
    {
        Fill({ItemAt(11, kSword), ItemAt(12, kPotion)});
        world.Click(Cell(11));
        ASSERT_TRUE(CUIItemWndBase::IsItemPicked());
        world.Click(*bag.GetChildByID(button));
        EXPECT_THAT(messages.Take(), testing::IsEmpty()) << button;
        CUIItemWndBase::CancelPickedItem();
    }
}

TEST_F(Inventory, NoOrderOfEventsLosesAnItemOrLeavesOneDimmed)
{
    const std::array slots{11, 12, 13, 14, 67, 68, 69, 327};
    const std::array ids{kSword, kPotion, kPelt};
    // The fixed seed makes a failure repeatable: the engine yields the same numbers everywhere.
    // The choices use the remainder because the standard distributions may differ between
    // libraries.
    std::mt19937 random(20240611);
    const auto any = [&](const auto& choices) { return choices[random() % choices.size()]; };
    // The model: which item the server has in which slot. No replies are fed in, so moves that the
    // clicks ask for never happen, and only cases 4 to 6 change it.
    std::map<int, int32_t> onServer;
    second.SetVisible(true);

    int picks = 0;
    for (int step = 0; step < 500; ++step)
    {
        const CUIItemIcon* source = CUIItemWndBase::s_pPickSource;
        const int slot = any(slots);
        switch (random() % 12)
        {
        case 0: g_pUIHandler->CloseOpenWindows(); break;
        case 1: bag.SetVisible(random() % 4 != 0); break;
        case 2: second.SetVisible(random() % 4 != 0); break;
        case 3: g_pUIHandler->PickUpItem(OwnIconAt(slot)); break;
        case 4:
            // Takes away the very item in hand, the hardest moment for it to vanish. With nothing
            // in hand nothing happens.
            if (source && onServer.erase(source->item.slot))
                g_pMyPlayer->DeleteInvenItem(source->item.slot);
            break;
        case 5:
        case 6:
            // Leaves a slot that is taken as it is, so the same item is then added there once
            // more, as a server does when it repeats itself.
            onServer.emplace(slot, any(ids));
            g_pMyPlayer->AddInvenItem(ItemAt(slot, onServer[slot]));
            g_PendingItems = {};
            break;
        default:
            // Clicks only where the slot's window is open, as the spot would otherwise belong to
            // something else.
            if (item_slot::kSecondInventory.Holds(slot) ? second.IsVisible() : bag.IsVisible())
                world.Click(Cell(slot));
        }

        picks += CUIItemWndBase::IsItemPicked();
        for (const int checked : slots)
        {
            const CUIItemIcon* icon = OwnIconAt(checked);
            // Asks contains first, because reading a missing key with brackets would add it to the
            // model.
            ASSERT_EQ(icon ? icon->item.itemId : 0, onServer.contains(checked) ? onServer[checked] : 0)
                << step;
            // An icon is dimmed exactly when it is the source of the item in hand, which catches
            // both a dimmed icon left behind and a picked one that is not dimmed.
            ASSERT_EQ(icon && icon->IsDisabled(), icon && icon == CUIItemWndBase::s_pPickSource) << step;
        }
    }
    // Guards against an empty success: if hardly anything were ever picked up, the checks above
    // would pass without testing much.
    EXPECT_GT(picks, 50);
}
}  // namespace
