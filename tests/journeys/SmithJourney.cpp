/*
 * Has the smith upgrade a sword until it breaks, set a stone and take it out, and melt armour
 * down. GiveItem fills fixed bag slots, Receive plays the server's packet that opens a window,
 * PutIn lays items into it and Work presses its button and waits for the result. The steps run in
 * order on one client, since each uses what the one before left open or unspent.
 */
#include "sandbox/server/Script.h"
#include "tests/support/PlayingClient.h"
#include "tests/support/TestItems.h"
#include "windows/crafting/UIItemMakingInv.h"
#include "windows/crafting/UIItemUpgrade.h"
#include "windows/crafting/UIItemUpgradeInv.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using namespace sample_item;

namespace
{
using platform::MouseButton;

constexpr int32_t kPrism = 12;
constexpr int32_t kTongs = 11011;
constexpr int32_t kOre = 4003;

constexpr int kSwordSlot = 20;
constexpr int kRubySlot = 21;
constexpr int kPrismSlot = 22;
constexpr int kTongsSlot = 23;
constexpr int kJerkinSlot = 24;
constexpr int kOreSlot = 25;

// What the smith's answers to a greeting open.
constexpr const char* kOpenUpgrade = "57 08 01";
constexpr const char* kOpenMelting = "57 16 01";
constexpr const char* kOpenTakingOut = "57 17 01";

void PutIn(PlayingClient& client, std::initializer_list<int> slots)
{
    for (const int slot : slots)
        client.Click(*OwnIconAt(slot), MouseButton::Right);
}

// The button is sought inside the given window because its id is not unique. The three seconds let
// the work run to its end and the result arrive.
void Work(PlayingClient& client, CJ8UIBase* window)
{
    client.Click(*TestClient::Find("Button_OK", window));
    client.RunFor(3);
}

// Returns the first slot of the first tab that holds the item, or kNone. With several stacks the
// one found earliest wins, which Melt relies on.
int FindInBag(int32_t itemId)
{
    for (const int slot : item_slot::kFirstTab)
        if (const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot); item && item->itemId == itemId)
            return slot;
    return item_slot::kNone;
}

void UpgradeUntilItFails(PlayingClient& client)
{
    client.GiveItem(kSwordSlot, {kSword});
    client.GiveItem(kRubySlot, {kRuby, 5});
    client.Receive(kOpenUpgrade);
    CUIItemUpgrade* window = g_pUIHandler->GetUIItemUpgrade();
    PutIn(client, {kSwordSlot});
    // The sword stays in the window between attempts, so only a ruby is added each time. It
    // survives the first two and is gone after the third, which leaves 2 of the 5 rubies.
    for (const int left : {4, 3, 2})
    {
        ASSERT_TRUE(g_pMyPlayer->GetInvenItem(kSwordSlot));
        PutIn(client, {kRubySlot});
        Work(client, window);
        EXPECT_EQ(g_pMyPlayer->GetInvenItem(kRubySlot)->count, left);
    }
    EXPECT_FALSE(g_pMyPlayer->GetInvenItem(kSwordSlot));
}

void SetAStoneAndTakeItOut(PlayingClient& client)
{
    client.GiveItem(kSwordSlot, {kSword});
    client.GiveItem(kPrismSlot, {kPrism});
    // The upgrade window is still open from the step before, and the broken sword has left its
    // slot free for a new one.
    PutIn(client, {kSwordSlot, kPrismSlot});
    Work(client, g_pUIHandler->GetUIItemUpgrade());
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(kSwordSlot)->options[0], kPrism);
    EXPECT_FALSE(g_pMyPlayer->GetInvenItem(kPrismSlot));
    g_pUIHandler->GetUIItemUpgrade()->SetVisible(false);

    // Melt puts in this same slot without a new gift, so the two tongs have to last for both
    // steps.
    client.GiveItem(kTongsSlot, {kTongs, 2});
    client.Receive(kOpenTakingOut);
    CUIItemUpgradeInv* window = g_pUIHandler->GetUIItemUpgradeInv();
    PutIn(client, {kSwordSlot, kTongsSlot});
    Work(client, window);
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(kSwordSlot)->options[0], 0);

    const int stone = FindInBag(kPrism);
    ASSERT_NE(stone, item_slot::kNone);
    // The stone already belongs to the bag, but its icon stays hidden while the stone lies in the
    // window. The right click on the window's cell takes it out and shows the icon.
    EXPECT_FALSE(OwnIconAt(stone)->IsVisible());
    client.Click("Area_Inven_2", MouseButton::Right);
    EXPECT_TRUE(OwnIconAt(stone)->IsVisible());
    window->SetVisible(false);
}

void Melt(PlayingClient& client)
{
    client.GiveItem(kJerkinSlot, {kJerkin});
    client.GiveItem(kOreSlot, {kOre, 5});
    client.Receive(kOpenMelting);
    PutIn(client, {kJerkinSlot, kTongsSlot});
    Work(client, g_pUIHandler->GetUIItemMakingInv());
    EXPECT_FALSE(g_pMyPlayer->GetInvenItem(kJerkinSlot));
    // The yield lies in the window, not on the ore that was there.
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(kOreSlot)->count, 5);
    const int yield = FindInBag(kOre);
    // Proves that the search found the new ore and not the five in slot 25, which it would reach
    // later.
    ASSERT_LT(yield, kOreSlot);
    EXPECT_FALSE(OwnIconAt(yield)->IsVisible());
    g_pUIHandler->GetUIItemMakingInv()->SetVisible(false);
}

void TakePicture()
{
    PlayingClient client(TestClient::Screen::Real);
    client.GiveItem(kSwordSlot, {kSword});
    client.GiveItem(kRubySlot, {kRuby, 5});
    client.Receive(kOpenUpgrade);
    // The ruby slot is clicked twice to lay in two rubies.
    PutIn(client, {kSwordSlot, kRubySlot, kRubySlot});
    client.Click(*TestClient::Find("Button_OK", g_pUIHandler->GetUIItemUpgrade()));
    // Work would wait until everything is over; the picture is wanted while the upgrade is under
    // way.
    client.RunFor(0.8);
    client.Shot("upgrade");
}

TEST(Journey, CraftingAtTheSmith)
{
    TakePicture();

    PlayingClient client;
    // Without this check, a fatal failure would end only its own step, and the next would run on a
    // bag in the wrong state.
    for (const auto step : {UpgradeUntilItFails, SetAStoneAndTakeItOut, Melt})
        ASSERT_NO_FATAL_FAILURE(step(client));
    for (const int slot : item_slot::kFirstTab)
        EXPECT_EQ(g_pMyPlayer->GetInvenItem(slot) != nullptr, client.OnServer().items.contains(slot)) << slot;
    EXPECT_FALSE(client.Log().Contains("Load Fail"));
}
}  // namespace
