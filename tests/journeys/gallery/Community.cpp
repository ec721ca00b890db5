/*
 * Pictures the windows for the party, master and disciples, friends and mail. Much of their
 * content comes from the globals g_Party, g_MasterGroup, g_Friends and g_Mailbox, which a test
 * fills before it shows the windows that draw on them. CommunityGallery supplies the tables, the
 * player and the windows, and empties those globals at the end, so that nothing is carried over
 * into the next test.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "data/TableMgr.h"
#include "tests/support/TestItems.h"
#include "ui/J8UIEdit.h"
#include "ui/SubWindow.h"
#include "windows/community/UIFriendList.h"
#include "windows/community/UIMasterInfo.h"
#include "windows/community/UIParty.h"
#include "windows/community/UIPartyInfo.h"
#include "windows/community/UIPartyInvite.h"
#include "windows/community/UIPartyMenuSelf.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/community/UIPost.h"
#include "windows/community/UIPostCheck.h"
#include "windows/community/UIPostSub.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/UIHandler.h"
#include "world/MasterGroup.h"
#include "world/Party.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

using namespace sample_item;

namespace
{
// Keeps the characters, the player and the windows alive for one test. They are declared in the
// order in which they must be built, and are destroyed in reverse, windows first.
struct CommunityGallery : Gallery
{
    CommunityGallery()
    {
        g_pTableMgr->LoadGameTables(0);
        g_pTableMgr->LoadZoneAndTipTables(0);
        me.m_iLevel = 150;
        me.m_llMoney = 1'250'000;
        me.SetName("Haneul");
        g_Friends = {};
        g_Mailbox = {};
    }
    // The globals outlive the test, so they are emptied here. This body runs before the members
    // are destroyed, so the windows still exist at that moment.
    ~CommunityGallery()
    {
        g_Party = {};
        g_MasterGroup = {};
        g_Friends = {};
        g_Mailbox = {};
    }

    // For windows that the test opens by hand: Show fails on a window that is not visible, and it
    // does not make it visible itself. The window gets one round of frames here and another in
    // Show.
    void ShowOpen(std::string_view name, CJ8UIBase& window)
    {
        window.SetVisible(true);
        Frames();
        Show(name, window);
    }

    CLifeEntityMgr characters;
    CMyPlayer me;
    CUIHandler windows;
};

TEST(Journey, GalleryOfTheParty)
{
    CommunityGallery gallery;
    CUIHandler& ui = gallery.windows;
    int id = 10;
    // The role is read before the id is raised, because a braced list is evaluated from left to
    // right. Sora thus gets id 10 and role 0, while Daon and Baram get 11 and 12 with role 1.
    for (const char* name : {"Sora", "Daon", "Baram of Willow"})
        g_Party.Add({.role = static_cast<uint8_t>(id == 10 ? 0 : 1),
                     .id = id++,
                     .name = name,
                     .hp = 320,
                     .maxHp = 500,
                     .ki = 90,
                     .maxKi = 240,
                     .level = 105,
                     .removable = true});
    g_Party.harmony = {.value = 72, .bonus = 10, .bonuses = {1, 2, 3, 4, 5, 6, 7}};
    gallery.ShowOpen("party", *ui.GetUIParty());
    gallery.ShowOpen("party_info", *ui.GetUIPartyInfo());
    // The tip is found through its text child, and the parent of that child is what gets pictured.
    gallery.Show("harmony_tip", *TestClient::Find("String_Data")->GetParent());
    ui.GetUIPartyInvite()->ShowPartyInvite("Sora", 0x21);
    gallery.Show("party_invite", *ui.GetUIPartyInvite());
    gallery.ShowOpen("own_menu", *ui.GetUIPartyMenuSelf());
    gallery.ShowOpen("player_menu", *ui.GetUIPartyMenuTarget());

    g_MasterGroup.ownPlace = MasterGroup::kMaster;
    g_MasterGroup.master = GroupMaster{.id = 1, .name = "Haneul", .level = 150, .online = true};
    g_MasterGroup.disciples[0] = Disciple{.id = 2, .name = "Sora", .level = 12, .zone = 2, .online = true};
    // Places 1 and 2 are left as they were, so the two disciples do not stand next to each other.
    g_MasterGroup.disciples[3] = Disciple{.id = 3, .name = "Daon", .level = 98, .zone = 3};
    gallery.ShowOpen("master_info", *ui.GetUIMasterInfo());
}

TEST(Journey, GalleryOfMail)
{
    CommunityGallery gallery;
    CUIHandler& ui = gallery.windows;
    gallery.me.AddInvenItem(ItemAt(11, kPotion, 20));
    // Every third friend is offline, which makes 12 of the 18 online.
    for (int i = 1; i <= 18; ++i)
        g_Friends.entries.push_back({.name = "Friend" + std::to_string(i), .id = i, .online = i % 3 != 0});
    CUIFriendList& friends = *ui.GetUIFriendList();
    friends.SetVisible(true);
    gallery.Frames(2);
    gallery.Click("Btn_2");
    gallery.Click("String_5", TestClient::MouseButton::Right);
    gallery.Show("friend_list", friends);

    std::vector<MailEntry> letters;
    // The ages run from 60 minutes to 4860, or 81 hours. Even letters have attachments and every
    // third is opened, so letter 6 is both.
    for (int i = 1; i <= 9; ++i)
        letters.push_back({.sender = "Sora",
                           .title = "About the herbs of the valley",
                           .id = i,
                           .minutes = i * i * 60,
                           .hasAttachments = i % 2 == 0,
                           .opened = i % 3 == 0});
    g_Mailbox.events = {
        {.id = 1, .title = "Potions for the feast", .itemId = kPotion, .date = "2026/12/26", .time = "9:05"}};
    CUIPost& box = *ui.GetUIPost();
    box.ShowLetters(letters);
    // Looked up among the children of the box, so that an Image_2 in another window cannot be
    // clicked instead.
    gallery.Click(*box.GetChildByID("Image_2"));
    gallery.Show("mail_box", box);
    box.ShowTab(CUIPost::Tab::Events);
    gallery.Show("mail_events", box);

    CUIPostSub& letter = *ui.GetUIPostSub();
    letter.OpenRead(1, false);
    letter.ShowLetter({.title = "About the herbs",
                       .text = "The valley has missed you. Drink this on the way, and do not forget the ore.",
                       .sender = "Sora",
                       .money = 1500,
                       .items = {{1, ItemAt(0, kPotion, 5)}, {2, ItemAt(0, kSword)}}});
    gallery.Show("letter_read", letter);
    // The same window now serves for writing; Show has hidden it after the letter was read.
    letter.OpenWrite();
    letter.SetRecipient("Sora");
    gallery.Show("letter_write", letter);
    auto notice = OpenSubWindow<CUIPostCheck>("ui\\ui_postcheck.uif", UIAnchor::None, [] {});
    gallery.ShowOpen("letter_check", *notice);
}
}  // namespace
