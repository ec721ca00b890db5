/*
 * Drives a running client through the character sheet with clicks and keys, then through a mutual
 * look at another player's character, first as the invited side and then as the inviting one. The
 * helpers share one client and the game's global state, and each leaves the windows as the next
 * one needs them, so their order in the test matters. Results are read from the player's own data,
 * the texts on screen and the message box.
 */
#include "tests/support/PlayingClient.h"
#include "tests/support/TestItems.h"
#include "ui/J8UIString.h"
#include "ui/UIMsgBox.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/character/UIChr_View.h"
#include "windows/character/UIInitiate.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

namespace
{
using platform::Key;
using testing::HasSubstr;

constexpr int kSora = 101;

// Gives "hidden" when no such element is found, so callers can compare or poll without a null
// check. The cast is unchecked, so the id must belong to a CJ8UIString.
std::string TextOf(std::string_view id)
{
    const CJ8UIBase* text = TestClient::Find(id);
    return text ? static_cast<const CJ8UIString*>(text)->GetString() : "hidden";
}

void AnswerYes(PlayingClient& client)
{
    // Where Button_OK is missing, the click falls back to Button_Center. That result is
    // dereferenced unchecked, so a message box must be open by now.
    const CJ8UIBase* ok = TestClient::Find("Button_OK", g_pMsgBox);
    client.Click(ok ? *ok : *TestClient::Find("Button_Center", g_pMsgBox));  // a notice has just one
    client.Frames(2);
}

void RaiseAStat(PlayingClient& client)
{
    const int before = g_pMyPlayer->m_info.attributes[0];
    client.Click("ButtonGroup_1_0");
    client.Type("3");
    client.Press(Key::Enter);
    AnswerYes(client);
    EXPECT_EQ(g_pMyPlayer->m_info.attributes[0], before + 3);
    EXPECT_EQ(TextOf("StringGroup_1_9"), "2");
}

// One click picks the weapon up, and the next puts it down.
void DressAndUndress(PlayingClient& client)
{
    const CPlayerOutfit& figure = g_pUIHandler->GetUICharacterInfo()->GetChrView()->GetCharacter()->m_outfit;
    // Copied by value, because the slot is empty after the right click and the same item has to be
    // recognised in the bag.
    const int32_t weapon = g_pMyPlayer->GetInvenItem(item_slot::kWeapon)->itemId;
    client.Click(*OwnIconAt(item_slot::kWeapon), platform::MouseButton::Right);
    client.Frames(2);
    EXPECT_FALSE(g_pMyPlayer->GetInvenItem(item_slot::kWeapon));

    client.Press(Key::I);
    const auto isWeapon = [weapon](int slot) {
        const ItemInstance* item = g_pMyPlayer->GetInvenItem(slot);
        return item && item->itemId == weapon;
    };
    // The weapon is looked up by item id, so it may land in any bag slot. The assertion below
    // guards the dereference of slot.
    const auto slot = std::ranges::find_if(item_slot::kBag, isWeapon);
    ASSERT_NE(slot, item_slot::kBag.end());
    client.Click(*OwnIconAt(*slot));
    client.Shot("character-target");
    client.Click("Area_3");
    client.Frames(2);
    EXPECT_TRUE(isWeapon(item_slot::kWeapon));
    EXPECT_EQ(figure.FindEquipRecord(item_slot::kWeapon)->itemId, weapon);
    client.Press(Key::I);
}

void TurnAndZoom(PlayingClient& client)
{
    const Rect& area = TestClient::Find("Area_ChrView")->GetRegion();
    const Point middle{(area.left + area.right) / 2, (area.top + area.bottom) / 2};
    client.Drag(middle, middle + Point{60, 0});
    client.Wheel(1);
    client.Shot("character-close");
    client.Wheel(-1);
}

void BeInvited(PlayingClient& client)
{
    // The last two bytes, 65 00, are 101 in little-endian order, which is kSora.
    client.Receive("A5 01 0A00 6500");
    ASSERT_THAT(client.MessageBoxText(), HasSubstr("Sora"));
    client.RunFor(1.1);
    AnswerYes(client);
    client.Click("BTN_CharInfo");
    client.RunFor(0.5);
    EXPECT_EQ(TextOf("String_1"), "Sora");
    client.Shot("other-player");
    client.Click("BTN_InvenInfo");
    client.RunFor(0.2);
    client.Shot("other-bag");
    client.Click("BTN_MugongInfo");
    client.RunFor(0.2);
    client.Shot("other-techniques");
    client.Click("BTN_QuestInfo");
    client.RunFor(1);

    client.Click("BTN_Confirm");
    AnswerYes(client);
    EXPECT_THAT(client.MessageBoxText(), HasSubstr("partner knows your secrets"));
    AnswerYes(client);
}

void Invite(PlayingClient& client)
{
    CUIInitiate& hub = *g_pUIHandler->GetUIInitiate();
    hub.Invite(kSora);
    // Until the text is there TextOf gives "hidden", which does not match, so the wait goes on.
    ASSERT_TRUE(client.RunUntil([] { return TextOf("String_Explain").starts_with("Your partner agrees"); }));
    client.Click("BTN_Confirm");
    AnswerYes(client);
    EXPECT_THAT(client.MessageBoxText(), HasSubstr("know your partner's secrets"));
    AnswerYes(client);
    EXPECT_FALSE(hub.IsVisible());
}
}  // namespace

TEST(Journey, CharacterSheet)
{
    PlayingClient client(TestClient::Screen::Real);
    client.Press(Key::C);
    client.RunFor(0.5);
    RaiseAStat(client);
    client.MoveMouse({10, 10});
    client.Shot("character-sheet");
    DressAndUndress(client);
    TurnAndZoom(client);
    client.Press(Key::Escape);

    BeInvited(client);
    client.RunFor(1.5);
    Invite(client);
}
