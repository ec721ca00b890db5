// Items that change an item, a look or a name, or take the player somewhere. That nothing is lost in the
// windows is the business of tests/windows/placing.

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/EntryWait.h"
#include "procedures/GameProcMain.h"
#include "tests/support/Hex.h"
#include "tests/support/Messages.h"
#include "tests/support/ShownTexts.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestLayout.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIManager.h"
#include "ui/UIEventScope.h"
#include "windows/crafting/UIItemChange.h"
#include "windows/crafting/UIItemChange2.h"
#include "windows/crafting/UIItemChangeDress.h"
#include "windows/crafting/UIItemChangeName.h"
#include "windows/crafting/UIItemPetRename.h"
#include "windows/crafting/UIItem_Teleport.h"
#include "windows/items/ItemUse.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/maps/UIMap.h"
#include "windows/shell/UIHandler.h"
#include "world/House.h"
#include "world/WordFilter.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/Pet.h"
#include "world/overhead/UISelectEntity.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace sample_item;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
constexpr int32_t kBead = 10001;
constexpr int32_t kDye = 11045;

class Changes : public testing::Test
{
protected:
    void Have(const ItemInstance& item)
    {
        g_pMyPlayer->UpdateInvenItem(item);
        world.TakeRequests();
    }

    static void Press(CJ8UIBase& window, std::string_view control, UIMessage message = UIMessage::Click)
    {
        CJ8UIBase* child = window.GetChildByID(control);
        ASSERT_TRUE(child) << control;
        const UIEventScope event(*child);
        window.ReceiveMessage(child, message);
    }

    static void Drop(CUIItemWndBase& window, int slot, CJ8UIBase* area)
    {
        g_pUIHandler->PickUpItem(OwnIconAt(slot));
        window.ReceiveMessage(area, UIMessage::IconLeftPress);
    }

    static void Type(CJ8UIBase& window, std::string_view edit, std::string_view text)
    {
        window.GetChildByID<CJ8UIEdit>(edit)->SetString(text);
    }

    void Answer(BoxAnswer answer)
    {
        if (const AnswerCallback heard = said.TakeAnswer())
            heard(answer);
    }

    static std::string Text(int32_t messageId) { return GetMessageText(messageId); }

    TestWorld world;
    Messages said;
};
}  // namespace

TEST_F(Changes, ItemsCanBeDroppedWhereALayoutHasAPlainControl)
{
    Have(ItemAt(11, kSword));
    auto& window = g_pJ8UIManager->CreateChild<CUIItemChange2>();
    const TestLayout area{.id = "Area_item", .region = {100, 100, 140, 140}};
    TestLayout layout = TestLayout::Window({0, 0, 200, 200}, {area});
    layout.dragRect = layout.region;
    ASSERT_TRUE(layout.LoadInto(window));
    window.SetVisible(true);
    g_pUIHandler->PickUpItem(OwnIconAt(11));
    world.Click({50, 50});
    EXPECT_TRUE(CUIItemWndBase::IsItemPicked());
    world.Click(area.region.Center());
    EXPECT_THAT(said.Take(), ElementsAre(Text(30077)));
}

TEST_F(Changes, TheWindowOfAnItemOpensWithItsUseAndNotWhenStacksAreJoined)
{
    constexpr int32_t kExchangeSlip = 11041;
    Have(ItemAt(11, kExchangeSlip, 2));
    Have(ItemAt(12, kExchangeSlip, 3));
    world.Receive("59 06 0A00 212B0000 0B00 0000 0C00 0500");
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUIItemChange>());
    g_pJ8UIManager->SetScreen({800, 600}, true);
    const CUIChrInventory_New& bag = *g_pUIHandler->GetInventory();
    g_pUIHandler->SetInfo(InfoButton::Inventory, true);
    world.Receive("59 04 0A00 212B0000 0C00 0400");
    const CUIItemChange& window = *g_pUIHandler->GetUIItemChange();
    EXPECT_TRUE(window.IsVisible() && bag.IsVisible());
    EXPECT_TRUE(window.GetRegion().Intersection(bag.GetRegion()).IsEmpty());

    // Where another window takes the items, it does not open, however late the answer is.
    g_pUIHandler->HideExisting<CUIItemChange>();
    g_pUIHandler->ShowItemShop(true);
    world.TakeRequests();
    UseOwnItem(*OwnIconAt(12));
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    world.Receive("59 04 0A00 212B0000 0C00 0300");
    EXPECT_FALSE(window.IsVisible());
}

TEST_F(Changes, AnExchangedItemIsNamedByWhereItLiesNow)
{
    CUIItemChange& window = *g_pUIHandler->GetUIItemChange();
    Have(ItemAt(11, kSword));
    Have(ItemAt(12, kSword, 1, ItemState::Locked));
    Have(ItemAt(13, kJerkin, 1, ItemState::Locked));
    window.SetVisible(true);
    Press(window, "Btn_0");
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    CUIItemWndBase::PickUpItem(OwnIconAt(11), PickMode::Bag);
    window.ReceiveMessage(window.GetChildByID("Area_item"), UIMessage::IconLeftPress);
    EXPECT_FALSE(OwnIconAt(11)->IsDisabled());
    g_pMyPlayer->MoveInvenItem(11, 30);
    Press(window, "Btn_0");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("60011E00"));

    world.Receive("60 02 0A00 EA030000 00 00 0100 1E00" + std::string(68, '0'));
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(30)->itemId, kSabre);
    EXPECT_FALSE(window.IsVisible());
}

TEST_F(Changes, TheChangeItemDecidesWhatItTakes)
{
    ItemInstance appraised = ItemAt(12, kRing);
    appraised.options[25] = 2;
    const struct
    {
        int32_t changeItem;
        uint8_t subKind;
        ItemInstance target;
        const char* request;  // null: refused
    } cases[] = {
        {11044, 4, ItemAt(12, kBead), "61010C00"},
        {11044, 5, ItemAt(12, kBead), nullptr},
        {11043, 0, ItemAt(12, kJerkin), "61010C00"},  // of a kind that need not be locked
        {11043, 0, ItemAt(12, kSword), nullptr},
        {11043, 0, ItemAt(12, kSword, 1, ItemState::Locked), "61010C00"},
        {11043, 1, ItemAt(12, kSword), "61010C00"},
        {11043, 1, ItemAt(12, kPotion), nullptr},
        {11043, 3, ItemAt(12, kSword), nullptr},  // only for holiday gear
        {11043, 0, appraised, "61010C00"},
        {11042, 0, appraised, "54280C000B00"},
        {11042, 0, ItemAt(12, kRing), nullptr},
        {11042, 1, ItemAt(12, 11101), "5428FFFF0B00"},
    };
    CUIItemChange2& window = *g_pUIHandler->GetUIItemChange2();
    for (const auto& test : cases)
    {
        SCOPED_TRACE(testing::Message()
                     << test.changeItem << '/' << int{test.subKind} << " on " << test.target.itemId);
        ItemTableRow row = *ItemTable::Find(test.changeItem);
        row.subKind = test.subKind;
        Have(test.target);
        Have(ItemAt(11, test.changeItem));
        window.Open(row);
        window.SetCharm(ItemAt(11, test.changeItem));
        said.Take();
        Drop(window, 12, window.GetChildByID("Area_item"));
        EXPECT_EQ(OwnIconAt(12)->IsDisabled(), test.request != nullptr);
        Press(window, "Btn_0");
        Answer(BoxAnswer::Ok);
        if (test.request)
            EXPECT_THAT(world.TakeRequests(), ElementsAre(test.request));
        else
            EXPECT_THAT(said.Take(), ElementsAre(Text(30077)));
        window.SetVisible(false);
        for (const int slot : {11, 12})
            g_pMyPlayer->DeleteInvenItem(slot);
    }
}

TEST_F(Changes, AnotherChangeItemChoosesAnew)
{
    CUIItemChange2& window = *g_pUIHandler->GetUIItemChange2();
    Have(ItemAt(12, kBead));
    window.Open(*ItemTable::Find(11044));
    Drop(window, 12, window.GetChildByID("Area_item"));
    EXPECT_TRUE(OwnIconAt(12)->IsDisabled());
    window.Open(*ItemTable::Find(11043));
    EXPECT_FALSE(OwnIconAt(12)->IsDisabled());
    Press(window, "Btn_0");
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}

TEST_F(Changes, ACharmThatCouldNotBeAskedForIsNotCalledUsed)
{
    CUIItemChange2& window = *g_pUIHandler->GetUIItemChange2();
    ItemInstance ring = ItemAt(12, kRing);
    ring.options[25] = 2;
    Have(ring);
    Have(ItemAt(11, 11042));
    window.Open(*ItemTable::Find(11042));
    window.SetCharm(ItemAt(11, 11042));
    Drop(window, 12, window.GetChildByID("Area_item"));
    Press(window, "Btn_0");
    const AnswerCallback agree = said.TakeAnswer();
    said.Take();
    g_EntryWait.awaitsAnswer = true;  // on the way to another zone
    agree(BoxAnswer::Ok);
    EXPECT_THAT(said.Take(), IsEmpty());
}

TEST_F(Changes, ALookIsTakenFromAPieceOfTheSameSort)
{
    CUIItemChangeDress& window = *g_pUIHandler->GetUIItemChangeDress();
    ItemInstance borrowed = ItemAt(14, kSword);
    borrowed.appearanceId = kSabre;
    for (const ItemInstance& item :
         {ItemAt(11, kSword), ItemAt(12, kSword), ItemAt(13, kSabre), borrowed, ItemAt(15, kRing),
          ItemAt(16, kPotion), ItemAt(17, kDye, 2), ItemAt(18, kSword, 1, ItemState::Locked)})
        Have(item);
    world.Receive("57 41");
    world.TakeRequests();
    CJ8UIBase& places = *window.GetChildByID("base_itemRegister");
    const auto drop = [&](int slot, std::string_view area) {
        said.Take();
        Drop(window, slot, places.GetChildByID(area));
        return said.Take();
    };

    EXPECT_THAT(drop(15, "Area_0"), ElementsAre(Text(53036)));
    EXPECT_THAT(drop(16, "Area_0"), ElementsAre(Text(53036)));
    EXPECT_THAT(drop(14, "Area_1"), ElementsAre(Text(53048)));
    EXPECT_THAT(drop(16, "Area_2"), ElementsAre(Text(4101)));
    EXPECT_THAT(drop(11, "Area_0"), IsEmpty());
    EXPECT_THAT(drop(13, "Area_1"), ElementsAre(Text(4101)));
    EXPECT_THAT(drop(18, "Area_1"), ElementsAre(Text(52000)));
    EXPECT_THAT(drop(12, "Area_1"), IsEmpty());
    EXPECT_THAT(drop(17, "Area_2"), IsEmpty());

    Press(window, "Button_1");
    EXPECT_THAT(
        said.Take(),
        ElementsAre("Give [Iron Sword] the look of [Iron Sword]? The second one and the dye are used up."));
    Answer(BoxAnswer::Ok);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("54220B000C001100"));

    // The server may have used them up already.
    window.SetVisible(false);
    EXPECT_TRUE(window.IsVisible() && OwnIconAt(11)->IsDisabled());
    world.Receive("54 22 0B00");
    window.SetVisible(false);
    EXPECT_FALSE(window.IsVisible() || OwnIconAt(11)->IsDisabled());

    world.Receive("57 43");
    Drop(window, 14, window.GetChildByID("base_result")->GetChildByID("Area_0"));
    Press(window, "Button_1");
    Answer(BoxAnswer::Ok);
    CGameProc::s_pProcMain->ChangeZoneTo(3);
    world.Receive("24 00007D43 00008C43");
    EXPECT_FALSE(window.IsVisible()) << "the tailor is in another zone";
    world.TakeRequests();

    world.Receive("57 43");
    world.TakeRequests();
    Drop(window, 14, window.GetChildByID("base_result")->GetChildByID("Area_0"));
    Press(window, "Button_1");
    Answer(BoxAnswer::Ok);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("54240E00"));
}

TEST_F(Changes, ANameIsTypedTwiceAndAskedAbout)
{
    CUIItemChangeName& window = *g_pUIHandler->GetUIItemChangeName();
    g_pMyPlayer->SetName("Mira");
    g_pWordFilter->Insert("wolf");
    window.Open(CUIItemChangeName::Mode::Character, 11061);
    said.Take();
    for (const auto& [first, second] : {std::pair{"Nuri", "nuri"}, {"Werwolf", "Werwolf"}})
    {
        Type(window, "EDIT_CHANGE", first);
        Type(window, "EDIT_CONFIRM", second);
        Press(window, "BTN_CONFIRM");
        EXPECT_THAT(said.Take(), ElementsAre(Text(30074)));
    }
    Type(window, "EDIT_CHANGE", "Nuri");
    Type(window, "EDIT_CONFIRM", "Nuri");
    Press(window, "BTN_CONFIRM");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A703044E757269352B0000"));
    Type(window, "EDIT_CHANGE", "Nu");
    world.Receive("A7 03 0A00");
    EXPECT_EQ(TextOf(window, "STRING_CONTENT0"), "") << "that name has not been checked";
    Type(window, "EDIT_CHANGE", "Nuri");
    world.Receive("A7 03 0A00");
    EXPECT_EQ(TextOf(window, "STRING_CONTENT0"), "From now on Mira is called Nuri.");

    Press(window, "BTN_CANCEL");
    EXPECT_EQ(TextOf(window, "EDIT_CHANGE"), "Nuri");
    world.Receive("A7 03 0A00");
    Press(window, "BTN_CONFIRM");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("A701044E757269352B0000"));
    world.Receive("A7 01 0A00 09000000 04'Sora' 03'Suri'");
    EXPECT_TRUE(window.IsVisible()) << "somebody else's";
    world.Receive(fmt::format("A7 01 0A00 {:02X}000000 04'Mira' 04'Nuri'", g_pMyPlayer->GetTID()));
    EXPECT_FALSE(window.IsVisible());
}

TEST_F(Changes, ANewNameReachesAllThatBearsTheOldOne)
{
    CMyPlayer& me = *g_pMyPlayer;
    const CPet& pet = world.AddPet(TestWorld::kMyPetSid, 6003, TestWorld::Near(1, 0));
    world.Receive("AC 03 0A00 14000100 05000000 01000000 00000000 00006443 00000000 00009243 01 00 04'Mira'");
    CUIMap& map = *g_pUIHandler->GetUIMap();
    g_OwnHouse = {.id = 5, .zoneId = TestWorld::kZoneId, .position = me.GetPosition()};
    const auto countNamed = [&] {
        return std::ranges::count(map.GetChildren(), "Nuri", &CJ8UIBase::GetTooltipText);
    };

    world.Receive(fmt::format("A7 01 0A00 {:02X}000000 04'Mira' 04'Nuri'", me.GetTID()));
    world.Frames();
    EXPECT_TRUE(std::ranges::any_of(pet.GetPlate()->GetChildren(), [](const CJ8UIBase* part) {
        const auto* text = dynamic_cast<const CJ8UIString*>(part);
        return text && text->GetString() == "[Nuri]";
    }));
    EXPECT_EQ(dynamic_cast<CHouseEntity*>(g_pLifeEntityMgr->Find(0x10014))->m_strOwnerName, "Nuri");
    EXPECT_EQ(countNamed(), 1);
    g_OwnHouse.zoneId = 3;
    world.Frames();
    EXPECT_EQ(countNamed(), 0);
}

constexpr int32_t kNameTag = 11063;

TEST_F(Changes, APetsOldNameMayFillAllItsBytes)
{
    CUIItemPetRename& window = *g_pUIHandler->GetUIItemPetRename();
    ItemInstance fox = ItemAt(10, kFox);
    Have(fox);
    Have(ItemAt(11, kNameTag));
    window.SetPet(fox, ItemAt(11, kNameTag));
    window.SetVisible(true);
    EXPECT_EQ(TextOf(window, "current"), "Red Fox");

    std::fill(fox.options.begin() + 16, fox.options.end(), 'x');
    window.SetPet(fox, ItemAt(11, kNameTag));
    window.SetVisible(true);
    EXPECT_EQ(TextOf(window, "current"), std::string(14, 'x'));

    Type(window, "EDIT_CHANGE", "Ember");
    Type(window, "EDIT_CONFIRM", "Ember");
    Press(window, "BTN_CONFIRM");
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    Press(window, "BTN_CONFIRM");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("CE01372B00000B0005456D626572"));
    world.Receive("CE 01 F303");
    EXPECT_TRUE(window.IsVisible());
    world.Receive("CE 01 0A00");
    EXPECT_FALSE(window.IsVisible());

    // Meanwhile the player has taken another along.
    window.SetPet(fox, ItemAt(11, kNameTag));
    window.SetVisible(true);
    Have(ItemAt(12, kFox));
    g_pMyPlayer->SwapInvenItems(ItemSwap::Of(ItemSwap::Kind::Equip, ItemAt(12, kFox), fox));
    Type(window, "EDIT_CHANGE", "Ember");
    Type(window, "EDIT_CONFIRM", "Ember");
    Press(window, "BTN_CONFIRM");
    Press(window, "BTN_CONFIRM");
    EXPECT_THAT(world.TakeRequests("CE"), IsEmpty());
}

TEST_F(Changes, ATravelBookTakesThePlayerToWhereItHasBeen)
{
    CUIItem_Teleport& window = *g_pUIHandler->GetUIItem_Teleport();
    ItemInstance book = ItemAt(11, 11072);
    std::ranges::copy(Hex("02 FA00 E600  00 0000 0000  03 7000 8000"), book.options.begin());
    Have(book);
    const auto open = [&] {
        window.SetVisible(true);
        window.SetItem(*ItemTable::Find(11072), 11);
        world.Frames(2);
        said.Take();
        world.TakeRequests();
    };
    const auto press = [&](int place, MouseFlags flags = mouse::kLeftPress) {
        const Point point = window.GetChildByID("Area_" + std::to_string(place))->GetRegion().Center();
        window.MouseProc(flags, point, point);
    };
    open();
    EXPECT_EQ(TextOf(window, "String_Position_2"), "[ 112, 128 ]");
    Press(window, "Button_1");
    press(1);
    Press(window, "Button_1");
    EXPECT_THAT(said.Take(), ElementsAre(Text(53014), Text(53012)));

    Press(window, "Button_2");
    Answer(BoxAnswer::Ok);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5924010B00"));
    std::ranges::copy(Hex("02 0100 0200"), book.options.begin() + 5);
    Have(book);
    world.Frames();
    EXPECT_EQ(TextOf(window, "String_Position_1"), "[ 1, 2 ]");

    // Two presses on different places are no double click.
    press(2);
    press(0);
    press(0, mouse::kLeftDoubleClick);
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    press(0);
    press(0, mouse::kLeftDoubleClick);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5925000B00"));
    EXPECT_FALSE(window.IsVisible() || OwnIconAt(11)->IsDisabled());
    EXPECT_TRUE(g_pMyPlayer->IsMovementHeld());
    world.RunFor(11);
    EXPECT_FALSE(g_pMyPlayer->IsMovementHeld()) << "nobody answers";
}
