/*
 * Takes pictures of quest windows inside a running TestWorld, with an NPC beside the player. Some
 * windows are brought up by packets and a key press, others are filled and shown directly through
 * g_pUIHandler. Each goes through the local show, which photographs the window and hides it again,
 * so the steps share one world and run in order.
 */
#include "data/TableMgr.h"
#include "tests/journeys/gallery/Gallery.h"
#include "tests/support/TestWorld.h"
#include "windows/quest/UINPCConver.h"
#include "windows/quest/UIQuestIllustration.h"
#include "windows/quest/UIQuestInfo.h"
#include "windows/quest/UIQuestNotice.h"
#include "windows/quest/UIRest.h"
#include "windows/shell/UIHandler.h"
#include "world/House.h"
#include "world/characters/HumanEntity.h"
#include "world/player/MyPlayer.h"
#include "world/quests/MsInfoMgr.h"

#include <gmock/gmock.h>

namespace
{
// These need a world around them: somebody to talk to, and the player's own body.
TEST(Journey, GalleryOfQuests)
{
    TestWorld world(TestClient::Screen::Real);
    constexpr int kSmithSid = 20008;
    world.AddNpc(kSmithSid, 1003, TestWorld::Near(2, 2), kNoCamp);
    g_pMyPlayer->m_interaction.talkPartnerSid = kSmithSid;
    // A negative shrink widens the region, so the picture has a margin of 16 around the window.
    // Hiding it afterwards keeps it out of the next picture. A failed assertion leaves only this
    // lambda, and the test goes on.
    const auto show = [&](std::string_view name, CJ8UIBase& window) {
        world.Frames();
        ASSERT_TRUE(window.IsVisible()) << name;
        PhotographArea(name, window.GetRegion().Shrunk(-16));
        window.SetVisible(false);
    };

    CUIQuestIllustration& speech = *g_pUIHandler->GetUIQuestIllustration();
    world.Receive("57 47 EB030000 224E0000 02  0D000000 0D000000  0E000000 0E000000");
    world.Receive("57 37 C8000000 F401000000000000 03  B90B0000 0500  BA0B0000 0500  D1070000 0100");
    world.Press(TestClient::Key::Enter);
    show("npc_speech", speech);

    world.Receive("57 12 01000000");
    show("quest_picture", *g_pUIHandler->GetUIQuestInfo());

    CUINPCConver& talk = *g_pUIHandler->GetUINPCConver();
    talk.SetVisible(true);
    // Seven lines are added first, then the view is put at position 0, so the picture does not
    // depend on where adding them left it.
    for (int line = 1; line <= 7; ++line)
        talk.lines.push_back("Line " + std::to_string(line) + " of what somebody says");
    talk.ScrollTo(0);
    show("npc_conversation", talk);

    // The text is loaded under the same number that the notice is shown with.
    g_pMsInfoMgr->Load(1);
    g_pUIHandler->GetUIQuestNotice()->Show(1, QuestKind::Accepted);
    show("quest_notice", *g_pUIHandler->GetUIQuestNotice());

    g_pUIHandler->GetUIRest()->SetVisible(true);
    g_OwnHouse.rest = {30, 100};
    g_pUIHandler->GetUIRest()->ShowHome(true);
    show("rest", *g_pUIHandler->GetUIRest());
    // Checked last, so that it covers what every window above tried to load.
    EXPECT_THAT(world.Log().LinesWith("Load Fail"), testing::IsEmpty());
}
}  // namespace
