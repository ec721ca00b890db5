/*
 * Checks the windows for the party and for the master's group, along with the invitations and
 * menus that lead to them, by feeding in server messages as hex and reading texts, visibility and
 * requests. The party and the group are separate memberships, but g_Party.members lists people
 * from both, so several tests end one of them and look at who remains. Characters in sight are
 * kept by g_pLifeEntityMgr and must be told about both memberships. These objects are global,
 * which is why some tests end the group before they finish.
 */
#include "tests/support/Hex.h"
#include "tests/support/Messages.h"
#include "tests/support/ShownTexts.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIManager.h"
#include "ui/J8UIString.h"
#include "windows/community/UIMasterInfo.h"
#include "windows/community/UIParty.h"
#include "windows/community/UIPartyInfo.h"
#include "windows/community/UIPartyInvite.h"
#include "windows/community/UIPartyMenuSelf.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/crafting/UIOtherItemView.h"
#include "windows/maps/UIBFOption.h"
#include "windows/quest/UINPC_HP.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "world/MasterGroup.h"
#include "world/Party.h"
#include "world/WorldChannel.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
// This is Sora's number in the scene, sent as 6500 when a request is about a character in sight.
// Her lasting id is 77, sent as 4D000000, and party and group go by that one.
constexpr int kSora = 101;

class PartyWindows : public testing::Test
{
protected:
    // The world is declared last in the class, but members are ready before the constructor's body
    // runs, so it can be used here.
    PartyWindows() { world.AddPlayer(kSora, world.Near(3, 0)).m_iTID = 77; }

    // HP, zone, place, KI, level 105, no effects.
    static std::string Condition(int hp, int channel)
    {
        // HP and channel are written as two hex digits, which holds for values up to 255. The
        // place is two floats, 1 and 2. Channels count from 0 here and from 1 on the screen.
        return fmt::format(
            "{:02X}000000 64000000 02 0000803F 00000040 05000000 0A000000 69000000 00 00 {:02X}", hp,
            channel);
    }

    void Join(int id, std::string_view name)
    {
        world.Receive(fmt::format("52 04 0A00 01 {:02X}000000 {:02X}'{}' {} FFFFFFFF 01", id, name.size(),
                                  name, Condition(50, 0)));
    }

    TestWorld world;
};

TEST_F(PartyWindows, FollowWhoJoinsAndLeaves)
{
    CUIParty& window = *g_pUIHandler->GetUIParty();
    const CPlayer& sora = *g_pLifeEntityMgr->FindPlayer(kSora);
    Join(77, "Sora");
    EXPECT_TRUE(window.IsVisible() && sora.IsInParty() && g_pMyPlayer->IsInParty());
    Join(77, "Sora");
    // The id 1 is the player's own. With Sora, Mira and the members 2 to 5 the six places are
    // taken, because the second message about Sora adds nobody.
    Join(1, "Mira");  // the player itself takes a place
    for (const int id : {2, 3, 4, 5, 6})
        Join(id, fmt::format("Member{}", id));
    EXPECT_FALSE(g_Party.Find(6)) << "there is no room for a seventh";
    EXPECT_FALSE(window.GetChildByID("Text_Name_1")->IsVisible());
    // The player's own row, number 1, stays empty. The mouse has to pass through it to the world,
    // so the manager must report that no window took the event.
    const Point ownPlace = window.GetChildByID("Image_BG_1")->GetRegion().Center();
    EXPECT_FALSE(g_pJ8UIManager->MouseProc(0, ownPlace, ownPlace)) << "the world is seen there";
    g_pUIHandler->CloseOpenWindows();
    EXPECT_TRUE(window.IsVisible()) << "Escape is not for it";

    world.Receive("52 03 0A00 4D000000 00");
    EXPECT_FALSE(sora.IsInParty());
    // Sora had place 0 and Mira place 1. With Sora gone they move up: Mira is 0, Member2 is 1 and
    // Member5 is 4, so the window ends below Image_BG_4.
    EXPECT_EQ(TextOf(window, "Text_Name_1"), "Member2");
    EXPECT_EQ(window.GetRegion().bottom, window.GetChildByID("Image_BG_4")->GetRegion().bottom);
    world.Receive("52 05");
    EXPECT_FALSE(window.IsVisible() || g_pMyPlayer->IsInParty());
}

TEST_F(PartyWindows, KnowLessOfThoseOnAnotherChannel)
{
    g_WorldChannel.channel = 0;
    Join(77, "Sora");
    const CUIParty& window = *g_pUIHandler->GetUIParty();
    const auto level = [&] {
        // The row shows the level in place of the name only while the pointer is on it, and it
        // takes a frame for the text to change.
        world.MoveMouse(window.GetChildByID("Image_Party_0")->GetRegion().Center());
        world.Frames();
        return TextOf(window, "Text_Name_0");
    };
    EXPECT_EQ(level(), "Adept 00 + 5 (1. channel)");

    // This moves Sora to 10, 10. The next message gives her place as 1, 2 but comes from channel
    // 3, so her HP is taken over and her place is not. Once she is on channel 0 again, the same
    // place counts.
    world.Receive("52 0C 4D000000 00002041 00002041");
    world.Receive("52 07 4D000000" + Condition(20, 3) + "FFFFFFFF");
    EXPECT_EQ(level(), "Adept 5 (4. channel)");
    EXPECT_EQ(g_Party.members[0].hp, 20u);
    EXPECT_EQ(g_Party.members[0].x, 10);
    world.Receive("52 07 4D000000" + Condition(20, 0) + "FFFFFFFF");
    EXPECT_EQ(g_Party.members[0].x, 1);
}

TEST_F(PartyWindows, LetOnlyTheLeaderSendSomebodyAway)
{
    Join(77, "Sora");
    // After 0B comes the place of the leader. 01 is somebody other than the player, so the button
    // does not even ask.
    world.Receive("52 0B 01");
    world.Click("Button_0");
    EXPECT_EQ(world.MessageBoxText(), "");
    world.Receive("52 0B 00");
    world.TakeRequests();
    world.Click("Button_0");
    world.Click("Button_OK");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("52064D000000"));
    world.Click("Button_0");
    // The lead passes on while the question is open. The right to send somebody away has to be
    // checked again on OK, not only when the button is pressed.
    world.Receive("52 0B 01");
    world.Click("Button_OK");
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "somebody else leads now";
    world.Receive("52 0B 00");

    // The last other member leaves and Dana joins without a new message about the lead. The player
    // has to remain the leader through that.
    world.Receive("52 03 0A00 4D000000 00");
    Join(78, "Dana");
    world.Click("Button_0");
    EXPECT_NE(world.MessageBoxText(), "") << "still the leader";
    world.Click("Button_Cancel");

    CUIBFOption& options = *g_pUIHandler->GetUIBFOption();
    const CJ8UIBase& save = *options.GetChildByID("Button_1");
    options.SetVisible(true);
    // With somebody else in the lead the button is locked. It must be released when the last
    // member goes, since no further message about the lead arrives.
    world.Receive("52 0B 01");
    EXPECT_EQ(save.GetState(), UIState::Disabled);
    world.Receive("52 03 0A00 4E000000 00");
    EXPECT_EQ(save.GetState(), UIState::Normal) << "nobody is left to decide";
}

TEST_F(PartyWindows, ShowTheNewLeaderHowWellTheTargetFits)
{
    g_pMyPlayer->m_iLevel = g_pLifeEntityMgr->FindPlayer(kSora)->m_iLevel = 50;
    g_pLifeEntityMgr->SelectTarget(kSora);
    Join(77, "Sora");
    // Target and party are there already, so only this message can bring up the harmony image. The
    // target window has to be refreshed by a change of leader as well as by a new target.
    world.Receive("52 0B 00");
    EXPECT_TRUE(g_pUIHandler->GetUINPC_HP()->GetChildByID("Image_Harmony_0")->IsVisible());
}

TEST_F(PartyWindows, TellWhatAMemberFindsAndWhoIsSentAway)
{
    Join(77, "Sora");
    Join(78, "Dana");
    Messages messages;
    world.Receive("52 08 4D000000 00 B90B0000 00 00 0100 0B00" + HexZeros(34));
    EXPECT_THAT(messages.Take(), ElementsAre("Sora + Red Potion"));
    world.Receive("52 06 0A00 4D000000");
    EXPECT_THAT(messages.Take(), ElementsAre("Sora has been sent out of the party."));
    // Sora is no longer in the list, so there is no name to report. Both messages have to be
    // ignored, and Dana keeps the first row.
    for (const char* gone : {"52 06 0A00 4D000000", "52 03 0A00 4D000000 00"})
        world.Receive(gone);
    EXPECT_THAT(messages.Take(), IsEmpty()) << "nobody could be named";
    EXPECT_EQ(TextOf(*g_pUIHandler->GetUIParty(), "Text_Name_0"), "Dana");
    // The player's own id in this message ends the membership altogether: the text addresses the
    // player and the window closes.
    world.Receive(fmt::format("52 06 0A00 {:02X}000000", g_pMyPlayer->GetTID()));
    EXPECT_THAT(messages.Take(), ElementsAre("You have been sent out of the party."));
    EXPECT_FALSE(g_pUIHandler->GetUIParty()->IsVisible());
}

TEST_F(PartyWindows, KnowTheNewNameOfSomebodyOutOfSight)
{
    Join(78, "Dana");
    // No character with the id 78 has been added to the world, so the new name has to reach the
    // party list directly and not by way of the character.
    world.Receive("A7 01 0A00 4E000000 04'Dana' 04'Bora'");
    EXPECT_EQ(g_Party.members[0].name, "Bora");
}

TEST_F(PartyWindows, AnnounceANewHarmonyOnce)
{
    Join(1, "Mira");
    Join(77, "Sora");
    Messages messages;
    // The tip is looked up anew on each call, because it is gone after about ten seconds and a
    // kept pointer would not notice.
    const auto tip = [] { return TestClient::Find("String_Data"); };
    const std::string_view harmony = "8C 01 0A00 48 0A00 01 02 03 04 05 06 07";
    world.Receive(harmony);
    ASSERT_TRUE(tip());
    world.RunFor(10.2);
    EXPECT_FALSE(tip());
    // The same values again are no news. They may arrive repeatedly, and the tip would otherwise
    // keep coming back.
    world.Receive(harmony);
    EXPECT_FALSE(tip());

    CUIPartyInfo& window = *g_pUIHandler->GetUIPartyInfo();
    window.SetVisible(true);
    EXPECT_EQ(TextOf(window, "String_Name_0") + TextOf(window, "String_Name_1"), "MiraSora");
    // The last byte, 07, is the value for fortune, and the 0A00 before the row of bytes is the 10
    // for experience. A change of one byte has to show at once, and a message with 00 in place of
    // the values empties the rows.
    EXPECT_EQ(TextOf(window, "String_Add_6"), "Fortune 7 higher");
    EXPECT_EQ(TextOf(window, "String_Add_7"), "Experience 10 higher");
    world.Receive("8C 01 0A00 48 0A00 01 02 03 04 05 06 08");
    EXPECT_EQ(TextOf(window, "String_Add_6"), "Fortune 8 higher");
    world.Receive("8C 01 0A00 00");
    EXPECT_EQ(TextOf(window, "String_Add_6"), "");
}

TEST_F(PartyWindows, RefuseAnInvitationThatGivesWayOrWaitsTooLong)
{
    const CUIPartyInvite& window = *g_pUIHandler->GetUIPartyInvite();
    world.Receive("52 01 0A00 04'Sora' 21");
    EXPECT_EQ(TextOf(window, "String_2"), "Sora");
    EXPECT_EQ(window.GetChildByID("Image_0")->GetPos(), window.GetChildByID("Area_0")->GetPos());
    EXPECT_EQ(window.GetChildByID("Image_1")->GetPos(), window.GetChildByID("Area_2")->GetPos());
    // The group's invitation takes over the same window. The party's has to be refused first with
    // 520200, or the one who sent it would be left without an answer.
    world.Receive("8A 09 00 00");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("520200"));
    EXPECT_TRUE(window.IsVisible());
    // Nobody answers within about twenty seconds, which counts as a refusal. Other requests may
    // fall into that time, so only the presence of this one is checked.
    world.RunFor(20.2);
    EXPECT_FALSE(window.IsVisible());
    EXPECT_THAT(world.TakeRequests(), testing::Contains("8A0A00"));
}

// ---- The master's group

TEST_F(PartyWindows, ShowTheMastersGroup)
{
    CUIMasterInfo& window = *g_pUIHandler->GetUIMasterInfo();
    window.SetVisible(true);
    // The record holds the place 4, but the window lists the people it has from the top, so Sora
    // stands in row 0. The zeros after her have the same layout with id 0 and stand for nobody.
    const std::string soraInPlace4 = "4D000000 04 04'Sora' 0C000000 02 01";
    world.Receive("8A 07 00 01000000 04'Mira' 01 96000000 01 00" + soraInPlace4 +
                  "00000000 00 00 00000000 00 00");
    // The master's id in the message is the player's own, 1, and that alone makes the player the
    // master.
    EXPECT_EQ(g_MasterGroup.ownPlace, MasterGroup::kMaster);
    EXPECT_EQ(TextOf(window, "String_Name_0"), "Sora");
    EXPECT_EQ(window.GetChildByID("Image_Mask")->GetPos(), window.GetChildByID("String_Name_4")->GetPos());
    EXPECT_TRUE(g_pMyPlayer->GetStateFX(StateSlot::Master));
    world.TakeRequests();

    const auto dismiss = [&] {
        world.Click(*window.GetChildByID("Button_0"));
        world.Click("Button_OK");
        return world.TakeRequests();
    };
    EXPECT_THAT(dismiss(), ElementsAre("8A044D000000"));
    EXPECT_THAT(dismiss(), IsEmpty()) << "the answer is awaited";
    // A lost answer must not block the button for good. After about five seconds the same request
    // may be sent again.
    world.RunFor(5.1);
    EXPECT_THAT(dismiss(), ElementsAre("8A044D000000"));

    world.Receive("8A 04 4D000000");
    EXPECT_EQ(TextOf(window, "String_Name_0"), "");
    EXPECT_FALSE(g_pMyPlayer->GetStateFX(StateSlot::Master));

    g_pMyPlayer->m_iLevel = 150;
    // An invitation names a character in sight and so uses the number 101, 6500. The dismissal
    // above uses the lasting id, as a disciple need not be near.
    window.InviteTarget(kSora);
    world.Click("Button_OK");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("8A026500"));
}

TEST_F(PartyWindows, LetTheMasterEndHisGroupAndADiscipleLeaveIt)
{
    const CUIMasterInfo& window = *g_pUIHandler->GetUIMasterInfo();
    // The three cases are a player without a group, who founds one, a master, who ends it, and a
    // disciple, who leaves it. Button_0 dismisses somebody for a master, but for a disciple it
    // means leaving.
    const struct
    {
        const char* news;
        const char* button;
        const char* request;
    } cases[] = {
        {"8A 06", "Ui_Button_1", "8A01"},
        {"8A 07 00 01000000 04'Mira' 01 96000000 01 00 4D000000 04 04'Sora' 0C000000 02 01", "Ui_Button_2",
         "8A06"},
        {"8A 07 00 4D000000 04'Sora' 01 96000000 01 00 01000000 04 04'Mira' 0C000000 02 01", "Button_0",
         "8A05"},
    };
    for (const auto& c : cases)
    {
        world.Receive(c.news);
        g_pUIHandler->GetUIMasterInfo()->SetVisible(true);
        // The wait lets the previous case's request run out. While an answer is awaited, the next
        // button would send nothing.
        world.RunFor(5.1);
        world.TakeRequests();
        world.Click(*window.GetChildByID(c.button));
        world.Click("Button_OK");
        EXPECT_THAT(world.TakeRequests(), ElementsAre(c.request));
    }
    // The last case leaves the player in a group, and that is a global state which would reach the
    // tests after this one.
    world.Receive("8A 06");
}

TEST_F(PartyWindows, KnowTheMastersGroupByItsColourForAsLongAsItLasts)
{
    world.Receive("8A 07 00 01000000 04'Mira' 01 96000000 01 00 4D000000 04 04'Sora' 0C000000 02 01");
    // This message carries the conditions of the group's people and enters Sora in the party list,
    // although she never joined the party.
    world.Receive("8A 0D 0A00 01 4D000000 04'Sora'" + Condition(50, 0));
    EXPECT_EQ(g_Party.members[0].name, "Sora");

    // The character is deleted and made anew, so a mark set only when the group's list arrives
    // would be lost. It has to be found again from the id 77 when she appears.
    g_pLifeEntityMgr->Delete(kSora);
    PlayerAppearInfo sora = TestWorld::PlayerRecord(kSora, TestWorld::Near(3, 0));
    sora.tid = 77;
    ASSERT_TRUE(g_pLifeEntityMgr->AddOrUpdatePlayer(sora));
    EXPECT_TRUE(g_pLifeEntityMgr->FindPlayer(kSora)->m_bInMasterGroup) << "she has come back";

    world.Receive("8A 06");
    EXPECT_FALSE(g_pLifeEntityMgr->FindPlayer(kSora)->m_bInMasterGroup);
    EXPECT_EQ(g_Party.members[0].name, "");
}

TEST_F(PartyWindows, KeepADiscipleWhoHasJoinedThePartyToo)
{
    world.Receive("8A 07 00 01000000 04'Mira' 01 96000000 01 00 4D000000 04 04'Sora' 0C000000 02 01");
    // Sora is now listed through the group alone, and the button for sending a member away has no
    // meaning for her. It appears when she joins the party as well.
    world.Receive("8A 0D 0A00 01 4D000000 04'Sora'" + Condition(50, 0));
    const CJ8UIBase& remove = *g_pUIHandler->GetUIParty()->GetChildByID("Button_0");
    EXPECT_FALSE(remove.IsVisible());
    Join(77, "Sora");
    EXPECT_TRUE(remove.IsVisible());

    // The end of the group may only take away what the group gave her. Her party membership keeps
    // her in the list.
    world.Receive("8A 06");
    EXPECT_EQ(g_Party.members[0].name, "Sora") << "only the group is gone";
    EXPECT_TRUE(g_pLifeEntityMgr->FindPlayer(kSora)->IsInParty());
}

TEST_F(PartyWindows, KeepTheMastersGroupWhenThePartyEnds)
{
    world.Receive("8A 07 00 01000000 04'Mira' 01 96000000 01 00 4D000000 04 04'Sora' 0C000000 02 01");
    world.Receive("8A 0D 0A00 01 4D000000 04'Sora'" + Condition(50, 0));
    // The party can end as a whole or by the last member's leaving. Both ways have to keep Sora in
    // the list as a disciple, while the player stops being in a party.
    for (const char* end : {"52 05", "52 03 0A00 4D000000 00"})
    {
        Join(77, "Sora");
        world.Receive(end);
        EXPECT_EQ(g_Party.members[0].name, "Sora") << end;
        EXPECT_FALSE(g_pUIHandler->GetUIParty()->GetChildByID("Button_0")->IsVisible()) << end;
        EXPECT_FALSE(g_pMyPlayer->IsInParty()) << end;
    }
    world.Receive("8A 06");
    EXPECT_EQ(g_Party.members[0].name, "");
}

TEST(MasterGroup, GrowsWithTheMastersLevel)
{
    MasterGroup group;
    EXPECT_EQ(group.CountPlaces(), 0);
    // The pairs lie on both sides of a step. Places begin at level 101 with two, and 121 brings
    // the third. Up to 200 there are six; from 201 the steps are shorter, so that 231 already
    // gives ten.
    const std::pair<uint32_t, int> cases[] = {{100, 0}, {101, 2}, {120, 2}, {121, 3},
                                              {200, 6}, {201, 7}, {230, 9}, {231, 10}};
    for (const auto& [level, places] : cases)
    {
        group.master = GroupMaster{.level = level};
        EXPECT_EQ(group.CountPlaces(), places) << level;
    }
}

TEST_F(PartyWindows, AskWhetherToBecomeADisciple)
{
    world.Receive("8A 02 4D000000 04'Sora'");
    world.RunFor(1);
    world.Click("Button_Cancel");
    // The answer to 02 has the id first and the decision at the end, while the answer to 09
    // further down puts the decision, 01, in front of the id.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("8A034D00000000"));
    world.Receive("8A 09 01 04'Sora' 4D000000");
    world.RunFor(1);
    world.Click("Button_OK");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("8A0A014D000000"));
    // Whoever is already in a group is not asked at all.
    g_MasterGroup.joined = true;
    world.Receive("8A 02 4D000000 04'Sora'");
    EXPECT_EQ(world.MessageBoxText(), "");
}

// ---- The menus

TEST_F(PartyWindows, OfferWhatCanBeDoneWithAPlayer)
{
    CUIPartyMenuTarget& menu = *g_pUIHandler->GetUIPartyMenuTarget();
    const auto choose = [&](int entry) {
        menu.SetVisible(true);
        // Entries are 25 high and the first is hit at 55 below the top of the menu, so entry 2 is
        // clicked at 105.
        world.Click(menu.GetPos() + Point{40, 55 + 25 * entry});
        EXPECT_FALSE(menu.IsVisible());
        return world.TakeRequests();
    };
    Messages messages;
    EXPECT_THAT(choose(2), IsEmpty());
    EXPECT_THAT(messages.Take(), ElementsAre("Choose a character first."));

    g_pLifeEntityMgr->SelectTarget(kSora);
    world.TakeRequests();
    // The four requests end in the target's number in the scene, 101, written as 6500.
    EXPECT_THAT(choose(2), ElementsAre("53016500"));
    EXPECT_THAT(choose(3), ElementsAre("52016500"));
    EXPECT_THAT(choose(7), ElementsAre("83036500"));
    EXPECT_THAT(choose(9), ElementsAre("62016500"));
    EXPECT_EQ(TextOf(*g_pUIHandler->GetUIOtherItemView(), "text_title"), "Player101");
    // The player has to sit before following, so that the check can see the request for getting up
    // that goes out along with it.
    CUIGameInfo::RequestModeToggle();
    ASSERT_TRUE(g_pMyPlayer->m_bMeditating);
    world.TakeRequests();
    EXPECT_THAT(choose(0), Contains("820500")) << "whoever sits gets up";
    EXPECT_EQ(g_pMyPlayer->m_iFollowSid, kSora);

    menu.SetVisible(true);
    world.AddNpc(20001, 2101, world.Near(2, 0));
    // The menu is open for a player when the target changes to a creature. It has to close by
    // itself, as its entries would now refer to the wolf.
    g_pLifeEntityMgr->SelectTarget(20001);
    EXPECT_FALSE(menu.IsVisible()) << "a wolf neither trades nor joins";

    g_pMyPlayer->ForcedStop();
    EXPECT_TRUE(world.RunUntil([] { return g_pMyPlayer->IsDyingOrDead(); }));
    menu.SetVisible(true);
    EXPECT_FALSE(menu.IsVisible());
}

TEST_F(PartyWindows, DoNothingToSomebodyElseWhoHasTheNumberByTheTimeOfTheAnswer)
{
    world.Receive("8A 07 00 01000000 04 'Mira' 01 96000000 01 00");
    g_pMyPlayer->m_iLevel = 150;
    for (const bool report : {true, false})
    {
        g_pLifeEntityMgr->SelectTarget(kSora);
        CUIPartyMenuTarget& menu = *g_pUIHandler->GetUIPartyMenuTarget();
        menu.SetVisible(true);
        report ? world.Click(menu.GetPos() + Point{40, 55 + 25 * 10})
               : g_pUIHandler->GetUIMasterInfo()->InviteTarget(kSora);
        ASSERT_NE(world.MessageBoxText(), "") << report;
        PlayerAppearInfo other = TestWorld::PlayerRecord(kSora, world.Near(1, 0));
        // The number in the scene stays 101 but the id changes, to 6 in the first pass and 5 in
        // the second. With one fixed id the second pass would replace the character by itself and
        // prove nothing.
        other.tid = 5 + report;
        g_pLifeEntityMgr->AddOrUpdatePlayer(other);
        world.TakeRequests();
        // The question was about the person with the earlier id. On OK the number leads to
        // somebody else, so nothing may be sent.
        world.Click("Button_OK");
        EXPECT_THAT(world.TakeRequests(), IsEmpty()) << report;
    }
}

TEST_F(PartyWindows, EndAMenuBelowItsLastEntry)
{
    const CUIPartyMenuSelf& menu = *g_pUIHandler->GetUIPartyMenuSelf();
    // Two entries of 25 below a head of 43 put the lower edge's image at 93, and the menu's own
    // area must end with that image, not further down.
    EXPECT_EQ(menu.GetChildByID("Image_Under")->GetPos().y, menu.GetPos().y + 43 + 2 * 25);
    EXPECT_EQ(menu.GetRegion().bottom, menu.GetChildByID("Image_Under")->GetRegion().bottom);
}
}  // namespace
