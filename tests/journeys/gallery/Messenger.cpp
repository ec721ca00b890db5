/*
 * Photographs the messenger, its menus and boxes, and its talk windows. The lists arrive as lines
 * from the chat server, which the test hands to g_pIrc, while the talks are filled by direct
 * calls. The steps build on each other: the rows come from the received lists, and the boxes are
 * opened by clicks on those rows and on the menus they bring up.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "base/CodePage.h"
#include "data/TableMgr.h"
#include "ui/J8UIEdit.h"
#include "windows/messenger/MSNEventHandler.h"
#include "windows/messenger/MSNTalkMgr.h"
#include "windows/messenger/UIMSNLogMessage.h"
#include "windows/messenger/UIMSNTalk.h"
#include "windows/messenger/UIMSNTalkCenter.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

namespace
{
TEST(Journey, GalleryOfMessenger)
{
    Gallery gallery;
    g_pTableMgr->LoadGameTables(0);
    g_pTableMgr->LoadZoneAndTipTables(0);
    CMyPlayer me;
    me.SetName("Haneul");
    me.m_iLevel = 45;
    CUIHandler windows;
    // Turns a line into CP949 and ends it as a server line ends. Korean text given directly to a
    // window below needs the same conversion; plain ASCII has the same bytes in both encodings.
    const auto say = [](std::string_view line) { g_pIrc->Receive(cp949::FromUtf8(line) + "\r\n"); };
    // In place of the frontmost window with that control.
    const auto show = [&](std::string_view name, std::string_view control) {
        CJ8UIBase* found = gallery.Find(control);
        // Returns from the lambda alone, so the test goes on to the next picture.
        ASSERT_TRUE(found) << name;
        gallery.Frames(2);
        gallery.Photograph(name, found->GetParent()->GetRegion());
    };

    CUIMessanger& window = *windows.GetUIMessanger();
    window.SetClassMark(53);
    window.SetVisible(true);
    say("Welcome_portal_irc_server");
    // The number after a group is its id, and the number after a friend in the next line is the
    // group: Daon is in Guild, and Sora is in Hunters.
    say("_COMMAND_SUCCESS_[[GETGROUPLIST:Guild,1,Hunters,2,사냥꾼들,3]]");
    say("_COMMAND_SUCCESS_[[GETFRIENDLIST:Daon,1,Sora,2,하늘,2,WhiteTigerOfTheNorth,2,Yuna,0]]");
    // Comes after the friend list, as it gives places to friends named there.
    say("_COMMAND_SUCCESS_[[GETUSERAREA]][[Sora:Plum@Willow_Valley]],[[하늘:Plum@Maple_Hollow]],"
        "[[WhiteTigerOfTheNorth:NO_DATA]]");
    gallery.Frames(2);
    const CJ8UIBase& list = *window.GetChildByID("Text_ID");
    // A point within a row, with rows 20 pixels high: row 3 is at 20 * 3 + 8 = 68 below the top of
    // the list.
    const auto row = [&](int number) { return list.GetPos() + Point{60, 20 * number + 8}; };
    gallery.Click(row(3));
    gallery.Click(row(5));
    gallery.Frames(2);
    gallery.Photograph("messenger", window.GetRegion());

    gallery.Click(row(5), TestClient::MouseButton::Right);
    gallery.Click("Button_2");
    gallery.Frames(2);
    gallery.Photograph("messenger_friend_menu", Rect::At(window.GetPos(), {520, 420}));
    gallery.Click(row(3), TestClient::MouseButton::Right);
    gallery.Frames(2);
    gallery.Photograph("messenger_group_menu", window.GetRegion());
    gallery.Click("Button_2");
    show("messenger_group_name", "Edit_Groupname");
    gallery.Click("Button_Cancel");
    // Looked up within the window, because a name like Button_0 is used by other windows too.
    gallery.Click(*window.GetChildByID("Button_0"));
    show("messenger_add_friend", "Edit_Input");
    // This is the player's own name, set at the start, so the next picture shows the answer to
    // adding oneself.
    gallery.Type("Haneul");
    gallery.Click("Button_1");
    gallery.Frames(2);
    show("messenger_own_name", "Text_Desc1");

    windows.GetUIMSNLogMessage()->Show(CUIMSNLogMessage::Kind::FriendOnline, cp949::FromUtf8("하늘"));
    gallery.Show("messenger_notice", *windows.GetUIMSNLogMessage());
    window.SetVisible(false);

    CMSNTalkMgr& talks = *windows.GetTalkMgr();
    talks.OpenTalk("WhiteTigerOfTheNorth");
    talks.OpenTalk("Sora");
    // The talk opened last, the one with Sora; the first one is used for the talk centre below.
    CUIMSNTalk& talk = *talks.GetTalks().back();
    talk.AddName("Sora");
    talk.AddMember(cp949::FromUtf8("하늘"), "", false);
    talk.AddChatLines("Sora", "There are wolves at the bridge again. Will you come with us tonight?");
    talk.AddChatLines("Haneul", cp949::FromUtf8("네, 곧 갈게요. 다리에서 만나요!"));
    gallery.Click(*talk.GetChildByID("Button_0"));
    show("messenger_invite", "Text_List");
    gallery.Click("Button_1");
    gallery.Frames(2);
    gallery.Photograph("messenger_talk", talk.GetRegion());

    CUIMSNTalkCenter& centre = talks.GetTalkCenter();
    gallery.Click(*talk.GetChildByID("Button_2"));
    centre.AddLine(*talks.GetTalks().front(), "Sora", "hello", true);
    gallery.Click(*centre.GetChildByID("Image_0"));
    // Moves the pointer away from the button just clicked, so the picture does not show it
    // hovered.
    gallery.MoveMouse({5, 5});
    gallery.Frames(2);
    gallery.Photograph("messenger_talks", centre.GetRegion());
}
}  // namespace
