/*
 * Tests how a window borrows items from the bag. PlacingWindow overrides the choice of a cell, the
 * way an item is put there and the busy state of ItemPlacingWnd; its cells are PlacedItem objects
 * that hold a copy icon while the icon in the bag is dimmed, reduced or hidden. The first test
 * drives a long random series of events and checks the balance after the steps, the others follow
 * single cases by mouse and by call.
 */
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIManager.h"
#include "windows/items/ItemPlacingWnd.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/OpenWithBag.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

#include <random>

using namespace sample_item;
using Hold = PlacedItem::Hold;

namespace
{
// Takes swords whole into its first cell and potions one by one into the others.
class PlacingWindow : public ItemPlacingWnd
{
public:
    static constexpr int kCellCount = 5;

    PlacingWindow() : ItemPlacingWnd(kCellCount)
    {
        Init(g_pJ8UIManager);
        SetRegion({0, 0, 300, 60});
        for (int i = 0; i < kCellCount; ++i)
        {
            areas.push_back(&CreateChild<CJ8UIIcon>());
            areas.back()->SetRegion(Rect::At({10 + i * 50, 10}, {34, 34}));
        }
    }

    using ItemPlacingWnd::Cell;

    Point Middle(int cell) const { return areas[static_cast<size_t>(cell)]->GetRegion().Center(); }

    std::vector<CJ8UIBase*> areas;
    bool busy = false;

protected:
    // A null area means any cell that fits. Swords look at cell 0 alone, other items at cells 1 to
    // 4, and -1 says that no free cell matches.
    int FindCell(const CUIItemIcon& icon, const CJ8UIBase* area) override
    {
        const bool isSword = icon.item.itemId == kSword;
        for (int i = isSword ? 0 : 1; i < (isSword ? 1 : kCellCount); ++i)
            if (!Cell(i).Icon() && (!area || area == areas[static_cast<size_t>(i)]))
                return i;
        return -1;
    }
    bool Put(const CUIItemIcon& icon, int cell) override
    {
        return Cell(cell).Put(*areas[static_cast<size_t>(cell)], icon.item,
                              cell == 0 ? Hold::Whole : Hold::Units);
    }
    bool IsBusy() const override { return busy; }
};

class PlacedItems : public testing::Test
{
protected:
    using Button = TestClient::MouseButton;
    static constexpr int kFirst = 11;

    PlacedItems()
    {
        bag.SetVisible(true);
        window.SetVisible(true);
    }

    TestWorld world;
    CUIChrInventory_New& bag = *g_pUIHandler->GetInventory();
    PlacingWindow window;
};
}  // namespace

TEST_F(PlacedItems, InAnyOrderOfEventsNoUnitIsLostDoubledOrLeftDim)
{
    constexpr int kSlots = 3;
    // The fixed seed repeats the same series, so the step named in the trace can be reached again.
    std::minstd_rand random(7);
    const auto oneOf = [&random](int count) {
        return static_cast<int>(random() % static_cast<unsigned>(count));
    };

    // What the player should own by now. It is adjusted before the call that changes things,
    // because that call may destroy the item or icon from which the number is read.
    int owned = 0;
    for (int step = 0; step < 4000; ++step)
    {
        const int slot = kFirst + oneOf(kSlots);
        const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot);
        CUIItemIcon* icon = OwnIconAt(slot);
        PlacedItem& cell = window.Cell(oneOf(PlacingWindow::kCellCount));
        const int event = oneOf(9);
        SCOPED_TRACE(testing::Message() << "step " << step << ", event " << event << ", slot " << slot);
        if (event < 3 && !window.IsVisible())
            continue;
        if (event < 2 && icon)
            window.TakeItem(*icon);
        else if (event == 2)
        {
            g_pUIHandler->PickUpItem(icon);
            window.ReceiveMessage(window.areas[2], UIMessage::IconLeftPress);
            // A sword does not fit cell 2 and is left on the pointer, which has to be empty again
            // for the next step.
            CUIItemWndBase::CancelPickedItem();
        }
        else if (event == 3)
            cell.GiveBack();
        else if (event == 4)
        {
            owned -= cell.Icon() ? cell.Icon()->item.count : 0;
            cell.Consume();
        }
        else if (event == 5)
            window.SetVisible(!window.IsVisible());
        else if (event == 6)
        {
            owned -= item ? item->count : 0;
            g_pMyPlayer->DeleteInvenItem(slot);
        }
        else if (event == 7)
        {
            const int32_t id = item ? item->itemId : oneOf(2) == 0 ? kSword : kPotion;
            const int count = id == kSword ? 1 : 1 + oneOf(6);
            owned += count - (item ? item->count : 0);
            g_pMyPlayer->UpdateInvenItem(ItemAt(slot, id, count));
        }
        else if (const ItemInstance* first = g_pMyPlayer->GetInvenItem(kFirst);
                 first && item && slot != kFirst)
            g_pMyPlayer->SwapInvenItems(ItemSwap::Of(ItemSwap::Kind::Drag, *first, *item));

        std::array<int, kSlots> held{};
        for (int i = 0; i < PlacingWindow::kCellCount; ++i)
            if (const CUIItemIcon* copy = window.Cell(i).Icon())
                held.at(static_cast<size_t>(copy->item.slot - kFirst)) += copy->item.count;

        int shown = 0;
        for (int i = 0; i < kSlots; ++i)
        {
            const int inCells = held.at(static_cast<size_t>(i));
            const CUIItemIcon* inBag = OwnIconAt(kFirst + i);
            const bool isWhole = inBag && inBag->item.itemId == kSword;
            // A stack is split: with 2 of 5 potions in cells the bag icon shows 3, and the sum is
            // 5 again. A sword is held whole and its bag icon keeps its count, so adding the copy
            // would count it twice.
            shown += (inBag ? inBag->item.count : 0) + (isWhole ? 0 : inCells);
            // When an item has left the bag, no cell may go on holding a copy of it.
            ASSERT_TRUE(inBag || inCells == 0);
            // A whole item is dim while a cell holds it, a stack when its last unit has been
            // placed.
            ASSERT_TRUE(!inBag || inBag->IsDisabled() == (isWhole ? inCells > 0 : inBag->item.count == 0));
        }
        ASSERT_EQ(shown, owned);
        // A window that is hidden must have given everything back.
        ASSERT_TRUE(window.IsVisible() || held == (std::array<int, kSlots>{}));
    }
}

TEST_F(PlacedItems, AreDroppedIntoACellAndTakenOutByARightPress)
{
    g_pMyPlayer->AddInvenItem(ItemAt(kFirst, kPotion, 3));
    g_pUIHandler->PickUpItem(OwnIconAt(kFirst));
    world.Click(window.Middle(2));
    ASSERT_TRUE(window.Cell(2).Icon());
    EXPECT_FALSE(CUIItemWndBase::IsItemPicked());
    // The drop takes one unit of three. A right press returns it, but not while the window is
    // busy.
    EXPECT_EQ(OwnIconAt(kFirst)->item.count, 2);

    window.busy = true;
    world.Click(window.Middle(2), Button::Right);
    EXPECT_TRUE(window.Cell(2).Icon());
    window.busy = false;
    world.Click(window.Middle(2), Button::Right);
    EXPECT_FALSE(window.Cell(2).Icon());
    EXPECT_EQ(OwnIconAt(kFirst)->item.count, 3);
}

TEST_F(PlacedItems, LieInAWindowThatOpensBesideTheBag)
{
    // Bag and window are closed first, so OpenWithBag has to open both.
    g_pUIHandler->SetInfo(InfoButton::Inventory, false);
    window.SetVisible(false);
    OpenWithBag(window);
    EXPECT_TRUE(bag.IsVisible() && window.IsVisible());
    EXPECT_LE(window.GetRegion().right, bag.GetRegion().left);
}

TEST_F(PlacedItems, AResultIsNotSeenInTheBagUntilItIsTakenOut)
{
    g_pMyPlayer->AddInvenItem(ItemAt(kFirst, kPotion));
    ASSERT_TRUE(window.Cell(1).Put(*window.areas[1], ItemAt(kFirst, kPotion), Hold::Hidden));
    // Refreshing the bag must not bring back an icon that a cell still hides; closing the window
    // does.
    bag.RefreshSlots();
    EXPECT_FALSE(OwnIconAt(kFirst)->IsVisible());
    window.SetVisible(false);
    EXPECT_TRUE(OwnIconAt(kFirst)->IsVisible());
}

TEST_F(PlacedItems, ACellFollowsTheStackUnlessItShowsACountOfItsOwn)
{
    g_pMyPlayer->AddInvenItem(ItemAt(kFirst, kPotion, 5));
    PlacedItem& cell = window.Cell(0);
    // With 0 the cell has no count of its own and follows the stack to 6; with ShowCount(1) it
    // stays at 1 through the same update.
    for (const int ownCount : {0, 1})
    {
        ASSERT_TRUE(cell.Put(*window.areas[0], *g_pMyPlayer->GetInvenItem(kFirst), Hold::Whole));
        if (ownCount != 0)
            cell.ShowCount(ownCount);
        g_pMyPlayer->UpdateInvenItem(ItemAt(kFirst, kPotion, 6));
        EXPECT_EQ(cell.Item()->count, ownCount != 0 ? ownCount : 6);
        cell.GiveBack();
    }
}
