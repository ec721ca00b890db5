/*
 * Checks the keypad, the inventory lock, the channel list, the menu for the fallen, the alarms and
 * notices, the target plates and the map in a running world. Input takes one of two ways: key
 * presses and mouse clicks go through the world like a player's, while Push and Dial hand a
 * message straight to a window and so skip the mouse. Results are read from the texts and icons,
 * from the message box or from the requests sent. Each test builds its own TestWorld before it
 * touches the global pointers.
 */
#include "base/ByteReader.h"
#include "base/ByteWriter.h"
#include "tests/support/Hex.h"
#include "tests/support/Messages.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIEdit.h"
#include "ui/UIMsgBox.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/maps/UIMap.h"
#include "windows/quest/UIBossNPC_HP.h"
#include "windows/quest/UINPC_HP.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIAlramMsgNotice.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIClock.h"
#include "windows/shell/UICustomize.h"
#include "windows/shell/UIFieldSelect.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UILockInven2.h"
#include "windows/shell/UISystemMenu.h"
#include "windows/shell/UIWarpMenu.h"
#include "world/AutoHunt.h"
#include "world/CurrentZone.h"
#include "world/ExitCountdown.h"
#include "world/ServerClock.h"
#include "world/WorldChannel.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

#include <limits>

namespace
{
using Key = TestClient::Key;
using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;
using testing::StartsWith;

// The id must belong to a text child of the window: the pointer is dereferenced without a check,
// so a wrong id crashes the test instead of failing it.
CJ8UIString& TextOf(const CJ8UIBase& window, std::string_view id)
{
    return *window.GetChildByID<CJ8UIString>(id);
}

// Delivers the message as if the child had sent it, wherever the mouse is and whatever covers the
// child.
void Push(CJ8UIBase& window, std::string_view id, UIMessage message = UIMessage::Click)
{
    window.ReceiveMessage(window.GetChildByID(id), message);
}

void Dial(CJ8UIBase& keypad, std::string_view digits)
{
    for (const char digit : digits)
        Push(keypad, std::string("Button_") + digit);
}

TEST(Keypad, TakesKeysAndStartsAgainPastItsLimit)
{
    TestWorld world;
    CUICalculation& keypad = *g_pUIHandler->GetUICalculation();
    g_pUIHandler->GetUIChrInventory2()->SetVisible(true);
    // Pressed before the keypad opens, so this 9 must not turn up in the amount.
    world.Press(Key::Keypad9);
    keypad.Ask(Asker::Player, KeypadMode::Withdraw);
    world.Press(Key::Digit5);
    world.Press(Key::Keypad0);
    world.Frames();
    EXPECT_EQ(keypad.amount, 50);

    // Nine zeros turn 50 into 50,000,000,000, which is exactly the limit and still accepted. One
    // more goes past it, and the amount falls back to 1.
    Dial(keypad, "000000000");
    EXPECT_EQ(TextOf(keypad, "Text_Money").GetString(), "50,000,000,000");
    Dial(keypad, "0");
    EXPECT_EQ(keypad.amount, 1);
    world.Frames();
    EXPECT_EQ(world.MessageBoxText(), "The most that you can enter is 50000000000. ");
    g_pMsgBox->Close(BoxAnswer::Ok);

    world.TakeRequests();
    // The first digit replaces the 1 that the keypad starts from. 258 is 0x0102, so the request
    // holds 02 and then 01.
    Dial(keypad, "258");
    Push(keypad, "Button_Ok");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("63020201000000000000"));
    EXPECT_FALSE(keypad.IsVisible());

    // The whole of the player's money may be paid in: 50 is 32 in the request.
    g_pMyPlayer->m_llMoney = 50;
    keypad.Ask(Asker::Player, KeypadMode::Deposit);
    Dial(keypad, "50");
    Push(keypad, "Button_Ok");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("63013200000000000000"));
    keypad.SetVisible(true);
    Messages messages;
    // More than the player owns may be typed and is refused only at OK. The 12 after that starts a
    // new number; appended to 1234 it would be refused as well.
    Dial(keypad, "1234");
    EXPECT_EQ(keypad.amount, 1234) << "no other amount takes its place";
    Push(keypad, "Button_Ok");
    EXPECT_THAT(messages.Take(), ElementsAre("You do not have that much money."));
    Dial(keypad, "12");
    Push(keypad, "Button_Ok");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("63010C00000000000000"));
}

TEST(Keypad, TakesMoneyBackOutOfATrade)
{
    TestWorld world;
    CUICalculation& keypad = *g_pUIHandler->GetUICalculation();
    keypad.Ask(Asker::Player, KeypadMode::TradeMoney);
    // Zero is a valid amount here, unlike the 1 that the keypad falls back to, since it is how the
    // player withdraws an offer.
    Dial(keypad, "0");
    Push(keypad, "Button_Ok");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("53060000000000000000"));
}

TEST(Keypad, KeepsTheOrderOfDigitsThatOneSlowFrameHolds)
{
    TestWorld world;
    CUICalculation& keypad = *g_pUIHandler->GetUICalculation();
    keypad.SetVisible(true);
    // All the presses and releases are queued before a frame runs. Looking at which keys are down
    // once per frame would lose their order and merge the two fives.
    for (const Key key : {Key::Digit2, Key::Digit5, Key::Digit5, Key::Digit0})
    {
        platform::PostEvent(platform::KeyEvent{.key = key, .down = true});
        platform::PostEvent(platform::KeyEvent{.key = key});
    }
    world.Frames(2);
    EXPECT_EQ(keypad.amount, 2550);
}

TEST(Keypad, TakesKeysAsTheyGoDownHoweverTheyComeUp)
{
    TestWorld world;
    CUICalculation& keypad = *g_pUIHandler->GetUICalculation();
    g_pUIHandler->GetUIChrInventory2()->SetVisible(true);
    keypad.Ask(Asker::Player, KeypadMode::Withdraw);
    world.TakeRequests();
    for (const Key key : {Key::Digit2, Key::Digit5, Key::Enter})
        world.KeyDown(key);
    // The keys overlap and come up in reverse. Acting on the release would take Enter first,
    // before there is an amount; acting on the press gives 25, or 19 in the request.
    for (const Key key : {Key::Enter, Key::Digit5, Key::Digit2})
        world.KeyUp(key);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("63021900000000000000"));
    // The Enter that confirmed the amount must not open the chat as well.
    EXPECT_FALSE(g_pUIHandler->IsChatInputActive());
}

TEST(Keypad, SharesNoKeyWithATextThatIsBeingTyped)
{
    TestWorld world;
    CUICalculation& keypad = *g_pUIHandler->GetUICalculation();
    CJ8UIEdit text;
    text.SetFocus();
    keypad.SetVisible(true);
    // Opening the keypad takes the focus from the text. Once the text has it back, a digit goes
    // there, and the amount keeps its starting value of 1.
    EXPECT_FALSE(text.HasFocus());

    text.SetFocus();
    world.Press(Key::Digit5);
    world.Frames();
    EXPECT_EQ(keypad.amount, 1);
}

TEST(Keypad, SendsNoCountThatTheRequestCannotHold)
{
    TestWorld world;
    CUICalculation& keypad = *g_pUIHandler->GetUICalculation();
    keypad.Ask(Asker::Player, KeypadMode::Purchase);
    world.TakeRequests();
    // The count has 16 bits in the request. 65537 would be cut down to 1 there, so the keypad
    // refuses it at 65535.
    Dial(keypad, "65537");
    EXPECT_EQ(keypad.amount, 1);
    world.Frames();
    EXPECT_EQ(world.MessageBoxText(), "The most that you can enter is 65535. ");
    // Typed while the message box is still open: the player has not yet seen the refusal, so this
    // digit is swallowed.
    world.Press(Key::Digit8);
    EXPECT_EQ(keypad.amount, 1) << "it still belongs to the same number";
    g_pMsgBox->Close(BoxAnswer::Ok);

    g_pMyPlayer->AddInvenItem(ItemAt(67, sample_item::kPotion, 10));
    const ItemInstance stack = ItemAt(67, sample_item::kPotion, 10).Towards(68);
    // Out of a stack of 10, 11 is refused, 3 makes a split with its count at the end, and 10 is
    // sent as a plain move of the whole stack from slot 67 to 68 (43 and 44).
    for (const char* count : {"11", "3", "10"})
    {
        g_pUIHandler->GetUICalculation()->Ask(Asker::Player, KeypadMode::Split, stack);
        Dial(keypad, count);
        Push(keypad, "Button_Ok");
    }
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5909430044000300", "5903B90B000043004400"));
}

constexpr int32_t kPadlock = 10033;

TEST(InventoryLock, NeedsTheSamePasswordTwiceAndForgetsItWhenHidden)
{
    TestWorld world;
    CUILockInven2& lock = *g_pUIHandler->GetUILockInven2();
    g_pMyPlayer->AddInvenItem(ItemAt(67, kPadlock));
    lock.SetPadlock(ItemAt(67, kPadlock));
    lock.SetVisible(true);
    world.TakeRequests();
    // The two entries differ in the first letter's case alone, and that is enough to refuse them.
    TextOf(lock, "Edit_Input").SetString("Tiger");
    TextOf(lock, "Edit_Confirm").SetString("tiger");
    Push(lock, "Button_OK");
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    TextOf(lock, "Edit_Confirm").SetString("Tiger");
    // Enter and the button both confirm, but the list may hold just one request. Its 4300 is slot
    // 67, where the padlock lies.
    world.Press(Key::Enter);
    Push(lock, "Button_OK");
    EXPECT_THAT(world.TakeRequests(), ElementsAre(StartsWith("560343000E")));

    // Hiding the window has to clear the password, so that the next one to open it does not find
    // it there.
    g_pUIHandler->CloseAll();
    EXPECT_THAT(TextOf(lock, "Edit_Confirm").GetString(), IsEmpty());
}

TEST(FieldSelect, AsksOnceForAChannel)
{
    TestWorld world;
    CUIFieldSelect& list = *g_pUIHandler->Get<CUIFieldSelect>();
    // The last three groups of three bytes describe channels 0A, 0B and 0C. The last one has zeros
    // in both of its figures.
    const auto body = Hex("05 0A6464 0B4664 0C0000");
    ByteReader in(body);
    list.ReadChannels(in);
    EXPECT_EQ(TextOf(list, "STRING_1").GetColor(), 0xFF00FF00);

    world.TakeRequests();
    // Repeated presses on the same row are swallowed while the answer is awaited, but a different
    // row may be asked for at once. That makes two requests out of five presses.
    for (const char* row : {"AREA_0", "AREA_0", "AREA_1", "AREA_1", "AREA_1"})
        Push(list, row, UIMessage::IconLeftPress);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("57290A", "57290B"));
    // After six seconds without an answer the same channel may be asked for again.
    world.RunFor(6);
    Push(list, "AREA_1", UIMessage::IconLeftPress);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("57290B")) << "nobody has answered";

    world.Receive("A6 00 0C");
    // The title shows the channel's place in the list: 0C is the third of them.
    EXPECT_THAT(GetZoneTitle(), EndsWith("3)"));
}

TEST(WarpMenu, WaitsBeforeItOffersTheWayBack)
{
    TestWorld world;
    g_pMyPlayer->m_lifeState = LifeState::Dead;
    CUIWarpMenu& menu = *g_pUIHandler->GetUIWarpMenu();
    menu.SetVisible(true);
    // Making it visible only starts a delay, so the menu is not there at once but is by two
    // seconds later.
    EXPECT_FALSE(menu.IsVisible());
    world.RunFor(2);
    ASSERT_TRUE(menu.IsVisible());
    EXPECT_EQ(menu.GetChildByID("Button_0")->GetState(), UIState::Disabled);
    EXPECT_EQ(TextOf(menu, "Str_Ready").GetString(), "Time to wait: 15 s");

    // The button is disabled for 15 seconds after the menu appears. Clicking it then asks for the
    // way back with 1201.
    world.RunFor(15);
    world.Click(*menu.GetChildByID("Button_0"));
    EXPECT_THAT(world.TakeRequests(), Contains("1201"));
}

TEST(WarpMenu, AHuntEndsWhenItsHunterIsNotRevived)
{
    constexpr int32_t kPhoenixFeather = 3005;
    // Two different offers from the server, each in a world of its own, must lead to the same end.
    for (const char* waysBack : {"12 02 01 05 00", "12 02 00 05 02"})
    {
        SCOPED_TRACE(waysBack);
        TestWorld world;
        g_pMyPlayer->AddInvenItem(ItemAt(21, sample_item::kPotion));
        g_pUIHandler->GetUIAuto2();
        g_AutoHunt.options.character.items[0].itemId = sample_item::kPotion;
        g_AutoHunt.running = true;
        g_pMyPlayer->AddInvenItem(ItemAt(20, kPhoenixFeather));
        g_pMyPlayer->m_lifeState = LifeState::Dead;
        g_pUIHandler->GetUIWarpMenu()->SetVisible(true);
        world.Receive(waysBack);
        // Long enough for the delay of the menu and its 15 seconds of waiting, after which the
        // running hunt asks for the way back by itself.
        world.RunFor(17);
        EXPECT_THAT(world.TakeRequests(), Contains("1206"));

        world.Receive("57 30 E803");
        // Once the player has been brought elsewhere, the request beginning with FA00 ends the
        // hunt.
        EXPECT_THAT(world.TakeRequests(), ElementsAre(StartsWith("FA00")));
    }
}

TEST(WarpMenu, SellsNoFeatherToWhomOneHasBeenDelivered)
{
    constexpr int32_t kPhoenixFeather = 3005;
    TestWorld world;
    // The feather lies outside the bag and each slot of the first tab is filled, so it has nowhere
    // to go. The player is told so, and no purchase is sent.
    g_pMyPlayer->AddInvenItem(ItemAt(item_slot::kQuickStrip.first, kPhoenixFeather));
    for (const int slot : item_slot::kFirstTab)
        g_pMyPlayer->AddInvenItem(ItemAt(slot, sample_item::kPelt));
    world.Receive("12 01");
    world.RunFor(4);
    world.Receive("12 02 01 00 00");
    const CJ8UIBase& byItem = *g_pUIHandler->GetUIWarpMenu()->GetChildByID("Button_1");
    world.TakeRequests();
    Messages messages;
    world.Click(byItem);
    EXPECT_THAT(messages.Take(), ElementsAre("Your bag is full."));
    EXPECT_THAT(world.TakeRequests(), testing::IsEmpty());

    g_pMyPlayer->DeleteInvenItem(20);
    world.Click(byItem);
    // With slot 20 free, the click moves the feather instead of buying another: item 3005 is
    // BD0B0000, from slot 0x0147 to 0x14.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5903BD0B000047011400"));
}

TEST(WarpMenu, AsksNobodyToPayWhoLivesAgain)
{
    TestWorld world;
    world.Receive("12 01");
    world.RunFor(4);
    world.Receive("12 02 01 00 00");
    const CJ8UIBase& byMoney = *g_pUIHandler->GetUIWarpMenu()->GetChildByID("Button_2");
    // Arrives while the menu is already open. It must not start the waiting time again, which
    // would disable the button.
    world.Receive("38");
    world.RunFor(2);
    ASSERT_NE(byMoney.GetState(), UIState::Disabled) << "it has not fallen a second time";

    world.Click(byMoney);
    EXPECT_THAT(world.MessageBoxText(), StartsWith("Pay "));
    // The player is alive again, so the open question about paying has lost its purpose and must
    // close by itself.
    world.Receive("1A 0A00");
    EXPECT_EQ(world.MessageBoxText(), "");
}

TEST(SystemMenu, TellsTheFallenThatTheyCannotLeave)
{
    TestWorld world;
    Messages messages;
    // The countdown begins while the player is alive. Death then breaks it off with a message, and
    // Escape gives the same message instead of the menu.
    g_ExitCountdown = {ExitKind::LeaveGame, GetElapsedTime()};
    g_pMyPlayer->m_lifeState = LifeState::Dead;
    world.Frames();
    EXPECT_THAT(messages.Take(), ElementsAre("You cannot do this now."));
    world.Press(TestClient::Key::Escape);
    EXPECT_THAT(messages.Take(), ElementsAre("You cannot do this now."));
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUISystemMenu>());
}

TEST(Alarms, CloseUpWhenOneIsCleared)
{
    TestWorld world;
    CUIAlramButton& alarms = *g_pUIHandler->GetUIAlramButton();
    alarms.SetAlarm(AlarmKind::Messenger, true);
    alarms.SetAlarm(AlarmKind::WarNotice, true);
    world.Frames();
    // A copy of the position, taken before the alarm is cleared. The icon of the war notice has to
    // move into exactly this place.
    const Point freed = alarms.GetChildByID("Image_1")->GetPos();
    alarms.SetAlarm(AlarmKind::Messenger, false);
    world.Frames();
    EXPECT_EQ(alarms.GetChildByID("Image_3")->GetPos(), freed);

    world.Click(*alarms.GetChildByID("Image_3"));
    EXPECT_THAT(world.TakeRequests(), Contains("9C"));
    EXPECT_FALSE(alarms.HasAlarm(AlarmKind::WarNotice));
}

TEST(Alarms, OneIconStandsForTheMail)
{
    TestWorld world;
    CUIAlramButton& alarms = *g_pUIHandler->GetUIAlramButton();
    const CJ8UIBase& mail = *alarms.GetChildByID("Image_0");
    const CJ8UIBase& list = *alarms.GetChildByID("Image_10");
    world.Receive("D9 02 05000000 B90B0000 05'Feast' EA07 0C00 1A00 0900 0500");
    EXPECT_TRUE(list.IsVisible() && !mail.IsVisible());
    // While the hunt runs, a click must leave the alarm as it is, or the player would lose the
    // hint without having read the letter.
    g_AutoHunt.running = true;
    world.Click(list);
    EXPECT_TRUE(alarms.HasAlarm(AlarmKind::MailList)) << "no letter can be read now";
    g_AutoHunt.running = false;
    world.RunFor(1);
    world.Click(list);
    // Opening the mail box does not settle the matter. The list's icon gives way to the ordinary
    // one only when letter 5 is taken off the list.
    world.Receive("8B 01 0A00 0000");
    EXPECT_TRUE(list.IsVisible() && !mail.IsVisible()) << "the box is open";
    world.Receive("D9 03 05000000");
    EXPECT_TRUE(mail.IsVisible() && !list.IsVisible());
}

TEST(Alarms, NoticesTakeTurnsAndTheTickerThenHides)
{
    TestWorld world;
    CUIAlramMsgNotice& ticker = *g_pUIHandler->GetUIAlramMsgNotice();
    // The line break becomes a space, as the ticker has a single line. The last text stays in the
    // child after the ticker hides, which is how the test knows that the second notice had its
    // turn.
    ticker.AddMessage("One\nmore", kWhite, 2);
    ticker.AddMessage("Two", kWhite, 2);
    EXPECT_EQ(TextOf(ticker, "sz_msg_0").GetString(), "One more");
    EXPECT_TRUE(world.RunUntil([&] { return !ticker.IsVisible(); }, 30));
    EXPECT_EQ(TextOf(ticker, "sz_msg_0").GetString(), "Two");
}

TEST(Alarms, AFloodOfNoticesDropsTheOldestThatWait)
{
    TestWorld world;
    CUIAlramMsgNotice& ticker = *g_pUIHandler->GetUIAlramMsgNotice();
    for (int i = 0; i < 500; ++i)
        ticker.AddMessage(std::to_string(i), kWhite, 2);
    ticker.NextMessage();
    // A hundred notices may wait, 400 to 499, so the next one shown is the oldest of those.
    EXPECT_EQ(TextOf(ticker, "sz_msg_0").GetString(), "400");
}

TEST(GameClock, CarriesPastMidnight)
{
    TestWorld world;
    const CUIClock& clock = *g_pUIHandler->GetUIClock();
    // The last second of a leap day: the carry has to run through minute, hour, day and month, and
    // end on the first of March.
    g_ServerClock.Set({.year = 2024, .month = 2, .day = 29, .hour = 23, .minute = 59, .second = 59});
    world.RunFor(1.5);
    EXPECT_EQ(std::pair(g_ServerClock.Now().month, g_ServerClock.Now().day), std::pair(3, 1));
    EXPECT_EQ(TextOf(clock, "sz_hour").GetString() + TextOf(clock, "sz_min").GetString(), "0000");
}

TEST(TargetPlate, SurvivesExtremeFigures)
{
    TestWorld world;
    CUINPC_HP& plate = *g_pUIHandler->GetUINPC_HP();
    // The shares are parts of 65536, a quarter and three quarters. The widths fit a full length of
    // 170, rounded down from 42.5 and 127.5.
    plate.SetShareBars(16384, 49152, 0);
    EXPECT_EQ(plate.GetChildByID("Image_wwf_0")->GetWidth(), 42);
    EXPECT_EQ(plate.GetChildByID("Image_wwf_1")->GetWidth(), 127);
    plate.SetLevel(150, false);
    EXPECT_EQ(TextOf(plate, "Text_Level").GetString(), "50");
    // The difference between level 5 and the smallest int does not fit in an int, so the
    // comparison must cope without overflowing.
    g_pMyPlayer->m_iLevel = std::numeric_limits<int>::min();
    plate.SetLevel(5, true);
    EXPECT_TRUE(plate.GetChildByID("Image_honor_0")->IsVisible());

    CUIBossNPC_HP& boss = *g_pUIHandler->GetUIBossNPC_HP();
    // The full health of 4,000,000,000 comes first and does not fit a signed 32-bit number. Read
    // as negative, it would not give 25 percent.
    world.Receive("3C 01 0000 00286BEE 00CA9A3B");  // 1 of 4 thousand millions
    EXPECT_EQ(TextOf(boss, "Text_HP").GetString(), "25");
    // A full health of 0 must show 0 and not lead to a division by it.
    world.Receive("3C 01 0000 00000000 05000000");
    EXPECT_EQ(TextOf(boss, "Text_HP").GetString(), "0");
    world.Receive("3C 02 B4000000");
    EXPECT_THAT(TextOf(boss, "Text_Time").GetString(), testing::StartsWith(" 3"));
    world.Receive("3C 03");
    EXPECT_FALSE(boss.IsVisible());
}

TEST(TargetPlate, ShowsHowWellAnyPlayerWouldFitAndNothingOfTheTargetBefore)
{
    TestWorld world;
    CUINPC_HP& plate = *g_pUIHandler->GetUINPC_HP();
    g_pMyPlayer->m_iLevel = 50;
    CPlayer& other = world.AddPlayer(101, TestWorld::Near(2, 0));
    other.m_iLevel = 50;
    plate.SetLevelImage(kLevelColours[1]);
    plate.ShowTarget(101);
    EXPECT_TRUE(plate.GetChildByID("Image_Harmony_0")->IsVisible());
    // Set again on purpose, so that there is something left over from the player when the pet
    // becomes the target.
    plate.SetLevelImage(kLevelColours[1]);
    world.AddPet(2600, 6003, TestWorld::Near(3, 0));
    plate.ShowTarget(2600);
    EXPECT_FALSE(plate.GetChildByID("Image_Level_1")->IsVisible());

    CHumanEntity& wolf = world.AddNpc(20001, 2101, TestWorld::Near(4, 0));
    g_pLifeEntityMgr->SelectTarget(20001);
    // Changed after the wolf was selected: the plate must follow the target's health and not keep
    // what it read on selection.
    wolf.SetHP(30);
    world.Frames();
    EXPECT_EQ(TextOf(plate, "Text_HP").GetString(), "30 / 100");
}

TEST(Customize, ALookIsTriedOnAndKeptOnceTheServerAgrees)
{
    TestWorld world;
    const CMyPlayer& me = *g_pMyPlayer;
    world.Receive("01 B4 0A00");
    CUICustomize& window = *g_pUIHandler->GetUICustomize();
    ASSERT_TRUE(window.IsVisible());
    world.TakeRequests();
    Push(window, "button_head_next");
    Push(window, "button_scale_next");
    EXPECT_EQ(me.m_byNaturalScaleStep, 1);
    // Must be read before OK is pressed, as OK puts the old look back until the server agrees. The
    // leading 1 is the new scale step.
    const std::string look = ToHex(ByteWriter().I8(1).I32(me.m_iHeadId).I32(me.m_iFaceId).Data());
    Push(window, "button_ok");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("01B5" + look));
    EXPECT_EQ(me.m_byNaturalScaleStep, 0);
    // The server repeats the look, and only this makes it last.
    world.Receive("01 B5 0A00" + look);
    EXPECT_EQ(me.m_byNaturalScaleStep, 1);
}

TEST(MiniMap, ShowsTheZoneAndItsVillagersOnEntry)
{
    TestWorld world;
    const CUIMap& map = *g_pUIHandler->GetUIMap();
    EXPECT_TRUE(map.IsVisible());
    EXPECT_EQ(GetZoneTitle(), "Willow Valley");
    ASSERT_THAT(map.GetMarks(), testing::Not(IsEmpty()));
    EXPECT_EQ(map.GetMarks().front().name, "Elder Ruo");
    EXPECT_TRUE(map.GetMarks().front().icon->IsVisible());
}

TEST(MiniMap, AMarkBlinksUntilItIsStopped)
{
    TestWorld world;
    CUIMap& map = *g_pUIHandler->GetUIMap();
    const MapMark& mark = map.GetMarks().front();
    map.BlinkMark(mark.npcId);
    // The mark changes every half second, beginning with lit.
    for (const bool lit : {true, false, true, false})
    {
        world.Frames();
        EXPECT_EQ(mark.icon->IsVisible(), lit);
        world.RunFor(0.5);
    }
    // After the loop the mark is lit again, so this half second takes it into the dark part.
    // Stopping there must still leave it visible.
    world.RunFor(0.5);
    map.BlinkMark(CUIMap::kNoNpc);
    EXPECT_TRUE(mark.icon->IsVisible());
}

TEST(MiniMap, FollowsThePlayerAndSpreadsItsMarks)
{
    TestWorld world;
    auto& positions = g_pTableMgr->npcPositions;
    positions.Clear();
    // All three stand on the same spot. The third differs in its angle, 0 instead of 362, and two
    // marks are all that come out.
    for (const int32_t id : {1, 2, 3})
        positions.Add(id) = {
            .id = id, .zoneId = 2, .npcId = 1000 + id, .angle = id < 3 ? 362.0f : 0, .x0 = 250, .z0 = 250};

    CUIMap& map = *g_pUIHandler->GetUIMap();
    map.SetWorldSize(512, 512);
    map.SetMyPos({256, 0, 256}, 0);
    const Rect& view = map.GetChildByID("Image_Map")->GetRegion();
    const auto pixelOf = [&](float x, float z) {
        return Point{ToInt(map.WorldToMap(x, z).x), ToInt(map.WorldToMap(x, z).y)};
    };
    map.MoveOffset(-100, 40);
    // The player stays in the centre whatever MoveOffset was given. A point 10 further in x and 20
    // in z lies 10 pixels to the right and 20 up, as screen y grows downwards.
    EXPECT_EQ(pixelOf(266, 276), (view.Center() + Point{10, -20}));

    ASSERT_EQ(map.GetMarks().size(), 2u);
    const CJ8UIBase& first = *map.GetMarks()[0].icon;
    EXPECT_TRUE(first.IsVisible());
    // Marks on one spot are moved apart by at least 12 pixels, so that both can be seen.
    EXPECT_GE(map.GetMarks()[1].icon->GetPos().y - first.GetPos().y, 12);

    // Close to the corner the view stops at the edge of the world, so the origin lies in its lower
    // left corner and not near the centre. The mark at 250, 250 is then out of view and hidden.
    map.SetMyPos({5, 0, 5}, 0);
    EXPECT_EQ(pixelOf(0, 0), (Point{view.left, view.bottom}));
    EXPECT_FALSE(first.IsVisible());
}
}  // namespace
