// The guild's windows, with what they send and what the server says.

#include "base/ByteReader.h"
#include "packets/PacketFamilies.h"
#include "settings/Account.h"
#include "tests/support/GuildBodies.h"
#include "tests/support/Hex.h"
#include "tests/support/Messages.h"
#include "tests/support/ShownTexts.h"
#include "tests/support/TestItems.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIEdit.h"
#include "ui/UIMsgBox.h"
#include "windows/community/GuildMembers.h"
#include "windows/community/UIDonation.h"
#include "windows/community/UIFileList.h"
#include "windows/community/UIMunpaSimple_ex.h"
#include "windows/community/UIMunpa_Create.h"
#include "windows/community/UIMunpa_MemberOfficial.h"
#include "windows/community/UIMunpa_Recommend.h"
#include "windows/shell/UIHandler.h"
#include "world/MunpaDataMgr.h"
#include "world/WordFilter.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
// In the expected requests this id reads 0C000000, low byte first.
constexpr int32_t kGuild = 12;
constexpr int32_t kValley = 2;

// Brings readable hex with spaces and quoted text into the unbroken form in which requests are
// recorded, so the two can be compared as strings. The text 'kind', for instance, becomes
// 6B696E64.
std::string Body(std::string_view hex)
{
    return ToHex(Hex(hex));
}

// Holds a running world and the guild window. A test usually calls Join() to receive a guild from
// the server, acts through clicks or further messages, and compares Names() or Sent() with what it
// expects. Nothing answers a request by itself: what the server would say has to be passed to
// world.Receive().
class Guild : public testing::Test
{
protected:
    // The player leads; the others are a friend in the valley, and two who are away.
    void Join(uint8_t position = guild_position::kLeader)
    {
        // The members are sent in an order that matches none of the sorted lists expected below,
        // so a list left unsorted would be noticed.
        const CMyPlayer& me = *g_pMyPlayer;
        world.Receive(
            ToHex(OwnGuildBody(kGuild, "White Peak",
                               {{.id = 3, .name = "Bora", .level = 30, .position = 2, .location = "Home"},
                                {.id = me.GetTID(),
                                 .name = me.GetName(),
                                 .level = 10,
                                 .position = position,
                                 .online = 1,
                                 .zoneId = 999},
                                {.id = 4,
                                 .name = "Chun",
                                 .level = 120,
                                 .position = 2,
                                 .renown = 7,
                                 .online = 1,
                                 .zoneId = kValley},
                                {.id = 5,
                                 .name = "Arin",
                                 .level = 5,
                                 .position = 4,
                                 .renown = 5,
                                 .donated = 90,
                                 .location = "Away",
                                 .memo = "on a journey"}})));
    }

    // Reads the fifteen rows from top to bottom and leaves out the blank ones. The player's own
    // name is replaced by "Me", so the expectations do not depend on what the test world calls the
    // player.
    std::vector<std::string> Names() const
    {
        std::vector<std::string> names;
        for (int row = 0; row < 15; ++row)
            if (const std::string& name = TextIn(row, "sz_name").GetString(); !name.empty())
                names.push_back(name == g_pMyPlayer->GetName() ? "Me" : name);
        return names;
    }
    const CJ8UIString& TextIn(int row, std::string_view id) const
    {
        return *window.GetChildByID(fmt::format("base_userinfo_{}", row))->GetChildByID<CJ8UIString>(id);
    }
    void Press(const CJ8UIBase& parent, std::string_view id) { world.Click(*parent.GetChildByID(id)); }
    // Opens the menu with a right click on the member's name, then clicks one of its entries. The
    // row counts from 0 in the order shown at that moment.
    void ChooseInMenu(int row, int entry)
    {
        world.Click(TextIn(row, "sz_name"), TestClient::MouseButton::Right);
        world.Click(*window.GetChildByID("right_click")->GetChildByID(fmt::format("btn_{}", entry)));
    }
    // Answers the open box with Ok and lets frames pass, so that whatever depends on the answer
    // has been done before the requests are read.
    void Confirm()
    {
        g_pMsgBox->Close(BoxAnswer::Ok);
        world.Frames();
    }
    // Takes the requests out of the queue. A bare call therefore throws away what the preparation
    // caused, so that the next one returns only what came after it.
    std::vector<std::string> Sent() { return world.TakeRequests(); }

    // Members are initialised in the order they are declared, so this has to stay above the
    // window, which is fetched through g_pUIHandler.
    TestWorld world;
    CUIMunpaSimple_ex& window = *g_pUIHandler->GetUIMunpaSimple_ex();
};

TEST_F(Guild, ListsItsMembersInEveryOrder)
{
    Join();
    window.SetVisible(true);
    EXPECT_EQ(TextOf(window, "sz_change_0"), "White Peak");
    EXPECT_THAT(Names(), ElementsAre("Me", "Arin", "Bora", "Chun"));

    struct Case
    {
        const char* header;
        std::vector<std::string> forward;
        std::vector<std::string> back;
    };
    const std::string me = "Me";
    // By level the order is Arin 5, the player 10, Bora 30, Chun 120. Under sz_sort_3 the two who
    // are online come before the two who are away. Under sz_sort_0 the positions run 5, 4, 2, 2,
    // and Bora stays ahead of Chun in both directions because they are equal. The empty lists for
    // sz_sort_1 mean that the expected order is not written down.
    const Case cases[] = {
        {"sz_sort_1", {}, {}},
        {"sz_sort_2", {"Arin", me, "Bora", "Chun"}, {"Chun", "Bora", me, "Arin"}},
        {"sz_sort_3", {me, "Chun", "Arin", "Bora"}, {"Bora", "Arin", "Chun", me}},
        {"sz_sort_0", {me, "Arin", "Bora", "Chun"}, {"Bora", "Chun", "Arin", me}},
    };
    for (const Case& c : cases)
    {
        SCOPED_TRACE(c.header);
        // The first double click sorts by this column and the second turns the order round, so the
        // two have to follow each other directly.
        world.DoubleClick(*window.GetChildByID(c.header));
        const std::vector<std::string> forward = Names();
        world.DoubleClick(*window.GetChildByID(c.header));
        const std::vector<std::string> back = Names();
        // Without a written order, the second list is only checked to be the first one reversed.
        if (c.forward.empty())
            EXPECT_EQ(std::vector(forward.rbegin(), forward.rend()), back);
        else
            EXPECT_EQ(std::pair(forward, back), std::pair(c.forward, c.back));
    }

    // Hides those who are away. The two left keep the order of the last sort, which was sz_sort_0
    // turned round, so Chun comes before the player.
    Press(window, "btn_check");
    EXPECT_THAT(Names(), ElementsAre("Chun", "Me"));
}

TEST_F(Guild, TheSelectionStaysWithItsMember)
{
    constexpr Color kSelected = 0xFFFFFF00;
    Join();
    window.SetVisible(true);
    // Row 1 is Arin in the order the window starts with. Sorting by level moves him to row 0, and
    // the colour has to go with him instead of staying on row 1.
    world.Click(TextIn(1, "sz_name"));
    EXPECT_EQ(TextIn(1, "sz_name").GetColor(), kSelected);
    window.SortBy(GuildColumn::Level);
    EXPECT_EQ(TextIn(0, "sz_name").GetString(), "Arin");
    EXPECT_EQ(TextIn(0, "sz_name").GetColor(), kSelected);
}

TEST_F(Guild, ANewEmblemTakesThePlaceOfTheOneFromTheLastRun)
{
    g_pMunpaDataMgr->UpdateMunpaMark({.dwID = kGuild, .byMark = {1, 2, 3}});
    g_pMyPlayer->SetMunpa(kGuild, false);
    // The reference is taken before the guild arrives, so the same texture object has to show the
    // new emblem. The first three bytes of a mark end up in the last decoded pixel with the first
    // byte lowest: 1, 2, 3 gives 0xFF030201.
    gfx::Texture& emblem = *g_pMyPlayer->GetPlate()->GetEmblemTexture();
    EXPECT_EQ(emblem.Decode().back(), 0xFF030201);
    Join();
    EXPECT_EQ(emblem.Decode().back(), 0xFF000000);
}

TEST_F(Guild, ATabardCarriesItsEmblemForAsLongAsTheGuildLasts)
{
    constexpr int32_t kTabard = 15002;
    // A reference to the live option, so both checks below read its current value without asking
    // the model again.
    const bool& shown = g_pMyPlayer->Model().GetOptions().showDecal;
    g_pMyPlayer->AddInvenItem(ItemAt(item_slot::kClothes, kTabard));
    Join();
    EXPECT_TRUE(shown);
    // This message ends the player's guild; other tests here use it the same way.
    world.Receive("83 02 00000000");
    EXPECT_FALSE(shown);
}

TEST_F(Guild, FollowsWhatHappensToItsMembers)
{
    Join(3);
    window.SetVisible(true);
    // Member 9 joins, which makes five names. The same message again must not add a second Dana,
    // since members are told apart by their id.
    world.Receive("83 05 09000000 04 'Dana' 01000000 01" + std::string(24, '0') +
                  "0000 01 00000000 02000000");
    EXPECT_EQ(Names().size(), 5);
    world.Receive("83 05 09000000 04 'Dana' 01000000 01" + std::string(24, '0') +
                  "0000 01 00000000 02000000");
    EXPECT_EQ(Names().size(), 5) << "she is listed already";
    // Takes out member 3, Bora, and leaves four.
    world.Receive("83 06 03000000");
    EXPECT_EQ(Names().size(), 4);

    // The player leads from now on, and reaches what only the leader does.
    EXPECT_FALSE(window.GetChildByID("btn_0")->IsVisible() || window.GetChildByID("btn_1")->IsVisible());
    // The record holds the id, the name, the level and then the position. The player joined with
    // position 3, and the 5 in this record raises it to the leader's.
    ByteWriter member;
    member.I32(0).I32(g_pMyPlayer->GetTID()).Text8(g_pMyPlayer->GetName()).U32(10).U8(5).Zeros(14).U8(1);
    member.Zeros(4 + 4 + 1 + 8).Text8("").Text8("busy");
    world.Receive("83 08" + ToHex(member.Data()));
    EXPECT_EQ(g_pMyPlayer->m_iGuildPosition, 5);
    EXPECT_TRUE(window.GetChildByID("btn_0")->IsVisible() && window.GetChildByID("btn_1")->IsVisible());

    // Another guild's mark leaves the funds and the power alone.
    const std::string emblem(2 * 768, '1');
    // 63000000 is guild 99, whose mark is kept for later use. The numbers after the emblem, 1 and
    // 1, must not overwrite the 70,000 and 2,500 that came with the player's own guild.
    world.Receive("83 09 63000000 01000000 00 01 02 01 'X'" + emblem + "0100000000000000 01000000");
    EXPECT_EQ(std::pair(g_OwnGuild.funds, g_OwnGuild.power), std::pair(int64_t{70'000}, 2500u));
    EXPECT_TRUE(g_pMunpaDataMgr->FindMunpaMark(99));
    // 410D0300 read low byte first is 0x00030D41, or 200,001, the id looked up next. The message
    // stops right after the emblem, without the twelve bytes that ended the one before, and no
    // mark is kept.
    world.Receive("83 09 410D0300 01000000 00 01 02 01 'X'" + emblem);
    EXPECT_FALSE(g_pMunpaDataMgr->FindMunpaMark(200'001));

    // Nothing of a list that is cut short is taken.
    Bytes cut = OwnGuildBody(77, "Cut", {{.id = 1, .name = "Bora"}});
    // One missing byte at the very end is enough to refuse the whole body, so the guild id must
    // still be 12 and not 77.
    cut.pop_back();
    world.Receive(ToHex(cut));
    EXPECT_EQ(g_OwnGuild.id, kGuild);

    world.Receive("83 02 00000000");
    EXPECT_EQ(g_pMyPlayer->m_iMunpaId, kNoGuild);
    EXPECT_FALSE(window.IsVisible() || !g_OwnGuild.members.empty());
    // The window can still be opened and drawn when there is no guild and the member list is
    // empty.
    window.SetVisible(true);
    world.Frames();
    EXPECT_EQ(window.GetChildByID<CJ8UIString>("sz_sort_0")->GetColor(), 0xFFFFFF80);
}

TEST_F(Guild, AnInvitationSaysWhoAsksAndIsAnswered)
{
    for (const bool accepts : {true, false})
    {
        // After the result come the id 7 of the one who asks, the level 1E00, which is 30, and the
        // two names. The reply repeats the 07000000 and the closing 02, and puts 01 for yes or 00
        // for no in front of them.
        world.Receive("83 03 0A00 07000000 01 1E00 04'Bora' 0A'White Peak' 02");
        const CUIMunpa_Recommend& question = *g_pUIHandler->GetUIMunpa_Recommend();
        std::string told;
        for (int i = 0; i < 4; ++i)
            told += TextOf(question, fmt::format("Text_{}", i)) + "|";
        EXPECT_EQ(told, "White Peak|Bora|Azure League|30 |");
        // A question that has just appeared does not take a click yet, so time has to pass before
        // the button is pressed.
        world.RunFor(1);
        Press(question, accepts ? "Button_0" : "Button_1");
        EXPECT_THAT(Sent(), ElementsAre(accepts ? "8304010700000002" : "8304000700000002"));
        EXPECT_FALSE(question.IsVisible());
    }
}

TEST_F(Guild, WhatWasMeantForSomethingElseAcceptsNoInvitation)
{
    g_pMsgMgr->ShowString(DisplayKind::Box, "Read this first.");
    world.Receive("83 03 0A00 07000000 01 1E00 04'Bora' 0A'White Peak' 02");
    // The box was open before the invitation came. This click, the one on the box and the Enter
    // after it were all meant for what stood there before, so none of them may count as an answer.
    world.Click(*g_pUIHandler->GetUIMunpa_Recommend()->GetChildByID("Button_0"));
    world.Click("Button_Center");
    world.Press(TestClient::Key::Enter);
    EXPECT_THAT(Sent(), IsEmpty());
    // Once time has passed the question accepts a click, but Enter still does not answer it.
    world.RunFor(1);
    world.Press(TestClient::Key::Enter);
    EXPECT_THAT(Sent(), IsEmpty()) << "it is the chat's";
    world.Click(*g_pUIHandler->GetUIMunpa_Recommend()->GetChildByID("Button_0"));
    EXPECT_THAT(Sent(), ElementsAre("8304010700000002"));
}

TEST_F(Guild, MembersInViewBearItsNameForAsLongAsTheyBelongToIt)
{
    Join();
    // Puts a player in view and returns a function that reads the text over that player's head. It
    // looks the player up by sid on each call, so the same function can be used again after later
    // messages.
    const auto show = [&](int sid, int tid, int guild) {
        PlayerAppearInfo info = TestWorld::PlayerRecord(sid, TestWorld::Near(2, 2));
        info.tid = tid;
        info.guildId = guild;
        info.faction = faction::kJustice;
        info.guildMarkVersion = 1;
        g_pLifeEntityMgr->AddOrUpdatePlayer(info);
        return [sid] { return TextOf(*g_pLifeEntityMgr->FindPlayer(sid)->GetPlate(), "Text_2"); };
    };
    // Bora and Arin carry the ids of listed members, while Dana has no guild yet and shows the
    // name of her faction instead.
    const auto overBora = show(21, 3, kGuild);
    const auto overArin = show(22, 5, kGuild);
    const auto overDana = show(23, 9, kNoGuild);
    EXPECT_EQ(overBora() + overDana(), "[White Peak][Azure League]");

    // Bora is expelled and Dana joins. Neither is sent again as a player in view, so the plates
    // have to follow the guild's own messages.
    world.Receive("83 07 03000000");
    world.Receive("83 05 09000000 04 'Dana' 01000000 01" + std::string(24, '0') +
                  "0000 01 00000000 02000000");
    EXPECT_EQ(overBora() + overDana(), "[Azure League][White Peak]");

    // The window and the heads agree on what has become of it.
    window.SetVisible(true);
    // Renames guild 12. One message has to change both the title in the window and the name over
    // Arin's head.
    world.Receive("83 09 0C000000 02000000 00 01 05 05'Crest'" + std::string(2 * 768, '1'));
    EXPECT_EQ(TextOf(window, "sz_change_0") + overArin(), "Crest[Crest]");
    world.Receive("83 02 00000000");
    EXPECT_EQ(overArin() + overDana(), "[Azure League][Azure League]");
}

TEST_F(Guild, TheMenuStaysWithTheMemberItWasOpenedFor)
{
    Join();
    window.SetVisible(true);
    Press(window, "btn_check");
    EXPECT_THAT(Names(), ElementsAre("Me", "Chun"));
    // Row 1 is Chun, id 4, as long as those who are away are hidden. Entry 2 opens the field for
    // his memo.
    ChooseInMenu(1, 2);

    // Sends a member's record with the online byte set to 1, which brings that member into the
    // list of those present. Position 4 places them between the player and Chun.
    const auto come = [this](int32_t id, std::string_view name) {
        ByteWriter member;
        member.I32(0)
            .I32(id)
            .Text8(name)
            .U32(5)
            .U8(4)
            .Zeros(14)
            .U8(1)
            .Zeros(4 + 4 + 1 + 8)
            .Text8("")
            .Text8("");
        world.Receive("83 08" + ToHex(member.Data()));
    };
    // Arin takes row 1 and pushes Chun down to row 2 while the memo is being written. The request
    // must still name 04000000, so the target has to be remembered by id and not by row.
    come(5, "Arin");
    EXPECT_THAT(Names(), ElementsAre("Me", "Arin", "Chun"));
    window.GetChildByID<CJ8UIEdit>("edit")->SetString("kind");
    Sent();
    world.Press(platform::Key::Enter);
    EXPECT_THAT(Sent(), ElementsAre(Body("83 B3") + ToHex(ByteWriter().I32(g_pMyPlayer->GetTID()).Data()) +
                                    Body("04000000 0C000000 04 'kind'")));

    const CJ8UIBase& menu = *window.GetChildByID("right_click");
    world.Click(TextIn(2, "sz_name"), TestClient::MouseButton::Right);
    EXPECT_TRUE(menu.IsVisible());
    // Bora takes row 2, where the menu was opened for Chun, so the menu has to close.
    come(3, "Bora");
    EXPECT_THAT(Names(), ElementsAre("Me", "Arin", "Bora", "Chun"));
    EXPECT_FALSE(menu.IsVisible()) << "it would stand beside her";

    world.Click(TextIn(0, "sz_name"), TestClient::MouseButton::Right);
    EXPECT_TRUE(menu.IsVisible());
    EXPECT_FALSE(menu.GetChildByID("btn_3")->IsVisible()) << "nobody expels himself";
}

TEST_F(Guild, AMemoIsCutToWholeCharactersAndCheckedFirst)
{
    Join();
    window.SetVisible(true);
    Sent();
    auto& field = *window.GetChildByID<CJ8UIEdit>("edit");
    // Takes away the field's own limit, so that the long text reaches the code that cuts it before
    // sending.
    field.SetMaxLength(0);
    g_pWordFilter->Insert("villain");
    // Writes a memo for row 1, which is Arin, and returns the requests it caused. Any box is
    // answered before they are read.
    const auto send = [&](std::string_view text) {
        ChooseInMenu(1, 2);
        field.SetString(text);
        world.Press(platform::Key::Enter);
        Confirm();
        return Sent();
    };
    const std::string me = ToHex(ByteWriter().I32(g_pMyPlayer->GetTID()).Data());
    const std::string head = Body("83 B3") + me + Body("05000000 0C000000");
    // Sixty bytes make thirty characters of two bytes each. With the "x" in front, 49 bytes are
    // sent, hence the length 31 in hex: one letter and 24 whole characters. The next character
    // would take bytes 50 and 51 and is dropped whole instead of being split.
    const std::string korean(60, '\xB0');
    EXPECT_THAT(send("x" + korean), ElementsAre(head + "31" + ToHex(AsBytes("x" + korean.substr(0, 48)))));
    // Blanks are trimmed away and the empty memo is still sent, with a length of 00.
    EXPECT_THAT(send("   "), ElementsAre(head + "00"));
    // Two memos have been sent by now, yet the field begins with the text from Join(), because the
    // server has not confirmed either of them.
    ChooseInMenu(1, 2);
    EXPECT_EQ(field.GetString(), "on a journey") << "it begins with what is there";
    // A filtered word and a quotation mark each stop the memo before a request is made.
    EXPECT_THAT(send("a villain"), IsEmpty());
    EXPECT_THAT(send("say \"hello\""), IsEmpty());
    EXPECT_FALSE(g_pUIHandler->IsChatInputActive() || field.IsVisible());
}

// The memo was begun but its field has lost the focus. Enter has to go by the focus and not by the
// unfinished memo, or the chat could not be opened.
TEST_F(Guild, AMemoThatIsLeftUnfinishedDoesNotKeepEnterFromTheChat)
{
    Join();
    window.SetVisible(true);
    ChooseInMenu(1, 2);
    CJ8UIEdit::ReleaseAllFocus();  // as when a field of another window is clicked, and that window closed
    world.Press(platform::Key::Enter);
    EXPECT_TRUE(g_pUIHandler->IsChatInputActive());
}

TEST_F(Guild, OnlyTheLeaderIsOfferedToExpelAMember)
{
    const CJ8UIBase& expel = *window.GetChildByID("right_click")->GetChildByID("btn_3");
    // Join() sends the whole guild again, so the second pass changes the player's position within
    // the same guild, and the menu has to follow it.
    for (const uint8_t position : {guild_position::kOfficial, guild_position::kLeader})
    {
        Join(position);
        window.SetVisible(true);
        world.Click(TextIn(3, "sz_name"), TestClient::MouseButton::Right);
        EXPECT_EQ(expel.IsVisible(), position == guild_position::kLeader);
    }
}

TEST_F(Guild, TheLeaderAppointsAndExpels)
{
    Join();
    CUIMunpa_MemberOfficial& officials = *g_pUIHandler->GetUIMunpa_MemberOfficial();
    officials.SetVisible(true);
    Sent();
    // Row 0 is the player, whose own position cannot be changed here.
    EXPECT_EQ(officials.GetChildByID("Button_down_0")->GetState(), UIState::Disabled);

    // Opens the list of positions for row 1, which is Arin with id 5, picks one and confirms it.
    // No answer is received in between, so he is still in that row for the second call.
    const auto appoint = [&](std::string_view position) {
        Press(officials, "Button_down_1");
        Press(officials, position);
        Confirm();
        return Sent();
    };
    EXPECT_THAT(appoint("Button_3"), ElementsAre(Body("83 31 0C000000 05000000 03")));
    // Position 5 is the leader's, and choosing it sends a request of its own, 83 30, with the
    // member before the guild. The ordinary 83 31 names the guild first and ends with the
    // position.
    EXPECT_THAT(appoint("Button_5"), ElementsAre(Body("83 30 05000000 0C000000")));
    Press(officials, "Button_ok_2");
    Confirm();
    EXPECT_THAT(Sent(), ElementsAre(Body("83 07 03000000")));

    // The player loses the leadership while the question is open. The right to expel is therefore
    // checked again when the answer comes, not just when the question is asked.
    Press(officials, "Button_ok_2");
    g_pMyPlayer->m_iGuildPosition = guild_position::kOfficial;
    Confirm();
    EXPECT_THAT(Sent(), IsEmpty()) << "no leader any more";
}

TEST_F(Guild, WhatIsOpenForAMemberNeverStandsBesideAnother)
{
    const CMyPlayer& me = *g_pMyPlayer;
    // With twenty others there are more members than the fifteen rows, so the list can scroll. The
    // numbers have two digits, which makes the order by name the same as the order by id.
    std::vector<MunpaMember> members{{.id = me.GetTID(), .name = me.GetName(), .position = 5}};
    for (int32_t id = 1; id <= 20; ++id)
        members.push_back({.id = id, .name = fmt::format("Member {:02}", id), .position = 1});
    world.Receive(ToHex(OwnGuildBody(kGuild, "White Peak", members)));

    window.SetVisible(true);
    const CJ8UIBase& menu = *window.GetChildByID("right_click");
    world.Click(TextIn(3, "sz_name"), TestClient::MouseButton::Right);
    EXPECT_TRUE(menu.IsVisible());
    // The pointer is placed over the list before the wheel turns. Scrolling puts another member in
    // row 3, so the menu opened there must close.
    world.MoveMouse(TextIn(0, "sz_name").GetRegion().Center());
    world.Wheel(-1);
    EXPECT_FALSE(menu.IsVisible());

    CUIMunpa_MemberOfficial& officials = *g_pUIHandler->GetUIMunpa_MemberOfficial();
    officials.SetVisible(true);
    const CJ8UIBase& positions = *officials.GetChildByID("Button_1");
    // Opens the positions for row 2. Member 20, who is 14000000, leaves from below and moves
    // nobody above. Member 1 leaves from above, the rows shift up, and the list would then stand
    // beside somebody else.
    Press(officials, "Button_down_2");
    world.Receive("83 06 14000000");  // who stands below
    EXPECT_TRUE(positions.IsVisible());
    world.Receive("83 06 01000000");
    EXPECT_FALSE(positions.IsVisible());
}

TEST_F(Guild, NobodyLeavesAGuildThatIsGone)
{
    Join();
    window.SetVisible(true);
    // The question about leaving is open when the guild ends. Answering Ok afterwards sends
    // nothing and brings up no further box.
    Press(window, "btn_5");
    world.Receive("83 02 00000000");
    Sent();
    Confirm();
    EXPECT_FALSE(g_pMsgBox->IsVisible());
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(Guild, ItsEndLeavesTheChatOpen)
{
    Join();
    world.Press(TestClient::Key::Enter);
    // The end of the guild closes its windows, which must not take the focus from the chat that
    // was opened just before.
    world.Receive("83 02 00000000");
    EXPECT_TRUE(g_pUIHandler->IsChatInputActive());

    // So does the window in which one is founded.
    CUIMunpa_Create& founding = *g_pUIHandler->GetUIMunpa_Create();
    founding.SetVisible(true);
    founding.SetVisible(false);
    EXPECT_TRUE(g_pUIHandler->IsChatInputActive());
}

TEST_F(Guild, WhoIsExpelledHasNoWindowOfTheGuildLeft)
{
    const std::string expelled = "83 07" + ToHex(ByteWriter().I32(g_pMyPlayer->GetTID()).Data());
    for (CJ8UIBase* opened :
         std::initializer_list<CJ8UIBase*>{g_pUIHandler->GetUIDonation(), g_pUIHandler->GetUIFileList(),
                                           g_pUIHandler->GetUIMunpa_MemberOfficial()})
    {
        // Being expelled takes the guild away, so it has to be joined anew for each of the three
        // windows.
        Join();
        opened->SetVisible(true);
        // The question belongs to the window under test. It is still waiting when the player is
        // expelled, and its answer must then send nothing.
        AskExpel(*opened, *g_OwnGuild.FindMember(3));
        Sent();
        world.Receive(expelled);
        EXPECT_FALSE(opened->IsVisible());
        Confirm();
        EXPECT_THAT(Sent(), IsEmpty());
    }
}

TEST_F(Guild, ARecommendationGivesWayToAnotherWithARefusal)
{
    const std::string first = "83 03 0A00 05000000 01 0A00 04'Sora' 05'Azure' 01";
    world.Receive(first);
    // The same sender and guild again is not a new question, so the first one stays open and no
    // refusal goes out.
    world.Receive(first);
    EXPECT_THAT(Sent(), IsEmpty()) << "the same one";
    // A second sender replaces the first, who is refused at once: 00 for no, then the id 5 and the
    // closing 01 of that first message. The later yes carries the values of the second, 6 and 02.
    world.Receive("83 03 0A00 06000000 01 0A00 04'Daon' 03'Red' 02");
    EXPECT_THAT(Sent(), ElementsAre("8304000500000001"));
    Press(*g_pUIHandler->GetUIMunpa_Recommend(), "Button_0");
    EXPECT_THAT(Sent(), IsEmpty()) << "the click was on its way to the first";
    world.RunFor(1);
    Press(*g_pUIHandler->GetUIMunpa_Recommend(), "Button_0");
    EXPECT_THAT(Sent(), ElementsAre("8304010600000002"));
}

TEST_F(Guild, OnlyMoneyThatIsThereIsGiven)
{
    Join();
    g_pMyPlayer->m_llMoney = 1500;
    CUIDonation& donation = *g_pUIHandler->GetUIDonation();
    donation.SetVisible(true);
    EXPECT_EQ(TextOf(donation, "String_Ref_0"), "12");
    world.Frames();
    EXPECT_EQ(TextOf(donation, "String_Ref_3"), "1,500");
    Sent();

    // Blanks and the comma are accepted: " 1,500" becomes 1500, or 0x5DC, sent as the eight bytes
    // DC05000000000000. Zero is sent too. One more than the player owns, no text, a minus sign and
    // a number too large for 64 bits send nothing, which the empty string stands for.
    const std::pair<const char*, const char*> cases[] = {
        {" 1,500", "83 32 0C000000 DC05000000000000"},
        {"0", "83 32 0C000000 0000000000000000"},
        {"1501", ""},
        {"", ""},
        {"-1", ""},
        {"99999999999999999999", ""},
    };
    auto& amount = *donation.GetChildByID<CJ8UIEdit>("EditMoney");
    amount.SetMaxLength(0);
    for (const auto& [typed, request] : cases)
    {
        SCOPED_TRACE(typed);
        amount.SetString(typed);
        // Somebody logs in before the amount is confirmed, by a press that slips.
        ++g_OwnGuild.changes;
        world.Frames();
        // Three presses in a row may send an accepted amount just once.
        for (int press = 0; press < 3; ++press)
            Press(donation, "Button_1");
        EXPECT_EQ(Sent(), *request ? std::vector{Body(request)} : std::vector<std::string>{});
    }
}

// Writes the headers given as hex, followed by pixel bytes of 0x22. The default of 768 is 16 by 16
// pixels of three bytes.
void WriteBitmap(const std::filesystem::path& path, std::string_view headers, size_t pixels = 768)
{
    Bytes file = Hex(headers);
    file.insert(file.end(), pixels, 0x22);
    std::ofstream(path, std::ios::binary).write(reinterpret_cast<const char*>(file.data()), std::ssize(file));
}

TEST_F(Guild, AnEmblemComesFromABitmapOfTheRightSize)
{
    // The headers take 54 bytes, 14 for the file and 40 for the image, so the pixels normally
    // start at 36 in hex. The first part ends before that offset and the second before the bits
    // per pixel, which lets each file below vary them.
    const std::string head = "'BM' 00000000 00000000 ";
    const std::string size = " 28000000 10000000 10000000 0100 ";
    const std::string rest(48, '0');
    const std::filesystem::path folder = world.Folder() / "Emblem";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directory(folder);
    // One file differs in one respect each time. The second has two extra bytes and says so in its
    // offset of 38, so FFFF must not reach the emblem. The third lacks one pixel byte. The fourth
    // has 32 bits per pixel, and the last a height of -16, which means its rows run from the top.
    WriteBitmap(folder / "a_plain.BMP", head + "36000000" + size + "1800" + rest);
    WriteBitmap(folder / "b_longer.bmp", head + "38000000" + size + "1800" + rest + "FFFF");
    WriteBitmap(folder / "c_short.bmp", head + "36000000" + size + "1800" + rest, 767);
    WriteBitmap(folder / "d_deep.bmp", head + "36000000" + size + "2000" + rest);
    WriteBitmap(folder / "e_upside.bmp", head + "36000000 28000000 10000000 F0FFFFFF 0100 1800" + rest);

    Join();
    Sent();
    CUIFileList& files = *g_pUIHandler->GetUIFileList();
    // Opens the list, clicks the file with this name and confirms it, returning the requests. The
    // function passed as meanwhile runs between the click and the confirmation. A file that is
    // missing gives "not listed", which keeps it apart from one that is listed but sends nothing.
    const auto choose = [&](
                            std::string_view name, const std::function<void()>& meanwhile = [] {}) {
        files.SetVisible(true);
        for (int row = 0; row < 11; ++row)
        {
            const auto& text = *files.GetChildByID<CJ8UIString>(fmt::format("Text_{}", row));
            if (text.GetString() == name)
            {
                world.Click(text);
                meanwhile();
                Press(files, "Button_0");
                return Sent();
            }
        }
        return std::vector<std::string>{"not listed"};
    };
    std::string emblem;
    for (int i = 0; i < 768; ++i)
        emblem += "22";
    for (const char* name : {"a_plain.BMP", "b_longer.bmp"})
        EXPECT_THAT(choose(name), ElementsAre(Body("83 0B 0C000000 00") + emblem)) << name;
    // The headers are right, so the file is listed; the missing byte is noticed when it is chosen.
    EXPECT_THAT(choose("c_short.bmp"), IsEmpty());
    for (const char* name : {"d_deep.bmp", "e_upside.bmp"})
        EXPECT_THAT(choose(name), ElementsAre("not listed")) << name;
    // Swaps the chosen file for one with 32 bits per pixel under the same name. Nothing may be
    // sent, so the file has to be checked again on confirmation.
    const auto replace = [&] {
        std::filesystem::copy_file(folder / "d_deep.bmp", folder / "b_longer.bmp",
                                   std::filesystem::copy_options::overwrite_existing);
    };
    EXPECT_THAT(choose("b_longer.bmp", replace), IsEmpty());

    // While a guild is being founded, the emblem is for that one.
    g_pMyPlayer->m_byFaction = 2;
    g_OwnGuild = {};
    CUIMunpa_Create& founding = *g_pUIHandler->GetUIMunpa_Create();
    founding.SetVisible(true);
    // Choosing sends nothing by itself here; the emblem is kept and goes out with the request that
    // founds the guild.
    EXPECT_THAT(choose("a_plain.BMP"), IsEmpty());
    auto& name = *founding.GetChildByID<CJ8UIEdit>("Edit_0");
    name.SetString("a name longer than it");
    Press(founding, "Button_1");
    EXPECT_THAT(Sent(), IsEmpty());
    name.SetString("Cranes");
    // The refusal must leave the window ready for another try with the same name and emblem, so
    // both attempts send the same request.
    for (int attempt = 0; attempt < 2; ++attempt)
    {
        Press(founding, "Button_1");
        EXPECT_THAT(Sent(), ElementsAre(Body("83 01 00 02 06 'Cranes'") + emblem));
        world.Receive("83 20 2E27");  // for want of money
    }
    world.Receive("83 01 0A00 0D000000 06 'Cranes'");
    EXPECT_FALSE(founding.IsVisible());
    world.Press(TestClient::Key::Enter);
    EXPECT_EQ(world.MessageBoxText(), "");
    EXPECT_FALSE(g_pUIHandler->IsChatInputActive()) << "that Enter was for the notice";
}
}  // namespace
