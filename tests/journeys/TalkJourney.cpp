#include "data/TableMgr.h"
#include "tests/support/JourneyRecord.h"
#include "tests/support/PlayingClient.h"
#include "ui/J8UIButton.h"
#include "ui/WindowId.h"
#include "windows/quest/UIQuestIllustration.h"
#include "windows/quest/UIQuestText.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/LifeEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayerRequests.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace
{
constexpr int32_t kElder = 1001;
constexpr int32_t kMerchant = 1002;
constexpr int32_t kSmith = 1003;
constexpr int32_t kHerbalist = 1004;
constexpr int32_t kGuard = 1101;

// The window in which somebody speaks; null for none.
const CJ8UIBase* Dialogue()
{
    if (const CJ8UIBase* speech = g_pUIHandler->IfVisible<CUIQuestIllustration>())
        return speech;
    return g_pUIHandler->IfVisible<CUIQuestText>();
}

int SidOf(PlayingClient& client, int32_t villager)
{
    const auto& figures = client.server.Current().scene.figures;
    return std::ranges::find_if(figures, [=](const auto& entry) { return entry.second.tableId == villager; })
        ->first;
}

void StandBefore(PlayingClient& client, int32_t villager)
{
    const stand_in::Place home = client.server.Current().scene.figures[SidOf(client, villager)].home;
    client.Warp({home.x - 2, home.z - 3});
}

void AwaitAnswers(PlayingClient& client)
{
    ASSERT_TRUE(client.RunUntil([&] { return Dialogue() && client.Find("button_0", Dialogue()); }));
}

// As a player would: the first click selects him, and the second talks to him.
void TalkTo(PlayingClient& client, int32_t villager)
{
    StandBefore(client, villager);
    for (int click = 0; click < 2; ++click)
        client.ClickInWorld(FindEntity(SidOf(client, villager))->GetPosition() + Vector3{0, 1.2f, 0});
    AwaitAnswers(client);
}

// Turns the pages of a long list of answers until that one is there; null when it is not offered.
CJ8UIButton* FindAnswer(PlayingClient& client, int32_t answer)
{
    const std::string& text = g_pTableMgr->npcMenus.Find(answer)->text;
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
    return g_pUIHandler->Existing<Window>() != nullptr;
}

TEST(Journey, Talk)
{
    PlayingClient client(TestClient::Screen::Real);
    ASSERT_NO_FATAL_FAILURE(TalkTo(client, kElder));
    client.Shot("talk-elder");
    client.Press(TestClient::Key::Escape);
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUIQuestIllustration>());
    ASSERT_NO_FATAL_FAILURE(TalkTo(client, kSmith));
    client.Shot("talk-smith");
}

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
        {kElder, 107, IsMade<CUIQuestion>},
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
        {kSmith, 306, IsMade<CUIItemUpgradeSocket>},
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
        {kGuard, 501, IsMade<CUIWorldMap>},
        {kGuard, 502, IsMade<CUIFieldSelect>},
    };

    PlayingClient client;
    journey_record::LeaveOut();  // or each window that learns to ask something would change it
    for (const Service& service : kServices)
    {
        SCOPED_TRACE(service.answer);
        StandBefore(client, service.villager);
        g_pLifeEntityMgr->SelectTarget(SidOf(client, service.villager));
        SendTalk();
        ASSERT_NO_FATAL_FAILURE(AwaitAnswers(client));
        CJ8UIButton* answer = FindAnswer(client, service.answer);
        ASSERT_TRUE(answer);
        client.Click(*answer);
        EXPECT_TRUE(client.RunUntil(service.isMade, 1));
        g_pUIHandler->CloseAllExcept(WindowId::None);
    }
}
}  // namespace
