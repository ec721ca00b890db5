/*
 * Checks the two windows in which an npc talks, CUIQuestIllustration and CUIQuestText, by feeding
 * them server messages as hex, pressing keys and buttons, and comparing the texts shown and the
 * requests sent. A Talk provides a TestWorld with one npc and two linked script pages, and the
 * windows share the tables, player and target that the test changes through the globals. Requests
 * gather until TakeRequests() is called, so they are emptied before a step that is to be measured.
 * Numbers in messages are little-endian: EA030000 is 1002, kMerchant, and 31750000 is 30001,
 * kNextScript.
 */
#include "base/CodePage.h"
#include "data/TableMgr.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIScrollBar.h"
#include "ui/J8UIString.h"
#include "windows/quest/UIQuestIllustration.h"
#include "windows/quest/UIQuestText.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/CompanionMgr.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace
{
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

constexpr int kMerchantSid = 20007;
constexpr int kMerchant = 1002;
constexpr int kScript = 30000;
constexpr int kNextScript = 30001;

// Somebody to talk to, with two pages to say.
struct Talk
{
    // As a member, world is complete before this body runs, which already needs it for the npc.
    Talk()
    {
        npc = &world.AddNpc(kMerchantSid, kMerchant, TestWorld::Near(2, 0), kNoCamp);
        // Makes the npc the partner directly, so a test can open a window without calling
        // Interact() first.
        g_pMyPlayer->m_interaction.talkPartnerSid = kMerchantSid;
        NpcScriptRow& first = g_pTableMgr->npcScripts.Add(kScript);
        // Script text is kept in code page 949, so tests turn what a window shows back into UTF-8
        // before comparing. Plain ASCII such as "Well?" is the same in both.
        first.text = cp949::FromUtf8("안녕하세요, 어서 오세요!");
        first.nextId = kNextScript;
        g_pTableMgr->npcScripts.Add(kNextScript).text = "Well?";
    }

    // Lets enough time pass for an answer to count, since one pressed too early is not sent, and
    // drops earlier requests so that the next TakeRequests() holds just what the test causes.
    void Read()
    {
        world.RunFor(1);
        world.TakeRequests();
    }

    // The texts of the buttons that are shown.
    static std::vector<std::string> Offered(const CJ8UIBase& window)
    {
        std::vector<std::string> texts;
        // Missing and hidden buttons are skipped, so the result is the current page of answers in
        // the order of their numbers.
        for (int i = 0; i < 13; ++i)
        {
            auto* button = window.GetChildByID<CJ8UIButton>(fmt::format("button_{}", i));
            if (button && button->IsVisible())
                texts.push_back(button->GetText());
        }
        return texts;
    }

    TestWorld world;
    CHumanEntity* npc;
};

TEST(Dialogue, ASpeechIsWrittenOutAndAllItsAnswersCanBeReached)
{
    Talk talk;
    for (int i = 0; i < 7; ++i)
        g_pTableMgr->npcMenus.Add(40000 + i).text = std::to_string(i);
    CUIQuestIllustration& speech = *g_pUIHandler->GetUIQuestIllustration();
    const CJ8UIString& words = *speech.GetChildByID<CJ8UIString>("string_cont");
    const auto press = [&] { talk.world.Press(TestClient::Key::Enter); };

    speech.SetDialogue(kMerchant, kScript);
    EXPECT_FALSE(speech.SetButton(10, 1, 0));  // he has no quest
    EXPECT_FALSE(speech.SetButton(49999, 1, 0));
    // Each answer gets its own value, 100 + i, so that a request tells which one was pressed.
    for (int i = 0; i < 7; ++i)
        EXPECT_TRUE(speech.SetButton(40000 + i, 100 + i, i));
    speech.SetVisible(true);
    talk.world.Frames(2);
    EXPECT_THAT(cp949::ToUtf8(words.GetString()), AllOf(StartsWith("안녕"), Not(HasSubstr("어서"))));
    // Enter completes a page that is still being written. No answers come up yet, because this
    // page has a nextId.
    press();
    EXPECT_EQ(cp949::ToUtf8(words.GetString()), "안녕하세요, 어서 오세요!");
    EXPECT_THAT(talk.Offered(speech), IsEmpty());

    // The first press turns to kNextScript and the second completes it. No page follows, so the
    // answers appear.
    press();
    press();
    EXPECT_EQ(words.GetString(), "Well?");
    EXPECT_THAT(talk.Offered(speech), ElementsAre("0", "1", "2", "3"));
    talk.Read();
    talk.world.Click("button_next");
    EXPECT_THAT(talk.Offered(speech), ElementsAre("4", "5", "6"));
    talk.world.TakeRequests();
    // Buttons keep their numbers across pages: button_5 is the second one on this page. It sends
    // 69000000, which is 105, its value of 100 + 5.
    talk.world.Click(*speech.GetChildByID("button_5"));
    EXPECT_THAT(talk.world.TakeRequests(), ElementsAre("570269000000"));
    // From the last page button_next goes round to the first.
    talk.world.Click("button_next");
    EXPECT_THAT(talk.Offered(speech), ElementsAre("0", "1", "2", "3"));

    talk.npc->SetPosition(TestWorld::Near(15.5f, 0));
    talk.world.Frames();
    EXPECT_FALSE(speech.IsVisible());
}

TEST(Dialogue, TheLastWordsOfASpeechOutliveItAndTheChoiceOfATarget)
{
    Talk talk;
    CUIQuestIllustration& speech = *g_pUIHandler->GetUIQuestIllustration();
    speech.SetVisible(true);
    talk.world.Receive("57 48 0F000000 00000000");
    g_pLifeEntityMgr->SelectTarget(kMerchantSid);
    EXPECT_FALSE(speech.IsVisible());
    // The handle is copied, so the later check asks about this same sound even if the window's own
    // field changes meanwhile.
    const int farewell = speech.farewell;
    EXPECT_NE(g_pSoundMgr->GetSoundStatus(farewell), 0);

    g_pLifeEntityMgr->SelectTarget(kNoSid);
    g_pLifeEntityMgr->SelectTarget(kMerchantSid);
    EXPECT_NE(g_pSoundMgr->GetSoundStatus(farewell), 0);
}

TEST(Dialogue, ATextIsDealtOutToLinesAndScrollsWhenItIsLong)
{
    Talk talk;
    CUIQuestText& window = *g_pUIHandler->GetUIQuestText();
    const CJ8UIScrollBar& scrollBar = *window.GetChildByID<CJ8UIScrollBar>("scrollbar");
    // The lambda owns its id and raises it on each call, so each text gets a fresh script row:
    // 30002, 30003 and so on.
    auto show = [&, id = kNextScript](const std::string& text) mutable {
        g_pTableMgr->npcScripts.Add(++id).text = text;
        window.SetQuest(kMerchant, id);
        EXPECT_FALSE(window.AddReply(10, 1, 0));  // he has no quest
        EXPECT_TRUE(window.AddReply(201, 2, 0));
        window.LayoutForReplies(2);
        std::vector<std::string> lines;
        // The text lines are the strings without an ID. Unused ones are returned too, so the size
        // of the result is the number of lines the window can show.
        for (const CJ8UIBase* child : window.GetChildren())
            if (const auto* line = dynamic_cast<const CJ8UIString*>(child); line && line->GetID().empty())
                lines.push_back(line->GetString());
        return lines;
    };

    std::vector<std::string> lines = show("a||b|");
    // This has to be an ASSERT, because begin() + 4 below would run past the end of a shorter
    // vector.
    ASSERT_GT(lines.size(), 4u);
    EXPECT_THAT(std::vector(lines.begin(), lines.begin() + 4), ElementsAre("a", "", "b", ""));
    EXPECT_THAT(talk.Offered(window), ElementsAre("Show me your goods."));
    EXPECT_FALSE(scrollBar.IsVisible());

    // Fills each line exactly, ending in a bar. That last bar must not count as a further line,
    // while "last" behind it makes one line too many and so a scroll range of 1.
    std::string full;
    for (size_t i = 0; i < lines.size(); ++i)
        full += fmt::format("{}|", i);
    show(full);
    EXPECT_FALSE(scrollBar.IsVisible());
    show(full + "last");
    EXPECT_TRUE(scrollBar.IsVisible());
    EXPECT_EQ(scrollBar.GetMaxPos(), 1);
}

// Its second press could choose a reward that has only just been offered in the same place.
TEST(Dialogue, ADoubleClickAnswersOnce)
{
    Talk talk;
    talk.world.Receive("57 02 EA030000 31750000 01 C9000000 05000000");
    talk.Read();
    talk.world.DoubleClick(*talk.world.Find("button_0"));
    talk.world.Frames(2);
    EXPECT_THAT(talk.world.TakeRequests(), ElementsAre("570205000000"));
}

TEST(Dialogue, AnImpatientPlayerAnswersNothingUnread)
{
    // 02 opens the small window and 47 the illustrated one. Both send their answer as 57 02.
    for (const char* kind : {"02", "47"})
    {
        Talk talk;
        g_pMyPlayer->SetInteractTarget(InteractKind::Npc, kMerchantSid, TestWorld::Near(2, 0), 0);
        g_pMyPlayer->Interact();
        talk.world.Receive(fmt::format("57 {} EA030000 31750000 01 C9000000 05000000", kind));
        const CJ8UIBase* speech = g_pUIHandler->IfVisible<CUIQuestIllustration>();
        const CJ8UIBase& window = speech ? *speech : *g_pUIHandler->GetUIQuestText();
        // The place is taken once, so the clicks keep landing there whatever the window shows at
        // the time.
        const Point answer = window.GetChildByID("button_0")->GetRegion().Center();
        talk.world.TakeRequests();
        // Each round uses up 0.3 of the given time, so 1.5 makes five rounds and 1.2 makes four.
        // Interact() is repeated as well, since that must not answer either.
        const auto clickFor = [&](double seconds) {
            for (double left = seconds; left > 0; left -= 0.3)
            {
                talk.world.Click(answer);
                g_pMyPlayer->Interact();
                talk.world.RunFor(0.2);
            }
            return talk.world.TakeRequests();
        };
        EXPECT_THAT(clickFor(1.5), IsEmpty()) << kind;
        EXPECT_THAT(clickFor(1.2), ElementsAre("570205000000")) << "it does not last for ever, " << kind;
    }
}

TEST(Dialogue, WhatIsSaidIsAnsweredOnceHoweverLateTheServerIs)
{
    Talk talk;
    for (int page = 0; page < 2; ++page)
    {
        talk.world.Receive("57 02 EA030000 31750000 01 C9000000 05000000");
        talk.Read();
        // The second press comes while the first is still unanswered and must send nothing. The
        // next page, though its bytes are the same, allows one answer again.
        for (int press = 0; press < 2; ++press)
        {
            talk.world.Click(*talk.world.Find("button_0"));
            talk.world.Receive("57 15 01000000");  // a sound is no answer
            talk.world.RunFor(0.7);
        }
        EXPECT_THAT(talk.world.TakeRequests(), ElementsAre("570205000000")) << page;
    }
    // A window that opens is an answer, too.
    talk.world.Receive("57 07 01");
    talk.world.Receive("57 02 EA030000 31750000 01 C9000000 05000000");
    talk.Read();
    talk.world.Click(*talk.world.Find("button_0"));
    EXPECT_THAT(talk.world.TakeRequests(), ElementsAre("570205000000"));
}

TEST(Dialogue, ARewardLeavesEachReplyToBePressed)
{
    Talk talk;
    talk.world.Receive("57 02 EA030000 31750000 04"
                       " C9000000 05000000 C9000000 06000000 C9000000 07000000 C9000000 08000000");
    talk.world.Receive("57 37 C8000000 F401000000000000 01 B90B0000 0500");
    const CUIQuestText& window = *g_pUIHandler->GetUIQuestText();
    // Four replies go up to button_3. The reward arrives after them, so the window has to lay
    // itself out again to keep Area_0 from reaching over that button.
    EXPECT_LE(window.GetChildByID("Area_0")->GetRegion().bottom, window.GetChildByID("button_3")->GetPos().y);
}

TEST(Dialogue, ARewardIsStillShownWhenTheSpeechHasComeToItsAnswers)
{
    Talk talk;
    talk.world.Receive("57 47 EA030000 30750000 01 C9000000 05000000");
    talk.world.Receive("57 37 C8000000 F401000000000000 01 B90B0000 0500");
    // Three presses complete the first page, turn it, and complete the second.
    for (int page = 0; page < 3; ++page)
        talk.world.Press(TestClient::Key::Enter);
    const CUIQuestIllustration& speech = *g_pUIHandler->GetUIQuestIllustration();
    EXPECT_THAT(talk.Offered(speech), ElementsAre("Show me your goods."));
    EXPECT_TRUE(speech.GetChildByID("Re_Name_0")->IsVisible());
    // A new speech without a reward of its own must not keep the one before.
    talk.world.Receive("57 47 EA030000 31750000 01 C9000000 05000000");
    EXPECT_FALSE(speech.GetChildByID("Re_Name_0")->IsVisible());
}

TEST(Dialogue, ASpeechThatLacksItsNextPageComesToItsAnswers)
{
    Talk talk;
    // No row has this id, so the first page has to act as the last, and one press brings up the
    // answers.
    g_pTableMgr->npcScripts.Find(kScript)->nextId = 39999;
    talk.world.Receive("57 47 EA030000 30750000 01 C9000000 05000000");
    talk.world.Press(TestClient::Key::Enter);
    EXPECT_THAT(talk.Offered(*g_pUIHandler->GetUIQuestIllustration()), ElementsAre("Show me your goods."));
}

TEST(Dialogue, AnAnswerWithoutAValueEndsThePageUnlessItIsTheFirst)
{
    Talk talk;
    for (int i = 0; i < 4; ++i)
        g_pTableMgr->npcMenus.Add(40000 + i).text = std::to_string(i);
    // The answers are 40000 to 40003 with the values 0, 1, 0, 1. The first zero is passed over,
    // the second ends the list, and so "3" is not reached although it has a value.
    talk.world.Receive("57 47 EA030000 31750000 04"
                       " 409C0000 00000000 419C0000 01000000 429C0000 00000000 439C0000 01000000");
    talk.world.Press(TestClient::Key::Enter);
    EXPECT_THAT(talk.Offered(*g_pUIHandler->GetUIQuestIllustration()), ElementsAre("1"));
}

TEST(Dialogue, ASpeechHasTheSameLinesAsTheSmallWindow)
{
    Talk talk;
    // A bar in the table text becomes a line break in the single string of this window.
    g_pTableMgr->npcScripts.Find(kNextScript)->text = "One.|Two.";
    talk.world.Receive("57 47 EA030000 31750000 00");
    talk.world.Press(TestClient::Key::Enter);
    const CUIQuestIllustration& speech = *g_pUIHandler->GetUIQuestIllustration();
    EXPECT_EQ(speech.GetChildByID<CJ8UIString>("string_cont")->GetString(), "One.\nTwo.");
}

TEST(Dialogue, WhoSpeaksAloudEndsTheTalkWithAnother)
{
    Talk talk;
    talk.world.Receive("57 02 EA030000 31750000 01 C9000000 05000000");
    EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUIQuestText>());
    talk.world.Receive("57 47 EA030000 31750000 01 C9000000 06000000");
    EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUIQuestIllustration>());
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUIQuestText>());
}

TEST(Dialogue, ACompanionsWordsStayWhileItIsNear)
{
    constexpr int kCub = 6004, kCubSid = kFirstCompanionSid + TestWorld::kMySid;
    Talk talk;
    g_pTableMgr->npcs.Add(kCub).name = "Cub";
    g_pCompanionMgr->Create(TestWorld::NpcRecord(kCubSid, kCub, TestWorld::Near(-2, 0), kNoCamp));
    // The merchant is now further off than the 15.5 that closes a speech, so the window can stay
    // open just by going by the distance of the cub.
    talk.npc->SetPosition(TestWorld::Near(20, 0));
    g_pMyPlayer->SetInteractTarget(InteractKind::Companion, kCubSid, TestWorld::Near(-2, 0), 0);
    g_pMyPlayer->Interact();
    EXPECT_THAT(talk.world.TakeRequests(), ElementsAre("4E006344"));

    talk.world.Receive("57 02 EA030000 31750000 01 C9000000 05000000");
    talk.Read();
    EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUIQuestText>());
    // This button repeats the request that Interact() sent to the companion.
    talk.world.Click("btnsystem_0");
    EXPECT_THAT(talk.world.TakeRequests(), ElementsAre("4E006344"));
    FindEntity(kCubSid)->SetPosition(TestWorld::Near(-16, 0));
    talk.world.Frames();
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUIQuestText>());
}
}  // namespace
