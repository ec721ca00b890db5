/*
 * Plays the social side of the game through the client's own windows: a party and a duel,
 * disciples, friends and mail. Each test starts its own PlayingClient, drives it with clicks, keys
 * and packets written out in hex, and compares the result with the client's globals or the
 * server's records. Frames are run between input and check so that the answers can arrive. The
 * steps of a test build on one another, so their order matters.
 */
#include "tests/support/PlayingClient.h"
#include "tests/support/TestItems.h"
#include "ui/J8UIEdit.h"
#include "windows/community/UIFriendList.h"
#include "windows/community/UIMasterInfo.h"
#include "windows/community/UIParty.h"
#include "windows/community/UIPartyInfo.h"
#include "windows/community/UIPartyMenuSelf.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/community/UIPost.h"
#include "windows/community/UIPostSub.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "world/MasterGroup.h"
#include "world/Party.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

#include <gtest/gtest.h>

namespace
{
using Button = TestClient::MouseButton;
using namespace sample_item;

constexpr int kPotionSlot = stand_in::Character::kFirstBagSlot;

// Places and shows the menu directly, so that the click does not depend on how a player would have
// opened it. Entries count from zero, 25 pixels apart, the first one 55 down: entry 3 is clicked
// at 55 + 75 = 130 below the menu's top, which is (440, 330) on the screen. If the layout of a
// menu changes, this picks another entry without complaint.
void ChooseInMenu(PlayingClient& client, CJ8UIBase& menu, int entry)
{
    menu.SetPos(400, 200);
    menu.SetVisible(true);
    client.Click(menu.GetPos() + Point{40, 55 + 25 * entry});
    client.Frames(3);
}

TEST(Journey, CommunityParty)
{
    PlayingClient client(TestClient::Screen::Real);
    const CUIParty& party = *g_pUIHandler->GetUIParty();
    g_pLifeEntityMgr->SelectTarget(stand_in::Scene::kSora);
    ChooseInMenu(client, *g_pUIHandler->GetUIPartyMenuTarget(), 3);
    ASSERT_TRUE(party.IsVisible());
    EXPECT_EQ(g_Party.role, PartyRole::Leader);

    // Her health falls, and the harmony is there to see.
    client.Receive(
        "52 07 4D000000 30000000 B4000000 02 00007343 00006843 32000000 64000000 0C000000 00 00 01 "
        "65000000");
    g_pUIHandler->GetUIPartyInfo()->SetVisible(true);
    client.Frames(5);
    client.Shot("party");

    client.Receive("52 0B 01");  // she leads now
    client.Click("Button_0");
    EXPECT_EQ(client.MessageBoxText(), "");
    ChooseInMenu(client, *g_pUIHandler->GetUIPartyMenuSelf(), 0);
    EXPECT_FALSE(party.IsVisible());
    EXPECT_EQ(g_Party.role, PartyRole::None);

    // The same party the other way round: Sora asks this time, so accepting must make the player a
    // member and not the leader.
    client.Receive("52 01 0A00 04'Sora' 21");
    client.RunFor(1.1);
    client.Click("Button_0");
    client.Frames(3);
    EXPECT_TRUE(party.IsVisible());
    EXPECT_EQ(g_Party.role, PartyRole::Member);

    ChooseInMenu(client, *g_pUIHandler->GetUIPartyMenuTarget(), 5);
    EXPECT_TRUE(g_pMyPlayer->m_duel.running);
    EXPECT_EQ(GetRelationTo(*g_pLifeEntityMgr->Find(stand_in::Scene::kSora)), Relation::Hostile);
    // Daon is the counter-check: the duel must turn its opponent hostile, and nobody else along
    // with her.
    EXPECT_NE(GetRelationTo(*g_pLifeEntityMgr->Find(stand_in::Scene::kDaon)), Relation::Hostile);
    client.RunFor(1);
    client.Shot("duel");  // beside its flag
}

TEST(Journey, CommunityDisciples)
{
    PlayingClient client(TestClient::Screen::Counting, {}, stand_in::Veteran());
    // Tells whether the invitation brought up a message box, which is how a refused one is told
    // from one that goes ahead. The text is read before the click on OK, because that click
    // answers the box.
    const auto invite = [&](int sid) {
        g_pLifeEntityMgr->SelectTarget(sid);
        ChooseInMenu(client, *g_pUIHandler->GetUIPartyMenuTarget(), 4);
        const bool isAsked = !client.MessageBoxText().empty();
        if (isAsked)
            client.Click("Button_OK");
        client.Frames(3);
        return isAsked;
    };
    g_pUIHandler->GetUIMasterInfo()->SetVisible(true);
    client.Click("Ui_Button_1");
    client.Click("Button_OK");
    // Disciples can be invited once the server's answer has made the player a master, so the test
    // stops here if that does not happen.
    ASSERT_TRUE(client.RunUntil([] { return g_MasterGroup.ownPlace == MasterGroup::kMaster; }));
    EXPECT_FALSE(invite(stand_in::Scene::kDaon)) << "he is of the other faction";
    EXPECT_EQ(g_MasterGroup.CountDisciples(), 0);
    EXPECT_TRUE(invite(stand_in::Scene::kSora));
    EXPECT_EQ(g_MasterGroup.CountDisciples(), 1);
}

TEST(Journey, CommunityFriends)
{
    PlayingClient client(TestClient::Screen::Real);
    g_pUIHandler->SetInfo(InfoButton::Friends, true);
    const auto add = [&](std::string_view name) {
        client.Click("edit_0");
        client.Type(name);
        client.Click("Button_2");
        client.Frames(3);
    };
    // The order of adding is what the indices at the end rely on: Sora is 0, Daon 1 and Bandit 2.
    add("Sora");
    add("Daon");
    client.Click("Btn_0");
    client.Click("edit_1");
    client.Type("Likes potions");
    client.Click("Btn_0");
    client.Click("String_2", Button::Right);
    client.Shot("friends");

    // Has to come before the third name is added, since that one is expected to be blocked.
    client.Click("Button_1");
    add("Bandit");
    ASSERT_EQ(client.OnServer().acquaintances.size(), 3u);
    EXPECT_EQ(client.OnServer().acquaintances[0].memo, "Likes potions");
    EXPECT_TRUE(client.OnServer().acquaintances[2].blocked);
}

TEST(Journey, CommunityMail)
{
    PlayingClient client(TestClient::Screen::Real);
    // The server's records are changed behind the client's back, so the packet below tells it the
    // same sum: 88 13 is 0x1388, or 5000, with the low byte first.
    client.OnServer().money = 5000;
    client.OnServer().letters = {{.id = 1, .sender = "Daon", .title = "Herbs"},
                                 {.id = 2, .sender = "Daon", .title = "More herbs"},
                                 {.id = 3, .sender = "Nobody", .title = "Wrong house"}};
    client.Receive("57 0B 8813000000000000");
    const CUIPost& box = *g_pUIHandler->GetUIPost();
    const CUIPostSub& letter = *g_pUIHandler->GetUIPostSub();
    const auto confirm = [&] {
        client.RunFor(0.6);
        client.Click("Button_OK");
        client.Frames(5);
    };

    // The inventory must be open, because the potions are enclosed by a right click on their icon
    // there.
    g_pUIHandler->SetInfo(InfoButton::Inventory, true);
    g_pUIHandler->GetUIAlramButton()->OnMailClicked();
    client.Frames(5);
    ASSERT_TRUE(box.IsVisible());

    client.Click("String_2");
    client.Click("Edit_0");
    client.Type("Sora");
    client.Click(*OwnIconAt(kPotionSlot), Button::Right);
    client.Frames(3);
    client.Click("String_12");
    client.Press(TestClient::Key::Digit7);
    client.Press(TestClient::Key::Enter);
    client.Shot("mail-writing");
    client.Click("Btn_2");
    client.Click("Button_0");
    confirm();
    EXPECT_FALSE(letter.IsVisible());
    EXPECT_FALSE(g_pMyPlayer->GetInvenItem(kPotionSlot));
    // Sending costs 1000 and the 7 typed above go with the letter, which leaves 3993.
    EXPECT_EQ(g_pMyPlayer->m_llMoney, 5000 - 1000 - 7);

    // Sora sends everything back.
    g_pUIHandler->GetUIAlramButton()->OnMailClicked();
    client.Frames(5);
    client.Click(*box.GetChildByID("Area_3"));
    client.Frames(3);
    client.Shot("mail");
    client.Click("Btn_9");
    client.Frames(5);
    confirm();
    // The enclosed 7 come back but the 1000 for sending do not: 3993 + 7 = 4000.
    EXPECT_EQ(g_pMyPlayer->m_llMoney, 4000);
    EXPECT_EQ(CountItemById(kPotion, false), 10);

    client.Click(*box.GetChildByID("Area_2"));
    client.Frames(3);
    client.Click("Btn_1");
    confirm();
    client.Click(*box.GetChildByID("Image_1"));
    client.Click(*box.GetChildByID("Image_2"));
    client.Click("Btn_0");
    confirm();
    // Both sides are checked, since the client keeps its own copy of the list.
    EXPECT_TRUE(client.OnServer().letters.empty());
    EXPECT_TRUE(g_Mailbox.letters.empty());
}
}  // namespace
