/*
 * Feeds lines of the messenger's IRC-like protocol into g_pIrc, works the windows with clicks and
 * keys, and compares the lines that the client wants to send. A static line sink stands in for the
 * connection, and the fixture logs in with three friends and two groups. Outgoing lines collect in
 * one buffer, which Sent() empties, so a check covers only what came since the last call and the
 * order of calls matters. Rows() and LinesOf() read results back from the strings in the windows.
 * Time passes through RunFor() or the test clock, followed by frames in which the client notices
 * it.
 */
#include "base/CodePage.h"
#include "data/Texts.h"
#include "sandbox/server/MessengerPeer.h"
#include "settings/IniFile.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIManager.h"
#include "ui/J8UIString.h"
#include "ui/UIMsgBox.h"
#include "windows/messenger/MSNEventHandler.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/messenger/UIMSNLogMessage.h"
#include "windows/messenger/UIMSNTalk.h"
#include "windows/messenger/UIMSNTalkCenter.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UISystemMenu.h"
#include "world/WorldChannel.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace testing;

namespace
{
// The messenger of the character Mira, logged in, with lines in place of a connection.
class Messenger : public Test, public TestWorld
{
protected:
    Messenger()
    {
        // Set before the log-in request, so that the log-in's own lines are caught as well.
        CIrcClient::s_lineSink = [this](std::string_view line) { m_sent.emplace_back(line); };
        window.SetClassMark(kClass);
        g_pIrc->Request(IrcRequest::LogIn, {.name = GetMSNID()});
        Say("Welcome_portal_irc_server");
        Succeed("GETGROUPLIST:Guild,1,Hunters,2");
        // The number after a friend is that of a group in the list above: Daon is in Guild (1),
        // Sora in Hunters (2), and Yuna with 0 is in none and appears under "Friends".
        Succeed("GETFRIENDLIST:Daon,1,Sora,2,Yuna,0");
        window.SetVisible(true);
        Frames(2);
        // Both buffers are emptied, so that a test sees nothing of the log-in.
        Sent();
        TakeRequests();
    }
    // The sink is static and holds a pointer to this fixture, so it must not outlive it.
    ~Messenger() override { CIrcClient::s_lineSink = {}; }

    void Say(std::string_view line) { g_pIrc->Receive(std::string(line) + "\r\n"); }
    void Succeed(std::string_view result) { Say(fmt::format("_COMMAND_SUCCESS_[[{}]]", result)); }
    void SayAs(std::string_view user, std::string_view rest)
    {
        // The name fills both nick and user, so "Sora" gives ":Sora!Sora@h " before the rest.
        Say(fmt::format(":{0}!{0}@h {1}", user, rest));
    }
    // Hands over the lines and leaves the buffer empty. A call whose result is ignored drops what
    // came before the step under test.
    std::vector<std::string> Sent() { return std::exchange(m_sent, {}); }

    // The rows of the friend list.
    std::vector<std::string> Rows()
    {
        Frames(2);
        std::vector<std::string> rows;
        // This is 12 above Text_ID: with Text_ID at y 100, RowAt(0) is at 108 and top at 88.
        // Strings higher up are not rows, nor are those that have an ID.
        const int top = RowAt(0).y - kRowHeight;
        for (const CJ8UIBase* child : window.GetChildren())
            if (const auto* text = dynamic_cast<const CJ8UIString*>(child);
                text && text->GetID().empty() && !text->GetString().empty() && text->GetPos().y > top)
                rows.push_back(text->GetString());
        return rows;
    }
    static constexpr int kRowHeight = 20;
    // Rows count from 0 and include the group headings, so row 3 lies 68 below Text_ID and is
    // "Hunters" in the list that the fixture loads.
    Point RowAt(int row) const
    {
        return window.GetChildByID("Text_ID")->GetPos() + Point{60, kRowHeight * row + 8};
    }

    // Gives only the lines that now stand inside the area of Text_2, so the result depends on how
    // far the talk is scrolled. It runs no frames itself.
    std::vector<std::string> LinesOf(const CUIMSNTalk& talk) const
    {
        std::vector<std::string> lines;
        const Rect& area = talk.GetChildByID("Text_2")->GetRegion();
        for (const CJ8UIBase* child : talk.GetChildren())
            if (const auto* text = dynamic_cast<const CJ8UIString*>(child);
                text && text->GetID().empty() && area.Contains(text->GetPos()) && !text->GetString().empty())
                lines.push_back(text->GetString());
        return lines;
    }

    // The manager's own list, not a copy: its size and elements change as talks open and close, so
    // a reference to a talk is good only while that talk exists.
    static const std::vector<UIPtr<CUIMSNTalk>>& Talks() { return g_pMSNTalkMgr->GetTalks(); }

    CUIMessanger& window = *g_pUIHandler->GetUIMessanger();

private:
    std::vector<std::string> m_sent;
};

TEST_F(Messenger, ListsFriendsUnderTheirGroups)
{
    // Only "Friends" is open at first, so Daon and Sora are counted in their groups but not
    // listed. The numbers are those online and all members.
    EXPECT_THAT(Rows(), ElementsAre("Friends(0/1)", "Yuna", "Guild(0/1)", "Hunters(0/1)"));

    // Succeed() adds the outer brackets, which is why this text starts and ends in the middle of a
    // pair. Yuna's NO_DATA still means online, with an empty area, and of Sora's area only the
    // part before the @ is shown.
    Succeed("GETUSERAREA]][[Sora:Plum@Valley]],[[Yuna:NO_DATA");
    Click(RowAt(3));
    EXPECT_THAT(Rows(), ElementsAre("Friends(1/1)", "Yuna()", "Guild(0/1)", "Hunters(1/1)", "Sora(Plum)"));

    // Daon was not online.
    SayAs("Daon", "PRIVMSG Mira : _FRIENDLOGINCHECK_OFF_[[Daon]]");
    // Sora's group falls from 1/1 to 0/1, while Daon's must stay at 0/1 and not be counted down
    // twice.
    SayAs("Sora", "PRIVMSG Mira : _FRIENDLOGINCHECK_OFF_[[Sora]]");
    EXPECT_THAT(Rows(), ElementsAre("Friends(1/1)", "Yuna()", "Guild(0/1)", "Hunters(0/1)", "Sora"));

    // One is renamed.
    Succeed("GETGROUPLIST:Guild,1,Archers,2");
    Succeed("GETFRIENDLIST:Daon,1,Sora,2,Yuna,0");
    // Group 2 stays open under its new name and moves ahead of Guild in the alphabet. Yuna has
    // lost her brackets, because new lists say nothing of who is online.
    EXPECT_THAT(Rows(), ElementsAre("Friends(0/1)", "Yuna", "Archers(0/1)", "Sora", "Guild(0/1)"));

    // No groups, and then no friends either.
    Succeed("GETGROUPLIST:NOT_FOUND_RESULT");
    Succeed("GETFRIENDLIST:NOT_FOUND_RESULT");
    EXPECT_THAT(Rows(), ElementsAre("Friends(empty)"));
    Click("Button_2");
    EXPECT_TRUE(Find("Edit_Groupname"));
}

TEST_F(Messenger, CanBeUsedEvenIfAListNeverCame)
{
    // A group list without the friend list leaves the client loading, and the error does not end
    // that. Only the time limit does, which must have passed after 5.5 seconds.
    Succeed("GETGROUPLIST:Guild,1");
    Say("_COMMAND_ERROR_QUERY");
    EXPECT_TRUE(g_pIrc->IsLoadingLists());
    RunFor(5.5);
    EXPECT_FALSE(g_pIrc->IsLoadingLists());
}

TEST_F(Messenger, AsksForTheAreasOfNineFriendsAtATime)
{
    Succeed("GETFRIENDLIST:a,0,b,0,c,0,d,0,e,0,f,0,g,0,h,0,i,0,j,0");
    // Ten names make two requests. The full one keeps the comma after its ninth name, the last one
    // ends without.
    EXPECT_THAT(Sent(), ElementsAre("GETUSERAREA a,b,c,d,e,f,g,h,i,", "GETUSERAREA j"));
}

TEST_F(Messenger, CannotBeFilledWithoutEnd)
{
    // Each round brings 100 new names, an invitation and a long text from a stranger in an unknown
    // room, which makes 30000 names in all.
    for (int i = 0; i < 300; ++i)
    {
        std::string list;
        for (int k = 0; k < 100; ++k)
            list += fmt::format("{}f{}_{},0", k ? "," : "", i, k);
        Succeed("GETFRIENDLIST:" + list);
        SayAs(fmt::format("u{}", i), fmt::format("INVITE Mira :#invited{}", i));
        SayAs(fmt::format("v{}", i), fmt::format("PRIVMSG #unknown{} : {}", i, std::string(4000, 'x')));
    }
    // Friends and groups share one limit.
    EXPECT_EQ(g_pIrc->friends.ungrouped.members.size() + g_pIrc->friends.groups.size() + 2,
              FriendGroups::kMaxEntries);
    // Of 300 strangers who write, only four get a talk, and the JOIN lines that answer the
    // invitations are limited too.
    EXPECT_EQ(Talks().size(), 4u);
    EXPECT_LE(std::ranges::count_if(Sent(), [](const std::string& line) { return line.starts_with("JOIN"); }),
              32);

    // A friend still comes through.
    SayAs("f0_0", "INVITE Mira :#friend");
    SayAs("f0_0", "PRIVMSG #friend : hello");
    EXPECT_EQ(Talks().size(), 5u);
}

TEST_F(Messenger, RenamesTheGroupThatItWasAskedFor)
{
    Click(RowAt(3), MouseButton::Right);
    Click("Button_2");
    ASSERT_TRUE(Find("Edit_Groupname"));
    // This list comes while the name is being edited and no longer holds Hunters. The command must
    // still name the group that was clicked, not whatever has taken its row.
    Succeed("GETGROUPLIST:Other,3");

    // The edit already holds "Hunters", so the cursor goes to the end for the new character to
    // follow it.
    Press(Key::End);
    Type("!");
    Click("Button_OK");
    EXPECT_THAT(Sent(), ElementsAre("CHGGROUPNAME Hunters Hunters!"));
    EXPECT_FALSE(Find("Edit_Groupname"));
}

TEST_F(Messenger, MovesAFriendToAnotherGroup)
{
    // Opens Hunters, which puts Sora in row 4.
    Click(RowAt(3));
    Click(RowAt(4), MouseButton::Right);
    Click("Button_2");
    const CJ8UIBase* first = Find("Image_SelectGroup");
    ASSERT_TRUE(first);
    EXPECT_EQ(first->GetParent()->GetHeight(), 20);
    Click(first->GetPos() + Point{20, 8});
    // The choice clicked is Guild, and the command carries its number, 1, instead of its name.
    EXPECT_THAT(Sent(), ElementsAre("CHGGROUPIDX Sora 1"));
    EXPECT_FALSE(Find("Image_SelectGroup"));
}

TEST_F(Messenger, ChecksANameBeforeItAsksForAFriend)
{
    const auto told = [] { return static_cast<const CJ8UIString*>(Find("Text_Desc1"))->GetString(); };
    const auto ask = [this](std::string_view name) {
        Type(name);
        Click("Button_1");
    };
    Click("Button_0");
    // The player's own name is turned down on the spot, without a question to the game server.
    ask("Mira");
    EXPECT_EQ(told(), GetMessageText(50010));
    EXPECT_THAT(TakeRequests(), IsEmpty());

    Click("Button_3");
    ask("Ann");
    // The name goes out in capitals after its length: 03, then 41 4E 4E for "ANN". The messenger's
    // command below keeps the spelling that was typed.
    EXPECT_THAT(TakeRequests(), ElementsAre("950103414E4E"));
    // Only this answer from the game server lets the request go on to the messenger server.
    Receive("95 01 0000");
    EXPECT_THAT(Sent(), ElementsAre("ADDFRIENDLIST Ann,0"));

    Click("Button_1");
    ask("Bob");
    // No answer within this time counts as a name that does not exist. The answer that comes later
    // must not add Bob after all.
    RunFor(3.2);
    EXPECT_EQ(told(), "Bob does not exist.");
    Receive("95 01 0000");
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(Messenger, AnswersOneRequestAfterTheOther)
{
    // The name in the brackets must be that of the sender, so Dan's never reaches the queue.
    SayAs("Eve", "PRIVMSG Mira : _ISADDFRIENDLIST_[[Dan]]");  // in somebody else's name
    for (const char* name : {"Ann", "Bob", "Cid"})
        SayAs(name, fmt::format("PRIVMSG Mira : _ISADDFRIENDLIST_[[{}]]", name));
    CUIAlramButton& alarms = *g_pUIHandler->GetUIAlramButton();
    ASSERT_TRUE(alarms.HasAlarm(AlarmKind::Messenger));
    alarms.OnAlarmClicked(AlarmKind::Messenger);
    RunFor(1);
    Click("Button_OK");
    // One click answers Ann alone. The second line asks the server for the next request, and Bob
    // and Cid are not accepted along with her.
    EXPECT_THAT(Sent(), ElementsAre("SETFRIENDTRUST Ann 20", "ISADDFRIENDLIST"));
}

// It would add a word to every command that names its owner.
TEST_F(Messenger, TakesNoNameWithABlank)
{
    Succeed("ISADDFRIENDLIST:Ann 20");
    EXPECT_FALSE(g_pUIHandler->GetUIAlramButton()->HasAlarm(AlarmKind::Messenger));
    SayAs("Ann", "PRIVMSG Mira : _FRIENDLOGINCHECK_ON_[[Ann x]]");
    Succeed("YESADDFRIENDLIST:Ann x");
    // The lists are asked for again, but no line goes out with "Ann x" in it.
    EXPECT_THAT(Sent(), ElementsAre("GETGROUPLIST", "GETFRIENDLIST"));
    Succeed("GETGROUPLIST:Guild,1,Old Friends,2");
    Succeed("GETFRIENDLIST:Sora x,0,Yuna,0");
    EXPECT_THAT(Sent(), ElementsAre("GETUSERAREA Yuna"));
    // "Old Friends" and "Sora x" are dropped from the lists, the names beside them are kept.
    EXPECT_THAT(Rows(), ElementsAre("Friends(0/1)", "Yuna", "Guild(empty)"));
}

TEST_F(Messenger, TellsFriendsTheWorldsName)
{
    g_WorldChannel.worldName = "Plum Hill";
    g_pIrc->OnZoneEntered();
    // A blank would end the word in the command, so "Plum Hill" is sent as "Plum_Hill".
    EXPECT_THAT(Sent(), Contains(HasSubstr(" Plum_Hill@")));
}

// The server keeps the friends under the old name.
TEST_F(Messenger, BeginsAnewWhenItsOwnerIsRenamed)
{
    g_pMyPlayer->m_iLevel = 5;
    g_pUIHandler->OnCharacterRenamed(g_pMyPlayer->m_iTID, "Mira", "Nari");
    // Friends without a group go first, then those of each group. After that the client takes the
    // new name and is due to log in again at once.
    EXPECT_THAT(Sent(), ElementsAre("DELFRIENDLIST Yuna", "DELFRIENDLIST Daon", "DELFRIENDLIST Sora"));
    EXPECT_EQ(GetMSNID(), "Nari");
    EXPECT_TRUE(g_pIrc->IsRetryDue());
}

TEST_F(Messenger, TriesThreeTimesAndGivesUp)
{
    const auto refuse = [this] { Say(":irc 433 * Mira :Nickname is already in use."); };
    // 433 is IRC's reply for a nickname in use. Three refusals each lead to a pause, in which no
    // retry is due yet, and the fourth closes the messenger and shows a message.
    for (int i = 0; i < 3; ++i)
    {
        refuse();
        EXPECT_EQ(g_pIrc->GetState(), MessengerState::Waiting);
        EXPECT_FALSE(g_pIrc->IsRetryDue());
    }
    refuse();
    EXPECT_EQ(g_pIrc->GetState(), MessengerState::Closed);
    EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUIMSNLogMessage>());

    // Whoever opens the window again wants it.
    g_pMyPlayer->m_iLevel = 5;
    // The fixture has left the window open, so it is hidden first to make the next call a real
    // opening.
    window.SetVisible(false);
    window.SetVisible(true);
    EXPECT_TRUE(g_pIrc->IsRetryDue());
}

TEST_F(Messenger, TriesAgainWhenTheServerNeverAnswersTheLogIn)
{
    // A peer that takes the connection but leaves the log-in unanswered. It is optional so that it
    // can be taken away halfway through the test.
    std::optional<stand_in::MessengerPeer> silent(std::in_place);
    {
        CIniFile settings("Server.ini");
        settings.SetString("MESSENGER", "ADDRESS", "127.0.0.1");
        settings.SetInt("MESSENGER", "PORT", silent->Port());
    }
    g_pIrc->Disconnect();
    g_pIrc->Start();
    ASSERT_TRUE(RunUntil([] { return g_pIrc->GetState() == MessengerState::LoggingIn; }));
    // Moves the clock past the limit for a log-in without waiting; the frame after it lets the
    // client notice.
    GetClock().Advance(31);
    Frames();
    EXPECT_EQ(g_pIrc->GetState(), MessengerState::Waiting);

    // Nor all at once while there is no server.
    silent.reset();
    g_pIrc->Disconnect();
    g_pIrc->Start();
    // A failed connection must also lead to a pause. Without it the client would try again in
    // every frame.
    EXPECT_TRUE(
        RunUntil([] { return g_pIrc->GetState() == MessengerState::Waiting && !g_pIrc->IsRetryDue(); }));
}

TEST_F(Messenger, LogsInAgainAfterAnotherClientHasEndedIt)
{
    // The token, sent as a private message, ends this session: the client quits, forgets its lists
    // and waits before it logs in again.
    SayAs("Mira2", "PRIVMSG Mira : " + MessengerSettings().endToken);
    EXPECT_THAT(Sent(), Contains("QUIT"));
    EXPECT_EQ(g_pIrc->GetState(), MessengerState::Waiting);
    EXPECT_THAT(Rows(), ElementsAre("Friends(empty)"));
}

// ---- Talks

TEST_F(Messenger, KeepsTextsUntilThePartnerHasCome)
{
    g_pMSNTalkMgr->OpenTalk("Sora");
    const CUIMSNTalk& talk = *Talks().front();
    Type("안녕");
    Press(Key::Enter);
    // Enter sends only a JOIN for a new room, since there is nobody to hear the text yet. The text
    // waits in the talk.
    const std::vector<std::string> sent = Sent();
    ASSERT_EQ(sent.size(), 1u);
    ASSERT_THAT(sent[0], StartsWith("JOIN #Mira_"));
    // "JOIN " has five characters, so the rest is the room with its #.
    const std::string room = sent[0].substr(5);

    // The server's echo of the player's own JOIN shows that the room exists, and only then is Sora
    // invited. Her JOIN releases the text in the next frame.
    SayAs("Mira", "JOIN :" + room);
    EXPECT_THAT(Sent(), ElementsAre("MODE " + room, "INVITE Sora " + room));
    SayAs("Sora", "JOIN :" + room);
    Frames();
    // Texts go out in code page 949, while this source holds UTF-8.
    EXPECT_THAT(Sent(), ElementsAre(cp949::FromUtf8("PRIVMSG " + room + " : 안녕")));

    SayAs("Sora", "PRIVMSG " + room + " : you idiot");
    // A received text with a bad word is replaced as a whole by a string from the table.
    EXPECT_EQ(LinesOf(talk).back(), GetTableString(231));

    SayAs("Sora", "PART " + room);
    EXPECT_THAT(Sent(), ElementsAre("PART " + room));
    EXPECT_FALSE(talk.HasRoom());
}

TEST_F(Messenger, APartnerWhoWasAwayWhenTheRoomCameIsInvitedWithTheNextText)
{
    g_pMSNTalkMgr->OpenTalk("Sora");
    Type("one");
    Press(Key::Enter);
    const std::string room = Sent().at(0).substr(5);
    // Sora goes offline before the room is there, so its arrival invites nobody. The text "one" is
    // kept, and "two" brings the invitation; both follow in the order they were typed.
    SayAs("Sora", "PRIVMSG Mira : _FRIENDLOGINCHECK_OFF_[[Sora]]");
    SayAs("Mira", "JOIN :" + room);
    SayAs("Sora", "PRIVMSG Mira : _FRIENDLOGINCHECK_ON_[[Sora]]");
    Sent();
    Type("two");
    Press(Key::Enter);
    EXPECT_THAT(Sent(), ElementsAre("INVITE Sora " + room));
    SayAs("Sora", "JOIN :" + room);
    Frames();
    EXPECT_THAT(Sent(), ElementsAre("PRIVMSG " + room + " : one", "PRIVMSG " + room + " : two"));
}

TEST_F(Messenger, AStrangersWordOnWhoIsOnlineIsCheckedWithTheServer)
{
    Succeed("GETUSERAREA]][[Sora:Plum@Valley");
    g_pMSNTalkMgr->OpenTalk("Sora");
    Sent();
    SayAs("Eve", "PRIVMSG Mira : _FRIENDLOGINCHECK_OFF_[[Sora]]");
    // Eve speaks about Sora, so her word changes nothing and only makes the client ask the server.
    EXPECT_THAT(Sent(), ElementsAre("GETUSERAREA Sora"));
    SayAs("Sora", "PRIVMSG #left : here");
    EXPECT_EQ(LinesOf(*Talks().front()).back(), "here") << "the player has got it";
    Succeed("GETUSERAREA]][[Sora:Plum@Valley");
    Type("hi");
    Press(Key::Enter);
    EXPECT_THAT(Sent(), ElementsAre(StartsWith("JOIN #Mira_")));

    CUIMSNLogMessage& notice = *g_pUIHandler->GetUIMSNLogMessage();
    // Hidden beforehand, so that a notice for Merchant, who is no friend, would show.
    notice.SetVisible(false);
    SayAs("Eve", "PRIVMSG Mira : _FRIENDLOGINCHECK_ON_[[Merchant]]");
    EXPECT_FALSE(notice.IsVisible());
    EXPECT_THAT(Sent(), IsEmpty());
}

// Each of them asks for a room, of which one is kept.
TEST_F(Messenger, KeepsSeveralTextsForOneRoom)
{
    g_pMSNTalkMgr->OpenTalk("Sora");
    Type("one");
    Click(*Talks().front()->GetChildByID("Button_1"));
    Type("two");
    Press(Key::Enter);
    const std::vector<std::string> asked = Sent();
    // The second text is typed before the first room has come, so it asks for another. The first
    // to arrive is kept and the spare is left without an invitation.
    ASSERT_EQ(asked.size(), 2u);
    const std::string room = asked[0].substr(5), spare = asked[1].substr(5);
    SayAs("Mira", "JOIN :" + room);
    SayAs("Mira", "JOIN :" + spare);
    Frames();
    EXPECT_THAT(Sent(), ElementsAre("MODE " + room, "INVITE Sora " + room, "MODE " + spare, "PART " + spare));

    SayAs("Sora", "JOIN :" + room);
    Frames();
    EXPECT_THAT(Sent(), ElementsAre("PRIVMSG " + room + " : one", "PRIVMSG " + room + " : two"));
}

TEST_F(Messenger, AGuestWhoStaysAwayHoldsNoTextsBack)
{
    Succeed("GETUSERAREA]][[Sora:Plum@Valley]],[[Yuna:NO_DATA");
    g_pMSNTalkMgr->OpenTalk("Sora");
    // The talk's Button_0 opens the list of those to invite, and the next click picks Yuna from
    // it.
    Click(*Talks().front()->GetChildByID("Button_0"));
    Click("Button_0");
    const std::string room = Sent().at(0).substr(5);
    SayAs("Mira", "JOIN :" + room);
    SayAs("Sora", "JOIN :" + room);
    EXPECT_THAT(Sent(), Contains("INVITE Yuna " + room));

    // 401 is IRC's reply for an unknown nick. It ends the wait for Yuna, so the next text goes to
    // Sora at once.
    Say(":irc 401 Mira Yuna :No such nick");
    Talks().front()->SetFocus(true);
    Type("hi");
    Press(Key::Enter);
    EXPECT_THAT(Sent(), ElementsAre("PRIVMSG " + room + " : hi"));
}

TEST_F(Messenger, AGuestTakesThePlaceOfAPartnerWhoHasGone)
{
    Succeed("GETUSERAREA]][[Sora:Plum@Valley]],[[Yuna:NO_DATA");
    g_pMSNTalkMgr->OpenTalk("Sora");
    CUIMSNTalk& talk = *Talks().front();
    SayAs("Sora", "PRIVMSG Mira : _FRIENDLOGINCHECK_OFF_[[Sora]]");
    Sent();
    Click(*talk.GetChildByID("Button_0"));
    Click("Button_0");
    const std::string room = Sent().at(0).substr(5);
    SayAs("Mira", "JOIN :" + room);
    EXPECT_THAT(Sent(), Contains("INVITE Yuna " + room));
    SayAs("Yuna", "JOIN :" + room);
    talk.SetFocus(true);
    Type("h");
    Click(*talk.GetChildByID("Text_2"));  // does not end the typing
    Type("i");
    Press(Key::Enter);
    EXPECT_THAT(Sent(), ElementsAre("PRIVMSG " + room + " : hi"));
    // Sora was offline when the room came, so Yuna is the first to join and becomes the partner of
    // the talk.
    EXPECT_TRUE(talk.IsPartner("Yuna"));
}

TEST_F(Messenger, AGuestIsInvitedToTheRoomThatHasComeMeanwhile)
{
    Succeed("GETUSERAREA]][[Sora:Plum@Valley]],[[Yuna:NO_DATA");
    g_pMSNTalkMgr->OpenTalk("Sora");
    Type("hi");
    Press(Key::Enter);
    const std::string room = Sent().at(0).substr(5);
    Click(*Talks().front()->GetChildByID("Button_0"));
    // The room arrives while the list is open. The pick must use it and not ask for a second one.
    SayAs("Mira", "JOIN :" + room);
    Sent();
    Click("Button_0");
    EXPECT_THAT(Sent(), ElementsAre("INVITE Yuna " + room));
}

TEST_F(Messenger, AClosedTalkStillSendsWhatWasTyped)
{
    g_pMSNTalkMgr->OpenTalk("Sora");
    Type("bye");
    Press(Key::Enter);
    const std::string room = Sent().at(0).substr(5);
    // The window closes with a text still waiting. The talk lives on until Sora has joined and got
    // it, and leaves the room after that.
    Talks().front()->Close();
    Frames(2);
    SayAs("Mira", "JOIN :" + room);
    SayAs("Sora", "JOIN :" + room);
    Frames(2);
    EXPECT_THAT(Sent(), ElementsAre("MODE " + room, "INVITE Sora " + room, "PRIVMSG " + room + " : bye",
                                    "PART " + room));
    EXPECT_THAT(Talks(), IsEmpty());

    // Nobody comes.
    g_pMSNTalkMgr->OpenTalk("Sora");
    Type("bye");
    Press(Key::Enter);
    Talks().front()->Close();
    // Past the time limit the talk goes away even though its text was never sent.
    GetClock().Advance(31);
    Frames(2);
    EXPECT_THAT(Talks(), IsEmpty());
}

TEST_F(Messenger, WhoeverLeavesTheServerLeavesTheTalk)
{
    g_pMSNTalkMgr->OpenTalk("Sora");
    CUIMSNTalk& talk = *Talks().front();
    // Puts the player into the room directly, by its name without the #.
    talk.AddMember("Mira", "r", true);
    for (const char* name : {"Sora", "Yuna"})
        SayAs(name, "JOIN :#r");
    // A QUIT names no room, so the client must find the talks that the person was in.
    SayAs("Yuna", "QUIT :gone");
    EXPECT_FALSE(talk.HasMember("Yuna"));  // and can be invited again

    // The server tells of friends a second time.
    SayAs("Sora", "QUIT :gone");
    SayAs("Sora", "PRIVMSG Mira : _FRIENDLOGINCHECK_OFF_[[Sora]]");
    EXPECT_FALSE(talk.HasRoom());
    // The QUIT and the friend notice report the same departure, which may be told only once.
    EXPECT_EQ(std::ranges::count(LinesOf(talk), "Sora " + GetMessageText(50029)), 1);

    SayAs("Sora", "INVITE Mira :#r2");
    SayAs("Sora", "PRIVMSG #r2 : back");
    EXPECT_EQ(LinesOf(talk).back(), "back");
}

// It comes from a room that the player has just left, where nobody would hear an answer.
TEST_F(Messenger, ALateTextCanBeAnswered)
{
    SayAs("Sora", "PRIVMSG #left : one");
    SayAs("Sora", "PRIVMSG #left : two");
    ASSERT_EQ(Talks().size(), 1u);
    // A talk that a message has opened is hidden, and typing needs it shown.
    Talks().front()->SetVisible(true);
    Type("hi");
    Press(Key::Enter);
    EXPECT_THAT(Sent(), ElementsAre(StartsWith("JOIN #Mira_")));
}

// A talk that has just been opened has no room yet either.
TEST_F(Messenger, NobodySpeaksInARoomWithoutAName)
{
    g_pMSNTalkMgr->OpenTalk("Sora");
    // The name after the # is empty, just like the room of a talk that has none. Comparing the two
    // alone would let Daon into Sora's talk.
    SayAs("Daon", "JOIN :#");
    SayAs("Daon", "PRIVMSG # : hello");
    ASSERT_EQ(Talks().size(), 1u);
    EXPECT_TRUE(Talks().front()->HasMemberCount(1));
    EXPECT_THAT(LinesOf(*Talks().front()), IsEmpty());
}

TEST_F(Messenger, AnInvitationOpensATalkWithItsFirstMessage)
{
    SayAs("Sora", "INVITE Mira :#r");
    EXPECT_THAT(Sent(), ElementsAre("JOIN #r"));
    EXPECT_THAT(TakeRequests(), ElementsAre("7113"));
    // 353 is IRC's list of names in a room. The @ before an operator is no part of the name, and
    // Mira herself is not counted, which leaves two members.
    Say(":irc 353 Mira = #r :@Sora Daon Mira");
    EXPECT_TRUE(Talks().empty());

    SayAs("Sora", "PRIVMSG #r : hello");
    ASSERT_EQ(Talks().size(), 1u);
    CUIMSNTalk& talk = *Talks().front();
    EXPECT_FALSE(talk.IsVisible());
    EXPECT_TRUE(talk.HasMember("Daon") && talk.HasMemberCount(2));

    CUIMSNTalkCenter& centre = g_pMSNTalkMgr->GetTalkCenter();
    ASSERT_TRUE(centre.IsVisible());
    Click(*centre.GetChildByID("Image_0"));
    Click(centre.GetChildByID("Image_2")->GetPos() + Point{40, 8});
    EXPECT_TRUE(talk.IsVisible());
    EXPECT_FALSE(centre.IsVisible());

    Sent();
    Type("hi");
    Press(Key::Enter);
    Frames();
    EXPECT_THAT(Sent(), ElementsAre("PRIVMSG #r : hi"));
}

TEST_F(Messenger, AnInvitationLeavesAnOpenTalkWithItsRoom)
{
    SayAs("Sora", "INVITE Mira :#first");
    SayAs("Sora", "PRIVMSG #first : hello");
    // Sora's talk already has a room, so her second invitation gets a talk of its own and does not
    // pull the first one out of #first.
    SayAs("Sora", "INVITE Mira :#second");
    SayAs("Mira", "JOIN :#second");
    SayAs("Sora", "PRIVMSG #second : and here");
    ASSERT_EQ(Talks().size(), 2u);
    EXPECT_TRUE(Talks()[0]->IsRoom("first") && Talks()[1]->IsRoom("second"));
    EXPECT_THAT(Sent(), Not(Contains(StartsWith("PART"))));

    // Who is there already is invited again.
    SayAs("Sora", "INVITE Mira :#first");
    SayAs("Sora", "PRIVMSG #first : again");
    EXPECT_EQ(Talks().size(), 2u);
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(Messenger, TwoWhoWriteAtTheSameMomentHearEachOther)
{
    SayAs("Sora", "INVITE Mira :#r");
    // Sora's invitation is already there when the player writes to her, so the text goes to her
    // room as soon as the names show her in it.
    g_pMSNTalkMgr->OpenTalk("Sora");
    Type("hi");
    Press(Key::Enter);
    SayAs("Mira", "JOIN :#r");
    Say(":irc 353 Mira = #r :@Sora Mira");
    Frames();
    EXPECT_THAT(Sent(), Contains("PRIVMSG #r : hi"));
}

TEST_F(Messenger, OfTwoTalksWithTheSameFriendEachSendsItsOwnTexts)
{
    for (const char* room : {"#first", "#second"})
    {
        SayAs("Sora", fmt::format("INVITE Mira :{}", room));
        SayAs("Sora", fmt::format("PRIVMSG {} : hello", room));
    }
    // Leaves both talks with the same partner and no room. The new room must then go to the second
    // talk, which asked for it, or its text would stay behind.
    SayAs("Sora", "QUIT :gone");
    SayAs("Sora", "PRIVMSG Mira : _FRIENDLOGINCHECK_ON_[[Sora]]");
    ASSERT_EQ(Talks().size(), 2u);
    Talks()[1]->SetVisible(true);
    Sent();
    Type("hi");
    Press(Key::Enter);
    const std::string room = Sent().at(0).substr(5);
    for (const char* name : {"Mira", "Sora"})
        SayAs(name, "JOIN :" + room);
    Frames();
    EXPECT_THAT(Sent(), Contains("PRIVMSG " + room + " : hi"));
}

// Whatever points to a talk window lets go of it.
TEST_F(Messenger, ClosedTalksLeaveNothingBehind)
{
    CUIMSNTalkCenter& centre = g_pMSNTalkMgr->GetTalkCenter();
    g_pMSNTalkMgr->OpenTalk("Sora");
    Click(*Talks().front()->GetChildByID("Button_2"));
    ASSERT_TRUE(centre.IsVisible());
    // By now the talk centre and its open list, as well as the focus, all refer to this talk.
    Click(*centre.GetChildByID("Image_0"));
    Talks().front()->SetFocus(true);
    Talks().front()->Close();
    Frames(2);
    EXPECT_TRUE(Talks().empty());
    EXPECT_FALSE(centre.IsVisible());
    // A click on the world after the talk has gone must not reach for it.
    g_pMSNTalkMgr->OnWorldClick();

    g_pMSNTalkMgr->OpenTalk("Sora");
    Press(Key::Escape);  // ends the typing
    Press(Key::Escape);
    Frames(2);
    EXPECT_TRUE(Talks().empty());
    // The second Escape closes the talk and must not open the system menu as well.
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUISystemMenu>());

    g_pMSNTalkMgr->OpenTalk("Sora");
    Talks().front()->Close();
    // Removes everything while a closed talk is still waiting for its frame to be cleared away.
    g_pMSNTalkMgr->RemoveAll();
    Frames(2);
    g_pMSNTalkMgr->OnWorldClick();
}

TEST_F(Messenger, TheListOfThoseToInviteHoldsOnlyItsOwnTalk)
{
    g_pMSNTalkMgr->OpenTalk("Sora");
    CUIMSNTalk& talk = *Talks().front();
    Click(*talk.GetChildByID("Button_0"));
    const Point inside = talk.GetPos() + Point{1, 1}, outside = talk.GetPos() - Point{1, 1};
    // With the list open, a press on the talk is taken, but one just outside passes on to other
    // windows.
    EXPECT_TRUE(talk.MouseProc(mouse::kLeftPress, inside, inside));
    EXPECT_FALSE(talk.MouseProc(mouse::kLeftPress, outside, outside));
}

TEST_F(Messenger, KeepsTheLastLinesOfATalk)
{
    g_pMSNTalkMgr->OpenTalk("Sora");
    CUIMSNTalk& talk = *Talks().front();
    for (int i = 0; i < 80; ++i)
        talk.AddChatLines("Sora", std::to_string(i));
    EXPECT_EQ(LinesOf(talk).back(), "79");

    // A position in the middle stays with its lines.
    MoveMouse(talk.GetChildByID("Text_2")->GetPos() + Point{20, 20});
    Wheel(1);
    const std::vector<std::string> before = LinesOf(talk);
    // One step of the wheel goes back six lines, from 79 to 73. A new line must then leave the
    // view as it is.
    EXPECT_EQ(before.back(), "73");
    talk.AddChatLines("Sora", "new");
    EXPECT_EQ(LinesOf(talk), before);
}
}  // namespace
