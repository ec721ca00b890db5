/*
 * Runs the same second of game time in short and in long frames and expects speech, ticker and
 * fading to get equally far. Each progress is divided by what one second should bring, so that a
 * single matcher can hold all three against 1.
 */
#include "data/TableMgr.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIString.h"
#include "windows/quest/UIQuestIllustration.h"
#include "windows/shell/UIAlramMsg.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

namespace
{
using testing::Each;
using testing::FloatNear;

constexpr int kWolfSid = 20001;
constexpr int kMerchantSid = 20002;
constexpr int kMerchant = 1002;
constexpr int kScript = 30000;

// What has moved, grown or faded, and how far, a second after all of it began.
std::vector<float> AfterASecond(double frameSeconds)
{
    TestWorld world;
    world.AddNpc(kMerchantSid, kMerchant, TestWorld::Near(2, 0), kNoCamp);
    g_pMyPlayer->m_interaction.talkPartnerSid = kMerchantSid;
    // Longer than the 60 characters due in a second, so the text can't run out and hide a speed
    // that is too high.
    g_pTableMgr->npcScripts.Add(kScript).text = std::string(200, 'a');
    CUIQuestIllustration& speech = *g_pUIHandler->GetUIQuestIllustration();
    speech.SetDialogue(kMerchant, kScript);
    speech.SetVisible(true);

    CUIAlramMsg& ticker = *g_pUIHandler->GetUIAlramMsg();
    ticker.AddMessage("A message");
    const CJ8UIString& message = *ticker.GetChildByID<CJ8UIString>("sz_msg_0");
    const int start = message.GetPos().x;
    g_pLifeEntityMgr->AddOrUpdateNpc(TestWorld::NpcRecord(kWolfSid, 2101, TestWorld::Near(2, 2)));

    for (double seconds = 0; seconds < 1; seconds += frameSeconds)
    {
        // Frames brings its own kFrameSeconds, so only the difference is added here.
        world.GetClock().Advance(frameSeconds - TestClient::kFrameSeconds);
        world.Frames();
    }
    return {static_cast<float>(speech.GetChildByID<CJ8UIString>("string_cont")->GetString().size()) / 60,
            static_cast<float>(start - message.GetPos().x) / 50,
            g_pLifeEntityMgr->Find(kWolfSid)->GetAlpha() * 2};
}

TEST(FrameRate, WhatMovesOrFadesTakesAsLongInLongFrames)
{
    EXPECT_THAT(AfterASecond(1.0 / 30), Each(FloatNear(1, 0.15f)));
    // Ten additions of 0.1 stay just below 1 in a double, so an eleventh frame runs and 1.1
    // seconds pass. The tolerance has to leave room for that.
    EXPECT_THAT(AfterASecond(0.1), Each(FloatNear(1, 0.25f)));
}
}  // namespace
