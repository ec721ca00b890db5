/*
 * Plays the event windows one after another with a single character: bidding, a house and its
 * hunters, a board game, a firework, games of luck, going home and sitting on a mat. Test words
 * typed through OpenByWord, a packet or a click on an alarm open the windows, and the helpers then
 * work them as a player would. All helpers share the one client and its bag, so they mostly
 * compare counts before and after a step instead of relying on fixed totals. The test puts the
 * rocket in its slot before the client starts.
 */
#include "data/TableMgr.h"
#include "tests/support/PlayingClient.h"
#include "tests/support/TestItems.h"
#include "ui/J8UIString.h"
#include "ui/UIMsgBox.h"
#include "windows/events/UIBoardGame.h"
#include "windows/events/UIBoom.h"
#include "windows/events/UIChamhap.h"
#include "windows/events/UIDicePlay.h"
#include "windows/events/UIHouse.h"
#include "windows/events/UIHunterList.h"
#include "windows/events/UIHunterStatus.h"
#include "windows/events/UIPrice.h"
#include "windows/items/ItemUse.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/quest/UIRest.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "world/GameEng.h"
#include "world/House.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace
{
using platform::Key;

constexpr int32_t kFeastCoin = 14041;
constexpr int32_t kDice = 14043;
constexpr int32_t kRocket = 14051;

// Looks the control up within the given window, since ids such as Button_Ok occur in more than
// one. The id must exist there, as the result is used without a check.
void ClickIn(PlayingClient& client, const CJ8UIBase& window, std::string_view id)
{
    client.Click(*window.GetChildByID(id));
    client.Frames(2);
}

int CountInBag(int32_t itemId)
{
    return CountItemById(itemId, true);
}

// A prize is won with more than Sora bids, and another is lost.
void Bid(PlayingClient& client)
{
    CUIPrice& window = *g_pUIHandler->GetUIPrice();
    client.OpenByWord("feast");
    window.SetVisible(true);
    const int swords = CountInBag(sample_item::kSword);
    // Enters the amount digit by digit and confirms it twice, in the window and in the box that
    // follows. The clock then jumps 20 seconds at once, so that the bidding closes without the
    // frames in between being run.
    const auto bid = [&](std::initializer_list<Key> amount) {
        ClickIn(client, window, "button_bid");
        for (const Key key : amount)
            client.Press(key);
        client.Click("Button_Ok");
        client.Click("Button_OK");
        client.Frames(3);
        client.GetClock().Advance(20);
        client.Frames(3);
    };
    bid({Key::Digit9, Key::Digit0, Key::Digit0});
    client.Shot("bidding");
    // After the win the same button is pressed again, and only then is the sword looked for in the
    // bag.
    ClickIn(client, window, "button_bid");
    EXPECT_EQ(CountInBag(sample_item::kSword), swords + 1);

    ClickIn(client, window, "button_right");
    // The low bid, 7 against the 900 of the first prize, is the one that Sora must beat.
    bid({Key::Digit7});
    EXPECT_THAT(static_cast<const CJ8UIString*>(window.GetChildByID("text_winner"))->GetString(),
                testing::HasSubstr("Sora"));
    // Each of the two bids has cost one coin, whatever its amount and outcome.
    EXPECT_EQ(CountInBag(kFeastCoin), 20 - 2);
    ClickIn(client, window, "button_ok");
}

void KeepHouse(PlayingClient& client)
{
    CUIHouse& house = *g_pUIHandler->GetUIHouse();
    client.OpenByWord("tax");
    g_pUIHandler->GetUIAlramButton()->OnAlarmClicked(AlarmKind::House);
    client.Frames(2);
    client.Shot("house");
    // Read before paying, so that the check covers the tax of 10,000 alone.
    const int64_t money = g_pMyPlayer->m_llMoney;
    ClickIn(client, house, "Btn_Tax");
    client.Click("Button_OK");
    client.Frames(3);
    EXPECT_FALSE(g_OwnHouse.IsTaxDue());
    EXPECT_EQ(g_pMyPlayer->m_llMoney, money - 10'000);
    ClickIn(client, house, "Btn_Close");

    client.OpenByWord("hunters");
    ClickIn(client, *g_pUIHandler->GetUIHunterList(), "area_0");
    ClickIn(client, *g_pUIHandler->GetUIHunterStatus(), "Btn_Send");
    client.Click("Button_OK");
    client.Frames(3);
    client.Shot("hunters");
    client.RunFor(6);
    // Counted after the hunters' time is over but before their catch is received, so that the
    // difference is just the 3 pelts they bring.
    const int pelts = CountInBag(sample_item::kPelt);
    ClickIn(client, *g_pUIHandler->GetUIHunterStatus(), "Btn_Receive");
    client.Click("Button_OK");
    client.Frames(3);
    EXPECT_EQ(CountInBag(sample_item::kPelt), pelts + 3);
    ClickIn(client, *g_pUIHandler->GetUIHunterList(), "Btn_Close");
}

void PlayBoardGame(PlayingClient& client)
{
    const CUIBoardGame& game = *g_pUIHandler->GetUIBoardGame();
    // Used for both games. The box is answered by its number, and the last number belongs to the
    // question that the packet has just raised.
    const auto begin = [&] {
        client.Receive("A4 01 0A00 6500");  // Sora asks
        g_pMsgBox->Answer(CUIMsgBox::LastNumber(), BoxAnswer::Ok);
        ASSERT_TRUE(client.RunUntil([] { return g_AtGameBoard; }));
    };
    begin();
    // Lays five stones in a column, which wins the game and closes the board.
    for (int row = 4; row < 9; ++row)
    {
        // Fields are 17 pixels wide and the added 8 aims at the middle: column 8 is at 8 * 17 + 8
        // = 144, and row 4 at 4 * 17 + 8 = 76.
        client.Click(game.GetChildByID("Area_Blank")->GetPos() + Point{8 * 17 + 8, row * 17 + 8});
        if (row == 8)
            client.Shot("board-game");
        ClickIn(client, game, "Button_Ok");
        client.Frames(3);
    }
    EXPECT_FALSE(g_AtGameBoard);

    // A second game is needed to leave the board by giving up, since the first ended with the win.
    begin();
    ClickIn(client, game, "Button_Lose");
    client.Click("Button_OK");
    client.Frames(3);
    EXPECT_FALSE(g_AtGameBoard);
}

void LaunchFirework(PlayingClient& client)
{
    CUIBoom& window = *g_pUIHandler->GetUIBoom();
    // Slot 20 must hold the rocket by now; an empty slot would be dereferenced here.
    window.SetFirework(*g_pMyPlayer->GetInvenItem(20));
    window.LoadPreset();
    window.SetVisible(true);
    client.Frames(2);
    client.Shot("fireworks");
    ClickIn(client, window, "Button_Ok");
    // Launching uses the rocket up, so its slot is empty afterwards.
    EXPECT_FALSE(g_pMyPlayer->GetInvenItem(20));
    constexpr float kUpwards = -0.6f;
    g_pGameEng->TiltBy(kUpwards);
    client.RunFor(4.5);
    client.Shot("fireworks-in-the-sky");
    // Tilts back by the same amount, because the later steps click on things in the world.
    g_pGameEng->TiltBy(-kUpwards);
}

void PlayForLuck(PlayingClient& client)
{
    const int potions = CountInBag(sample_item::kPotion);
    client.OpenByWord("mixing");
    for (int bowls = 0; bowls < 2; ++bowls)
    {
        g_pUIHandler->GetUIAlramButton()->OnAlarmClicked(AlarmKind::MixGame);
        client.Frames(2);
        g_pMsgBox->Answer(CUIMsgBox::LastNumber(), BoxAnswer::Ok);
        client.Frames(2);
        client.Click("Button_Mix");
        client.RunFor(3);
        client.Click("Button_Stop");
        // The next bowl can be started only when the window of this one has gone.
        ASSERT_TRUE(client.RunUntil([] { return !g_pUIHandler->IsAnyVisible<CUIChamhap>(); }));
    }
    // The 5 potions are the yield of both bowls together.
    EXPECT_EQ(CountInBag(sample_item::kPotion), potions + 5);

    // Counted afresh, because the hunters have already added pelts to the bag.
    const int pelts = CountInBag(sample_item::kPelt);
    UseOwnItem(*OwnIconAt(FindSlotOfItem(kDice, item_slot::kFirstTab)));
    g_pMsgBox->Answer(CUIMsgBox::LastNumber(), BoxAnswer::Ok);
    ASSERT_TRUE(client.RunUntil([] { return g_pUIHandler->IsAnyVisible<CUIDicePlay>(); }));
    for (int throws = 0; throws < 2; ++throws)
    {
        client.Click("Button_Run");
        client.RunFor(1);
        client.Click("Button_Stop");
        client.RunFor(4);
    }
    client.Shot("dice");
    // Likewise the sum of both throws, so it is checked after the second.
    EXPECT_EQ(CountInBag(sample_item::kPelt), pelts + 7);
    ClickIn(client, *g_pUIHandler->GetUIDicePlay(), "Button_Close");
}

void GoHome(PlayingClient& client)
{
    // One unit above the house's position, so that the click meets the wall and not the ground.
    const Vector3 wall = g_OwnHouse.position + Vector3{0, 1, 0};
    client.Warp({wall.x + 4, wall.z - 10});
    client.ClickInWorld(wall);  // selects the house
    // The first click only selects; this one acts on the house, and the wait below gives the
    // window time to open.
    client.ClickInWorld(wall);
    ASSERT_TRUE(client.RunUntil([] { return g_pUIHandler->IsAnyVisible<CUIRest>(); }));
    EXPECT_TRUE(g_pUIHandler->GetUIRest()->GetChildByID("Home")->IsVisible());
}

void SitDown(PlayingClient& client)
{
    constexpr int kMat = 65201;
    // Find gives null until the mat has appeared, and its position is needed for the clicks.
    ASSERT_TRUE(client.RunUntil([] { return g_pLifeEntityMgr->Find(kMat) != nullptr; }));
    client.RunFor(2);
    const Vector3 seat = g_pLifeEntityMgr->Find(kMat)->GetPosition() + Vector3{0, 0.1f, 0};
    client.ClickInWorld(seat);  // selects the mat
    client.ClickInWorld(seat);
    ASSERT_TRUE(client.RunUntil([] { return g_pMyPlayer->GetActionState() == ActionState::Sitting; }));
    client.RunFor(2);
    client.Shot("mat");
}

TEST(Journey, Events)
{
    stand_in::Character character = stand_in::Veteran();
    character.items[20] = {kRocket};
    PlayingClient client(TestClient::Screen::Real, {}, std::move(character));
    Bid(client);
    KeepHouse(client);
    PlayBoardGame(client);
    LaunchFirework(client);
    PlayForLuck(client);
    GoHome(client);
    SitDown(client);
}
}  // namespace
