#include "base/CodePage.h"
#include "settings/IniFile.h"
#include "tests/support/PlayingClient.h"
#include "ui/J8UIEdit.h"
#include "windows/messenger/MSNEventHandler.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/messenger/UIMSNTalk.h"
#include "windows/messenger/UIMSNTalkCenter.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/shell/UIHandler.h"

#include <gmock/gmock.h>

using namespace testing;

namespace
{
// Port() belongs to the peer running in this process, so the settings are written before the
// window is opened. The Friends panel is shown just long enough to click the button on it.
void ConnectMessenger(PlayingClient& client)
{
    {
        CIniFile settings("Server.ini");
        settings.SetString("MESSENGER", "ADDRESS", client.server.kAddress);
        settings.SetInt("MESSENGER", "PORT", client.server.messenger.Port());
    }
    g_pUIHandler->SetInfo(InfoButton::Friends, true);
    client.Click("Button_Messenger");
    g_pUIHandler->SetInfo(InfoButton::Friends, false);
    const CUIMessanger& window = *g_pUIHandler->GetUIMessanger();
    ASSERT_TRUE(window.IsVisible());
    ASSERT_TRUE(client.RunUntil([&] { return g_pIrc->GetState() == MessengerState::Online; }));
    client.RunFor(0.2);
}

// Takes the last entry of the manager's list, so it relies on a new talk being put at the end. The
// reference must not be used after the connection is lost, when the list is emptied.
CUIMSNTalk& TalkWith(const std::string& name)
{
    g_pMSNTalkMgr->OpenTalk(name);
    return *g_pMSNTalkMgr->GetTalks().back();
}

// The click gives the edit the focus before typing, and the short run lets the line reach the peer
// before a caller looks for it.
void Say(PlayingClient& client, CUIMSNTalk& talk, std::string_view text)
{
    client.Click(*talk.GetChildByID("Edit_Talk"));
    client.Type(text);
    client.Press(TestClient::Key::Enter);
    client.RunFor(0.2);
}

TEST(Journey, Messenger)
{
    PlayingClient client(TestClient::Screen::Real);
    stand_in::MessengerPeer& peer = client.server.messenger;
    // An ASSERT inside a helper leaves that helper alone; this wrapper ends the test as well.
    ASSERT_NO_FATAL_FAILURE(ConnectMessenger(client));
    CUIMessanger& window = *g_pUIHandler->GetUIMessanger();

    // Gives the second group another name and opens it.
    const auto row = [&](int number) {
        return window.GetChildByID("Text_ID")->GetPos() + Point{60, 20 * number + 8};
    };
    client.Click(row(3), TestClient::MouseButton::Right);
    client.Click("Button_2");
    // Typing a single character yields "Hunters2", as the edit already holds the old name.
    client.Type("2");
    client.Click("Button_OK");
    client.RunFor(0.2);
    EXPECT_TRUE(peer.groups.contains("Hunters2"));
    EXPECT_TRUE(g_pIrc->friends.groups.contains("Hunters2"));
    client.Click(row(3));
    client.RunFor(0.2);
    client.Shot("messenger");

    // Two talks at once: one that the player begins, and one to which somebody invites.
    CUIMSNTalk& sora = TalkWith("Sora");
    Say(client, sora, "안녕하세요");
    // The line travels in code page 949, so the expected text is converted from UTF-8 as well. The
    // match leaves open what stands between "#Haneul_" and the greeting.
    const std::string greeting = cp949::FromUtf8(" : 안녕하세요");
    EXPECT_THAT(peer.TakeLines(), Contains(AllOf(StartsWith("PRIVMSG #Haneul_"), EndsWith(greeting))));
    EXPECT_TRUE(sora.HasRoom());

    peer.Send(":Daon!d@h INVITE Haneul :#den");
    peer.Send(":Daon!d@h PRIVMSG #den : " + cp949::FromUtf8("늑대가 나타났어요!"));
    ASSERT_TRUE(client.RunUntil([] { return g_pMSNTalkMgr->GetTalks().size() == 2; }));
    const CUIMSNTalkCenter& centre = g_pMSNTalkMgr->GetTalkCenter();
    client.Click(*centre.GetChildByID("Image_0"));
    client.Click(centre.GetChildByID("Image_2")->GetPos() + Point{40, 8});
    Say(client, *g_pMSNTalkMgr->GetTalks().back(), "I am coming.");
    EXPECT_THAT(peer.TakeLines(), Contains("PRIVMSG #den : I am coming."));
    window.SetVisible(false);
    client.Drag({500, 130}, {460, 420});  // off the other talk
    client.Frames(2);
    client.Shot("talk");

    // The server goes in the middle of a line, and is back later.
    peer.SendRaw(":Daon!d@h PRIVMSG #den : half a li");
    peer.HangUp();
    ASSERT_TRUE(client.RunUntil([&] { return g_pIrc->GetState() == MessengerState::Waiting; }));
    EXPECT_TRUE(g_pMSNTalkMgr->GetTalks().empty());
    EXPECT_TRUE(g_pIrc->friends.groups.empty());
    // Moves the clock by 121 seconds instead of waiting them out, which ends the pause before the
    // next attempt.
    client.GetClock().Advance(121);
    ASSERT_TRUE(client.RunUntil([&] { return g_pIrc->GetState() == MessengerState::Online; }));
    // The client's groups were empty a moment ago, so the name has come back from the server.
    EXPECT_TRUE(g_pIrc->friends.groups.contains("Hunters2"));
}
}  // namespace
