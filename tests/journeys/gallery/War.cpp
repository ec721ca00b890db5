/*
 * Photographs the dungeon, bounty and war windows in a running client, once on a small and once on
 * a large screen. WarPages owns the client, feeds it packets and a few direct changes to the
 * player or an NPC, and takes pictures whose names end in the screen's suffix. Show hides each
 * window after its picture, while Photograph leaves it open for further use. ShowAll runs the
 * pages in one client, so zone, faction and other state carry over from page to page.
 */
#include "tests/journeys/gallery/Gallery.h"
#include "tests/support/PlayingClient.h"
#include "tests/support/WarBodies.h"
#include "windows/maps/UIDunGeon.h"
#include "windows/maps/UIDunGeonMission.h"
#include "windows/maps/UIDunGeonTime.h"
#include "windows/maps/UIMuhanWarView.h"
#include "windows/maps/UIOccupation.h"
#include "windows/maps/UIPKSystem.h"
#include "windows/maps/UITriWarScore.h"
#include "windows/maps/UIWarMap.h"
#include "windows/maps/UIZazaHome.h"
#include "windows/maps/UIZazaWarNotice.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/HumanEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

namespace
{
// Full of long lists, in a running game on a screen of that size.
class WarPages
{
public:
    WarPages(Size screen, std::string_view suffix)
        : m_client(TestClient::Screen::Real, screen), m_suffix(suffix)
    {}
    // Runs while the client still exists, since members are destroyed after this body. It covers
    // whatever any of the pages loaded.
    ~WarPages() { EXPECT_THAT(m_client.Log().LinesWith("Load Fail"), testing::IsEmpty()); }

    void ShowDungeon()
    {
        const auto me = static_cast<uint32_t>(g_pMyPlayer->GetTID());
        std::vector<DungeonFellow> fellows{{me, "Haneul", 180}};
        // Together with the player this fills all the rows. The last field is false for every
        // sixth companion, and the level grows by ten, so companion 6 has level 60 and false.
        for (uint32_t i = 1; i < CUIDunGeon::kRowCount; ++i)
            fellows.push_back({1000 + i, fmt::format("Companion {}", i), i * 10, i % 6 != 0});
        m_client.Receive(DungeonRoomBody(me, fellows));
        m_client.Click(*m_ui.GetUIDunGeon()->GetChildByID("Image_2"));
        m_client.Click(*m_ui.GetUIDunGeon()->GetChildByID("Image_4"), TestClient::MouseButton::Right);
        Show("dungeon_party", *m_ui.GetUIDunGeon());

        m_client.Receive("C0 17 5D020000 01000000");
        m_client.Receive("C0 19 0200");
        Show("dungeon_mission", *m_ui.GetUIDunGeonMission());
        Show("dungeon_time", *m_ui.GetUIDunGeonTime());
    }

    void ShowBounties()
    {
        CUIPKSystem& bounties = *m_ui.GetUIPKSystem();
        std::vector<CUIPKSystem::Entry> entries;
        // The sums rise from 123,456 for the first to 7,901,184 for the last. The LL suffix makes
        // the product 64 bits wide.
        for (int i = 0; i < 64; ++i)
            entries.push_back({fmt::format("Outlaw {}", i), 123'456LL * (i + 1)});
        // A long name and a large sum show how the columns cope with wide text.
        entries[1] = {"Adalbert-Hammersmith", 1'250'000'000};
        bounties.SetList(entries);
        m_client.Receive("57 18 00");
        // Photograph, not Show: the window must stay visible for the click on its tab.
        Photograph("bounties", bounties);
        m_client.Click("ButtonTap_0");
        Show("bounty_form", bounties);
    }

    void ShowWar()
    {
        // Zone and faction are changed directly, and before the packet, so that they already hold
        // when it is handled.
        g_pMyPlayer->m_info.zoneId = 249;
        g_pMyPlayer->m_byFaction = 1;
        m_client.Receive("65 01 01 00 03000000 19000000 B0040000 01 5F0B0000"
                         "         00 02000000 15000000 84030000 00 58020000");
        ShowFront("war_fight", "String_Fight");
        Show("war_home", *m_ui.GetUIZazaHome());
        Show("war_map", *m_ui.GetUIWarMap());

        CHumanEntity* keeper = g_pLifeEntityMgr->FindHuman(stand_in::Scene::kFirstNpc + 5);
        // A failure ends ShowWar here and skips the rest of its pictures, but ShowAll still goes
        // on to the results.
        ASSERT_TRUE(keeper);
        keeper->m_iNPCType = NpcType::Occupation;
        // Three units beside the keeper, so that the player stands close to it.
        m_client.Warp({keeper->GetPosition().x + 3, keeper->GetPosition().z});
        keeper->SetMaxMP(100);
        keeper->SetMP(30);
        m_client.Frames();
        // The frames before have run with 30, so the window is photographed after a rise to 50 and
        // not at its first value.
        keeper->SetMP(50);
        Show("war_occupation", *m_ui.GetUIOccupation());
        // The keeper is given no type again, so that it does not count as an occupation in the
        // later pictures.
        keeper->m_iNPCType = NpcType::None;

        m_client.Receive("66 10 01000000 0A000000 02000000 14000000 03000000 1E000000 8D0E0000");
        Show("war_three_guilds", *m_ui.GetUITriWarScore());
        // The byte before each quoted name is its length, 0A for ten letters and 04 for four. It
        // must follow any change to the name.
        m_client.Receive("65 0C 93 0A 'White Peak' EB 04 'Mist' F9 00 02 00 03 00");
        Show("war_zones", *m_ui.GetUIMuhanWarView());
        m_client.Receive(
            "65 0B 5F0B0000 0A 'White Peak' 6C0B0000 00 E9030000 00 EA030000 04 'Mist' EB030000 00");
        m_client.Receive("65 01 03 2A000000");
        // Only a part of the home window is photographed, and it is not hidden afterwards.
        Photograph("war_endless", *m_ui.GetUIZazaHome()->GetMunpaUnLimitWar());
        m_client.Receive("65 01 02 01 5E010000");
        ShowFront("war_ore", "Image_0");

        g_pMyPlayer->m_info.zoneId = 235;
        m_client.Receive("9C 01000000 0A 'White Peak' 0000");
        Show("war_notice", *m_ui.GetUIZazaWarNotice());
        g_pMyPlayer->m_info.zoneId = 2;
        m_client.Receive("65 04 02 " +
                         HexText("Take the mine.|Hold it for ten minutes.|Let nobody leave with a "
                                 "cart, and bring those that come back to the gate.") +
                         HexText("The side that holds it longer wins.") + HexText("Its ore for a week."));
        ShowFront("war_start", "Button_Ok");
    }

    void ShowResults()
    {
        // 5A00 is 90 with the low byte first, and must equal the number of fighters the loop
        // appends.
        std::string body = "65 06 00 5A00 ";
        // Sides alternate and the first number falls by 777 a row, from 90,000 to 20,847, so it
        // never drops below zero. Row 8 is Haneul with 83,784 and 8 * 7 % 31 = 25.
        for (uint32_t i = 0; i < 90; ++i)
            body += HexText(i == 8 ? "Haneul" : fmt::format("Fighter {}", i)) + (i % 2 == 0 ? "01 " : "02 ") +
                    HexU32(90'000 - i * 777) + HexU32(i * 7 % 31);
        m_client.Receive(body);
        ShowFront("war_result_sides", "Btn_Ok");
        g_pMyPlayer->m_iMunpaId = 1;
        m_client.Receive(GuildRankingBody(100));
        ShowFront("war_result_guilds", "Btn_Ok");
    }

private:
    void Photograph(std::string_view name, const CJ8UIBase& window)
    {
        m_client.Frames();
        // A failure returns from this method only. Show still hides the window, and the next
        // picture is tried.
        ASSERT_TRUE(window.IsVisible()) << name;
        PhotographArea(fmt::format("{}_{}", name, m_suffix), window.GetRegion().Shrunk(-16));
    }
    void Show(std::string_view name, CJ8UIBase& window)
    {
        Photograph(name, window);
        // Also needed by ShowFront: both result windows have a Btn_Ok, and the first must be out
        // of the way when the second is looked for.
        window.SetVisible(false);
    }
    // The frontmost window with that control.
    void ShowFront(std::string_view name, std::string_view control)
    {
        CJ8UIBase* found = TestClient::Find(control);
        ASSERT_TRUE(found) << name;
        // The control must be a direct child of the window, because only one step up is taken.
        Show(name, *found->GetParent());
    }

    // The client comes first, because starting it provides the g_pUIHandler that the next member
    // is bound to.
    PlayingClient m_client;
    CUIHandler& m_ui = *g_pUIHandler;
    std::string m_suffix;
};

void ShowAll(Size screen, std::string_view suffix)
{
    WarPages pages(screen, suffix);
    pages.ShowDungeon();
    pages.ShowBounties();
    pages.ShowWar();
    pages.ShowResults();
}

TEST(Journey, GalleryOfWarOnASmallScreen)
{
    ShowAll({800, 600}, "small");
}

TEST(Journey, GalleryOfWarOnALargeScreen)
{
    ShowAll({1920, 1080}, "large");
}
}  // namespace
