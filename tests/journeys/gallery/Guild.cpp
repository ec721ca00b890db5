/*
 * Photographs the guild windows in two stages, first for a player without a guild and then for a
 * member of one. In between, the test registers the guild's emblem, gives the player the guild's
 * id and fills the global g_OwnGuild, and the later windows are opened over that state. The same
 * guild.id has to go to the player, the emblem and g_OwnGuild, since it is what ties them
 * together.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "data/TableMgr.h"
#include "sandbox/server/Account.h"
#include "settings/IniFile.h"
#include "settings/Scramble.h"
#include "ui/J8UIString.h"
#include "windows/community/UIDonation.h"
#include "windows/community/UIFileList.h"
#include "windows/community/UIMunpaBoard.h"
#include "windows/community/UIMunpaInfo.h"
#include "windows/community/UIMunpaSimple_ex.h"
#include "windows/community/UIMunpa_Create.h"
#include "windows/community/UIMunpa_MemberOfficial.h"
#include "windows/community/UIMunpa_Recommend.h"
#include "windows/shell/UIHandler.h"
#include "world/MunpaDataMgr.h"
#include "world/OwnGuild.h"
#include "world/player/MyPlayer.h"

namespace
{
TEST(Journey, GalleryOfTheGuild)
{
    // Declared first, so it is destroyed last, after the windows, the player and the guild data.
    Gallery gallery;
    g_pTableMgr->LoadGameTables(0);
    g_pTableMgr->LoadZoneAndTipTables(0);
    CMyPlayer me;
    CUIHandler windows;
    CMunpaDataMgr guilds;
    const auto show = [&](std::string_view name, CJ8UIBase* window) {
        window->SetVisible(true);
        gallery.Show(name, *window);
    };

    // Has to come before the guild is filled in below, as this picture is of a player who has
    // none.
    show("guild_none", windows.GetUIMunpaSimple_ex());
    me.m_byFaction = 2;
    CUIMunpa_Create& founding = *windows.GetUIMunpa_Create();
    founding.SetVisible(true);
    CUIFileList& files = *windows.GetUIFileList();
    files.SetVisible(true);
    files.GetChildByID<CJ8UIString>("Text_Path")->SetString("/Games/Willow Valley/Emblem/");
    gallery.Show("emblem_files", files);
    // A copy, so the guild stays valid even if the account that Veteran() returns ends with this
    // statement.
    const stand_in::Guild guild = *stand_in::Veteran().guild;
    founding.SetEmblem(guild.mark);
    gallery.Show("guild_founding", founding);

    guilds.UpdateMunpaMark({.dwID = guild.id, .byFaction = 2, .strName = guild.name, .byMark = guild.mark});
    me.m_iMunpaId = guild.id;
    me.m_iGuildPosition = 5;
    me.m_llMoney = 12'345'678;
    g_OwnGuild = {.name = guild.name, .power = 2500, .id = guild.id, .grade = 3, .funds = 5'000'000};
    // The figures follow from the level: a member of level 40 gets renown 120, donations of
    // 4,000,000 and, as 40 divides by 5, the memo; one of level 42 gets an empty memo. The product
    // is widened to 64 bits before it is multiplied.
    for (const stand_in::GuildMember& member : guild.members)
        g_OwnGuild.members.push_back({.id = member.id,
                                      .name = member.name,
                                      .level = static_cast<uint32_t>(member.level),
                                      .position = member.position,
                                      .renown = member.level * 3,
                                      .donated = int64_t{member.level} * 100'000,
                                      .online = member.online,
                                      .zoneId = 2,
                                      .memo = member.level % 5 == 0 ? "Knows every herb" : ""});
    CUIMunpaSimple_ex& window = *windows.GetUIMunpaSimple_ex();
    window.SetVisible(true);
    // The window is visible by now, so the click can reach the member's row, and what it opens is
    // in the picture.
    gallery.Click(*window.GetChildByID("base_userinfo_4"), TestClient::MouseButton::Right);
    gallery.Show("guild", window);
    CUIMunpa_MemberOfficial& officials = *windows.GetUIMunpa_MemberOfficial();
    officials.SetVisible(true);
    gallery.Click("Button_down_1");
    gallery.Show("guild_officials", officials);
    show("guild_donation", windows.GetUIDonation());
    windows.GetUIMunpaInfo()->SetGuildEmblem(guild.id, true);
    show("guild_info", windows.GetUIMunpaInfo());
    windows.GetUIMunpa_Recommend()->Show({1, "White Peak", "Baram", "Azure League", 42, 0});
    gallery.Show("guild_recommendation", *windows.GetUIMunpa_Recommend());
    // Written before the board is shown, so the address is in place from its first frame.
    CIniFile(kServerSettingsFile).SetString("WEB", "PORTAL", "https://portal.example/");
    CUIMunpaBoard& board = *windows.GetUIMunpaBoard();
    board.SetVisible(true);
    gallery.RunFor(1.1);
    gallery.Show("guild_board", board);
    // g_OwnGuild is global and would carry these members into the next test of the same process.
    g_OwnGuild = {};
}
}  // namespace
