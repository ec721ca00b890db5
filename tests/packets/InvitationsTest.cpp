/*
 * Checks how the client answers when others ask the player something: packets written in hex go
 * into a test world, and the requests that come out are compared with the expected ones. The
 * tables hold each question beside the request that refuses it, and the tests run through them in
 * different orders and at different moments. Tests on Invitations look at who gets which answer;
 * those on Meant look at keys and clicks that were aimed at something else when a question came
 * up. TakeRequests empties the log, so a check sees what was sent since the one before, and time
 * passes only when a test lets it.
 */
#include "data/MsgMgr.h"
#include "input/KeyCode.h"
#include "net/EntryWait.h"
#include "tests/support/Hex.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/Attention.h"
#include "ui/J8UIEdit.h"
#include "ui/Pending.h"
#include "ui/Question.h"
#include "ui/QuestionWnd.h"
#include "ui/UIMsgBox.h"
#include "ui/UIScreen.h"
#include "windows/character/UIHotkeyOption.h"
#include "windows/chat/ChatMgr.h"
#include "windows/crafting/UIItemExchange.h"
#include "windows/crafting/UIItemProduction.h"
#include "windows/events/UIBoardGame.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemSearch.h"
#include "windows/items/UIPersonShop.h"
#include "windows/maps/UIPKSystem.h"
#include "windows/quest/UIQuestion.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UILockInven2.h"
#include "windows/shell/UIQuickSlot.h"
#include "windows/shell/UISystemMenu.h"
#include "windows/shell/UIWarpMenu.h"
#include "world/ExitCountdown.h"
#include "world/characters/LifeEntityMgr.h"

#include <gmock/gmock.h>

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;
using testing::StartsWith;
using testing::UnorderedElementsAre;

// What others ask the player, each with the answer that they get for a No.
namespace
{
// 101 is 0x65, and numbers come with the low byte first, hence 65 00. The 6600 further down is
// player 102.
constexpr int kSora = 101;  // 6500
constexpr float kTenSeconds = 10;

struct Invitation
{
    const char* what;
    // Hex digits, with text in quotes behind its length, such as 04 'Sora'. In the refusals the
    // spaces are left out, as TakeRequests gives them.
    const char* body;
    const char* refusal;
    // Zero stands for a question without a time limit, and the test of old questions passes over
    // it.
    float seconds = 0;                  // after which it is refused for the player
    const char* lateRefusal = nullptr;  // where it is another one
};

// The answer tells No from Yes in one byte and names the question again: for the trade 5302006500
// is the No and 5302016500 the Yes.
constexpr Invitation kInvitations[] = {
    {"trade", "53 01 0A00 6500", "5302006500", kTenSeconds, "5303006500"},
    {"duel", "2A 01 6500", "2A02650000", kTenSeconds},
    {"summons", "76 01 0500 04 'Sora'", "7602000500", 60},
    {"initiation", "A5 01 0A00 6500", "A502006500", 100},
    {"dungeon", "C0 03 07000000 04 'Sora'", "C0040700000000"},
    {"master", "8A 02 65000000 04 'Sora'", "8A036500000000"},
    {"disciple", "8A 09 01 04 'Sora' 65000000", "8A0A0065000000"},
    {"board game", "A4 01 0A00 6500", "A402006500"},
    {"villager", "57 25 05000000 E803000000000000", "5725050000000000"},
    {"chat", "71 0C 03", "710D00"},
};
// Takes the first eight rows, so the villager and the chat have to stay at the end and a new row
// from a player needs a higher count.
constexpr std::span<const Invitation> kFromPlayers = std::span(kInvitations).first<8>();
// These have a window of their own.
constexpr Invitation kWithWindows[] = {
    {"party", "52 01 0A00 04 'Sora' 21", "520200"},
    {"guild", "83 03 0A00 07000000 01 1E00 04'Bora' 05'Azure' 02", "8304000700000002"},
};
// The same rows as a span, so that they can stand in one list with kFromPlayers, whose type has to
// match.
constexpr std::span<const Invitation> kInWindows = kWithWindows;

class Invitations : public testing::Test
{
protected:
    Invitations()
    {
        world.AddPlayer(kSora, TestWorld::Near(1, 1));
        // Throws away whatever the newcomer's appearance has set off, so tests begin with an empty
        // log.
        world.TakeRequests();
    }

    TestWorld world;
};

TEST_F(Invitations, EachGetsItsAnswerWhateverComesBetween)
{
    for (const Invitation& first : kInvitations)
        for (const Invitation& second : kInvitations)
        {
            // Compares addresses, which leaves 90 ordered pairs out of 100. The same question
            // twice has a test of its own.
            if (&first == &second)
                continue;
            const std::string what = std::string(first.what) + " before " + second.what;
            world.Receive(first.body);
            world.Receive(second.body);
            // The questions queue up: the first No must reach the one who asked first, and only
            // then does the second question get its own.
            g_pMsgBox->Close(BoxAnswer::Cancel);
            EXPECT_THAT(world.TakeRequests(), ElementsAre(first.refusal)) << what;
            g_pMsgBox->Close(BoxAnswer::Cancel);
            EXPECT_THAT(world.TakeRequests(), ElementsAre(second.refusal)) << what;
            // Stops the whole test, since a box that is left over would spoil the pairs that
            // follow.
            ASSERT_EQ(world.MessageBoxText(), "") << what;
            world.GetClock().Advance(1.1);  // between two initiations
        }
}

TEST_F(Invitations, WhoAsksTwiceGetsOneAnswer)
{
    for (const Invitation& invitation : kFromPlayers)
    {
        world.Receive(invitation.body);
        // The repeated packet must neither open a second box nor draw an answer of its own, so one
        // No settles both.
        world.Receive(invitation.body);
        g_pMsgBox->Close(BoxAnswer::Cancel);
        EXPECT_THAT(world.TakeRequests(), ElementsAre(invitation.refusal)) << invitation.what;
        ASSERT_EQ(world.MessageBoxText(), "") << invitation.what;
    }
}

TEST_F(Invitations, OneOfAKindIsAskedAtATime)
{
    world.AddPlayer(102, TestWorld::Near(1, 2));
    // The same kinds from somebody else or with another id. The initiation has no partner here, so
    // the loop skips it.
    const std::pair<const char*, const char*> others[] = {
        {"53 01 0A00 6600", "5302006600"},
        {"2A 01 6600", "2A02660000"},
        {"76 01 0600 04 'Sora'", "7602000600"},
        {"C0 03 08000000 04 'Sora'", "C0040800000000"},
        {"8A 02 66000000 04 'Bora'", "8A036600000000"},
        {"8A 09 01 04 'Bora' 66000000", "8A0A0066000000"},
        {"A4 01 0A00 6600", "A402006600"},
    };
    for (const Invitation& invitation : kFromPlayers)
    {
        const auto other = std::ranges::find_if(others, [&](const auto& each) {
            // The first five characters hold the two bytes that tell the kinds apart. One byte
            // would not do, as master and disciple both begin with 8A.
            return std::string_view(each.first).starts_with(std::string_view(invitation.body).substr(0, 5));
        });
        if (other == std::end(others))
            continue;
        world.Receive(invitation.body);
        world.Receive(other->first);
        // The newcomer is turned down at once, before the player has said anything, and the first
        // question stays open.
        EXPECT_THAT(world.TakeRequests(), ElementsAre(other->second)) << invitation.what;
        g_pMsgBox->Close(BoxAnswer::Cancel);
        EXPECT_THAT(world.TakeRequests(), ElementsAre(invitation.refusal)) << invitation.what;
        ASSERT_EQ(world.MessageBoxText(), "") << invitation.what;
    }
}

// Somebody else may have the asker's number there.
TEST_F(Invitations, WhatIsAskedFaceToFaceIsRefusedOnTheWayToAnotherZone)
{
    // These four name the asker by number alone, and that number may mean somebody else in the
    // next zone.
    for (const char* body : {"53 01 0A00 6500", "2A 01 6500", "A5 01 0A00 6500", "A4 01 0A00 6500"})
        world.Receive(body);
    g_EntryWait.AwaitPortal();
    world.Receive("73 03 0000C842 00000000 0000F042");
    EXPECT_EQ(world.MessageBoxText(), "");
    // The order of the refusals doesn't matter here; the last entry is the request that belongs to
    // the change of zone.
    EXPECT_THAT(world.TakeRequests(), UnorderedElementsAre("5302006500", "2A02650000", "A502006500",
                                                           "A402006500", StartsWith("73")));
}

TEST_F(Invitations, WhoeverLeavesTheGameAnswersFirst)
{
    for (const std::span<const Invitation> invitations : {kFromPlayers, kInWindows})
        for (const Invitation& invitation : invitations)
        {
            world.Receive(invitation.body);
            // Sets the countdown going directly, as if the player had chosen to leave just now.
            g_ExitCountdown = {ExitKind::ToCharacterSelect, GetElapsedTime()};
            world.RunFor(5);
            // ElementsAre keeps the order, so the refusal has to be sent before the 0909 that
            // leaves.
            EXPECT_THAT(world.TakeRequests(), ElementsAre(invitation.refusal, "0909")) << invitation.what;
        }
}

TEST_F(Invitations, WhatThePlayerDoesMeanwhileRefusesNone)
{
    // The packet needs its full length to be read: 12 + 2 + 1 + 32 + 104 is 151 bytes, at two
    // digits for each.
    const std::string firework = "72 09 0700" + std::string(2 * (12 + 2 + 1 + 32 + 104), '0');
    for (const std::span<const Invitation> invitations : {kFromPlayers, kInWindows})
        for (const Invitation& invitation : invitations)
        {
            world.Receive(invitation.body);
            for (const std::string& event : {firework, std::string("FA 0700 01"), std::string("FA 0700 00")})
                world.Receive(event);
            EXPECT_THAT(world.TakeRequests(), Not(Contains(invitation.refusal))) << invitation.what;
            // Escape refuses only a question that could be read, so a second has to pass first.
            world.RunFor(1);
            g_pUIHandler->OnEscape();
            EXPECT_THAT(world.TakeRequests(), Contains(invitation.refusal)) << invitation.what;
            world.RunFor(1.1);
        }
}

TEST_F(Invitations, AYesIsForTheOneWhoAskedAndNotForTheNextWithTheNumber)
{
    for (const char* what : {"trade", "duel", "initiation", "board game"})
    {
        const Invitation& invitation =
            *std::ranges::find(kInvitations, std::string_view(what), &Invitation::what);
        // Sora is set up again in each round, because the one before has put another player in her
        // place.
        world.AddPlayer(kSora, TestWorld::Near(1, 1));
        world.Receive(invitation.body);
        PlayerAppearInfo other = TestWorld::PlayerRecord(kSora, TestWorld::Near(1, 1));
        // The number stays 101 while the tid differs, which makes it another person to the client.
        other.tid = 5;
        g_pLifeEntityMgr->AddOrUpdatePlayer(other);
        world.TakeRequests();
        g_pMsgBox->Close(BoxAnswer::Ok);
        // The player said Yes, yet the refusal is sent, since the one who would get the Yes is not
        // the one who asked.
        EXPECT_THAT(world.TakeRequests(), ElementsAre(invitation.refusal)) << what;
        world.RunFor(1.1);
    }
}

TEST_F(Invitations, OneThatIsTooOldIsRefusedAndTakesNoOtherAlong)
{
    for (const Invitation& invitation : kInvitations)
    {
        if (invitation.seconds == 0)
            continue;
        for (const bool isFirst : {true, false})
        {
            // A question of the player's own, which has no time limit and must outlast the
            // invitation, whether it was asked before or after it.
            const auto stay = [] { AskYesNo(Asker::Player, "Stay?", [] {}); };
            isFirst ? void() : stay();
            world.Receive(invitation.body);
            isFirst ? stay() : void();
            // Looks a second before the limit and a second after it: for the trade at 9 seconds,
            // when nothing may be sent, and at 11.
            world.GetClock().Advance(invitation.seconds - 1);
            world.Frames();
            EXPECT_THAT(world.TakeRequests(), IsEmpty()) << invitation.what;
            world.GetClock().Advance(2);
            world.Frames(2);
            // Only the trade has a different packet for lapsing, 5303 in place of 5302; the others
            // send their usual No.
            EXPECT_THAT(world.TakeRequests(),
                        ElementsAre(invitation.lateRefusal ? invitation.lateRefusal : invitation.refusal))
                << invitation.what;
            // Proves that the right question went, also when the other one was the box in front.
            EXPECT_EQ(world.MessageBoxText(), "Stay?") << invitation.what;
            g_pMsgBox->Close(BoxAnswer::Cancel);
        }
    }
}

TEST_F(Invitations, ATradeNeverHidesAGame)
{
    world.Receive("53 01 0A00 6500");
    g_pMsgBox->Close(BoxAnswer::Ok);
    world.Receive("A4 01 0A00 6500");
    g_pMsgBox->Close(BoxAnswer::Ok);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5302016500", "A402016500"));
    // The trade begins although the board game is already on, so the client calls it off with
    // 5303.
    world.Receive("53 02 0A00");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5303"));

    // Once that trade is over, a new invitation is refused without a question, as the game still
    // goes on.
    world.Receive("53 03 0A00");
    world.Receive("53 01 0A00 6500");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5302006500"));
}

TEST_F(Invitations, AYesIsANoWhereSomethingElseHasBegunMeanwhile)
{
    for (const Invitation& invitation : kInvitations)
    {
        const std::string_view what = invitation.what;
        if (what != "trade" && what != "duel" && what != "initiation")
            continue;
        world.Receive("A4 01 0A00 6500");
        world.Receive(invitation.body);
        // The first Yes accepts the board game. The second is for the invitation, which can't be
        // accepted any more and turns into a No.
        for (int question = 0; question < 2; ++question)
            g_pMsgBox->Close(BoxAnswer::Ok);
        EXPECT_THAT(world.TakeRequests(), ElementsAre("A402016500", invitation.refusal)) << what;
        // Puts the game away, or the next round would refuse its questions for the wrong reason.
        g_pUIHandler->GetUIBoardGame()->SetVisible(false);
        world.TakeRequests();
    }
}

TEST_F(Invitations, NothingThatOpensLaterLiesOverOne)
{
    for (CJ8UIBase* later :
         std::initializer_list<CJ8UIBase*>{g_pUIHandler->GetUIPersonShop(), g_pUIHandler->GetUIItemExchange(),
                                           g_pUIHandler->GetUIBoardGame()})
        for (const Invitation& invitation : kWithWindows)
        {
            world.Receive(invitation.body);
            later->SetVisible(true);
            const CJ8UIBase* question = QuestionWnd::GetOpen();
            ASSERT_TRUE(question) << invitation.what;
            // Lays the later window exactly over the question, so that a click on the button would
            // hit the wrong one if it were in front.
            later->SetPos(question->GetPos());
            // A click on a question that has just come up doesn't count, so it gets time to be
            // read.
            world.RunFor(1);
            world.Click(*question->GetChildByID("Button_1"));
            EXPECT_THAT(world.TakeRequests(), Contains(invitation.refusal))
                << invitation.what << " under " << later->GetFileName();
            later->SetVisible(false);
        }

    // Of the two, the one that lapses lies in front.
    world.TakeRequests();
    for (const Invitation& invitation : kWithWindows)
        world.Receive(invitation.body);
    world.RunFor(1);
    // Both are open now, and the click has to land on the party, the first row, as its refusal
    // shows.
    world.Click(*QuestionWnd::GetOpen()->GetChildByID("Button_1"));
    EXPECT_THAT(world.TakeRequests(), ElementsAre(kWithWindows[0].refusal));
}

// ---- What comes up by itself gets no key and no click that was meant for something else

using platform::Key;

struct Typing
{
    const char* where;
    // A plain function pointer, because the test below compares it with the first row's to find
    // out who types nowhere. Two std::function objects can't be compared.
    void (*begin)(TestWorld& world);
};

// The places count: row 0 is the player who types nowhere, and another test takes row 4 for the
// list of hotkeys.
constexpr Typing kTyping[] = {
    {"nowhere", [](TestWorld&) {}},
    {"the chat",
     [](TestWorld& world) {
         world.Press(Key::Enter);
         // Begins with an empty line, whatever the game may have put there.
         g_pFocusedEdit->SetString("");
         world.Type("Hi");
     }},
    {"a number pad",
     [](TestWorld& world) {
         g_pUIHandler->GetUIChrInventory2()->SetVisible(true);
         g_pUIHandler->GetUICalculation()->Ask(*g_pUIHandler->GetUIChrInventory2(), KeypadMode::Withdraw);
         world.Press(Key::Digit2);
     }},
    {"a password",
     [](TestWorld& world) {
         g_pUIHandler->GetUILockInven2()->SetVisible(true);
         world.Click("Edit_Confirm");
         world.Type("Hi");
     }},
    {"the list of hotkeys",
     [](TestWorld& world) {
         g_pUIHandler->Get<CUIHotkeyOption>()->SetVisible(true);
         world.Click(*TestClient::Find("str3", g_pUIHandler->Get<CUIHotkeyOption>()));
     }},
};

class Meant : public Invitations
{
protected:
    Meant()
    {
        g_pMyPlayer->AddInvenItem(ItemAt(11, sample_item::kPotion, 100));
        // Puts the potions, which lie in slot 11 or 0B00, into the first quick slot. So the key 1
        // drinks one when nobody is writing, and that shows as a request beginning with 59.
        Bytes slots = Hex("00 0B00 B90B0000");
        // The other slots, 7 bytes each, are filled with zeros, for the reader expects all of
        // them.
        slots.resize(7 * CUIQuickSlot::kSlotCount);
        ByteReader in(slots);
        g_pUIHandler->GetUIQuickSlot()->LoadFromServer(in);
        g_pUIHandler->GetUISystemMenu();
    }

    // Takes the world back to where nothing is open and nobody writes, as one test goes through
    // many rounds in the same world.
    void Clean()
    {
        // Loops, because closing one question can bring up the next that waits.
        while (QuestionWnd* question = QuestionWnd::GetOpen())
            question->Close();
        while (g_pMsgBox->IsVisible())
            g_pMsgBox->Close();
        CJ8UIEdit::ReleaseAllFocus();
        for (CJ8UIBase* window : std::initializer_list<CJ8UIBase*>{
                 g_pUIHandler->GetUICalculation(), g_pUIHandler->GetUIChrInventory2(),
                 g_pUIHandler->GetUIQuestion(), g_pUIHandler->GetUILockInven2(),
                 g_pUIHandler->Get<CUIHotkeyOption>(), g_pUIHandler->GetUISystemMenu()})
            window->SetVisible(false);
        Pending::EndAll();
        // Longer than any delay used here, so that a key or a question of the last round no longer
        // counts as recent.
        world.GetClock().Advance(10);
        world.Frames(2);
        // Closing a question may refuse it, and that answer must not show up in the next round.
        world.TakeRequests();
    }

    static std::string Look()
    {
        const CUICalculation* pad = g_pUIHandler->IfVisible<CUICalculation>();
        const auto* hotkeys = g_pUIHandler->IfVisible<CUIHotkeyOption>();
        // One string for all that a key could change, easy to compare and to print. With nothing
        // open it reads: writes "", chats false, enters 0, binds false, sees the menu false.
        return fmt::format("writes \"{}\", chats {}, enters {}, binds {}, sees the menu {}",
                           g_pFocusedEdit ? g_pFocusedEdit->GetString() : "",
                           g_pUIHandler->IsChatInputActive(), pad ? pad->amount : 0,
                           hotkeys && hotkeys->AwaitsKeys(), g_pUIHandler->IsAnyVisible<CUISystemMenu>());
    }
    // What that does: the requests, and what can be seen of it.
    std::vector<std::string> Press(Key key)
    {
        world.TakeRequests();
        world.Press(key);
        // The key alone writes nothing in a field; the character comes as an event of its own.
        if (key == Key::Digit1)
            world.Type("1");
        world.Frames(2);
        std::vector<std::string> effects = world.TakeRequests();
        // The look stands last, behind the requests, so the expected lists below have to end with
        // it.
        effects.push_back(Look());
        return effects;
    }

    // The first two are too short to read anything, the third is long enough. The tests draw the
    // line at one second.
    static constexpr float kDelays[] = {0, 0.3f, 3};
};

TEST_F(Meant, AKeyDoesWhatItWasMeantForWhateverComesUp)
{
    const std::string idle = Look();
    const auto receive = [this](const char* body) { world.Receive(body); };
    const auto say = [](const char* text) {
        // Marks what happens until the end of the block as the doing of others, and not as an
        // answer to the player's own key.
        const OthersAct others;
        g_pMsgMgr->ShowString(DisplayKind::Box, text);
    };
    struct Coming
    {
        const char* what;
        std::function<void()> comeUp;
        // For who types nowhere, once it could be read. Without one, the key does what it always does.
        std::optional<std::vector<std::string>> onEscape, onEnter;
    };
    // The riddle has no answer by key, so both keys keep their usual meaning. Escape on a notice
    // sends nothing and only clears it away, which leaves the idle look.
    std::vector<Coming> comings{{"riddle", [=] { receive("72 10 01000000 02000000"); }},
                                {"notice", [=] { say("The ferry leaves."); }, {{idle}}}};
    for (const std::span<const Invitation> invitations :
         {std::span<const Invitation>(kInvitations), kInWindows})
        for (const Invitation& each : invitations)
            comings.push_back({each.what, [=] { receive(each.body); }, {{each.refusal, idle}}});
    // The player has asked for the price.
    std::ranges::find(comings, std::string_view("villager"), &Coming::what)->onEnter = {"5725050000000100",
                                                                                        idle};

    for (const Typing& typing : kTyping)
        for (const Key key : {Key::Enter, Key::Escape, Key::Digit1})
        {
            Clean();
            typing.begin(world);
            // What the key does when nothing comes up. It is measured first, and nearly all rounds
            // below are compared with it.
            const std::vector<std::string> meant = Press(key);
            for (const Coming& coming : comings)
                for (const float delay : kDelays)
                {
                    // The same start as for the measure, with the question put in just before the
                    // key.
                    Clean();
                    typing.begin(world);
                    coming.comeUp();
                    world.GetClock().Advance(delay);
                    const auto& answer = key == Key::Escape  ? coming.onEscape
                                         : key == Key::Enter ? coming.onEnter
                                                             : std::nullopt;
                    // A key answers only if the player types nowhere and had over a second to
                    // read. Escape on a trade after 3 seconds gives 5302006500 and the idle look;
                    // after 0.3 seconds, or in a chat line, it does the same as without the trade.
                    const bool isAnswer = answer && typing.begin == kTyping[0].begin && delay > 1;
                    EXPECT_EQ(Press(key), isAnswer ? *answer : meant)
                        << coming.what << " while the player types into " << typing.where << "; "
                        << KeyName(ToKeyCode(key)) << " after " << delay;
                }
        }

    Clean();
    say("The ferry leaves.");
    world.GetClock().Advance(1);
    Press(Key::Enter);
    EXPECT_EQ(world.MessageBoxText(), "") << "a notice goes along with the key";
}

TEST_F(Meant, WhoAsksAFriendFirstHasNotAgreed)
{
    // The second round hides the whole interface for a while in between, which must not turn the
    // next Enter into a Yes.
    for (const bool isHiddenMeanwhile : {false, true})
    {
        Clean();
        world.Press(Key::Enter);
        world.Type("Shall");
        bool agrees = false;
        // The question comes up in the middle of a sentence, and the player writes on.
        g_pMsgBox->Show("Sell it?", BoxStyle::OkCancel,
                        [&](BoxAnswer answer) { agrees = answer == BoxAnswer::Ok; });
        world.Type(" I sell it?");
        g_bShowUI = !isHiddenMeanwhile;
        world.RunFor(1);
        g_bShowUI = true;
        world.RunFor(1);
        // Three Enters in a row have three meanings: this one sends the line, the next closes the
        // empty line, and only the last, after a pause, agrees.
        world.Press(Key::Enter);
        EXPECT_FALSE(world.TakeRequests("71").empty()) << isHiddenMeanwhile;
        world.Press(Key::Enter);  // closes the empty line
        EXPECT_FALSE(g_pUIHandler->IsChatInputActive() || agrees);
        world.RunFor(1);
        world.Press(Key::Enter);
        EXPECT_TRUE(agrees);
    }
}

TEST_F(Meant, ALineThatIsReadyIsSentBesideANotice)
{
    // Three ways to have a line ready for sending without having typed its text just now.
    const std::pair<const char*, std::function<void()>> lines[] = {
        {"recalled", [&] { world.Press(Key::Up); }},
        {"a link", [&] { g_pUIHandler->GetChatMgr()->AddItemLink(OwnIconAt(11)->GetChatLink()); }},
        {"opened again",
         [&] {
             world.Type("Hi");
             world.Press(Key::Escape);
             world.RunFor(1);
             world.Press(Key::Enter);
         }},
    };
    // Sends one line beforehand, so that the arrow key has something to recall.
    world.Press(Key::Enter);
    world.Type("Hello");
    world.Press(Key::Enter);
    for (const auto& [what, write] : lines)
    {
        write();
        {
            const OthersAct others;
            g_pMsgMgr->ShowString(DisplayKind::Box, "The ferry leaves.");
        }
        world.RunFor(1);
        world.TakeRequests();
        world.Press(Key::Enter);
        // One chat request shows that Enter went to the line, although a notice was open and had
        // been there long enough to be read.
        EXPECT_THAT(world.TakeRequests("71"), SizeIs(1)) << what;
        world.RunFor(1);
        // The line is empty after the sending, so Backspace changes nothing in it, and the Enter
        // that follows may take the notice away.
        world.Press(Key::Backspace);
        world.Press(Key::Enter);
        EXPECT_EQ(world.MessageBoxText(), "") << "nothing has been written since, " << what;
    }
}

TEST_F(Meant, WhoChoosesAHotkeysKeysCanStillOpenAFieldByEnter)
{
    for (const bool searches : {false, true})
    {
        Clean();
        g_pUIHandler->Get<CUIItemSearch>()->SetVisible(searches);
        kTyping[4].begin(world);
        // Enter can't be part of a hotkey here: it ends the choosing and opens a field, and the
        // digit then goes into that field.
        world.Press(Key::Enter);
        world.Press(Key::Digit1);
        EXPECT_FALSE(g_pUIHandler->GetUIHotkeyOption()->AwaitsKeys());
        ASSERT_TRUE(g_pFocusedEdit) << searches;
        // With the item search open Enter leads to its field, and without it to the chat, so the
        // two values have to differ.
        EXPECT_NE(g_pUIHandler->IsChatInputActive(), searches);
    }
}

TEST_F(Meant, WhatThePlayersOwnHandAsksComesFirst)
{
    for (const Invitation& invitation : kFromPlayers)
    {
        Clean();
        world.Receive(invitation.body);
        bool agrees = false;
        AskYesNo(Asker::Player, "Destroy it?", [&] { agrees = true; });
        // The player's own question steps in front of the invitation that was there before it.
        EXPECT_EQ(world.MessageBoxText(), "Destroy it?") << invitation.what;
        // Needs no pause, unlike the questions of others, since the player has just brought it up.
        world.Press(Key::Enter);
        EXPECT_TRUE(agrees);
        // The invitation is back in front now, and a second quick Enter must not accept it.
        world.Press(Key::Enter);
        EXPECT_THAT(world.TakeRequests(), IsEmpty()) << invitation.what;
        world.RunFor(1);
        world.Click("Button_Cancel");
        EXPECT_THAT(world.TakeRequests(), ElementsAre(invitation.refusal));
    }
}

TEST_F(Meant, ASecondEnterAnswersNothing)
{
    const auto priceIsPaid = [this] { return !world.TakeRequests("57").empty(); };
    world.Press(Key::Enter);
    world.Type("Hello");
    world.Receive("57 25 05000000 E803000000000000");
    world.RunFor(3);
    // The price has been on the screen for three seconds, but the chat line is open, so this Enter
    // only sends the line.
    world.Press(Key::Enter);
    EXPECT_FALSE(world.TakeRequests("71").empty());
    CJ8UIEdit::ReleaseAllFocus();
    // An impatient player gets through all the same.
    for (const bool isPaid : {false, false, true})
    {
        world.Press(Key::Enter);
        EXPECT_EQ(priceIsPaid(), isPaid);
        // Enter may have opened the chat line, which would take the next one for itself.
        CJ8UIEdit::ReleaseAllFocus();
        world.RunFor(0.25);
    }
}

TEST_F(Meant, EnterOnARefusalDoesNotAskAgain)
{
    enum class Way
    {
        Types,
        Composes,
        AsksByMouse,
    };
    for (const Way way : {Way::Types, Way::Composes, Way::AsksByMouse})
    {
        const bool composes = way == Way::Composes;
        g_pUIHandler->GetUIPKSystem()->SetMode(false);
        world.Click("ButtonTap_0");
        if (composes)
            world.Post(platform::CompositionEvent{"Sora"});
        else
            world.Type("Sora");
        way == Way::AsksByMouse ? world.Click("Button_0") : world.Press(Key::Enter);
        // The input method sends it only now.
        if (composes)
            world.Type("Sora");
        // Answers the question whether to go ahead, by the other hand each time: with the mouse
        // after a key, and with a key after the mouse.
        way == Way::AsksByMouse ? world.Press(Key::Enter) : world.Click("Button_OK");
        ASSERT_FALSE(world.TakeRequests("88").empty());
        {
            const OthersAct others;
            g_pMsgMgr->ShowString(DisplayKind::Box, "There is no Sora.");
        }
        world.RunFor(1);
        // This Enter may only take the notice away. If it reached the name field as well, it would
        // ask about Sora again and the box would have a text.
        world.Press(Key::Enter);
        EXPECT_EQ(world.MessageBoxText(), "") << static_cast<int>(way);
        EXPECT_TRUE(g_pFocusedEdit);
        g_pUIHandler->GetUIPKSystem()->SetVisible(false);
    }
}

TEST_F(Meant, APasswordIsNotReadByEverybody)
{
    CUILockInven2& window = *g_pUIHandler->GetUILockInven2();
    // Opens the window on behalf of others and tells whether it has taken the focus for its field.
    const auto opens = [&] {
        const OthersAct others;
        window.SetVisible(true);
        return g_pFocusedEdit && g_pFocusedEdit->IsWithin(window);
    };
    world.Press(Key::Enter);
    world.Type("Hi");
    // Taking the focus now would carry the rest of the chat line into the password.
    EXPECT_FALSE(opens()) << "the player is writing";
    window.SetVisible(false);
    world.Click({400, 300}, platform::MouseButton::Right);
    // Shift is reported as held down. It writes no text, so it must not count as typing and keep
    // the focus away.
    world.Post(platform::KeyEvent{Key::LeftShift, true, true});
    EXPECT_TRUE(opens()) << "a key that is held writes nothing";
}

TEST_F(Meant, NoClickAnswersWhatCouldNotBeReadYet)
{
    const auto click = [this](const Invitation& invitation, std::string_view yes) {
        for (const float delay : kDelays)
        {
            Clean();
            world.Receive(invitation.body);
            world.RunFor(delay);
            world.Click(yes);
            // The comparison turns true into 1: no request at 0 and 0.3 seconds, exactly one after
            // 3.
            EXPECT_EQ(world.TakeRequests().size(), delay > 1) << invitation.what << " after " << delay;
        }
    };
    // Questions in the common box say Yes with Button_OK, those with a window of their own with
    // Button_0.
    for (const Invitation& invitation : kInvitations)
        click(invitation, "Button_OK");
    for (const Invitation& invitation : kWithWindows)
        click(invitation, "Button_0");
}

TEST_F(Meant, TheTimeForReadingBeginsWhenTheWindowShows)
{
    constexpr int32_t kPhoenixFeather = 3005;
    g_pMyPlayer->AddInvenItem(ItemAt(12, kPhoenixFeather));
    world.Receive("12 01");
    ASSERT_TRUE(world.RunUntil([] { return g_pUIHandler->IsAnyVisible<CUIWarpMenu>(); }));
    world.TakeRequests();
    // The menu has only just appeared, so the click does nothing.
    world.Click("Button_1");
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    // A second behind a hidden interface is no time for reading. The wait begins again when the
    // menu is back, hence the click right after it fails and the one a second later counts.
    g_bShowUI = false;
    world.RunFor(1);
    g_bShowUI = true;
    world.Frames();
    world.Click("Button_1");
    EXPECT_THAT(world.TakeRequests("12"), IsEmpty()) << "it has been hidden since";
    world.RunFor(1);
    world.Click("Button_1");
    EXPECT_FALSE(world.TakeRequests("12").empty());
}

TEST_F(Meant, TheRestOfANumberDoesNotAnswerTheNextChallenge)
{
    const char* const kChallenge = "D8 01 67120000 01 03 5A000000";
    world.Receive(kChallenge);
    world.RunFor(1);
    world.Click("edit_password");
    // The player is in the middle of the number when a second challenge replaces the first.
    world.Type("47");
    world.Receive(kChallenge);
    // The last digit and the Enter were meant for the challenge that has gone, so nothing may be
    // sent for the new one.
    world.Press(Key::Digit1);
    world.Type("1");
    world.Press(Key::Enter);
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}

TEST_F(Meant, WhoIsAskedCanStillTakeItemsFromTheBag)
{
    for (const Invitation& invitation : kFromPlayers)
    {
        Clean();
        world.Receive(invitation.body);
        g_pUIHandler->GetInventory()->SetVisible(true);
        world.Frames(2);
        // The question stays open all the while and must not keep the click from the bag.
        world.Click(*OwnIconAt(11));
        EXPECT_TRUE(CUIItemWndBase::IsItemPicked()) << invitation.what;
        // An item that is still held would take the clicks of the next round.
        CUIItemWndBase::CancelPickedItem();
    }
}

TEST_F(Meant, TheRestOfATypingGoesNowhereWhenItsTargetHasGone)
{
    // The cases differ in the pause before the number pad disappears, the pause after it and the
    // key that comes next. isOver tells whether the typing counts as finished, so that digits work
    // the quick slots again.
    const struct
    {
        const char* what;
        float pauseBefore, pauseAfter;
        Key next;
        bool isOver;
    } cases[] = {
        {"at once", 0, 0, Key::Digit1, false},
        {"in the middle", 0, 0.3f, Key::Digit1, false},
        {"after a pause", 0, 3, Key::Digit1, true},
        {"nothing has been typed for long", 3, 0, Key::Digit1, true},
        {"the Enter at its end", 0, 0, Key::Enter, true},
    };
    for (const auto& c : cases)
    {
        Clean();
        g_pUIHandler->GetUIItemExchange()->SetVisible(true);
        g_pUIHandler->GetUICalculation()->Ask(*g_pUIHandler->GetUIItemExchange(), KeypadMode::TradeMoney);
        world.Press(Key::Digit2);
        world.RunFor(c.pauseBefore);
        // Ends the trade from the other side, which takes the pad away under the player's fingers.
        world.Receive("53 03 0A00");
        ASSERT_FALSE(g_pUIHandler->GetUICalculation()->IsVisible());
        world.TakeRequests();
        world.RunFor(c.pauseAfter);
        world.Press(c.next);
        EXPECT_FALSE(g_pUIHandler->IsChatInputActive());
        // Goes on typing without a pause. While the typing is not over, even ten more digits drink
        // nothing, and each keeps it going.
        for (int digit = 0; digit < 10; ++digit)
            world.Press(Key::Digit1);
        // The bool counts as 0 or 1: once the typing is over, the many presses still make just one
        // request.
        EXPECT_EQ(world.TakeRequests("59").size(), c.isOver) << c.what;
    }
}

TEST_F(Meant, NobodyDrinksWhenTheForgeClosesOnTheWay)
{
    CUIItemProduction& forge = *g_pUIHandler->GetUIItemProduction();
    forge.SetVisible(true);
    world.Click(*forge.GetChildByID("Edit_ItemCount"));
    world.Press(Key::Digit1);
    // Walking away closes the forge by itself, without a key or a click that would end the typing.
    g_pMyPlayer->WalkTo(TestWorld::Near(6, 0));
    world.Frames(2);
    ASSERT_FALSE(forge.IsVisible());
    // Still belongs to the number for the forge, so no potion is drunk. After three seconds the
    // same key is a quick slot again.
    world.Press(Key::Digit1);
    EXPECT_THAT(world.TakeRequests("59"), IsEmpty());
    world.RunFor(3);
    world.Press(Key::Digit1);
    EXPECT_FALSE(world.TakeRequests("59").empty());
}
}  // namespace
