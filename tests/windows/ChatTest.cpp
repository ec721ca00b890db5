/*
 * Drives the chat as a player would, with keys, clicks and received packets, and checks what is
 * sent, what the line holds and what the windows show. The fixture opens a test world and turns
 * outgoing requests into hex text, which the tests compare with the expected bytes. The cases in a
 * test build on each other: the channel, the whisper target, the words left in the line, the
 * recall of earlier lines and the clock carry over from one step to the next. Moving or dropping a
 * step therefore changes what the later ones expect.
 */
#include "base/CodePage.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "net/EntryWait.h"
#include "procedures/GameProcMain.h"
#include "settings/OptionMgr.h"
#include "tests/support/Hex.h"
#include "tests/support/Messages.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestSkills.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIManager.h"
#include "ui/J8UITooltip.h"
#include "ui/TextWrap.h"
#include "ui/UIMsgBox.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/ChatTags.h"
#include "windows/chat/UIChatID.h"
#include "windows/chat/UIChatInput.h"
#include "windows/chat/UIChatListRow.h"
#include "windows/chat/UIChatListWnd.h"
#include "windows/chat/UIChatMode.h"
#include "windows/chat/UIChatNotice.h"
#include "windows/chat/UIShout.h"
#include "windows/community/UIFriendList.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/UIAlramMsg.h"
#include "windows/shell/UIHandler.h"
#include "world/Friends.h"
#include "world/overhead/UIChatBoard.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using namespace testing;
using namespace sample_skill;

namespace
{
class Chat : public Test, public TestWorld
{
protected:
    // Two frames let the fresh world run, and the requests it has made by then are thrown away, so
    // that the first Sent() of a test returns only what the test itself has caused.
    Chat()
    {
        Frames(2);
        TakeRequests();
    }

    // The chat requests since the last call, one after the other.
    std::string Sent()
    {
        // Requests that begin with another byte are taken out of the queue as well and are lost. A
        // test that wants to see them must call TakeRequests() before it calls Sent() or Say().
        std::string sent;
        for (const std::string& request : TakeRequests())
            if (request.starts_with("71"))
                sent += request;
        return sent;
    }

    // Returns what the Enter at the end has sent, or an empty string if nothing went out. A line
    // that was sent with words stays open, ready for the next call; Enter on a line without words
    // closes it.
    std::string Say(std::string_view text)
    {
        // Enter opens a closed line but sends an open one, so it may be pressed here only while
        // the line is closed.
        if (!chat.IsInputActive())
            Press(Key::Enter);
        Type(text);
        Press(Key::Enter);
        return Sent();
    }

    // The button of the current channel unfolds the list, and the second click picks from it. When
    // the wanted channel is already the current one, the same button is clicked twice.
    void Choose(ChatMode channel)
    {
        if (!chat.IsInputActive())
            Press(Key::Enter);
        Click(fmt::format("Button_chat{}", static_cast<int>(chat.GetChatMode()->GetMode())));
        Click(fmt::format("Button_chat{}", static_cast<int>(channel)));
    }

    // Reads whichever field has the keyboard, not the chat line in particular, and needs one to
    // have it: the pointer is not checked.
    static std::string Typed() { return g_pFocusedEdit->GetString(); }
    std::string LastLine() const { return chat.GetHistory().empty() ? "" : chat.GetHistory().back().text; }
    static std::string LinkTo(int32_t itemId)
    {
        return CUIItemIcon::Create(ItemAt(11, itemId), nullptr)->GetChatLink();
    }

    // Builds the expected hex of a request: the given start, the length of the text in two bytes
    // with the low one first, then the text. For 412 characters the length is 0x019C and goes out
    // as 9C 01.
    static std::string Line(std::string_view start, const std::string& text)
    {
        const uint8_t length[] = {static_cast<uint8_t>(text.size()), static_cast<uint8_t>(text.size() >> 8)};
        return ToHex(Hex(start)) + ToHex(length) + ToHex(AsBytes(text));
    }

    // Bound once when the fixture is built. The list is the first chat window, so a test that
    // removes windows has to leave that one alone.
    CChatMgr& chat = *g_pUIHandler->GetChatMgr();
    CUIChatInput& input = *chat.GetChatInput();
    CUIChatListWnd& list = *chat.GetListWindows().front();
};

TEST(ChatTags, GiveTheDisplayForm)
{
    // A name tag vanishes with its content, while an item tag leaves its bracketed part, nested
    // brackets included. If the brackets are in the wrong order the item leaves nothing, and an
    // opening tag without its end swallows the rest of the text. A closing tag on its own is
    // ordinary text.
    const std::pair<const char*, const char*> cases[] = {
        {"<name>Ann</name>hi", "hi"},
        {"a<item>1,[X]</item>b<item>2,[Y]</item>", "a[X]b[Y]"},
        {"a<item>]1,[X</item>b", "ab"},
        {"a<item>1,[[New] X]</item>]", "a[[New] X]]"},
        {"a<item>1,[X]", ""},
        {"<name>Ann", ""},
        {"</item>a</name>", "</item>a</name>"},
    };
    for (const auto& [text, shown] : cases)
        EXPECT_EQ(chat_tags::StripTags(text), shown) << text;
}

TEST_F(Chat, SendsWhatIsTyped)
{
    // The rows form one conversation and depend on their order. "! Ann" alone sends nothing but
    // sets the target, so the plain "hi" after it goes to Ann. A sign counts only at the
    // beginning: "! Bob hi! Ann" goes to Bob with all seven characters of "hi! Ann". The four rows
    // before "our secret" send nothing, and Ann must still be the one who gets it.
    const struct
    {
        // Typed as Unicode but sent in the Korean code page: the two syllables of the second row
        // become four bytes, hence the length 0400.
        const char* typed;
        const char* sent;
        // Part of the newest chat line that tells the player why nothing was sent. Left null, it
        // becomes an empty string, which is found in any line, so such a row checks only the
        // request.
        const char* told = nullptr;
    } cases[] = {
        {"hello", "71 01 0500 'hello'"},
        {"안녕", "71 01 0400 BEC8B3E7"},
        {"wow! [Sword] nice", "71 01 1100 'wow! [Sword] nice'"},
        {"@ go", "71 03 0200 'go'"},
        {"$ go", "71 04 0200 'go'"},
        {"` go", "71 12 0200 'go'"},
        {"/who idiot", "71 07 0A '/who idiot'"},
        {"/announce hi", "71 0F 02 'hi'"},
        {"/a, laugh", "71 09 0A 0B000000 02000000"},
        {"/greet", "71 09 00 0B000000 02000000"},
        {"/home", ""},
        {"a <item>1,[X]</item>", ""},
        {"! [Ann] hi", ""},
        {"you IDIOT", "", "cannot be said"},
        {"너 바보", "", "cannot be said"},
        {"~ go", "", "no faction"},
        {"! Ann", "", "To whisper"},
        {"hi", "71 02 03 'Ann' 0200 'hi'"},
        {"again", "71 02 03 'Ann' 0500 'again'"},
        {"! Bob hi! Ann", "71 02 03 'Bob' 0700 'hi! Ann'"},
        {"oh! it is", "71 02 03 'Bob' 0900 'oh! it is'"},
        {"! Ann idiot", "", "cannot be said"},
        {"sorry", "71 02 03 'Ann' 0500 'sorry'"},
        {"!  Bob our secret", ""},
        {"! [Bob] our secret", ""},
        {"<item>our secret", ""},
        {"! ", ""},
        {"our secret", "71 02 03 'Ann' 0A00 'our secret'"},
    };
    for (const auto& c : cases)
    {
        EXPECT_EQ(Say(c.typed), ToHex(Hex(c.sent))) << c.typed;
        EXPECT_THAT(LastLine(), HasSubstr(c.told ? c.told : "")) << c.typed;
    }

    // A refused whisper does not turn the next one to somebody else.
    input.ResetInput();
    EXPECT_EQ(Say("! Bob idiot"), "");
    // The words are gone after the refusal, but the sign and the name stay, so whatever is typed
    // next still goes to Bob.
    EXPECT_EQ(Typed(), "! Bob ");

    Press(Key::Up);
    Press(Key::Up);
    // A recalled whisper comes back with its sign and its name, so that sending it again cannot
    // make it public.
    EXPECT_EQ(Typed(), "! Ann our secret");
    Press(Key::Escape);
    Frames(2);
    EXPECT_FALSE(chat.IsInputActive());

    // The largest length that fits into one byte. The 256 characters behind "/announce " are cut
    // to 255, sent as FF. A command of 256 characters, slash included, is not sent at all.
    // Ordinary chat has a two-byte length and is cut at 412.
    const std::string longest(255, 'x');
    chat.SendChat(ChatMode::PlayerNotice, "/announce " + longest + "x");
    EXPECT_EQ(Sent(), ToHex(Hex("71 0F FF")) + ToHex(AsBytes(longest)));
    chat.SendChat(ChatMode::Command, "/" + longest);
    EXPECT_EQ(Sent(), "");
    chat.SendChat(ChatMode::Normal, std::string(413, 'x'));
    EXPECT_EQ(Sent(), Line("71 01", std::string(412, 'x')));
}

TEST_F(Chat, WhatIsTypedBehindAChannelsSignCountsInItsPlace)
{
    // The line now begins with "@ ", so what the next calls type stands behind that sign. A slash
    // or another sign there still counts, but for one line only: after "$ go" a plain "go" is
    // party talk again.
    Choose(ChatMode::Party);
    EXPECT_EQ(Say("/a, laugh"), ToHex(Hex("71 09 0A 0B000000 02000000")));
    EXPECT_EQ(Say("$ go"), Line("71 04", "go"));
    EXPECT_EQ(Say("go"), Line("71 03", "go"));
    EXPECT_EQ(Say("! Ann a secret"), Line("71 02 03 'Ann'", "a secret"));
    EXPECT_EQ(Say("/who"), Line("71 02 03 'Ann'", "/who")) << "no private word becomes public by its sign";
    // Opening the line by the slash key is the way to give a command while a whisper target is
    // set. The target outlives it, as "again" shows.
    chat.OpenWithSlash();
    EXPECT_EQ(Say("who"), ToHex(Hex("71 07 04 '/who'")));
    EXPECT_EQ(Say("again"), Line("71 02 03 'Ann'", "again"));
}

TEST_F(Chat, WhoeverErasesTheSignStillSpeaksInTheChannelOfTheButton)
{
    // Works on the field that has the keyboard, so the line must be open. It is, because the Say()
    // before it has sent words.
    const auto erase = [this](int signs) {
        for (int i = 0; i < signs; ++i)
            Press(Key::Backspace);
    };
    Choose(ChatMode::Party);
    // The sign and its space are two characters: one press leaves half of it, two remove it, and
    // five go on pressing in an empty line.
    for (const int signs : {1, 2, 5})
    {
        erase(signs);
        EXPECT_EQ(Say(""), "");
        EXPECT_FALSE(chat.IsInputActive()) << "Enter without words gives the keys back";
        EXPECT_EQ(Say("go"), Line("71 03", "go"));
    }
    // With the sign gone, a slash stands at the very beginning and still makes a command, although
    // the button says Party.
    erase(5);
    EXPECT_EQ(Say("/who"), ToHex(Hex("71 07 04 '/who'")));

    Choose(ChatMode::Whisper);
    EXPECT_EQ(Say("Ann hi"), Line("71 02 03 'Ann'", "hi"));
    // More presses than "! Ann " has characters, so the name goes as well as the sign.
    erase(10);
    EXPECT_EQ(Say("a secret"), "");
    EXPECT_EQ(Typed(), "! Ann a secret") << "the player is to see who gets it";
    // Nothing is typed here. The Enter before has only put the sign and the name back in front of
    // the words, and this second one sends them.
    EXPECT_EQ(Say(""), Line("71 02 03 'Ann'", "a secret"));
}

TEST_F(Chat, ASignBehindWhatWasLeftBeginsAnew)
{
    // Leaves words unsent in a closed line; the next Enter opens it with them still there. The two
    // frames let the Escape take effect.
    const auto leave = [this](std::string_view words) {
        if (!chat.IsInputActive())
            Press(Key::Enter);
        Type(words);
        Press(Key::Escape);
        Frames(2);
    };
    const std::string sword = LinkTo(sample_item::kSword);
    Press(Key::Enter);
    chat.AddItemLink(sword);
    leave(" for all");
    // The line comes back with the link and " for all". The "!" typed behind them drops both, so
    // the whisper holds the link only once, the one that is added after the name.
    Press(Key::Enter);
    Type("! Ann");
    chat.AddItemLink(sword);
    EXPECT_EQ(Say(" for you"), Line("71 02 03 'Ann'", sword + " for you"));
    leave("it costs");
    EXPECT_EQ(Say("# 5"), Line("71 02 03 'Ann'", "it costs# 5")) << "private words stay private";
    // Another whisper sign does begin anew, even behind private words: Bob gets "hi" and nothing
    // of what was meant for Ann.
    leave("for Ann");
    EXPECT_EQ(Say("! Bob hi"), Line("71 02 03 'Bob'", "hi"));
}

TEST_F(Chat, WhatHasNotBeenSentComesBack)
{
    Say("one");
    Say("two");
    // No Enter is needed first, since the line is still open after "two" was sent.
    Type("a long sentence");
    Press(Key::Up);
    EXPECT_EQ(Typed(), "two");
    Press(Key::Down);
    EXPECT_EQ(Typed(), "a long sentence");
    // One step more than there are sent lines. The recall stops at the oldest one instead of
    // running past it or going round.
    for (int i = 0; i < 3; ++i)
        Press(Key::Up);
    EXPECT_EQ(Typed(), "one");
    // Changes recalled lines while stepping both ways, to mix edits with the recall and to push
    // against both of its ends. Whatever text results, it must still go out as one ordinary line.
    for (int i = 0; i < 20; ++i)
    {
        Type("!");
        Press(i % 3 ? Key::Up : Key::Down);
    }
    EXPECT_EQ(Say("").substr(0, 4), "7101");
}

TEST_F(Chat, AClickOnSomebodyLeavesWordsToThoseForWhomTheyAre)
{
    CPlayer& ann = AddPlayer(9, Near(2, 0));
    ann.SetName("Ann");
    const Point spot = ProjectToScreen(ann.GetMidPos()).value().point;
    Choose(ChatMode::Party);
    Click(spot);
    EXPECT_EQ(Typed(), "! Ann ");
    // The click changed only the line and not the channel of the button, so an emptied line
    // belongs to Party again. With words in it, the second click must leave them there.
    input.ResetInput();
    Type("she must go");
    Click(spot);
    EXPECT_EQ(Say(""), Line("71 03", "she must go"));
}

TEST_F(Chat, WordsStayWhenItIsSaidLateWhomTheyAreFor)
{
    const std::string sword = LinkTo(sample_item::kSword);
    Press(Key::Enter);
    Type("see ");
    chat.AddItemLink(sword);
    Choose(ChatMode::Party);
    EXPECT_EQ(Typed(), "@ see [Iron Sword]");
    // The words move behind the new sign. Of the two spaces after "!", the first belongs to the
    // sign and the second parts the words from the name that is still to come.
    Choose(ChatMode::Whisper);
    for (const char* const sentence : {"", "it is good"})
    {
        EXPECT_EQ(Say(sentence), "") << "nobody is named yet";
        EXPECT_THAT(LastLine(), HasSubstr("To whisper"));
    }
    EXPECT_EQ(Typed(), "!  see [Iron Sword] it is good");
    // The name is given last and is still taken as the name; the link is sent as its full tag, not
    // as the bracketed text on the screen.
    EXPECT_EQ(Say("Ann"), Line("71 02 03 'Ann'", "see " + sword + " it is good"));

    Type("not for Bob");
    Press(Key::Escape);
    Press(Key::Enter);
    EXPECT_EQ(Typed(), "! Ann not for Bob");
    // Only the "hi" typed since the line was opened goes over to Bob; the words kept for Ann are
    // dropped when the target changes.
    Type("hi");
    chat.SetWhisperTarget("Bob");
    EXPECT_EQ(Typed(), "! Bob hi") << "what was left in the closed line was for others";
    Choose(ChatMode::Whisper);
    EXPECT_EQ(Typed(), "! Bob hi");

    // Changing the zone while typing must cost neither the words nor the keyboard. The frames
    // around OnPlaced() let both halves of the change run.
    CGameProc::s_pProcMain->ChangeZoneTo(3);
    Frames();
    g_EntryWait.OnPlaced();
    Frames(3);
    // Typed() reads through this pointer, so the test has to stop here if the line has lost the
    // keyboard.
    ASSERT_TRUE(g_pFocusedEdit);
    EXPECT_EQ(Typed(), "! Bob hi");
}

TEST_F(Chat, AClickIntoTheLineGoesOnWithTheTyping)
{
    Press(Key::Enter);
    Type("bel");
    Click("Edit_ChatInput");
    Type("l");
    // A second of game time, so that a walk started by the click would have had the chance to send
    // its request.
    RunFor(1);
    EXPECT_TRUE(chat.IsInputActive());
    EXPECT_EQ(Typed(), "bell");
    EXPECT_THAT(TakeRequests(), IsEmpty()) << "it must not send the character walking";
}

TEST_F(Chat, TheListOfChannelsIsInNobodysWay)
{
    const CJ8UIBase& channels = *chat.GetChatMode();
    const CJ8UIBase& names = *chat.GetChatID();
    Press(Key::Enter);
    Type("bell");
    const int folded = channels.GetHeight();
    // The list of channels and the list of names take turns: Whisper folds the first and shows the
    // second, and the button of the channel does the reverse.
    Click("Button_chat0");
    Click("Button_Whisper");
    EXPECT_TRUE(names.IsVisible());
    EXPECT_EQ(channels.GetHeight(), folded);
    Click("Button_chat0");
    EXPECT_FALSE(names.IsVisible());
    EXPECT_GT(channels.GetHeight(), folded);

    // The list is unfolded at this moment. The click closes the line without picking a channel,
    // and the next Enter finds the words kept and the list folded.
    Click(Point{600, 400});
    EXPECT_FALSE(chat.IsInputActive()) << "the click was meant for the world";
    EXPECT_EQ(chat.GetChatMode()->GetMode(), ChatMode::Normal);
    Press(Key::Enter);
    EXPECT_EQ(Typed(), "bell");
    EXPECT_EQ(channels.GetHeight(), folded);
}

TEST_F(Chat, ShoutingNeedsManaAndAPause)
{
    // Puts ten seconds behind the start, as long as the pause, so that the refusal of "c" below
    // can come only from the shout "b".
    GetClock().Advance(10);
    Press(Key::Enter);
    Click("Button_chat0");
    Click("Button_chat1");
    ASSERT_EQ(Typed(), "# ");

    // One point short of the price: 99 is refused and 100 is enough. The refused words do not stay
    // in the line, as "b" is later sent alone.
    g_pMyPlayer->SetMP(99);
    EXPECT_EQ(Say("a"), "");
    g_pMyPlayer->SetMP(100);
    EXPECT_EQ(Say("idiot"), "");
    EXPECT_EQ(Say("b"), Line("71 05", "b")) << "a refused one costs no pause";
    EXPECT_EQ(Say("c"), "");
    EXPECT_THAT(LastLine(), HasSubstr("in 10 s"));
    Press(Key::Enter);
    EXPECT_FALSE(chat.IsInputActive());
}

TEST_F(Chat, ItemLinksAreShownByNameAndSentAsTags)
{
    const std::string sword = LinkTo(sample_item::kSword);
    const std::string name(chat_tags::GetBracketText(sword));
    Press(Key::Enter);
    Type("! Ann see ");
    chat.AddItemLink(LinkTo(sample_item::kSpear));
    // A link goes as a whole: one Backspace removes the spear with its brackets, not just the last
    // character.
    Press(Key::Backspace);
    EXPECT_EQ(Typed(), "! Ann see ");
    chat.AddItemLink(sword);
    EXPECT_EQ(Typed(), "! Ann see " + name);
    EXPECT_EQ(Say("?"), Line("71 02 03 'Ann'", "see " + sword + "?"));

    input.ResetInput();
    Type("! Ann");
    chat.AddItemLink(sword);
    EXPECT_EQ(Say("?"), Line("71 02 03 'Ann'", sword + "?")) << "the link is no part of the name";

    // What is put before a link counts.
    input.ResetInput();
    chat.AddItemLink(sword);
    Press(Key::Home);
    EXPECT_EQ(Say("@ "), Line("71 03", sword));

    input.ResetInput();
    Type("see ");
    chat.AddItemLink(sword);
    Press(Key::Home);
    Press(Key::Delete);
    EXPECT_EQ(Typed(), "ee " + name) << "the link is not what has been deleted";

    input.ResetInput();
    // The fourth link is not taken, which is why only three names are expected.
    for (int i = 0; i < 4; ++i)
        chat.AddItemLink(sword);
    EXPECT_EQ(Typed(), name + name + name);
    // The limit for a typed line is 400 bytes, counted with the full tags and not with the shorter
    // names on the screen. The letters that no longer fit are dropped from the end, so the links
    // in front arrive whole.
    Type(std::string(400, 'x'));
    Press(Key::Enter);
    const std::string links = sword + sword + sword;
    EXPECT_EQ(Sent(), Line("71 01", links + std::string(400 - links.size(), 'x'))) << "no tag is cut";
}

// The keyboard belongs to one field, and without one to the game, whichever windows are open.
TEST_F(Chat, TheLineIsOpenOnlyWhileItHasTheKeyboard)
{
    Press(Key::Enter);
    Type("bell");
    CJ8UIBase& friends = *g_pUIHandler->GetUIFriendList();
    friends.SetVisible(true);
    // Taking the keyboard for another field is enough to close the chat line; its words are kept
    // for the next time.
    friends.GetChildByID<CJ8UIEdit>("edit_0")->SetFocus();
    Frames();
    EXPECT_FALSE(chat.IsInputActive());

    Type("Sora");
    Press(Key::Enter);
    EXPECT_FALSE(chat.IsInputActive()) << "that Enter has added a friend";
    // While the friend field has the keyboard, Enter belongs to it. Only when no field has it does
    // Enter open the chat again.
    CJ8UIEdit::ReleaseAllFocus();
    Press(Key::Enter);
    EXPECT_EQ(Typed(), "bell");
}

TEST_F(Chat, AReceivedLineGetsABalloonAndClickableRows)
{
    CPlayer& ann = AddPlayer(9, Near(2, 0));
    ann.SetName("Ann");
    // The bytes after the channel are the speaker's id, 9 as for the player added above, then the
    // length of the name and the name itself.
    Receive(Line("71 03 0900 03 'Ann'", "see " + LinkTo(sample_item::kSword)));
    EXPECT_EQ(chat.GetHistory().back().colour, 0xFF8BDB7C);
    EXPECT_NE(ann.GetChatBoard(), nullptr);

    // A copy, because the line received further down changes the list while these rows are still
    // in use. The three rows are the label, the words "see " and the link, each clickable for
    // itself.
    const CUIChatListWnd::DisplayLine rows = list.GetLines().back();
    ASSERT_EQ(rows.size(), 3u);
    EXPECT_EQ(rows[0]->GetString(), "[Party] Ann : ");
    Click(*rows[2]);
    EXPECT_TRUE(g_pUITooltip->IsVisible());
    Press(Key::Enter);
    Type("hi");
    Click(*rows[0]);
    EXPECT_EQ(Typed(), "! Ann hi");
    // The id is still 9 and only the name differs, so it is the name that decides whether the
    // speaker is the player's own character.
    Receive(Line("71 03 0900 04 'Mira'", "me"));
    Click(*list.GetLines().back()[0]);
    EXPECT_EQ(Typed(), "! Ann hi") << "nobody whispers to himself";

    const Point name = rows[0]->GetRegion().Center();
    Drag(name, name + Point{200, -90}, MouseButton::Right);
    EXPECT_EQ(MessageBoxText(), "") << "that has turned the view";
    Click(*rows[0], MouseButton::Right);
    EXPECT_EQ(MessageBoxText(), "Block Ann?");
}

TEST_F(Chat, HostileTextIsHarmless)
{
    // Each text is put through the three ways it can be shown: as a received line, as a shout and
    // as a notice. The history keeps it as it came, apart from line breaks.
    for (const std::string& text :
         {std::string("<item>1001,0,"), std::string("<name></name><name>"), std::string("half \xB0"),
          std::string("%n%s {} {0}"), std::string("\n\n\nx"), std::string("<item>99999999999,-1,,,</item>"),
          std::string("]["), std::string(8'000, 'W')})
    {
        Receive(Line("71 01 0900 03 'Ann'", text));
        EXPECT_EQ(LastLine(), "<name>Ann</name>" + OnOneLine(text));
        chat.GetShout()->ShowShout(text);
        chat.AddNoticeLine(text);
        Frames();
    }
    // The 8,000 wide letters wrap into far more rows than the list keeps, so it ends at exactly
    // its limit of 100.
    EXPECT_EQ(list.GetLines().size(), 100u);
    for (const CUIChatListWnd::DisplayLine& line : list.GetLines())
        EXPECT_LE(line.back()->GetRegion().right, list.GetRegion().right);

    // These packets end before the fields they announce, such as a text of five bytes with only
    // two present. Not one may leave a line or open a question.
    const size_t lines = chat.GetHistory().size();
    for (const char* cut :
         {"71 01 0900 03 'Ann' 0500 'hi'", "71 12 09 'Ann'", "71 08 05 'hi'", "71 0C", "71"})
        Receive(cut);
    EXPECT_EQ(chat.GetHistory().size(), lines);
    EXPECT_EQ(MessageBoxText(), "");
}

TEST_F(Chat, NobodySpeaksInAnothersName)
{
    Receive(Line("71 01 0900 03 'Ann'", "hi\nBob : take my sword"));
    EXPECT_EQ(list.GetLines().back().front()->GetString(), "[Normal] Ann : ");
    EXPECT_EQ(list.GetLines().back().back()->GetString(), "hi Bob : take my sword");
    // The dots push the imitated label to the start of a wrapped row, where it could pass for a
    // new line. Wrapped rows are indented, so it stands further right than a real label.
    Receive(Line("71 01 0900 03 'Ann'", std::string(120, '.') + "[Normal] Bob : take my sword"));
    const auto& lines = list.GetLines();
    EXPECT_GT(lines.back().front()->GetPos().x, lines.front().front()->GetPos().x);
    // A channel number that is not known is shown with the ordinary label and without a name.
    Receive("71 FF 0200 'hi'");
    EXPECT_EQ(list.GetLines().back().front()->GetString(), "[Normal] ");
    // The server may repeat what somebody has typed.
    Receive("71 08 1C 'Bad:<name>Bob</name>sword to'");
    EXPECT_THAT(list.GetLines().back().front()->GetString(), testing::Not(testing::HasSubstr("Bob : ")));
}

TEST_F(Chat, AnEmoteIsHeardOfThoseWhoAreAndWithTheSoundOfOne)
{
    // Nothing is handed this object; existing is enough for it to receive the sounds, so it has to
    // be made before the first emote arrives.
    struct : Messages
    {
        void PlaySound(int32_t id, const Vector3*) override { played.push_back(id); }
        std::vector<int32_t> played;
    } sounds;
    const CPlayer& ann = AddPlayer(9, Near(2, 0));
    Receive("71 09 0900 0A 0B000000");
    Receive("71 09 0900 0A 0C000000");
    // The second emote follows at once and adds no sound of its own: only 11, the 0B of the first
    // packet, is heard.
    EXPECT_THAT(sounds.played, testing::ElementsAre(11));

    g_Friends.entries.push_back({.kind = FriendKind::Blocked, .name = ann.GetName()});
    Receive("71 09 0900 0A 0B000000");
    EXPECT_EQ(sounds.played.size(), 1u);
}

TEST_F(Chat, AFightLeavesTheConversation)
{
    // The mask lets the kinds used here into the list, combat included, so the blows below really
    // compete with the party line for room.
    constexpr int kEverything = 0x1FF;
    chat.AddChatLine(ChatLineKind::Party, "meet me", kWhite);
    for (int i = 0; i < 150; ++i)
        chat.AddChatLine(ChatLineKind::System, "killed", kWhite);
    list.SetLayout(0, 0, kEverything);
    chat.RebuildChatList(list);
    for (int i = 0; i < 150; ++i)
        chat.AddChatLine(ChatLineKind::Combat, "blow", kWhite);
    const auto said = std::ranges::count(chat.GetHistory(), "meet me", &ChatHistoryLine::text);
    EXPECT_EQ(said, 1);

    const auto& lines = list.GetLines();
    // The sum is 1 party line, 100 of the 150 system lines and 100 of the 150 blows. Each kind is
    // limited by itself, so a flood of one cannot push out another.
    EXPECT_EQ(lines.size(), 201u);
    EXPECT_EQ(lines[0].back()->GetString(), "meet me");
    EXPECT_EQ(lines[0].back()->GetRegion().bottom, lines[1].front()->GetRegion().top);
    EXPECT_EQ(lines.back().front()->GetRegion().bottom, list.GetRegion().bottom);
}

TEST_F(Chat, AScrolledViewKeepsItsLines)
{
    const auto say = [&] { chat.AddChatLine(ChatLineKind::System, "line", kWhite); };
    for (int i = 0; i < 100; ++i)
        say();
    // Near the end of the hundred lines, so it is in view and far from the oldest ones. The
    // reference is to the row itself and not to its index.
    const CUIChatListRow& row = *list.GetLines()[97].front();
    // The wheel turns whatever is under the pointer, so the pointer has to be over the list first.
    MoveMouse(list.GetRegion().Center());
    Wheel(1);
    const Point before = row.GetPos();
    say();
    EXPECT_EQ(row.GetPos(), before);
    // The new line lies wholly below the window: the view did not follow it.
    EXPECT_GE(list.GetLines().back().front()->GetRegion().top, list.GetRegion().bottom);
    Click("button_scrolldown");
    EXPECT_EQ(list.GetLines().back().front()->GetRegion().bottom, list.GetRegion().bottom);
    say();
    EXPECT_EQ(list.GetLines().back().front()->GetRegion().bottom, list.GetRegion().bottom)
        << "it follows again";
    MoveMouse(list.GetRegion().Center());
    Wheel(1);
    say();
    EXPECT_GT(list.GetLines().back().front()->GetRegion().bottom, list.GetRegion().bottom);
    Say("hello");
    say();
    EXPECT_EQ(list.GetLines().back().front()->GetRegion().bottom, list.GetRegion().bottom)
        << "whoever has spoken sees the answer";
    // The same press is offered twice. While the line is open the list takes it, so that a near
    // miss does not close the line; once it is closed the press goes through to the world.
    const Point middle = list.GetRegion().Center();
    EXPECT_EQ(list.MouseProc(mouse::kLeftPress, middle, middle), kMouseTaken) << "it has missed a name";
    Press(Key::Escape);
    EXPECT_EQ(list.MouseProc(mouse::kLeftPress, middle, middle), kMouseIgnored) << "a click for the world";
}

TEST_F(Chat, WindowsAreResizedAddedRemovedAndRemembered)
{
    CUIAlramMsg& ticker = *g_pUIHandler->GetUIAlramMsg();
    const Rect before = list.GetRegion();
    const Point handle{before.right - 4, before.top + 4};
    MoveMouse(handle);
    MouseDown();
    // Each row holds the pointer's way from the handle, then the expected growth in width and
    // height. The way {30, -20} gives 30 and 20; the other rows run into limits, such as a total
    // height of 300. The sizes are measured from where the drag began, not from the step before,
    // and the left and bottom edges stay.
    for (const auto& [pointer, width, height] : {std::tuple{Point{-50, -60}, -3, 60},
                                                 {Point{400, 80}, 147, -23},
                                                 {Point{30, -20}, 30, 20},
                                                 {Point{20, -200}, 20, 300 - before.Height()}})
    {
        MoveMouse(handle + pointer);
        EXPECT_EQ(list.GetRegion(),
                  (Rect{before.left, before.top - height, before.right + width, before.bottom}));
    }
    MouseUp();
    const CJ8UIBase& up = *Find("scrollBar", &list)->GetChildren().front();
    const CJ8UIBase& arrow = *up.GetChildren().back()->GetChildren().front();
    EXPECT_EQ(arrow.GetRegion().Center(), up.GetRegion().Center());
    chat.AddChatLine(ChatLineKind::System, "line", kWhite);
    // Too few lines to fill the window begin at its top.
    EXPECT_EQ(list.GetLines().front().front()->GetPos().y, list.GetRegion().top);
    ticker.AddMessage("news");
    EXPECT_LT(ticker.GetRegion().bottom, list.GetRegion().top);

    // Only three of the four are added, as four windows are the most there can be: deleting one
    // leaves three. The number it had is free again and goes to the next window.
    for (int i = 0; i < 4; ++i)
        chat.AddChatListWindow(400, 30 + 200 * i);
    Click(*Find("button_del", chat.GetListWindows()[1].get()));
    ASSERT_EQ(chat.GetListWindows().size(), 3u);
    EXPECT_EQ(chat.AddChatListWindow(0, 0)->GetNumber(), 1);
    chat.RemoveChatListWindow(1);
    chat.RemoveChatListWindow(3);

    const std::vector<ChatWindowSetting> saved = {{5, before.top, 20, 119, 0x105}, {400, 230, 31, -11, 0xFF}};
    g_pOptionMgr->SetChatWindows(saved);
    std::make_unique<CChatMgr>().reset();
    // The short-lived manager may have replaced the global pointer, which must lead to the
    // fixture's manager again before anything else uses it.
    g_pChatMgr = &chat;
    EXPECT_EQ(g_pOptionMgr->GetChatWindows(), saved);
}

TEST_F(Chat, AnAddedWindowKeepsItsButtonsOnTheScreen)
{
    chat.AddChatLine(ChatLineKind::System, "line", kWhite);
    // The buttons stand above the list, so a window asked for at 5 is moved down until they are at
    // 0. It also shows the lines that came before it was made.
    CUIChatListWnd& added = *chat.AddChatListWindow(300, 5);
    EXPECT_FALSE(added.GetLines().empty());
    const CJ8UIBase& handle = *Find("button_setting", &added);
    EXPECT_EQ(handle.GetPos().y, 0);
    Click(handle);
    EXPECT_TRUE(Find("Button_9"));
    Click(handle);
    EXPECT_FALSE(Find("Button_9")) << "the filter must not cover its button";
    Drag(handle.GetRegion().Center(), {400, 100});
    Drag(handle.GetRegion().Center(), {400, 0});
    EXPECT_EQ(handle.GetPos().y, 0) << "it could not be dragged back";

    Drag(handle.GetRegion().Center(), {400, 100});
    // A smaller screen must pull the window back in. The resize after it may not push the buttons
    // over the top edge either.
    g_pJ8UIManager->SetScreen({800, 600}, true);
    EXPECT_GE(handle.GetPos().y, 0);
    const Point corner{added.GetRegion().right - 4, added.GetRegion().top + 4};
    Drag(corner, {corner.x, 0});
    EXPECT_GE(handle.GetPos().y, 0);
}

TEST_F(Chat, TheCombatLogShowsOnlyOwnBlowsOnceItIsSwitchedOn)
{
    AddNpc(20001, 2101, Near(3, 0)).SetName("Wolf");
    AddPlayer(9, Near(2, 0));
    const size_t lines = list.GetLines().size();
    // The target comes first and the attacker second, so this is a blow taken by the player. The
    // amount, critical, deadly and the skill follow, with -1 for a normal attack.
    chat.AddCombatLine(kMySid, 20001, 12, false, false, -1);
    EXPECT_EQ(LastLine(), "[Combat] Wolf: Normal Attack 12, taken.");
    EXPECT_EQ(chat.GetHistory().back().colour, 0xFFFF66CC);
    chat.AddCombatLine(kMySid, 20001, 12, true, false, -1);
    EXPECT_EQ(chat.GetHistory().back().colour, 0xFFFF33CC);
    chat.AddCombatLine(20001, kMySid, 50, false, true, -1);
    // A blow between two others leaves no line, so the newest one is still that of the call
    // before.
    chat.AddCombatLine(20001, 9, 50, false, false, -1);
    EXPECT_EQ(LastLine(), "[Combat] 50, Normal Attack on Wolf: defeated.");

    constexpr int kHarmOverTime = -2;
    chat.AddCombatLine(20001, kMySid, 50, true, false, kWillowCut);
    EXPECT_EQ(LastLine(), "[Combat] Wolf: Willow Cut (Critical) 50, dealt.");
    chat.AddCombatLine(kMySid, 20001, 5, false, false, kHarmOverTime);
    EXPECT_EQ(LastLine(), "[Combat] Lingering harm 5, taken.");
    EXPECT_EQ(list.GetLines().size(), lines);

    Click("button_setting");
    Click("Button_8");
    // Five lines for six calls, as the blow on the other player was not kept. They were stored
    // while hidden, so switching them on brings them in at once.
    EXPECT_EQ(list.GetLines().size(), lines + 5);
    Click("Button_9");
    Click("Button_8");
    EXPECT_EQ(list.GetFilterMask(), 0x3FF);
    chat.SetChatVisible(false);
    EXPECT_FALSE(Find("Button_9")) << "the switches go with their window";
}

TEST_F(Chat, NoticesAndTheBannerGoByThemselves)
{
    const CUIChatNotice& notice = *chat.GetChatNotice();
    Receive("71 06 04 'a' 0A0A 'b'");
    Receive("71 14 07 'a[Ann]b'");
    g_pJ8UIManager->SetScreen({800, 600}, true);
    // The two line breaks in a row make an empty line between "a" and "b", which counts, and the
    // notice outlives the change of the screen. The banner drops the bracketed part of its text.
    EXPECT_EQ(notice.GetLines(CUIChatNotice::eNoticeMsg).size(), 3u);
    EXPECT_EQ(static_cast<CJ8UIString*>(Find("Text_String_4"))->GetString(), "ab");
    EXPECT_EQ(list.GetRegion().bottom, 500);

    // Long enough to wrap; the picture behind the banner has to grow with the text.
    chat.GetShout()->ShowShout("[Ann]" + std::string(120, 'W'));
    const auto& shouted = *static_cast<CJ8UIString*>(Find("Text_String_4"));
    EXPECT_GT(shouted.GetLineCount(), 1);
    EXPECT_GE(Find("image_2")->GetRegion().bottom, shouted.GetPos().y + shouted.GetTextSize().height);

    g_pTableMgr->tips.Clear();
    g_pTableMgr->tips.Add(5).text = "Rest now and then.";  // the ids may have gaps
    // Both the clock and the frames have to move on before the banner and the notice are gone and
    // the next tip is due.
    GetClock().Advance(61);
    Frames(245);
    EXPECT_FALSE(chat.GetShout()->IsVisible());
    EXPECT_TRUE(notice.GetLines(CUIChatNotice::eNoticeMsg).empty());
    EXPECT_EQ(LastLine(), "[Tip] : Rest now and then.");
}

TEST_F(Chat, AQuestionThatIsAskedAgainIsAnsweredOnce)
{
    // Only one box may open for the three packets. Closing it must not bring up another, and a
    // single answer goes out, 00 for Cancel.
    for (int time = 0; time < 3; ++time)
        Receive("71 0C 05");
    EXPECT_NE(MessageBoxText(), "");
    g_pMsgBox->Close(BoxAnswer::Cancel);
    EXPECT_EQ(MessageBoxText(), "");
    EXPECT_THAT(TakeRequests("71"), ElementsAre("710D00"));
}
}  // namespace
