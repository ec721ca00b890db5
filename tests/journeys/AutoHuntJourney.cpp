#include "platform/Files.h"
#include "settings/Account.h"
#include "tests/support/PlayingClient.h"
#include "tests/support/TestItems.h"
#include "ui/J8UIString.h"
#include "windows/events/UIAuto2.h"
#include "windows/shell/UIHandler.h"
#include "world/AutoHunt.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

namespace
{
using platform::Key;
using stand_in::Scene;

constexpr stand_in::Place kMeadow{233, 286};
constexpr stand_in::Place kChief{176, 220};
constexpr uint16_t kTeaSlot = 20;
constexpr uint16_t kFeatherSlot = 21;

CJ8UIBase& Child(std::string_view group, std::string_view id)
{
    // The result is dereferenced unchecked, so the group has to be on screen already.
    return *TestClient::Find(id, TestClient::Find(group));
}

void TypeInto(PlayingClient& client, std::string_view group, std::string_view id, std::string_view value)
{
    client.Click(Child(group, id));
    client.Type(value);
    // Enter hands the typed value over; the last test reads 90 and 30 back from the options.
    client.Press(Key::Enter);
}

void ChooseOptions(PlayingClient& client)
{
    client.Warp(kMeadow);
    client.Press(Key::H);
    ASSERT_TRUE(g_pUIHandler->IsAnyVisible<CUIAuto2>());

    // A strike, a potion below nine tenths of the health, and thirty steps around.
    client.Click(Child("base_skill_0", "Btn_Slot_0"));
    client.Click("bs_Area_0");
    client.Click(Child("base_chr", "Btn_Open_0"));
    client.Click("bs_Area_0");
    TypeInto(client, "base_chr", "szChrSet_0", "90");
    client.Click(Child("base_range_fury", "ckBtn_0"));
    TypeInto(client, "base_range_fury", "szRange_value", "30");
}

// With a cup of tea, and a feather that revives.
stand_in::Character Hunter()
{
    stand_in::Character hunter = stand_in::Account::Sample().characters.begin()->second;
    hunter.items[kTeaSlot] = {14002, 1};
    hunter.items[kFeatherSlot] = {3005, 1};
    return hunter;
}

void BeginHunt(PlayingClient& client)
{
    // The window is still open after ChooseOptions and CoolDown but not in FallTwice, so H is
    // pressed just when it is needed.
    if (!g_pUIHandler->IsAnyVisible<CUIAuto2>())
        client.Press(Key::H);
    client.Click("Btn_Start");
    ASSERT_TRUE(client.RunUntil([] { return g_AutoHunt.running; }));
}

void HuntWolves(PlayingClient& client)
{
    stand_in::Character& character = client.OnServer();
    // These are copies, because character refers to the server's own record, which changes while
    // the client runs.
    const int64_t experience = character.experience;
    const int64_t money = character.money;
    const int potions = character.items.at(stand_in::Character::kFirstBagSlot).count;
    // Half the health is below the nine tenths chosen, so the hunter has to drink and the stack of
    // potions shrinks.
    character.hpLost = character.MaxHp() / 2;

    // A wolf is worth thirty for each of its four levels.
    EXPECT_TRUE(client.RunUntil([&] { return character.experience >= experience + 5 * 30 * 4; }, 300));
    EXPECT_GT(character.money, money);
    EXPECT_LT(character.items.at(stand_in::Character::kFirstBagSlot).count, potions);

    // 35 steps is outside the range of 30, so the hunter has to walk back towards home by itself.
    client.Warp({kMeadow.x + 35, kMeadow.z});
    EXPECT_TRUE(
        client.RunUntil([] { return g_pMyPlayer->GetPosition().FlatDistance(g_AutoHunt.home) < 30; }, 60));

    client.Press(Key::H);
    // The button that starts a hunt also ends a running one.
    client.Click("Btn_Start");
    EXPECT_TRUE(client.RunUntil([] { return !g_AutoHunt.running; }));
}

void FallTwice(PlayingClient& client)
{
    client.Warp(kChief);
    ASSERT_NO_FATAL_FAILURE(BeginHunt(client));
    // Before each check the character is put at its last point of health, so the next blow fells
    // it. Once hpLost has reached the maximum it is left alone, or the fallen character would be
    // given a point back.
    const auto fall = [&client] {
        stand_in::Figure& chief = client.server.Current().scene.figures.at(Scene::kFirstNpc + 4);
        chief.provoked = true;
        chief.hp = 1000;  // or it might fall first
        return client.RunUntil(
            [&character = client.OnServer()] {
                // However many potions it drinks.
                if (character.hpLost < character.MaxHp())
                    character.hpLost = character.MaxHp() - 1;
                return g_pMyPlayer->IsDyingOrDead();
            },
            20);
    };
    ASSERT_TRUE(fall());
    // Nobody presses anything here: the hunt itself uses up the feather and goes on.
    ASSERT_TRUE(client.RunUntil([] { return !g_pMyPlayer->IsDyingOrDead(); }, 60));
    EXPECT_TRUE(g_AutoHunt.running);
    EXPECT_FALSE(client.OnServer().items.contains(kFeatherSlot));

    // Without another feather the hunt ends.
    ASSERT_TRUE(fall());
    EXPECT_TRUE(client.RunUntil([] { return !g_AutoHunt.running; }, 60));
    // This time the hunt has stopped, and the player has to choose to revive.
    client.Click("Button_0");
    ASSERT_TRUE(client.RunUntil([] { return !g_pMyPlayer->IsDyingOrDead(); }));
}

// The tea leaves enough in the gauge that the hunt lives on.
void CoolDown(PlayingClient& client)
{
    client.Warp(kMeadow);
    client.Press(Key::H);
    client.Click(Child("base_chr", "Btn_Open_5"));
    client.Click("bs_Area_0");
    TypeInto(client, "base_chr", "szChrSet_5", "20");
    ASSERT_NO_FATAL_FAILURE(BeginHunt(client));
    EXPECT_TRUE(client.RunUntil([&] { return !client.OnServer().items.contains(kTeaSlot); }));
    // One more second gives the hunt the chance to stop, which it must not do.
    client.RunFor(1);
    EXPECT_TRUE(g_AutoHunt.running);
}

void ComeBack(PlayingClient& client)
{
    // The whole way in is repeated, so options that are still there afterwards were read from the
    // file.
    client.Stop();
    ASSERT_TRUE(client.Start() && client.LogIn() && client.ChooseServer() && client.EnterWorld() &&
                client.AwaitArrival(Scene::kValley));
}

TEST(Journey, AutoHunt)
{
    {
        // The braces end this client before the second one is made.
        PlayingClient client(TestClient::Screen::Real);
        ASSERT_NO_FATAL_FAILURE(ChooseOptions(client));
        ASSERT_NO_FATAL_FAILURE(BeginHunt(client));
        client.RunFor(4);
        client.Press(Key::H);
        client.Shot("auto-hunting");
    }

    PlayingClient client(TestClient::Screen::Counting, {}, Hunter());
    ASSERT_NO_FATAL_FAILURE(ChooseOptions(client));
    ASSERT_NO_FATAL_FAILURE(BeginHunt(client));
    for (const auto step : {HuntWolves, FallTwice, CoolDown, ComeBack})
        ASSERT_NO_FATAL_FAILURE(step(client));
    EXPECT_EQ(g_AutoHunt.options.character.thresholds[0], 90);
    EXPECT_EQ(g_AutoHunt.options.range.range, 30);

    const std::string file = UserFilePath("autohunting.ini");
    // The file is spoilt while the client runs and is still damaged at the next start, so stopping
    // must not write the options. The threshold then falls to 70 instead of the 90 typed in.
    ASSERT_TRUE(platform::SaveFile(file, std::string_view("nonsense")));
    ASSERT_NO_FATAL_FAILURE(ComeBack(client));
    EXPECT_TRUE(client.Log().Contains("autohunting.ini is damaged"));
    EXPECT_FALSE(platform::FileExists(file));
    EXPECT_EQ(g_AutoHunt.options.character.thresholds[0], 70);
}
}  // namespace
