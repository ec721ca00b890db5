/*
 * Makes things in four windows, one after the other on a single client: a recipe is forged, a
 * mixture is chosen from a list, a cube is filled, and options pass from one cap to another. For
 * each step GiveItems lays the ingredients into the server's bag from slot 20 on and shows them to
 * the client, the step works its window by mouse, and the result is looked up in the client's bag.
 * At the end the two bags are compared to find slots where they have drifted apart.
 */
#include "sandbox/server/Script.h"
#include "tests/support/PlayingClient.h"
#include "tests/support/TestItems.h"
#include "windows/crafting/UIItemCube.h"
#include "windows/crafting/UIItemHandover.h"
#include "windows/crafting/UIItemMaking.h"
#include "windows/crafting/UIItemMix.h"
#include "windows/crafting/UIItemMix_List.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using namespace sample_item;

namespace
{
using platform::MouseButton;

constexpr int32_t kPrism = 12;
constexpr int32_t kHerb = 4002;
constexpr int32_t kOre = 4003;
constexpr int32_t kPearl = 10003;
constexpr int32_t kRecipes = 11052;
constexpr int32_t kStew = 11091;
constexpr int32_t kFeastCap = 11101;
constexpr int32_t kSilkCap = 11102;
constexpr int32_t kGoldLeaf = 11084;

constexpr int kFirst = 20;  // of the slots that each step fills

// What the villagers' answers to a greeting open.
constexpr const char* kOpenMaking = "57 0F 01";
constexpr const char* kOpenHandover = "57 38 01";

// The order of the list is the order of the slots, so the second item is at kFirst + 1. What an
// earlier step left in those slots is replaced, and slots beyond the list are not touched.
void GiveItems(PlayingClient& client, const std::vector<stand_in::Item>& items)
{
    stand_in::Visit visit(client.server, client.server.Current());
    uint16_t slot = kFirst;
    for (const stand_in::Item& item : items)
    {
        visit.character.items[slot] = item;
        stand_in::ShowSlot(visit, slot++);
    }
    client.Frames(2);
}

void Drag(PlayingClient& client, int slot, std::string_view area, const CJ8UIBase& window)
{
    // The slot must already hold an item, since its icon is used without a check.
    client.Click(*OwnIconAt(slot));
    client.Click(*TestClient::Find(area, &window));
}

void Agree(TestClient& client)
{
    // Makes sure that a box is there to take the Enter, which would otherwise go elsewhere, for
    // instance to the chat.
    ASSERT_NE(TestClient::MessageBoxText(), "");
    client.Press(TestClient::Key::Enter);
}

// Looks through the first tab only, and for any count of the item.
bool HasInBag(int32_t itemId)
{
    for (const int slot : item_slot::kFirstTab)
        if (const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot); item && item->itemId == itemId)
            return true;
    return false;
}

// Stops just before the start button, so that both the forging step and the picture can go on from
// here.
void PutInRecipe(PlayingClient& client)
{
    GiveItems(client, {{kRuby, 2}, {kOre, 9}, {kHerb, 9}});
    client.Receive(kOpenMaking);
    client.Click(*OwnIconAt(kFirst), MouseButton::Right);
    Agree(client);  // that is the recipe
    client.Click(*OwnIconAt(kFirst + 1), MouseButton::Right);
    client.Click(*OwnIconAt(kFirst + 2), MouseButton::Right);
}

void ForgeFromARecipe(PlayingClient& client)
{
    ASSERT_NO_FATAL_FAILURE(PutInRecipe(client));
    CUIItemMaking* window = g_pUIHandler->GetUIItemMaking();
    client.Click(*TestClient::Find("Button_OK", window));
    client.RunFor(3);
    EXPECT_TRUE(HasInBag(kPrism));
    // Nine of the ore were given, so 7 means that the recipe has used two.
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(kFirst + 1)->count, 7);
    window->SetVisible(false);
}

void Mix(PlayingClient& client)
{
    GiveItems(client, {{kPelt}, {kHerb}, {kOre}, {kRecipes}});
    client.Click(*OwnIconAt(kFirst + 3), MouseButton::Right);
    // The box is answered only if there is one, because Agree fails without it.
    if (TestClient::MessageBoxText() != "")
        Agree(client);
    CUIItemMix_List* list = g_pUIHandler->GetUIItemMix_List();
    ASSERT_TRUE(list->IsVisible());
    client.Click(*TestClient::Find("Area_6", list));
    client.Click(*TestClient::Find("Button_3", list));
    CUIItemMix* window = g_pUIHandler->GetUIItemMix();
    ASSERT_TRUE(window->IsVisible());
    // Pelt, herb and ore go into the areas in the order in which they were given.
    Drag(client, kFirst, "Area_0", *window);
    Drag(client, kFirst + 1, "Area_1", *window);
    Drag(client, kFirst + 2, "Area_2", *window);
    client.Click(*TestClient::Find("BUT_OK", window));
    client.RunFor(4);
    EXPECT_TRUE(HasInBag(kGoldLeaf));
    client.Click(*TestClient::Find("BUT_CLOSE", window));
    EXPECT_FALSE(window->IsVisible());
}

void FillTheCube(PlayingClient& client)
{
    GiveItems(client, {{kStew, 5}});
    // The cube's button belongs to the inventory, which therefore has to be open.
    g_pUIHandler->SetInfo(InfoButton::Inventory, true);
    client.Click(*TestClient::Find("Button_4", g_pUIHandler->GetInventory()));
    CUIItemCube* window = g_pUIHandler->GetUIItemCube();
    ASSERT_TRUE(client.RunUntil([window] { return window->IsVisible(); }));
    client.Click(*OwnIconAt(kFirst), MouseButton::Right);
    client.Click(*TestClient::Find("button_accept", window));
    Agree(client);
    client.RunFor(1);
    EXPECT_TRUE(HasInBag(kPearl));
    // All five must be gone, and the slot with them.
    EXPECT_FALSE(g_pMyPlayer->GetInvenItem(kFirst));
    client.Click(*TestClient::Find("button_close", window));
    EXPECT_TRUE(client.RunUntil([window] { return !window->IsVisible(); }));
}

void HandOptionsOver(PlayingClient& client)
{
    // The first cap carries two prisms and the second none. Afterwards the second option is 0 on
    // the first cap and a prism on the other.
    GiveItems(client, {{kFeastCap, 1, 0, {kPrism, kPrism}}, {kSilkCap}});
    stand_in::Visit visit(client.server, client.server.Current());
    // A negative payment gives the character money.
    stand_in::Pay(visit, -20'000);  // which is what it costs
    client.Receive(kOpenHandover);
    CUIItemHandover* window = g_pUIHandler->GetUIItemHandover();
    Drag(client, kFirst, "Area_BeforeItem", *window);
    Drag(client, kFirst + 1, "Area_AfterItem", *window);
    client.Click(*TestClient::Find("Button_Start", window));
    Agree(client);
    client.RunFor(6);
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(kFirst)->options[1], 0);
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(kFirst + 1)->options[1], kPrism);
    window->SetVisible(false);
}

void TakePicture()
{
    PlayingClient client(TestClient::Screen::Real);
    ASSERT_NO_FATAL_FAILURE(PutInRecipe(client));
    client.Click(*TestClient::Find("Button_OK", g_pUIHandler->GetUIItemMaking()));
    // ForgeFromARecipe waits for 3, so 0.3 catches the making while it is still going on.
    client.RunFor(0.3);
    client.Shot("making");
}

TEST(Journey, CraftingOfNewThings)
{
    TakePicture();

    PlayingClient client;
    for (const auto step : {ForgeFromARecipe, Mix, FillTheCube, HandOptionsOver})
        ASSERT_NO_FATAL_FAILURE(step(client));
    // Compares only whether a slot is filled, not what it holds or how many.
    for (const int slot : item_slot::kFirstTab)
        EXPECT_EQ(g_pMyPlayer->GetInvenItem(slot) != nullptr, client.OnServer().items.contains(slot)) << slot;
    EXPECT_FALSE(client.Log().Contains("Load Fail"));
}
}  // namespace
