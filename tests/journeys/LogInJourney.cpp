#include "platform/Files.h"
#include "procedures/GameProcCharacterSelect.h"
#include "procedures/GameProcLogin.h"
#include "procedures/GameProcMain.h"
#include "procedures/GameProcServerSelect.h"
#include "settings/Account.h"
#include "settings/IniFile.h"
#include "settings/OptionMgr.h"
#include "tests/support/Hex.h"
#include "tests/support/OnlineClient.h"
#include "ui/J8UIEdit.h"
#include "ui/UIMsgBox.h"
#include "world/ServerList.h"

#include <gmock/gmock.h>

using platform::Key;
using stand_in::Role;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

namespace
{

const std::string kGreeting = "38";
const std::string kListRequest = "0002";
// Lengths come before texts: 05 for guest, and 40, which is 64, for the digits of the digest. The
// digest belongs to the word blossom, so a test that expects this request must type that word.
const std::string kLogInRequest =
    ToHex(Hex("0000 05 'guest' 40 '59D98C516F8B4E28E5548BBCAAA54679D9C85297231F678E63D50478A473C34B' 0000"));

// A missing control and one that is no string both end as a null pointer here. They give a text of
// their own, so that neither passes for an empty field.
std::string TextOf(std::string_view id)
{
    const auto* text = dynamic_cast<CJ8UIString*>(TestClient::Find(id));
    return text ? text->GetString() : "(not shown)";
}

// Gives false when no field has the focus at all.
bool HasFocus(std::string_view id)
{
    return g_pFocusedEdit && g_pFocusedEdit->GetID() == id;
}

// The connect button stands for the whole list. Being a plain function, this can be passed to
// RunUntil as it is.
bool ShowsServerList()
{
    return TestClient::Find("Button_Connect") != nullptr;
}

std::vector<std::string> LauncherWords(const OnlineClient& client, const std::string& key)
{
    return {"INET", "guest", key, "16777343", std::to_string(client.server.Port(Role::Login)), "7", "0", "1"};
}

// One server of a list, with a one-letter name, in hexadecimal.
std::string Listed(int id, char name, int users, int open = 1)
{
    // Numbers take two bytes, low one first, and only the low one is filled in, so id, users and
    // open must stay below 256. Listed(9, 'e', 100) gives 0900 01 'e' 6400 6400 0000 0000 0100.
    return fmt::format("{:02X}00 01 '{}' {:02X}00 6400 0000 0000 {:02X}00 ", id, name, users, open);
}

TEST(Journey, LogIn)
{
    OnlineClient client(TestClient::Screen::Real);
    ASSERT_TRUE(client.Start());
    EXPECT_THAT(client.TakeRequests(), ElementsAre(kGreeting));

    // A wrong password, under its published digest. The client then connects anew.
    client.Type("guest");
    client.Press(Key::Enter);
    EXPECT_TRUE(HasFocus("edit_pw"));
    client.Type("abc");
    client.Press(Key::Enter);
    EXPECT_EQ(client.MessageBoxText(), "The account or the password is wrong.");
    EXPECT_THAT(
        client.TakeRequests(),
        ElementsAre(ToHex(Hex("0000 05 'guest' 40 "
                              "'BA7816BF8F01CFEA414140DE5DAE2223B00361A396177A9CB410FF61F20015AD' 0000")),
                    kGreeting));
    // Only the password is emptied. The account stays, which is why the next try types nothing but
    // the password and still sends guest.
    EXPECT_EQ(TextOf("edit_pw"), "");
    client.Click("Button_Center");
    EXPECT_TRUE(HasFocus("edit_pw")) << "the next try must not be typed in clear";

    // Eight at a jump and two by frames make ten, the time that has to lie between two attempts.
    client.GetClock().Advance(8);
    client.RunFor(2);  // frame by frame, so that the blossoms fall
    client.Type("blossom");
    client.Click("Button_restoreID");
    // Takes the mouse off the button just clicked before the picture is made.
    client.MoveMouse({});
    client.Shot("login");
    client.Click("Button_Login");
    client.Click("Button_Login");  // during the fade, to no effect
    ASSERT_TRUE(client.RunUntil(ShowsServerList));
    // A single log-in request, although the button was clicked twice.
    EXPECT_THAT(client.TakeRequests(), ElementsAre(kLogInRequest, kListRequest));
    EXPECT_EQ(g_strSessionKey, "sample-session-key");

    // The server says why neither a full one nor a closed one can be chosen.
    for (const char* row : {"Area_Server3", "Area_Server4"})
    {
        client.Click(row);
        client.Click("Button_Connect");
        ASSERT_TRUE(client.RunUntil([&] { return client.MessageBoxText() != ""; })) << row;
        client.Press(Key::Enter);
    }
    client.Click("Area_Server1");
    client.Shot("server-select");
    // One request for each of the two refused rows. Marking Area_Server1 has sent nothing.
    EXPECT_THAT(client.TakeRequests(), SizeIs(2));

    client.Click("Button_Group1");
    client.DoubleClick(*client.Find("Area_Server1"));
    // After 0004 come the group and the server, two bytes each with the low one first: group 1 and
    // server 12. The row clicked was number 1, so it is the server's id that goes out, not its
    // row.
    EXPECT_THAT(client.TakeRequests(), ElementsAre("000401000C00"));
    ASSERT_TRUE(
        client.RunUntil([] { return CGameProc::s_pProcActive == CGameProc::s_pProcCharacterSelect; }));
    EXPECT_EQ(client.server.Current().GetRole(), Role::Game);
    EXPECT_EQ(g_strServerName, "Snow Pass");
    EXPECT_THAT(client.Log().LinesWith("Load Fail"), IsEmpty());

    // The client is stopped before its files are read, so that what it writes on closing is
    // searched too. The password, the beginning of its digest and the sample keys must appear in
    // neither file.
    client.Stop();
    for (const char* file : {"Log.txt", "RED_Izidoriv.ini"})
        for (const char* secret : {"blossom", "59D98C516F8B", "sample-"})
            EXPECT_THAT(*platform::ReadTextFile(file), Not(HasSubstr(secret))) << file;
}

TEST(LogInScreen, AWrongPasswordIsMendedByKeyboard)
{
    OnlineClient client;
    ASSERT_TRUE(client.Start());
    client.Type("guest");
    client.Press(Key::Enter);
    client.Type("abc");
    client.Press(Key::Enter);
    ASSERT_NE(client.MessageBoxText(), "");
    // Eleven is past the ten-second limit, so the next Enter counts as a new attempt.
    client.GetClock().Advance(11);
    // The message box has not been answered. A click on the field must be enough to go on typing.
    client.Click("edit_pw");
    client.Type("blossom");
    client.Press(Key::Enter);
    EXPECT_TRUE(client.RunUntil(ShowsServerList));
}

TEST(Journey, LogInRemembersTheAccountAndTheServer)
{
    OnlineClient client;
    ASSERT_TRUE(client.Start());
    // The first click has the account remembered, and the same click in the second run takes that
    // back, after which GetID() is empty.
    client.Click("Button_restoreID");
    ASSERT_TRUE(client.LogIn());
    client.Click("Button_Group1");
    client.Click("Area_Server1");
    ASSERT_TRUE(client.ChooseServer());
    client.Stop();

    ASSERT_TRUE(client.Start());
    EXPECT_EQ(TextOf("edit_id"), "guest");
    EXPECT_TRUE(HasFocus("edit_pw"));
    client.Click("Button_restoreID");
    client.Press(Key::Enter);  // too early for the log-in, and must not choose a server later
    client.Type("blossom");
    client.Click("Button_Login");
    ASSERT_TRUE(client.RunUntil(ShowsServerList));
    EXPECT_EQ(g_pOptionMgr->GetID(), "");

    // A few frames give the early Enter time to do harm. The list request must still be the last
    // one sent.
    client.Frames(3);
    EXPECT_EQ(client.TakeRequests().back(), kListRequest);
    // Two keys, but one request, and it names the group and the server chosen in the first run.
    client.Press(Key::Enter);
    client.Press(Key::KeypadEnter);
    EXPECT_THAT(client.TakeRequests(), ElementsAre("000401000C00"));
}

TEST(Journey, LogInAttemptsAreTenSecondsApart)
{
    OnlineClient client;
    ASSERT_TRUE(client.Start());
    client.Type("guest");
    const auto attempt = [&] {
        client.Click("edit_pw");
        client.Type("wrong");
        client.Press(Key::Enter);
        // Read before the box is closed, since there is no text to read afterwards.
        const std::string told = client.MessageBoxText();
        client.Click("Button_Center");
        // Three more after each attempt, so the clock has been moved by 3, 6 and 9 before the
        // second, third and fourth. The middle two are held back, each with its own message, and
        // the fourth is judged again.
        client.GetClock().Advance(3);
        return told;
    };
    EXPECT_THAT(attempt(), HasSubstr("is wrong"));
    EXPECT_THAT(attempt(), HasSubstr("ten seconds"));
    EXPECT_THAT(attempt(), HasSubstr("a few seconds more"));
    EXPECT_THAT(attempt(), HasSubstr("is wrong"));
}

TEST(Journey, LogInByTheLauncher)
{
    OnlineClient client;
    ASSERT_TRUE(client.Start(LauncherWords(client, "sample-login-key")));
    EXPECT_EQ(client.Find("edit_id"), nullptr);
    ASSERT_TRUE(client.RunUntil(ShowsServerList));
    // The launcher's key goes out as it is, without a digest: 10 is 16, the length of
    // sample-login-key. The number at the end is 0100 here, against 0000 for a typed password.
    EXPECT_THAT(
        client.TakeRequests(),
        ElementsAre(kGreeting, ToHex(Hex("0000 05 'guest' 10 'sample-login-key' 0100")), kListRequest));
    client.Stop();

    // A notice changes nothing, and a refusal ends the program.
    client.server.Ignore(0);
    ASSERT_TRUE(client.Start(LauncherWords(client, "stale")));
    client.Frames();
    g_pMsgBox->SetVisible(false);  // what the stand-in says to a stale key
    client.Receive("0008 00 02 'Hi'");
    client.Click("Button_Center");
    ASSERT_TRUE(client.IsRunning());
    // The byte after 0001 is the result and decides what follows: 03 ends the program once the box
    // is closed, 02 in the loop below leads to the log-in screen, and 01 in later tests accepts.
    // Then come the length and the text.
    client.Receive("0001 03 06 'Banned'");
    client.Click("Button_Center");
    EXPECT_FALSE(client.IsRunning());
    client.Stop();

    // One whose number is 2 leaves it to the player, and so does silence.
    for (const bool answered : {true, false})
    {
        ASSERT_TRUE(client.Start(LauncherWords(client, "sample-login-key")));
        client.Frames();
        if (answered)
        {
            client.Receive("0001 02 04 'Busy'");
            client.Click("Button_Center");
        }
        else
            client.GetClock().Advance(11);
        client.Frames(2);
        // The launcher's account is kept and the cursor waits in the password, so the player has
        // only that to type.
        EXPECT_EQ(TextOf("edit_id"), "guest");
        EXPECT_TRUE(HasFocus("edit_pw"));
        client.Stop();
    }
}

TEST(Journey, LogInFadesOutOnTheLastMessage)
{
    OnlineClient client;
    ASSERT_TRUE(client.Start() && client.LogIn());
    client.Click("Button_Connect");
    client.Frames(2);
    // The connection is cut two frames after the choice. The message must still stand when five
    // more have run, and the program ends only when it is closed.
    client.server.Current().HangUp();
    client.RunFor(5);
    EXPECT_THAT(client.MessageBoxText(), HasSubstr("was lost"));
    client.Click("Button_Center");
    EXPECT_FALSE(client.IsRunning());
}

TEST(Journey, LogInTriesEveryListedServer)
{
    OnlineClient client;
    // Entry 0 has just a port, entry 1 an empty address, and entry 2 an address without a port.
    // The file has to be there before Start. One greeting and no message box show that the useless
    // entries are passed over quietly.
    platform::SaveFile("Server.ini", "[LOGIN_SERVER]\nCOUNT=3\nPort_0=1\nIP_1=\nIP_2=localhost\n");
    ASSERT_TRUE(client.Start());
    EXPECT_THAT(client.TakeRequests(), ElementsAre(kGreeting));
    EXPECT_EQ(client.MessageBoxText(), "") << "one has answered";
    client.Stop();

    client.server.StopListening(Role::Login);
    ASSERT_TRUE(client.Start());
    EXPECT_THAT(client.MessageBoxText(), HasSubstr("No log-in server"));
    client.Click("Button_Center");
    EXPECT_FALSE(client.IsRunning());
}

TEST(Journey, LogInIsRepeatedSilentlyWhenTheGameServerIsDown)
{
    OnlineClient client;
    ASSERT_TRUE(client.Start() && client.LogIn());
    // Forgets the first log-in, so that the list checked below begins with the choice of the
    // server.
    client.TakeRequests();
    client.server.StopListening(Role::Game);
    client.Click("Button_Connect");
    client.Frames();
    EXPECT_THAT(client.MessageBoxText(), HasSubstr("Could not connect"));

    // The list has to vanish before its return is awaited, or the second wait would be satisfied
    // by the old one.
    ASSERT_TRUE(client.RunUntil([] { return !ShowsServerList(); }));
    EXPECT_EQ(client.Find("edit_id"), nullptr);
    ASSERT_TRUE(client.RunUntil(ShowsServerList));
    // The choice of group 0 and server 1 fails, and the client greets, logs in and asks for the
    // list again by itself, with the same digest and no typing.
    EXPECT_THAT(client.TakeRequests(), ElementsAre("000400000100", kGreeting, kLogInRequest, kListRequest));

    // There is time to read why, until the next choice.
    client.RunFor(2);
    EXPECT_THAT(client.MessageBoxText(), HasSubstr("Could not connect"));
    // The new choice stays unanswered, so it is the choice itself that must clear the old message.
    client.server.Ignore(0);
    client.Click("Area_Server1");
    client.Click("Button_Connect");
    EXPECT_EQ(client.MessageBoxText(), "");
}

TEST(LogIn, AServerThatHangsUpCanStillSayWhy)
{
    OnlineClient client;
    // The hang-up follows the reply at once, and the reply's reason must win over the news of a
    // lost connection. All sessions are cut because the two uses are at different stages, one
    // after choosing a server and one while logging in. Stop at the end allows the second use to
    // start again.
    const auto isToldAtTheEnd = [&](const char* reply, const char* reason) {
        client.Receive(reply);
        for (stand_in::Session& session : client.server.Sessions())
            session.HangUp();
        client.Frames(2);
        EXPECT_EQ(client.MessageBoxText(), reason);
        client.Click("Button_Center");
        EXPECT_FALSE(client.IsRunning());
        client.Stop();
    };
    ASSERT_TRUE(client.Start() && client.LogIn());
    // Commands are ignored by their first byte, so 1 silences the answers to 01 while the choice
    // of a server, which is 0004, still works.
    client.server.Ignore(1);
    ASSERT_TRUE(client.ChooseServer());
    isToldAtTheEnd("0101 01000000 00000000 00000000", "This version of the game is out of date.");

    client.server.Ignore(0);
    ASSERT_TRUE(client.Start(LauncherWords(client, "stale")));
    isToldAtTheEnd("0001 03 06 'Banned'", "Banned");
}

TEST(LogIn, ARefusalIsReadThoughOtherListedServersHaveNoAddress)
{
    OnlineClient client;
    std::string list = "[LOGIN_SERVER]\nCOUNT=20\n";
    // Entries 1 to 19 get an empty address and entry 0 is not mentioned. Failures on those
    // nineteen must not cover the answer of the one that works.
    for (int server = 1; server < 20; ++server)
        list += fmt::format("IP_{}=\n", server);
    platform::SaveFile("Server.ini", list);
    ASSERT_TRUE(client.Start());
    client.Type("guest");
    client.Press(Key::Tab);
    client.Type("wrong");
    client.Press(Key::Enter);
    EXPECT_THAT(client.MessageBoxText(), HasSubstr("is wrong"));
}

void LogInToSilence(OnlineClient& client)
{
    ASSERT_TRUE(client.Start());
    // Set after Start, so that only the log-in that follows meets with silence.
    client.server.Ignore(0);
    client.Type("guest");
    client.Press(Key::Tab);
    client.Type("blossom");
    client.Press(Key::Enter);
}

TEST(LogIn, AnAttemptThatComesTooEarlyLeavesTheOneUnderWayAlone)
{
    OnlineClient client;
    ASSERT_NO_FATAL_FAILURE(LogInToSilence(client));
    client.Click("edit_id");
    // The field no longer reads guest. If the attempt that came too early had replaced the
    // account, the last check would show it.
    client.Type("2");
    client.Click("Button_Login");
    EXPECT_THAT(client.MessageBoxText(), HasSubstr("ten seconds"));
    client.Receive("0001 01 00 00 00 00");
    EXPECT_EQ(g_strAccount, "guest");
}

TEST(LogIn, ASilentServerLeavesAWayOn)
{
    OnlineClient client;
    ASSERT_NO_FATAL_FAILURE(LogInToSilence(client));
    client.GetClock().Advance(11);
    client.Frames(2);
    EXPECT_TRUE(HasFocus("edit_pw"));

    // Its answers come after all, to two tries at once.
    client.Press(Key::Enter);
    client.Receive("0001 01 00 00 00 00");
    // The first answer accepts and makes the client ask for the list, and the second refuses. Both
    // log-ins and the list request are on record, no list is shown, and the exit button must still
    // work.
    client.Receive("0001 03 06 'In use'");
    client.RunFor(2);
    EXPECT_THAT(client.TakeRequests(), ElementsAre(kGreeting, kLogInRequest, kLogInRequest, kListRequest));
    EXPECT_FALSE(ShowsServerList());
    client.GetClock().Advance(5);
    client.Frames(2);
    client.Click("Button_Exit");
    EXPECT_FALSE(client.IsRunning());
}

TEST(Journey, LogInRenamesOldFoldersOnce)
{
    OnlineClient client;
    platform::SaveFile("userdata\\abc\\Data.ini", "kept");
    // In the second run the setting is back at 0 but the folder already has its new name, and the
    // file must still be found there. That name holds the character codes of b, c and a, three
    // digits each.
    for (int run = 0; run < 2; ++run)
    {
        CIniFile(kSharedSettingsFile).SetInt("Zaza Online", "USERDATA", 0);  // as in a new file
        ASSERT_TRUE(client.Start());
        client.Stop();
        EXPECT_EQ(platform::ReadTextFile("userdata\\098099097\\Data.ini"), "kept");
    }
}

TEST(Journey, LogInShowsAnyServerList)
{
    OnlineClient client;
    ASSERT_TRUE(client.Start() && client.LogIn());
    client.server.Ignore(0);

    // Out of order, with an id and a key given twice, a key that has no button, and more servers than rows.
    std::string many;
    for (int id = 0; id < 12; ++id)
        many += Listed(id, 'm', 0);
    // Four groups are announced. Each has two numbers, a name and a count of servers, and its
    // button goes by the second number: A and X share 0, Y has 9, and V2 B has 3 with twelve
    // servers.
    client.Receive("0003 0400  0100 0000 01 'A' 0600 " + Listed(9, 'e', 100) + Listed(1, 'a', 19) +
                   Listed(1, 'x', 0) + Listed(2, 'b', 20) + Listed(3, 'c', 74, 2) + Listed(4, 'd', 75) +
                   " 0200 0000 01 'X' 0100 " + Listed(1, 'x', 0) + " 0300 0900 01 'Y' 0000" +
                   " 0400 0300 04 'V2 B' 0C00 " + many);
    // Rows go by id, so e, sent first with id 9, ends on row 4. Row 0 has 19 users and is low,
    // rows 1 and 2 have 20 and 74 and are in the middle, and row 3 has 75 and is high.
    for (const char* shown : {"Progress_LowServer0", "Progress_MidServer1", "Progress_MidServer2",
                              "Progress_HighServer3", "Image_ServerState4", "Button_Group3"})
        EXPECT_NE(client.Find(shown), nullptr) << shown;
    EXPECT_EQ(client.Find("Button_Group1"), nullptr);
    // Of the two servers with id 1, the one that came first is kept.
    EXPECT_EQ(TextOf("Text_Server0"), "a");

    // Promises one server and stops after its id, at byte 14. The three groups from before must
    // remain: A, Y and V2 B, as X repeated a key.
    client.Receive("0003 0100 0100 0000 01 'A' 0100 0100");
    EXPECT_EQ(g_ServerGroups.size(), 3u) << "a short list changes nothing";
    EXPECT_TRUE(
        client.Log().Contains("packet 0/3 of 14 bytes is short or senseless: reading ended at byte 14"));

    client.TakeRequests();
    client.Click("Button_Group3");
    client.Click("Area_Server9");
    client.Click("Button_Connect");
    EXPECT_THAT(client.TakeRequests(), ElementsAre("000403000900"));
    EXPECT_EQ(CGameProc::s_pProcMain->GetTableSet(), 1);

    client.Click("Button_Connect");
    EXPECT_THAT(client.TakeRequests(), IsEmpty()) << "the answer is awaited";
    // A refusal ends the waiting, so the same choice can be sent once more with the same bytes.
    client.Receive("0005 00 02 'No'");
    EXPECT_EQ(client.MessageBoxText(), "No");
    client.Click("Button_Center");
    client.Click("Button_Connect");
    EXPECT_THAT(client.TakeRequests(), ElementsAre("000403000900"));
}

TEST(Journey, LogInServerHangsUp)
{
    OnlineClient client;
    ASSERT_TRUE(client.Start());
    client.Exchange();
    // A few raw bytes go out just before the cut, and the loss must be reported all the same.
    client.server.Current().SendRaw(Hex("AA55 0900 0001"));
    client.server.Current().HangUp();
    client.Frames();
    EXPECT_THAT(client.MessageBoxText(), HasSubstr("was lost"));
}

}  // namespace
