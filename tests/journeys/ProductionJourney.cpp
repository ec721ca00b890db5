/*
 * Cooks food and changes the player's name through the crafting windows. A test puts the materials
 * into the bag with GiveItem, opens the window by a message from the server or by using the item,
 * and then clicks through it. The outcome is read from the bag and the player's name, so the
 * server's answers have to arrive first, which the waits allow for.
 */
#include "sandbox/server/Script.h"
#include "tests/support/PlayingClient.h"
#include "tests/support/TestItems.h"
#include "ui/J8UIEdit.h"
#include "windows/crafting/UIItemChangeName.h"
#include "windows/crafting/UIItemFood.h"
#include "windows/crafting/UIItemProduction.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

namespace
{
using platform::MouseButton;

constexpr int32_t kHerb = 4002;
constexpr int32_t kOre = 4003;
constexpr int32_t kNameScroll = 11061;
constexpr int32_t kHerbSoup = 11092;

constexpr int kMaterialSlot = 20;
constexpr int kScrollSlot = 22;

// What the villagers' answers to a greeting open.
constexpr const char* kOpenForge = "57 3B 01";
constexpr const char* kOpenKitchen = "57 3D";

// Adds up all stacks of the item in the first tab, as one kind may lie in several slots.
int CountInBag(int32_t itemId)
{
    int count = 0;
    for (const int slot : item_slot::kFirstTab)
        if (const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot); item && item->itemId == itemId)
            count += item->count;
    return count;
}

// With more herbs than that takes, in two stacks.
void CookFive(PlayingClient& client)
{
    // There are 4 + 9 = 13 herbs, and 3 are left after five soups, so each takes 2. The 10 needed
    // are more than either stack holds, so both must be drawn on.
    client.GiveItem(kMaterialSlot, {kHerb, 4});
    client.GiveItem(kMaterialSlot + 1, {kHerb, 9});
    client.Receive(kOpenKitchen);
    const CJ8UIBase* window = g_pUIHandler->GetUIItemFood();
    client.Click(*TestClient::Find("Area_0_0", window));
    client.Click(*TestClient::Find("Area_1_0", window));
    client.Click(*TestClient::Find("Edit_ItemCount", window));
    // Removes the digit already there; without this the 5 would be added to it.
    client.Press(TestClient::Key::Backspace);
    client.Type("5");
    client.Click(*TestClient::Find("Button_5", window));
    EXPECT_TRUE(client.RunUntil([] { return CountInBag(kHerbSoup) == 5; }, 20));
    // Runs on after the fifth soup, to show that no sixth is made.
    client.RunFor(3);
    EXPECT_EQ(CountInBag(kHerbSoup), 5);
    EXPECT_EQ(CountInBag(kHerb), 3);
    client.Click(*TestClient::Find("Button_0", window));
}

// The name is entered twice and confirmed twice: the second click answers the text that appears
// after the first. At the end the window is closed and the scroll used up.
void Rename(PlayingClient& client)
{
    client.GiveItem(kScrollSlot, {kNameScroll});
    g_pUIHandler->SetInfo(InfoButton::Inventory, true);
    client.Frames(2);
    client.Click(*OwnIconAt(kScrollSlot), MouseButton::Right);
    const CJ8UIBase* window = g_pUIHandler->GetUIItemChangeName();
    ASSERT_TRUE(window->IsVisible());
    for (const char* edit : {"EDIT_CHANGE", "EDIT_CONFIRM"})
    {
        client.Click(*TestClient::Find(edit, window));
        client.Type("Nuri");
    }
    client.Click(*TestClient::Find("BTN_CONFIRM", window));
    ASSERT_TRUE(client.RunUntil([&] { return TestClient::Find("STRING_CONTENT0", window); }));
    client.RunFor(0.6);
    client.Click(*TestClient::Find("BTN_CONFIRM", window));
    EXPECT_TRUE(client.RunUntil([] { return g_pMyPlayer->GetName() == "Nuri"; }));
    EXPECT_FALSE(window->IsVisible() || g_pMyPlayer->GetInvenItem(kScrollSlot));
}

// Has a client of its own, which is gone before the cooking begins, so its ore and open window do
// not carry over.
void TakePicture()
{
    PlayingClient client(TestClient::Screen::Real);
    client.GiveItem(kMaterialSlot, {kOre, 14});
    client.Receive(kOpenForge);
    const CJ8UIBase* window = g_pUIHandler->GetUIItemProduction();
    client.Click(*TestClient::Find("Area_Big_List_0", window));
    client.Click(*TestClient::Find("Area_Little_List_0", window));
    client.Click(*TestClient::Find("Button_2", window));
    client.RunFor(3.4);
    client.Shot("production");
}

TEST(Journey, CraftingInTheKitchen)
{
    TakePicture();

    PlayingClient client;
    for (const auto step : {CookFive, Rename})
        ASSERT_NO_FATAL_FAILURE(step(client));
    // Read at the end, to cover what both steps loaded.
    EXPECT_FALSE(client.Log().Contains("Load Fail"));
}
}  // namespace
