/*
 * Drives the character window as a player would and compares its texts, colours and requests with
 * the player's data. The fixture sets known values and opens the first page; tests then change the
 * player, run frames so that the window follows, and look up its children by name. Clicks lead to
 * requests to the server, which TakeRequests hands over as hex and removes, and Receive plays the
 * server's answer.
 */
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIString.h"
#include "ui/UIMsgBox.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/character/UIChr_View.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/UIHandler.h"
#include "world/OwnPet.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using namespace sample_item;
using namespace testing;

namespace
{
constexpr int kBagSlot = 20;

struct CharacterWindow : Test
{
    CharacterWindow()
    {
        // The attributes already contain the bonuses, and the window shows them apart. The first
        // is 24 with a bonus of 4, shown as "20" and "+4"; the third is 15 with -2, shown as "17"
        // without a bonus text.
        g_pMyPlayer->m_info.attributes = {24, 19, 15, 11, 10, 10};
        g_pMyPlayer->m_attributeBonuses = {4, 0, -2, 0, 0, 0};
        g_pMyPlayer->m_info.statPoints = {12, 0};
        window.SetPage(CharacterPage::Character);
        window.SetVisible(true);
        world.Frames();
    }

    std::string Text(int group, int index) const
    {
        const CJ8UIBase* text = TestClient::Find(fmt::format("StringGroup_{}_{}", group, index), &window);
        // A text that cannot be found yields "hidden", so tests can compare it like any other. The
        // cast is unchecked: the name must belong to a string control.
        return text ? static_cast<const CJ8UIString*>(text)->GetString() : "hidden";
    }

    void Click(std::string_view id, platform::MouseButton button = platform::MouseButton::Left)
    {
        world.Click(*TestClient::Find(id, &window), button);
    }

    void AddToBag(int32_t itemId) { g_pMyPlayer->AddInvenItem(ItemAt(kBagSlot, itemId)); }
    void PickUp(int slot) { g_pUIHandler->PickUpItem(OwnIconAt(slot)); }

    // Has to stand before window: members are initialised in the order of their declaration, and
    // the next one already uses g_pUIHandler.
    TestWorld world;
    CUICharacterInfo& window = *g_pUIHandler->GetUICharacterInfo();
};
}  // namespace

TEST_F(CharacterWindow, ShowsTheValuesAndFollowsThem)
{
    EXPECT_EQ(Text(0, 6), "100/100");
    EXPECT_EQ(Text(1, 10), "20");
    EXPECT_EQ(Text(1, 17), "+4");
    EXPECT_EQ(Text(1, 12), "17");
    EXPECT_EQ(Text(1, 19), "hidden");  // a loss is no bonus
    EXPECT_EQ(Text(4, 12), "3.80 %");

    g_pMyPlayer->SetHP(40);
    g_pMyPlayer->m_status.attackMin = 10;
    g_pMyPlayer->m_status.attackMax = 21;
    world.Frames();
    EXPECT_EQ(Text(0, 6), "40/100");
    // The mean of 10 and 21 is 15.5, shown without its fraction.
    EXPECT_EQ(Text(2, 8), "15");
}

TEST_F(CharacterWindow, SpendsATypedNumberOfPoints)
{
    const auto type = [this](std::string_view text) {
        Click("ButtonGroup_1_2");
        world.Type(text);
        world.Press(platform::Key::Enter);
    };
    // The pool holds 12 points, so 13 is the smallest number that is too large. A refused text
    // must not even lead to the question.
    for (const char* refused : {"", "0", "1a", "-3", "13", "99999"})
    {
        type(refused);
        EXPECT_EQ(world.MessageBoxText(), "") << refused;
    }
    Click("ButtonGroup_1_3");  // its pool is empty
    EXPECT_FALSE(g_pFocusedEdit);

    type("12");
    EXPECT_EQ(world.MessageBoxText(), "Spend these points? Vitality(12)");
    world.Press(platform::Key::Enter);
    EXPECT_THAT(world.TakeRequests(), testing::IsEmpty()) << "pressed twice";
    world.Click(*TestClient::Find("Button_OK", g_pMsgBox));
    // The last two bytes are the number of points, low byte first: 0C00 is 12.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("C4020C00"));

    Click("ButtonGroup_1_0");
    world.Type("5");
    Click("Area_5");  // a press elsewhere counts as Enter
    EXPECT_EQ(world.MessageBoxText(), "Spend these points? Strength(5)");
}

TEST_F(CharacterWindow, PutsOnSwapsAndTakesOff)
{
    AddToBag(kSword);
    PickUp(kBagSlot);
    Click("Area_0");
    EXPECT_TRUE(CUIItemWndBase::IsItemPicked()) << "it does not belong on the head";
    world.TakeRequests();
    Click("Area_3");
    // After 5903 come the item, the slot it leaves and the slot it goes to, low byte first:
    // E9030000 is 1001, 1400 is slot 20 and 0300 is slot 3.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5903E903000014000300"));
    EXPECT_FALSE(CUIItemWndBase::IsItemPicked());

    world.Receive("59 03 0A00 E9030000 1400 0300");
    EXPECT_THAT(window.GetChrView()->GetCharacter()->m_outfit.FindEquipRecord(3),
                Pointee(Field(&ItemInstance::itemId, kSword)));
    AddToBag(kSpear);
    PickUp(kBagSlot);
    Click("Area_3");
    // A swap names both items with their ways: 1003 from slot 20 to 3, and 1001 from slot 3 to 20.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("590700EB03000014000300E903000003001400"));

    world.Receive("59 07 E803");  // refused
    world.RunFor(1);
    world.Press(platform::Key::Escape);
    // Escape may have closed the window along with dropping the item, so it is shown again. The
    // right click then sends the sword from slot 3 to slot 11 (0B00).
    window.SetVisible(true);
    world.Frames();
    world.Click(*OwnIconAt(item_slot::kWeapon), platform::MouseButton::Right);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5903E903000003000B00"));
}

TEST_F(CharacterWindow, ASecondPageShowsThePet)
{
    Click("Button_4");
    EXPECT_EQ(static_cast<CJ8UIString*>(TestClient::Find("String_1", &window))->GetString(), "No pet");

    ItemInstance fox = ItemAt(item_slot::kPet, kFox);
    fox.grade = 2;
    // Two values share count: 80 in the low byte and 95 in the next, which is the one shown as
    // "95/100". The first option is the 60 in "60/70".
    fox.count = 80 | 95 << 8;
    fox.options = {60, 0, 20, 0, 0x2C, 1};
    g_pMyPlayer->AddInvenItem(fox);
    world.Frames();
    EXPECT_EQ(Text(0, 6), "60/70");
    EXPECT_EQ(Text(0, 9), "95/100");
    EXPECT_EQ(Text(0, 10), "25.00%");
    EXPECT_EQ(Text(1, 10), "7");

    // Far above its owner it is shown what it lacks.
    g_pMyPlayer->m_iLevel = 1;
    // At grade 12 with an owner of level 1 the value drops to 9. The exemption brings 30 for the
    // same pet, so the gap alone makes the difference.
    fox.grade = 12;
    g_pMyPlayer->UpdateInvenItem(fox);
    world.Frames();
    EXPECT_EQ(Text(1, 11), "9");
    g_OwnPet.levelGapExempt = true;
    world.Frames();
    EXPECT_EQ(Text(1, 11), "30");

    constexpr int32_t kSaddle = 6101;
    constexpr Color kHelped = 0xFFFF00FF;
    const auto& defence = *static_cast<CJ8UIString*>(TestClient::Find("StringGroup_2_10", &window));
    EXPECT_NE(defence.GetColor(), kHelped);
    g_pMyPlayer->AddInvenItem(ItemAt(318, kSaddle));
    world.Frames();
    EXPECT_EQ(defence.GetColor(), kHelped);
}

TEST_F(CharacterWindow, KeepsNothingOfAFormerWeaponOrOfTheOtherPage)
{
    const CJ8UIBase& attack = *TestClient::Find("StringGroup_2_8", &window);
    g_pMyPlayer->AddInvenItem(ItemAt(item_slot::kWeapon, kSword));
    world.Frames();
    // With a weapon the text is a zero, without one it is empty. The controls are kept by
    // reference, so the same ones are checked before and after each change.
    EXPECT_EQ(Text(4, 11), "0.00 %");
    EXPECT_EQ(attack.GetTooltipText(), "0 ~ 0");

    g_pMyPlayer->DeleteInvenItem(item_slot::kWeapon);
    world.Frames();
    EXPECT_EQ(Text(4, 11), "");

    constexpr int kPromoted = 11;
    const auto& spirit = *static_cast<CJ8UIString*>(TestClient::Find("StringGroup_1_6", &window));
    const Color plain = spirit.GetColor();
    g_pMyPlayer->m_iClass = kPromoted;
    world.Frames();
    EXPECT_NE(spirit.GetColor(), plain);
    Click("Button_4");
    EXPECT_EQ(attack.GetTooltipText(), "");
    EXPECT_EQ(spirit.GetColor(), plain);
}

TEST_F(CharacterWindow, ItsFigureGetsTheNewHair)
{
    world.Receive("01 B5 0A00 00 43548900 A5548900");
    // 43548900 is 0x00895443 with the low byte first, which is 9000003.
    EXPECT_EQ(window.GetChrView()->GetCharacter()->m_iHeadId, 9000003);
}

TEST_F(CharacterWindow, AsksTheServerForLooksAndWeapons)
{
    world.TakeRequests();
    Click("Button_3");
    Click("faceview");
    Click("decobootsview");
    Click("decoheadview");  // before the answer to the last one
    Click("Button_2");
    Click("Button_1");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("59110300", "59110110", "59110111", "590504", "A901"));

    const auto& boots = *window.GetChildByID<CJ8UIButton>("decobootsview");
    // The button shows the wish at once and falls back when no answer has come after six seconds.
    EXPECT_TRUE(boots.IsChecked());
    world.RunFor(6);
    EXPECT_FALSE(boots.IsChecked()) << "the server has not agreed";
}
