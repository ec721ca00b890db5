/*
 * Starts the program in the ways a player or a launcher would and checks how it runs and how it
 * ends. A case creates a TestClient, may change its installation, clock or arguments, and calls
 * Start; Stop then gives the exit code. Start-ups that must fail are judged by that code and by
 * the single system message shown to the player.
 */
#include "base/CodePage.h"
#include "engine/core/Device.h"
#include "platform/Files.h"
#include "platform/gfx/Device.h"
#include "procedures/GameProcCredits.h"
#include "procedures/GameProcLogin.h"
#include "procedures/ProcedureSwitch.h"
#include "settings/Account.h"
#include "settings/OptionMgr.h"
#include "tests/support/JourneyRecord.h"
#include "tests/support/SpareDisplay.h"
#include "tests/support/TestClient.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIManager.h"
#include "ui/UIScreen.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace
{

// The first argument the program demands. With another word in its place it names the launcher and
// ends, as the second case of the wrong command lines shows.
const std::string kToken = "!QorvaBelmintStartup~#";

TEST(Journey, StartUpAndClose)
{
    TestClient client(TestClient::Screen::Real);
    ASSERT_TRUE(client.Start());
    EXPECT_NE(CGameProc::s_pProcLogin, nullptr);
    EXPECT_EQ(CGameProc::s_pProcActive, CGameProc::s_pProcLogin);
    client.RunFor(0.2);

    client.Post(platform::CloseEvent{});
    EXPECT_FALSE(client.IsRunning());
    EXPECT_EQ(client.Stop(), 0);
    // Stop must also release the procedures, or the second start at the end of this test would
    // meet leftovers of the first run.
    EXPECT_EQ(CGameProc::s_pProcLogin, nullptr);
    EXPECT_THAT(client.SystemMessages(), IsEmpty());
    EXPECT_THAT(client.Log().LinesWith("Load Fail"), IsEmpty());

    // The file is in code page 949 while the expected lines are UTF-8. It is read after Stop, as
    // its closing line is written only then.
    const std::string log = cp949::ToUtf8(*platform::ReadTextFile("Log.txt"));
    size_t position = 0;
    for (const char* line :
         {"---\r\n// 로그 파일 기록 시작 [11월 ", "실행경로 : /", "초]  ##########  Release Start",
          "      ToolTip (0.0)\r\n", "      Current Scene (", "      s_pSocket (", "      s_pEng (",
          "      s_pCustomizeMgr (", "// 로그 파일 기록 끝 ["})
    {
        // Each search starts where the last one matched, so the lines must appear in this order
        // and not merely somewhere in the file.
        position = log.find(line, position);
        ASSERT_NE(position, std::string::npos) << line << " in\n" << log;
    }

    EXPECT_TRUE(client.Start()) << "a second run in the same process";
}

TEST(Journey, AScreenSizeFromALargerDisplayIsCutToThisOne)
{
    journey_record::LeaveOut();
    const SpareDisplay display;
    TestClient client(TestClient::Screen::Desktop);
    client.SetScreenSize({1920, 1080});
    ASSERT_TRUE(client.Start());
    // Each side is cut by itself: 1920 becomes 1280 and 1080 becomes 1024. The options take over
    // the new width as well.
    EXPECT_EQ(g_UIScreen.size, (Size{1280, 1024}));
    EXPECT_EQ(g_pOptionMgr->screenWidth, 1280);
}

TEST(Journey, TheLogOfOneRunCannotFillTheDisk)
{
    TestClient client;
    ASSERT_TRUE(client.Start());
    // Far more lines than one run may write. The log must end with the notice, so neither the rest
    // of the flood nor the line after it gets in.
    for (int i = 0; i < 200'000; ++i)
        WriteLog("flood");
    WriteLog("too late");
    client.Log().Clear();

    const std::string log = *platform::ReadTextFile("Log.txt");
    EXPECT_TRUE(log.ends_with("the rest of this run is left out\r\n"));
    client.Stop();

    // Nor can weeks of runs.
    platform::SaveFile("Log.txt", std::string(20'000'000, 'x'));
    ASSERT_TRUE(client.Start());
    // The old file of 20 million bytes must not be carried on; after the start only the few lines
    // of the new run are left.
    EXPECT_LT(platform::ReadTextFile("Log.txt")->size(), 10'000u);
}

TEST(Journey, AClickEndsTheCredits)
{
    TestClient client(TestClient::Screen::Real);
    ASSERT_TRUE(client.Start());
    // Without a fade the switch is complete after the single frame that follows.
    RequestProcedure(CGameProc::s_pProcCredits.get(), Fade::None);
    client.Frames();
    client.Shot("credits");

    client.MouseDown(platform::MouseButton::Right);
    EXPECT_FALSE(client.IsRunning());
    EXPECT_EQ(client.Stop(), 0);
}

TEST(Journey, AMessageBoxCanEndTheProgram)
{
    TestClient client;
    ASSERT_TRUE(client.Start());

    // The same box is shown twice, because QuitOnOk has to tell the answers apart: Cancel only
    // closes the box, OK ends the program with code 0.
    CGameProc::ShowMessageBox("Leave?", BoxStyle::OkCancel, QuitOnOk);
    client.Click("Button_Cancel");
    EXPECT_EQ(client.MessageBoxText(), "");
    EXPECT_TRUE(client.IsRunning());

    CGameProc::ShowMessageBox("Leave?", BoxStyle::OkCancel, QuitOnOk);
    client.Click("Button_OK");
    EXPECT_FALSE(client.IsRunning());
    EXPECT_EQ(client.Stop(), 0);
}

TEST(Journey, EnterAndEscapeAnswerAMessageBox)
{
    using Key = TestClient::Key;
    TestClient client;
    ASSERT_TRUE(client.Start());

    std::vector<BoxAnswer> answers;
    for (const BoxStyle style : {BoxStyle::OkCancel, BoxStyle::Ok})
    {
        for (const Key key : {Key::Enter, Key::Escape})
        {
            CGameProc::ShowMessageBox("Well?", style, [&](BoxAnswer answer) { answers.push_back(answer); });
            client.Press(key);
        }
    }
    // Pairs of Enter and Escape, first for the box with two buttons and then for the one with OK
    // alone. Escape means Cancel only where there is such a button; otherwise it counts as OK.
    EXPECT_THAT(answers, ElementsAre(BoxAnswer::Ok, BoxAnswer::Cancel, BoxAnswer::Ok, BoxAnswer::Ok));

    // They come before a field that has the focus.
    const UIPtr<CJ8UIEdit> field = MakeUI<CJ8UIEdit>();
    field->Init(g_pJ8UIManager);
    field->SetFocus();
    answers.clear();
    for (const BoxStyle style : {BoxStyle::Ok, BoxStyle::OkCancel})
    {
        client.RunFor(1);  // or it would be a double press
        CGameProc::ShowMessageBox("Well?", style, [&](BoxAnswer answer) { answers.push_back(answer); });
        client.Press(Key::Enter);
    }
    EXPECT_THAT(answers, ElementsAre(BoxAnswer::Ok, BoxAnswer::Ok));
}

// Each pass is made to cost one millisecond, so the time that goes by is what the program itself
// waits. That wait sets the pace both while drawing and while minimised.
TEST(Journey, DrawsAsOftenAsTheDisplayAndNotWhileMinimised)
{
    TestClient client;
    ASSERT_TRUE(client.Start());
    // A machine that needs no time for a frame.
    client.beforeFrame = [&] { client.GetClock().Advance(0.001 - TestClient::kFrameSeconds); };

    constexpr int kPasses = 60;
    // Returns the milliseconds and the drawn frames of sixty passes, both as differences, so the
    // runs can follow each other on one client.
    const auto run = [&](bool minimized) {
        client.Post(platform::MinimizeEvent{minimized});
        const int64_t start = Clock::Milliseconds();
        const size_t drawn = g_pD3DDevice->Stats().frames;
        client.Frames(kPasses);
        return std::pair(Clock::Milliseconds() - start, g_pD3DDevice->Stats().frames - drawn);
    };
    // 960 ms over 60 passes is 16 ms each, about the pace of a 60 Hz display. Minimised, a pass
    // takes 50 ms and draws nothing, and the last run shows that drawing resumes.
    EXPECT_EQ(run(false), std::pair(int64_t{960}, size_t{kPasses}));
    EXPECT_EQ(run(true), std::pair(int64_t{3000}, size_t{0}));
    EXPECT_EQ(run(false).second, kPasses);
}

TEST(Journey, TheLauncherLogsInAutomatically)
{
    TestClient client;
    // The address comes as one decimal number with its first byte lowest: 16777343 is 127 + 1 *
    // 16777216, which reads as 127.0.0.1.
    client.StartWithArguments({kToken, "INET", "abc", "s3cret", "16777343", "15100", "7", "0", "1"});

    EXPECT_EQ(g_strAccount, "abc");
    EXPECT_EQ(g_strLoginKey, "s3cret");
    EXPECT_TRUE(g_bAutoLogin && g_bAutoLoginFlag && !g_bShowLoginScene);
    EXPECT_EQ(g_LauncherServer.address, "127.0.0.1");
    EXPECT_EQ(g_LauncherServer.port, 15100);
    EXPECT_EQ(g_LauncherServer.id, 7);

    client.Stop();
    // The login key must not end up in the log. A missing file counts as a failure too, since the
    // fallback text contains the key.
    EXPECT_THAT(platform::ReadTextFile("098099097_Log.txt").value_or("s3cret"), Not(HasSubstr("s3cret")));
}

TEST(Journey, AWrongCommandLineIsExplained)
{
    // Each row pairs arguments with a part of the message they must bring. The limits are tried
    // just outside: port 65536 is one above the highest, and the last argument is 2 where 0 or 1
    // is wanted.
    const struct
    {
        std::vector<std::string> arguments;
        const char* told;
    } cases[] = {
        {{}, "launcher"},
        {{"token", "XPROCESS", "127.0.0.1", "15100"}, "launcher"},
        {{kToken}, "XPROCESS or INET"},
        {{kToken, "XPROCESS", "127.0.0.1"}, "address and a port"},
        {{kToken, "XPROCESS", "127.0.0.1", "65536"}, "port must be"},
        {{kToken, "INET", "abc", "key", "127.0.0.1", "15100", "7", "0", "1"}, "32-bit number"},
        {{kToken, "INET", "abc", std::string(256, 'k'), "1", "15100", "7", "0", "1"}, "wrong length"},
        {{kToken, "INET", "abc", "key", "1", "15100", "7", "0", "2"}, "0 or 1"},
    };
    for (const auto& [arguments, told] : cases)
    {
        // A new client for each case keeps the messages apart, so exactly one is expected every
        // time.
        TestClient client;
        EXPECT_FALSE(client.StartWithArguments(arguments));
        EXPECT_EQ(client.Stop(), Application::kBadCommandLine);
        EXPECT_THAT(client.SystemMessages(), ElementsAre(HasSubstr(told)));
    }
}

TEST(Journey, AMissingInstallationIsExplained)
{
    TestClient client;
    // Created after the client, so that this empty folder is the installation that Start finds.
    const TempInstallation empty;
    EXPECT_FALSE(client.Start());
    EXPECT_EQ(client.Stop(), Application::kBadInstallation);
    EXPECT_THAT(client.SystemMessages(), ElementsAre(HasSubstr("not installed")));
    // A start that fails this early must leave nothing behind in the folder, not even a log.
    EXPECT_THAT(platform::ListFolder(""), IsEmpty());
}

TEST(Journey, AMissingFileEndsStartUpWithOneMessage)
{
    for (const char* file : {"Data\\tb_Message.tbl", "UI\\tooltip.uif", "UI\\ui_MsgBox.uif"})
    {
        TestClient client;
        // The file has to go between the creation of the client and its start. A new client in
        // each pass means that only one file is missing at a time.
        ASSERT_TRUE(platform::RemoveFile(file));
        EXPECT_FALSE(client.Start()) << file;
        EXPECT_EQ(client.Stop(), Application::kBadInstallation);
        // The first missing file ends the start, so no further messages pile up behind it.
        EXPECT_EQ(client.SystemMessages().size(), 1u);
    }
}

}  // namespace
