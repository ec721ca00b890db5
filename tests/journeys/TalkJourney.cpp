/*
 * Plays a player's talks with villagers through the client's own windows and checks what those
 * windows, the quest data and the marks over the villagers then say. A talk has a fixed order: it
 * is opened, AwaitAnswers waits for the buttons, ReadAnswers lets a short pause pass, and
 * FindAnswer picks the button by its text from the menu table. Villagers are looked up in the
 * server's scene, while their entities, quests and marks are read from the client, so the checks
 * cover what has reached the player. The helpers' ASSERT macros leave just the helper itself,
 * which is why the tests wrap such calls in ASSERT_NO_FATAL_FAILURE.
 */
#include "data/TableMgr.h"
#include "procedures/GameProcCharacterSelect.h"
#include "tests/support/JourneyRecord.h"
#include "tests/support/PlayingClient.h"
#include "ui/J8UIButton.h"
#include "windows/quest/UIQuestHelper.h"
#include "windows/quest/UIQuestIllustration.h"
#include "windows/quest/UIQuestText.h"
#include "windows/quest/UIQuestWindow.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"
#include "world/quests/MsInfoMgr.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace
{
// These are table ids, not the sids by which the scene and FindEntity know a figure; SidOf leads
// from one to the other.
constexpr int32_t kElder = 1001;
constexpr int32_t kMerchant = 1002;
constexpr int32_t kSmith = 1003;
constexpr int32_t kHerbalist = 1004;
constexpr int32_t kGuard = 1101;

constexpr int kToCharacterSelect = 2;  // in the system menu

// The window in which somebody speaks; null for none.
const CJ8UIBase* Dialogue()
{
    // The illustrated window is asked first, so it wins should both be visible.
    if (const CJ8UIBase* speech = g_pUIHandler->IfVisible<CUIQuestIllustration>())
        return speech;
    return g_pUIHandler->IfVisible<CUIQuestText>();
}

// Searches the scene the player is in now and returns the key of the first figure with this table
// id. The villager has to be in that scene, as the result of the search is dereferenced directly.
int SidOf(PlayingClient& client, int32_t villager)
{
    const auto& figures = client.server.Current().scene.figures;
    return std::ranges::find_if(figures, [=](const auto& entry) { return entry.second.tableId == villager; })
        ->first;
}

// Warps the player to a fixed offset from the villager's home, so a home at (100, 50) puts him at
// (98, 47), near enough to click on the villager and to talk.
void StandBefore(PlayingClient& client, int32_t villager)
{
    const stand_in::Place home = client.server.Current().scene.figures[SidOf(client, villager)].home;
    client.Warp({home.x - 2, home.z - 3});
}

// Waits for the window and for its first button, since an open window need not have its answers
// yet. Dialogue() is tested first, so Find is not asked to search in a null window.
void AwaitAnswers(PlayingClient& client)
{
    ASSERT_TRUE(client.RunUntil([&] { return Dialogue() && client.Find("button_0", Dialogue()); }));
}

// As a player would: the first click selects him, and the second talks to him.
void TalkTo(PlayingClient& client, int32_t villager)
{
    StandBefore(client, villager);
    // The entity is looked up again for each click, so the second one aims at where the villager
    // is by then. Adding 1.2 to the height aims at the body instead of the ground at his feet.
    for (int click = 0; click < 2; ++click)
        client.ClickInWorld(FindEntity(SidOf(client, villager))->GetPosition() + Vector3{0, 1.2f, 0});
    AwaitAnswers(client);
}

// Nobody can read them sooner.
void ReadAnswers(PlayingClient& client)
{
    client.RunFor(0.6);
}

// Turns the pages of a long list of answers until that one is there; null when it is not offered.
CJ8UIButton* FindAnswer(PlayingClient& client, int32_t answer)
{
    // The buttons are told apart by what is written on them, so the answer's id serves just to
    // find its text in the table. The id must have a row there.
    const std::string& text = g_pTableMgr->npcMenus.Find(answer)->text;
    // Up to three pages are searched, each with the names button_0 to button_12. Without a next
    // button the same page is looked through again, so a missing answer still ends in null.
    for (int page = 0; page < 3; ++page)
    {
        for (int i = 0; i < 13; ++i)
        {
            auto* button = dynamic_cast<CJ8UIButton*>(client.Find(fmt::format("button_{}", i), Dialogue()));
            if (button && button->GetText() == text)
                return button;
        }
        if (client.Find("button_next", Dialogue()))
            client.Click("button_next");
    }
    return nullptr;
}

// A window is made when it is first called upon.
template <class Window>
bool IsMade()
{
    // Existing hands out a window without making one, unlike the getters. As a plain function
    // without arguments, each instance fits the pointer in Service and can be passed to RunUntil.
    return g_pUIHandler->Existing<Window>() != nullptr;
}

TEST(Journey, Talk)
{
    PlayingClient client(TestClient::Screen::Real);
    ASSERT_NO_FATAL_FAILURE(TalkTo(client, kElder));
    client.Shot("speech");
    client.Press(TestClient::Key::Escape);
    // Only the illustrated window is asked about here, not the CUIQuestText that Dialogue()
    // accepts as well.
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUIQuestIllustration>());
    ASSERT_NO_FATAL_FAILURE(TalkTo(client, kSmith));
    client.Shot("talk-smith");
}

// Needs a dialogue whose buttons are already there, so TalkTo or AwaitAnswers comes before it. The
// 0.3 seconds at the end let the consequences arrive, so that the caller can check them at once or
// give the next answer, as with 15 and then 14.
void Answer(PlayingClient& client, int32_t answer)
{
    ReadAnswers(client);
    CJ8UIButton* button = FindAnswer(client, answer);
    ASSERT_TRUE(button) << answer;
    client.Click(*button);
    client.RunFor(0.3);
}

// Reads the mark from the client's entity, though the sid comes from the server's scene. The cast
// is unchecked and relies on villagers being human entities.
uint8_t MarkOf(PlayingClient& client, int32_t villager)
{
    return static_cast<CHumanEntity*>(FindEntity(SidOf(client, villager)))->GetQuestMark();
}

// The quest as the client has it, or nothing.
std::optional<QuestKind> WolfQuest()
{
    // The kind is copied out, so the result stays valid when the quest is later given up and its
    // record goes.
    const MsInfo* quest = g_pMsInfoMgr->Find(1);
    return quest ? std::optional(quest->kind) : std::nullopt;
}

bool IsFollowed()
{
    // The visibility check comes first, so the helper window is not made by merely asking about
    // it.
    return g_pUIHandler->IsAnyVisible<CUIQuestHelper>() && g_pUIHandler->GetUIQuestHelper()->IsTracked(1);
}

// Leaves the elder's second list of answers open, where 11 accepts the quest and 12 declines it.
void TakeQuest(PlayingClient& client)
{
    TalkTo(client, kElder);
    Answer(client, 10);
    AwaitAnswers(client);
}

// Needs the quest to be accepted already, since its record is dereferenced for the count. The
// wolves are the first three NPCs of the scene.
void KillWolves(PlayingClient& client)
{
    for (const uint32_t wolf : {0, 1, 2})
    {
        const auto sid = static_cast<uint16_t>(stand_in::Scene::kFirstNpc + wolf);
        stand_in::Figure& figure = client.server.Current().scene.figures[sid];
        // With one point left, the first blow that lands kills the wolf, whatever the damage.
        figure.hp = 1;
        client.Warp({figure.home.x + 1, figure.home.z - 7});
        client.ClickInWorld(FindEntity(sid)->GetPosition() + Vector3{0, 0.6f, 0});
        client.Press(TestClient::Key::Space);
        // Value 0 of the quest is the number of kills: 1 after wolf 0 and 3 after wolf 2. The
        // comparison is exact, so a kill that counted twice would run into the time limit.
        ASSERT_TRUE(client.RunUntil([=] { return g_pMsInfoMgr->Find(1)->ValueAt(0) == wolf + 1; }, 15))
            << wolf;
        client.RunFor(1);
    }
}

// A click on the first quest, or on the box before it
void ClickInQuestBook(PlayingClient& client, int x)
{
    // The point is measured from the corner of the window: x 80 hits the quest itself, and x 26
    // the box to its left.
    client.Click(g_pUIHandler->GetUIQuestWindow()->GetPos() + Point{x, 78});
    client.Frames(2);
}

// Drawing is slow, so these have a short visit of their own, with the quest nearly done.
void TakeQuestPictures()
{
    stand_in::Character hunter = stand_in::Account::Sample().characters.begin()->second;
    // This is the state in which KillWolves leaves the quest: still running, with a count of 3.
    // The smith can then offer the reward without any fighting.
    hunter.quests[1] = {.state = stand_in::Quest::kRunning, .values = {3}};
    hunter.items[20] = hunter.items[21] = {.id = stand_in::sample_item::kPelt};
    PlayingClient client(TestClient::Screen::Real, {}, hunter);

    client.Press(TestClient::Key::Q);
    ClickInQuestBook(client, 80);
    ClickInQuestBook(client, 26);
    client.Shot("quest-list");
    client.Press(TestClient::Key::Q);
    EXPECT_TRUE(IsFollowed());
    client.Shot("quest-helper");

    TalkTo(client, kSmith);
    Answer(client, 15);
    client.Shot("quest-reward");
}

// Follows one quest through its life: declined, accepted, given up, accepted again, fulfilled,
// found again after a new entry, and rewarded. The marks tell the state: the elder has 4 while he
// offers the quest and 0 once it is taken, and the smith goes from 1 to 3 when the wolves are dead
// and to 0 at the end.
TEST(Journey, Quest)
{
    ASSERT_NO_FATAL_FAILURE(TakeQuestPictures());

    PlayingClient client;
    EXPECT_EQ(WolfQuest(), std::nullopt);
    EXPECT_EQ(MarkOf(client, kElder), 4);
    ASSERT_NO_FATAL_FAILURE(TakeQuest(client));
    ASSERT_NO_FATAL_FAILURE(Answer(client, 12));
    EXPECT_EQ(WolfQuest(), std::nullopt);

    ASSERT_NO_FATAL_FAILURE(TakeQuest(client));
    ASSERT_NO_FATAL_FAILURE(Answer(client, 11));
    EXPECT_EQ(WolfQuest(), QuestKind::Accepted);
    EXPECT_EQ(MarkOf(client, kElder), 0);
    EXPECT_EQ(MarkOf(client, kSmith), 1);
    EXPECT_TRUE(IsFollowed());

    // Giving it up lets the elder offer it again.
    client.Press(TestClient::Key::Q);
    // The quest must be selected first, as btn_Cancel acts on the selected one, which the question
    // then names.
    ClickInQuestBook(client, 80);
    client.Click("btn_Cancel");
    EXPECT_EQ(client.MessageBoxText(), "Give up \"Wolves at the bridge\"?");
    client.Press(TestClient::Key::Enter);
    client.RunFor(0.3);
    EXPECT_EQ(WolfQuest(), std::nullopt);
    EXPECT_FALSE(IsFollowed());
    EXPECT_EQ(MarkOf(client, kElder), 4);
    // The same key closes the book, which would otherwise stay open during the next talk.
    client.Press(TestClient::Key::Q);
    ASSERT_NO_FATAL_FAILURE(TakeQuest(client));
    ASSERT_NO_FATAL_FAILURE(Answer(client, 11));
    ASSERT_NO_FATAL_FAILURE(KillWolves(client));

    // A new entry finds it as it was.
    client.Press(TestClient::Key::Escape);
    client.ChooseInSystemMenu(kToCharacterSelect);
    ASSERT_TRUE(
        client.RunUntil([] { return CGameProc::s_pProcActive == CGameProc::s_pProcCharacterSelect; }, 20));
    ASSERT_TRUE(client.EnterWorld() && client.AwaitArrival(stand_in::Scene::kValley));
    EXPECT_EQ(WolfQuest(), QuestKind::Accepted);
    EXPECT_TRUE(IsFollowed());
    // A mark of 3 and not 1 shows that the three kills have come back too, not just the quest.
    EXPECT_EQ(MarkOf(client, kSmith), 3);

    ASSERT_NO_FATAL_FAILURE(TalkTo(client, kSmith));
    ASSERT_NO_FATAL_FAILURE(Answer(client, 15));
    ASSERT_NO_FATAL_FAILURE(Answer(client, 14));
    EXPECT_EQ(WolfQuest(), QuestKind::Finished);
    EXPECT_FALSE(IsFollowed());
    EXPECT_EQ(MarkOf(client, kSmith), 0);
    // No amount is written here: whatever the reward was, the client must have arrived at the
    // server's sum.
    EXPECT_EQ(g_pMyPlayer->m_llMoney, client.OnServer().money);
}

// Goes through a table of answers and checks that choosing each one gets its window made. A window
// that fails to come within a second is noted and the rest go on, while a missing answer ends the
// test. The trace names the answer in question.
TEST(Journey, EveryAnswerLeadsToItsWindow)
{
    struct Service
    {
        int32_t villager;
        int32_t answer;
        bool (*isMade)();
    };
    const Service kServices[] = {
        {kElder, 101, IsMade<CUIMunpa_Create>},
        {kElder, 102, IsMade<CUIMunpaInvenRental>},
        {kElder, 104, IsMade<CUIPKSystem>},
        {kElder, 105, IsMade<CUIQuestInfo>},
        {kMerchant, 201, IsMade<CUIItemShop>},
        {kMerchant, 202, IsMade<CUIAuctionHouse>},
        {kMerchant, 203, IsMade<CUIChrInventory2>},
        {kMerchant, 204, IsMade<CUIItemDelete>},
        {kMerchant, 205, IsMade<CUIItemRags>},
        {kSmith, 301, IsMade<CUIItemUpgrade>},
        {kSmith, 302, IsMade<CUIItemUpgrade>},
        {kSmith, 303, IsMade<CUIItemUpgradeInv>},
        {kSmith, 304, IsMade<CUIItemMakingInv>},
        {kSmith, 305, IsMade<CUIItemUpgradeSocket>},
        {kSmith, 309, IsMade<CUIItemUpgradeSocket>},
        {kSmith, 307, IsMade<CUIItemHandover>},
        {kSmith, 308, IsMade<CUIItemProduction>},
        {kHerbalist, 401, IsMade<CUIItemFood>},
        {kHerbalist, 402, IsMade<CUIItemMaking>},
        {kHerbalist, 403, IsMade<CUIItemMaking>},
        {kHerbalist, 404, IsMade<CUIItemMaking>},
        {kHerbalist, 405, IsMade<CUIItemMaking>},
        {kHerbalist, 406, IsMade<CUIItemPetUpgrade>},
        {kHerbalist, 407, IsMade<CUIItemChangeDress>},
        {kHerbalist, 408, IsMade<CUIItemChangeDress>},
        {kGuard, 502, IsMade<CUIFieldSelect>},
        // These may cover the answers.
        {kElder, 107, IsMade<CUIQuestion>},
        {kGuard, 501, IsMade<CUIWorldMap>},
    };

    PlayingClient client;
    journey_record::LeaveOut();  // or each window that learns to ask something would change it
    for (const Service& service : kServices)
    {
        SCOPED_TRACE(service.answer);
        StandBefore(client, service.villager);
        // Sends the request directly, without the two clicks of TalkTo, so nothing in the world
        // has to be hit.
        SendTalk(SidOf(client, service.villager));
        ASSERT_NO_FATAL_FAILURE(AwaitAnswers(client));
        ReadAnswers(client);
        CJ8UIButton* answer = FindAnswer(client, service.answer);
        ASSERT_TRUE(answer);
        client.Click(*answer);
        EXPECT_TRUE(client.RunUntil(service.isMade, 1));
        // Closes the dialogue and whatever the answer has opened, so that neither lies over the
        // next villager's answers.
        g_pUIHandler->CloseAll();
    }
}
}  // namespace
