/*
 * Plays a guild's life through its windows: a character without a guild founds one, promotes a
 * member, writes a memo, donates money and finally leaves. Clicks send requests, and the test then
 * runs the client until g_OwnGuild or the player's data shows the result, because the answer does
 * not come at once. The steps build on each other, so the guild must be founded before it can be
 * run or left.
 */
#include "tests/support/PlayingClient.h"
#include "ui/J8UIString.h"
#include "windows/community/UIDonation.h"
#include "windows/community/UIFileList.h"
#include "windows/community/UIMunpaSimple_ex.h"
#include "windows/community/UIMunpa_Create.h"
#include "windows/community/UIMunpa_MemberOfficial.h"
#include "windows/shell/UIHandler.h"
#include "world/MunpaDataMgr.h"
#include "world/OwnGuild.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayer.h"

#include <gtest/gtest.h>

namespace
{
using platform::Key;
using platform::MouseButton;

constexpr int32_t kMira = 5003;

// Looks the id up inside one window, because ids such as Button_1 occur in several of them. The
// child must exist, as the result is dereferenced unchecked.
void ClickIn(PlayingClient& client, const CJ8UIBase& window, std::string_view id,
             MouseButton button = MouseButton::Left)
{
    client.Click(*window.GetChildByID(id), button);
    client.Frames(2);
}

// The row of a list whose text is this.
const CJ8UIBase& FindText(const CJ8UIBase& window, std::string_view pattern, std::string_view text)
{
    for (int row = 0; row < 15; ++row)
    {
        const CJ8UIBase* found = window.GetChildByID(fmt::format(fmt::runtime(pattern), row));
        // A row may be the text itself or a container whose text is the child sz_name; both kinds
        // are handled. Missing rows leave null, which the cast passes on and the test below skips.
        const CJ8UIBase* name = found ? found->GetChildByID("sz_name") : nullptr;
        const auto* shown = dynamic_cast<const CJ8UIString*>(name ? name : found);
        if (shown && shown->GetString() == text)
            return *shown;
    }
    // The function returns a reference and so has no way to say "none"; the exception fails the
    // test with the text it looked for.
    throw std::runtime_error("no such row: " + std::string(text));
}

void FoundAGuild(PlayingClient& client)
{
    client.Receive("57 0D");
    client.Frames(2);
    const CUIMunpa_Create& founding = *g_pUIHandler->GetUIMunpa_Create();
    ClickIn(client, founding, "Edit_0");
    client.Type("Crane Wing");
    ClickIn(client, founding, "Button_0");
    const CUIFileList& files = *g_pUIHandler->GetUIFileList();
    client.Click(FindText(files, "Text_{}", "crane.bmp"));
    ClickIn(client, files, "Button_0");
    client.Shot("guild-founding");
    ClickIn(client, founding, "Button_1");
    // Three members are the sign that the new guild has arrived. The checks below depend on its
    // id.
    ASSERT_TRUE(client.RunUntil([] { return g_OwnGuild.members.size() == 3; }));
    EXPECT_FALSE(founding.IsVisible());
    // Asserted first because the next line dereferences the mark to compare it with the server's
    // copy.
    ASSERT_TRUE(g_pMunpaDataMgr->FindMunpaMark(g_OwnGuild.id));
    EXPECT_EQ(g_pMunpaDataMgr->FindMunpaMark(g_OwnGuild.id)->byMark, client.OnServer().guild->mark);
    EXPECT_TRUE(g_pMyPlayer->GetPlate()->HasGuildLine());
}

void RunTheGuild(PlayingClient& client)
{
    const CUIMunpaSimple_ex& guild = *g_pUIHandler->GetUIMunpaSimple_ex();
    client.Press(Key::G);
    client.Frames(2);
    ASSERT_TRUE(guild.IsVisible());

    ClickIn(client, guild, "btn_1");
    const CUIMunpa_MemberOfficial& officials = *g_pUIHandler->GetUIMunpa_MemberOfficial();
    ClickIn(client, officials, "Button_down_1");
    ClickIn(client, officials, "Button_4");
    client.Click("Button_OK");
    // Button_4 chose the position, so Mira's entry has to change to 4.
    ASSERT_TRUE(client.RunUntil([] { return g_OwnGuild.FindMember(kMira)->position == 4; }));
    client.RunFor(0.6);
    client.Click("Button_Center");
    ClickIn(client, officials, "Button_end");

    client.Click(FindText(guild, "base_userinfo_{}", "Mira"), MouseButton::Right);
    ClickIn(client, *guild.GetChildByID("right_click"), "btn_2");
    client.Type("knows every herb");
    client.Press(Key::Enter);
    ASSERT_TRUE(client.RunUntil([] { return !g_OwnGuild.FindMember(kMira)->memo.empty(); }));
    // The Enter that finished the memo must not open the chat input as well.
    EXPECT_FALSE(g_pUIHandler->IsChatInputActive());
    client.MoveMouse({512, 450});
    client.Frames(3);
    client.Shot("guild");

    // Each header is double-clicked twice in a row, ending with sz_sort_0. Nothing is compared
    // here; the list only has to survive the sorting.
    for (const char* header : {"sz_sort_1", "sz_sort_2", "sz_sort_3", "sz_sort_0"})
        for (int way = 0; way < 2; ++way)
            client.DoubleClick(*guild.GetChildByID(header));

    // Taken before the donation, so the check below can show that exactly 250,000 left the purse
    // as the same sum reached the guild's funds.
    const int64_t money = g_pMyPlayer->m_llMoney;
    ClickIn(client, guild, "btn_4");
    const CUIDonation& donation = *g_pUIHandler->GetUIDonation();
    ClickIn(client, donation, "EditMoney");
    client.Type("250000");
    ClickIn(client, donation, "Button_1");
    ASSERT_TRUE(client.RunUntil([] { return g_OwnGuild.funds == 250'000; }));
    EXPECT_EQ(g_pMyPlayer->m_llMoney, money - 250'000);
    client.Shot("guild-donation");
    ClickIn(client, donation, "Button_3");
}

TEST(Journey, CommunityGuild)
{
    stand_in::Character character = stand_in::Veteran();
    // Has to happen before the character is moved into the client, so that play starts without a
    // guild.
    character.guild.reset();
    PlayingClient client(TestClient::Screen::Real, {}, std::move(character));
    FoundAGuild(client);
    RunTheGuild(client);

    ClickIn(client, *g_pUIHandler->GetUIMunpaSimple_ex(), "btn_5");
    client.Click("Button_OK");
    ASSERT_TRUE(client.RunUntil([] { return g_pMyPlayer->m_iMunpaId == kNoGuild; }));
    // Both halves must be false: the server has no guild left for the player, and the guild window
    // has closed.
    EXPECT_FALSE(client.OnServer().guild || g_pUIHandler->IsAnyVisible<CUIMunpaSimple_ex>());
}
}  // namespace
