/*
 * Pictures the chat with lines of several kinds and a half-typed message, then the whisper names,
 * the notices and the shout banner. The text goes in through CChatMgr and the notice and shout
 * windows, while clicks and typing work the input line.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "base/CodePage.h"
#include "data/TableMgr.h"
#include "ui/UIScreen.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/UIChatID.h"
#include "windows/chat/UIChatListWnd.h"
#include "windows/chat/UIChatNotice.h"
#include "windows/chat/UIShout.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

TEST(Journey, GalleryOfChat)
{
    Gallery gallery;
    g_pTableMgr->LoadGameTables(0);
    CMyPlayer me;
    CUIHandler windows;
    CChatMgr& chat = *windows.GetChatMgr();

    chat.AddChatLine(ChatLineKind::Normal, "<name>Mira</name>Is anybody going to the northern pass tonight?",
                     kWhite);
    chat.AddChatLine(ChatLineKind::World, "<name>Bo</name>Selling <item>1002,</item> cheaply",
                     chat_colour::kWorld);
    // Chat text is in code page 949, so Korean from this source has to be converted. The plain
    // English lines are the same bytes in both encodings.
    chat.AddChatLine(ChatLineKind::Whisper, cp949::FromUtf8("<name>하늘</name>안녕하세요!"),
                     chat_colour::kWhisper);
    chat.SetInputActive(true);
    chat.SetWhisperTarget("Mira");
    gallery.Type("I am");
    gallery.Click("button_setting");
    gallery.Click("Button_chat0");
    const int height = g_UIScreen.size.height;
    // A strip 380 wide, from 450 to 70 above the bottom edge, measured from the real screen
    // height.
    gallery.Photograph("chat", {0, height - 450, 380, height - 70});
    gallery.Click("Button_chat0");
    gallery.Click("Button_Whisper");
    gallery.Show("chat_whisper_names", *chat.GetChatID());

    CUIChatNotice& notice = *chat.GetChatNotice();
    chat.AddNoticeLine("The server closes for an hour at midnight.");
    notice.AddRedNotice("Your bag is full.");
    // Find looks in the tables loaded at the start of the test, and its result is dereferenced at
    // once.
    notice.ShowZoneNotice(*ZoneTable::Find(2));
    notice.ShowPKNotice();
    gallery.Show("chat_notices", notice);

    chat.GetShout()->ShowShout("[Mira]The bandit chief has fallen!");
    gallery.Show("chat_banner", *chat.GetShout());
}
