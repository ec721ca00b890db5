/*
 * Runs the main game as a player would see it: the tests press keys, click, post window events and
 * let game time pass, then read what the game holds in globals such as g_pMyPlayer, g_pUIHandler
 * and the engine. PlayingClient serves the tests that need a server's state or a second entry into
 * the world. TestWorld serves the rest, which put characters in directly and look at the requests
 * the client sent. Nothing happens between two inputs unless frames are run, so the order of
 * presses, RunFor and checks is part of what is tested.
 */
#include "procedures/GameProcMain.h"

#include "base/Clock.h"
#include "data/CommonMessages.h"
#include "engine/core/Device.h"
#include "net/EntryWait.h"
#include "net/GameSocket.h"
#include "platform/Cursor.h"
#include "platform/Files.h"
#include "platform/Window.h"
#include "platform/gfx/Device.h"
#include "procedures/ProcedureSwitch.h"
#include "tests/support/Hex.h"
#include "tests/support/Paths.h"
#include "tests/support/PlayingClient.h"
#include "tests/support/TestWorld.h"
#include "ui/Question.h"
#include "ui/UIScreen.h"
#include "windows/character/UIInfoMainLeft.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "world/CurrentZone.h"
#include "world/GameEng.h"
#include "world/MasterGroup.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/Player.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

namespace
{
using platform::Key;
using testing::Contains;
using testing::ElementsAre;
using testing::StartsWith;

TEST(MainGame, AnEmoteEndsMeditationAndTheKeysWorkAgain)
{
    PlayingClient client;
    g_pMyPlayer->SetCombatStance(false, true);
    client.RunFor(1);
    CUIGameInfo::RequestModeToggle();
    client.RunFor(4);
    // An assertion, because the walk at the end would prove nothing if the player had never begun
    // to meditate.
    ASSERT_TRUE(g_pMyPlayer->m_bMeditating);

    client.Press(Key::Enter);
    client.Type("/bow");
    client.Press(Key::Enter);
    client.Press(Key::Escape);
    client.RunFor(5);
    // Measured after the emote has had its five seconds, so that the distance below comes from the
    // W key alone.
    const Vector3 start = g_pMyPlayer->GetPosition();
    client.KeyDown(Key::W);
    client.RunFor(1);
    client.KeyUp(Key::W);
    EXPECT_GT(g_pMyPlayer->GetPosition().Distance(start), 1);
}

// The window's close button opens the system menu even then.
TEST(MainGame, WhoLeavesInTheMiddleOfAPromotionCanWalkTheNextTime)
{
    PlayingClient client;
    client.server.onRequest = {};
    // F9 frees the camera for a game master but not for an ordinary player, and the free camera is
    // what hides the cursor here.
    g_pMyPlayer->m_byGMMode = GMMode::Visible;
    g_pMyPlayer->m_classChange.StartClassChange(63);
    client.RunFor(1);
    client.Post(platform::CloseEvent{});
    client.ChooseInSystemMenu(2);
    client.Press(Key::F9);
    EXPECT_FALSE(platform::IsCursorVisible()) << "the free camera hides it";
    ASSERT_TRUE(client.RunUntil([] { return !g_bInMainGame; }, 20));
    EXPECT_TRUE(platform::IsCursorVisible());
    // The && matters: the arrival is awaited only once entering has succeeded. The valley is where
    // the player must end up before any ground is clicked.
    ASSERT_TRUE(client.EnterWorld() && client.AwaitArrival(stand_in::Scene::kValley));

    // F9 had switched the windows off before leaving. That state lives in a global and must not be
    // carried into the next session.
    EXPECT_TRUE(g_bShowUI);
    const Vector3 start = g_pMyPlayer->GetPosition();
    client.Click(Point{620, 420});
    client.RunFor(2);
    EXPECT_GT(g_pMyPlayer->GetPosition().Distance(start), 1);

    // The next promotion fades in as the first did.
    g_pMyPlayer->m_classChange.StartClassChange(63);
    // Two frames are enough to reach the fade. If the promotion that was broken off had left its
    // state behind, the switch would be found in some other state.
    client.Frames(2);
    EXPECT_EQ(GetSwitchState(), SwitchState::FadingIn);
}

TEST(MainGame, APromotionTakesNoKeyButEscape)
{
    stand_in::Character me = stand_in::Veteran();
    // With full fury any use shows as a lower number on the server, so the same keys can be
    // compared before and after Escape.
    me.fury = stand_in::Character::kFullFury;
    PlayingClient client(TestClient::Screen::Counting, {}, me);
    // The half second lets the request reach the server and be dealt with before its figure is
    // read. Without it the unchanged value during the promotion would prove little.
    const auto unleashFury = [&] {
        client.KeyDown(Key::LeftCtrl);
        client.Press(Key::Z);
        client.KeyUp(Key::LeftCtrl);
        client.RunFor(0.5);
    };

    g_pMyPlayer->m_classChange.StartClassChange(73);
    client.Press(Key::Enter);
    EXPECT_FALSE(g_pUIHandler->IsChatInputActive());
    client.Press(Key::I);
    EXPECT_FALSE(g_pUIHandler->GetInventory()->IsVisible());
    unleashFury();
    EXPECT_EQ(client.OnServer().fury, me.fury);
    // Escape ends the promotion, and the same two inputs, fury and inventory, are then repeated to
    // show that it was the promotion that held them back.
    client.Press(Key::Escape);
    EXPECT_FALSE(g_pMyPlayer->m_classChange.presenting);
    unleashFury();
    EXPECT_LT(client.OnServer().fury, me.fury);
    client.Press(Key::I);
    EXPECT_TRUE(g_pUIHandler->GetInventory()->IsVisible());
}

TEST(MainGame, AWalkIsReportedOnceASecond)
{
    TestWorld world;
    // The target is far enough away that the player is still walking when the last request is
    // counted. The start is reported at once, without waiting for a second to pass.
    ASSERT_TRUE(g_pMyPlayer->MoveToPoint(world.Near(3, 30)));
    EXPECT_THAT(world.TakeRequests(), ElementsAre(StartsWith("2201")));
    world.RunFor(1);
    // Throws away what the first second brought, so that the next window starts empty: three
    // seconds of walking must give exactly three reports. ElementsAre also fails on any other
    // request in between.
    world.TakeRequests();
    world.RunFor(3);
    EXPECT_THAT(world.TakeRequests(),
                ElementsAre(StartsWith("2201"), StartsWith("2201"), StartsWith("2201")));
}

TEST(MainGame, EscapeCallsOffLeavingAndOpensNothing)
{
    TestWorld world;
    g_pMyPlayer->SetPosition(TestWorld::Near(-200, -80));  // where leaving takes a while
    world.Press(Key::Escape);
    world.Click("Button_4");
    world.Frames(2);
    EXPECT_NE(world.MessageBoxText(), "");
    // This Escape must be used up by calling off the departure. Were it handled a second time, it
    // would open the system menu as the first one did.
    world.Press(Key::Escape);
    EXPECT_EQ(world.MessageBoxText(), "");
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUISystemMenu>());
}

TEST(MainGame, ThePlayerOutlastsAZoneChange)
{
    TestWorld world;
    world.AddNpc(20001, 2101, world.Near(0, 5));
    g_pLifeEntityMgr->SelectTarget(20001);
    // Kept as a plain pointer so that a player who was destroyed and made anew by the zone change
    // is noticed by the comparison below.
    const CMyPlayer* me = g_pMyPlayer;
    g_MasterGroup.master = GroupMaster{.id = 77, .online = true};
    // The player is entered as a disciple of a master who is online, which is what gives the
    // Master effect. The effect must still be there after every change of zone.
    g_MasterGroup.disciples[0] = Disciple{.id = static_cast<uint32_t>(me->GetTID()), .online = true};

    // The second has no row.
    for (const int zone : {3, 9999, TestWorld::kZoneId})
    {
        CGameProc::s_pProcMain->ChangeZoneTo(zone);
        // Tells the entry that the player has been placed. The frames after it let the new zone
        // settle before anything is checked.
        g_EntryWait.OnPlaced();
        world.Frames(3);
        EXPECT_EQ(g_pMyPlayer, me);
        EXPECT_EQ(me->GetZoneId(), zone);
        EXPECT_TRUE(me->GetStateFX(StateSlot::Master));
        EXPECT_EQ(g_pLifeEntityMgr->GetTarget(), nullptr);
        // TakeRequests empties the list, so each of the three passes has to send its own request.
        EXPECT_THAT(world.TakeRequests(), Contains(StartsWith("73")));
    }
    // The group is a global that outlives this world, and a later test would otherwise start with
    // a master.
    g_MasterGroup = {};
}

TEST(MainGame, TheNightGoesOnInTheNextZone)
{
    TestWorld world;
    // A frame is run first because the camera's background colour is brought up to date while
    // frames pass, not when the clock is set.
    const auto colourOfTheDistance = [&] {
        world.Frames();
        return CGameProc::s_pEng->GetCamera().GetBackColor();
    };
    const Color day = colourOfTheDistance();
    CGameProc::s_pProcMain->SetSkyClock(21, 30, 0);
    const Color night = colourOfTheDistance();
    // If night looked like day, the comparison after the zone change would hold whatever the game
    // did.
    ASSERT_NE(night, day);
    CGameProc::s_pProcMain->ChangeZoneTo(3);
    EXPECT_EQ(colourOfTheDistance(), night);
}

// As when the player hunts by itself, or keeps a stall, overnight.
TEST(MainGame, TheWorldGoesOnWhileTheWindowIsMinimised)
{
    for (const bool fullScreen : {false, true})
    {
        TestWorld world;
        platform::Window& window = *platform::Window::Current();
        ASSERT_TRUE(window.SetMode(window.ClientSize(), fullScreen));
        world.AddPlayer(300, world.Near(5, 0));
        world.AddNpc(20001, 2101, world.Near(3, 0)).SetAction({ActionType::Die});
        world.Post(platform::MinimizeEvent{true});
        g_pLifeEntityMgr->Find(300)->Leave();
        // One entity left means the player alone: the one who leaves and the dying NPC must both
        // be cleared away although the window is minimised.
        const auto isAlone = [] { return g_pLifeEntityMgr->All().size() == 1; };
        EXPECT_TRUE(world.RunUntil(isAlone)) << "full screen: " << fullScreen;

        world.RunFor(10);
        world.Post(platform::MinimizeEvent{false});
        world.Frames();
        // Ten seconds went by while minimised. A first frame that took them all in one step would
        // show about 10 here and throw every movement far ahead.
        EXPECT_LT(g_fFrameTime, 1) << "full screen: " << fullScreen;
    }
}

TEST(MainGame, TheServersCameraFlightHidesTheWindowsUntilItEnds)
{
    TestWorld world;
    CGameEng& engine = *CGameProc::s_pEng;
    const Vector3 eye = engine.GetCamera().GetEye();
    // Two frames with the same eye and different directions make up a nine second flight in which
    // the camera turns but does not travel.
    engine.RecordPathFrame(eye, {0, 0, 1}, TimePoint{0});
    engine.RecordPathFrame(eye, {1, 0, 0}, TimePoint{9});
    ASSERT_TRUE(engine.SavePath());
    // The recording is saved under a general name, while the server's order plays the one that
    // carries the number of the zone.
    platform::RenameFile("Record\\RecordList.dat", fmt::format("Record\\Zone_{}.dat", g_iEnterZoneID));
    world.Receive("AD 02 00000040 00004040");  // from its third second to its fourth
    // The ordered stretch lasts one second. Half a second in, the windows are hidden and their
    // buttons dead; after another full second, at 1.5, they must be back.
    world.RunFor(0.5f);
    EXPECT_FALSE(engine.IsInterfaceShown());
    world.Click(*g_pUIHandler->GetUIInfoMainLeft()->GetChildByID("Button_3"));
    EXPECT_FALSE(g_pUIHandler->GetInventory()->IsVisible());
    world.RunFor(1);
    EXPECT_TRUE(engine.IsInterfaceShown());

    // Starts a flight that is still under way when the zone changes, so that the change itself has
    // to end it.
    engine.SetPathPlayback(true);
    CGameProc::s_pProcMain->ChangeZoneTo(3);
    EXPECT_TRUE(engine.IsInterfaceShown()) << "it was over the other ground";
    g_EntryWait.OnPlaced();
    world.Frames(3);

    // The player must see that the connection was lost.
    engine.SetPathPlayback(true);
    const auto drawsAFrame = [&] {
        // The counter is read before and after and the difference taken, which leaves the draws of
        // the frames in between.
        const size_t before = g_pD3DDevice->Stats().draws;
        world.Frames();
        return g_pD3DDevice->Stats().draws - before;
    };
    const size_t without = drawsAFrame();
    g_bDisconnected = true;
    ForceCloseMsg(kMessageConnectionLost);
    // More draws than the same flight needed without the message means that the message box was
    // drawn although the windows are hidden.
    EXPECT_GT(drawsAFrame(), without);
}

TEST(MainGame, NobodyLeavesBeforeItCouldBeReadThatTheConnectionIsLost)
{
    // A fresh world for each way of answering, because a pass ends with the client no longer
    // running.
    for (const bool byKey : {true, false})
    {
        TestWorld world;
        world.Press(Key::Enter);
        // The chat is left open with half a word in it: an Enter meant for the chat must not
        // confirm a message that has just appeared.
        world.Type("Hel");
        g_bDisconnected = true;
        ForceCloseMsg(kMessageConnectionLost);
        const auto answer = [&] { byKey ? world.Press(Key::Enter) : world.Click("Button_Center"); };
        answer();
        EXPECT_TRUE(world.IsRunning()) << byKey;
        // The same answer that was ignored at once must be accepted 0.6 seconds later, so the
        // message cannot lock the player in either.
        world.RunFor(0.6);
        answer();
        EXPECT_FALSE(world.IsRunning()) << byKey;
    }
}

TEST(MainGame, F9HidesTheWindowsAndFreesAGameMastersCamera)
{
    struct Case
    {
        GMMode mode;
        bool flies;
    };
    TestWorld world;
    // The windows go and come back for everybody, but the camera flies in the two game master
    // modes alone. For None the expected value stays false on both presses.
    for (const auto& [mode, flies] :
         {Case{GMMode::None, false}, {GMMode::Visible, true}, {GMMode::Quiet, true}})
    {
        g_pMyPlayer->m_byGMMode = mode;
        for (const bool on : {true, false})
        {
            world.Press(Key::F9);
            EXPECT_EQ(g_bShowUI, !on);
            EXPECT_EQ(CGameProc::s_pEng->IsFreeCamera(), on && flies);
        }
    }

    // Neither a flight nor the loss of the rights leaves the player without windows.
    CGameEng& engine = *CGameProc::s_pEng;
    g_pMyPlayer->m_byGMMode = GMMode::Visible;
    world.Press(Key::F9);
    world.Press(Key::Digit4);
    // F9 was pressed once, so the windows are still switched off by it. The end of the playback
    // has to bring them back without a second press.
    engine.SetPathPlayback(false);
    EXPECT_TRUE(engine.IsInterfaceShown());
    world.Press(Key::F9);
    // The rights go while the camera is free. One frame later the camera must be bound again and
    // the windows shown, since F9 could no longer free it.
    g_pMyPlayer->m_byGMMode = GMMode::None;
    world.Frames();
    EXPECT_TRUE(engine.IsInterfaceShown() && !engine.IsFreeCamera());

    // What is hidden is not clicked.
    const CJ8UIBase& bagButton = *g_pUIHandler->GetUIInfoMainLeft()->GetChildByID("Button_3");
    g_pMyPlayer->m_byGMMode = GMMode::None;
    world.Press(Key::F9);
    // The same button is clicked twice, hidden and then shown, so the second click proves that the
    // first one missed because of the hiding and not because of its position.
    world.Click(bagButton);
    EXPECT_FALSE(g_pUIHandler->GetInventory()->IsVisible());
    world.Press(Key::F9);
    world.Click(bagButton);
    EXPECT_TRUE(g_pUIHandler->GetInventory()->IsVisible());
}

TEST(MainGame, NobodyTypesOrAgreesWhileTheWindowsAreHidden)
{
    constexpr int32_t kQuestion = 50059;
    TestWorld world;
    world.Press(Key::F9);
    world.Press(Key::Enter);
    world.Press(Key::F9);
    // If Enter had opened the chat unseen, the following F9 might not get through to the windows.
    EXPECT_TRUE(g_bShowUI);

    bool agreed = false;
    world.Press(Key::F9);
    // The question comes while the windows are hidden. Enter must not answer what nobody can read,
    // yet hiding must not drop the question: after the second F9 it can still be agreed to.
    AskYesNo(Asker::Player, kQuestion, {}, [&agreed] { agreed = true; });
    world.Press(Key::Enter);
    EXPECT_FALSE(agreed);
    world.Press(Key::F9);
    world.RunFor(1);
    world.Press(Key::Enter);
    EXPECT_TRUE(agreed);
}

TEST(MainGame, AScreenShotIsAJpegWithATrailer)
{
    // A real screen is needed because the picture itself is decoded and cropped below.
    TestWorld world(TestClient::Screen::Real);
    world.Press(Key::PrintScreen);
    world.Frames();

    const auto files = platform::ListFolder("ScreenShot");
    ASSERT_EQ(files.size(), 1u);
    EXPECT_THAT(files[0].name, testing::MatchesRegex("[0-9]{12}\\.jpg"));
    // FFD9 is the marker that ends a JPEG. The trailer stands behind it, where decoders have
    // already stopped reading.
    EXPECT_THAT(ToHex(*platform::ReadFile("ScreenShot\\" + files[0].name)),
                testing::EndsWith(ToHex(Hex("FFD9 00 'Quorbelstan~!!'"))));

    // With -regard-warnings a mere warning also makes the exit code non-zero, so a trailer that
    // disturbs the decoder fails the test. The strip cut out, 240 by 24 pixels from x 500 at the
    // top, is kept as a picture to look at.
    const std::string command = fmt::format("convert -regard-warnings '{}' -crop 240x24+500+0 '{}'",
                                            (world.Folder() / "ScreenShot" / files[0].name).string(),
                                            ShotPath("screenshot-stamp.png").string());
    EXPECT_EQ(std::system(command.c_str()), 0);
}
}  // namespace
