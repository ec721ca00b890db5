// The windows that make new things of others, or take things away. That they lose no item is the business of
// tests/windows/placing.

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "input/LocalInput.h"
#include "tests/support/Hex.h"
#include "tests/support/Messages.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "tests/windows/crafting/WorkshopTest.h"
#include "ui/J8UIProgress.h"
#include "ui/J8UIString.h"
#include "windows/crafting/UIItemCube.h"
#include "windows/crafting/UIItemDelete.h"
#include "windows/crafting/UIItemExchange.h"
#include "windows/crafting/UIItemHandover.h"
#include "windows/crafting/UIItemMaking.h"
#include "windows/crafting/UIItemMix.h"
#include "windows/crafting/UIItemMix_List.h"
#include "windows/crafting/UIItemRags.h"
#include "windows/items/ItemUse.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using namespace sample_item;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
constexpr int32_t kHerb = 4002;
constexpr int32_t kOre = 4003;
constexpr int32_t kAmberBead = 10001;
constexpr int32_t kBeadSalt = 11081;
constexpr int32_t kRedSpice = 11082;
constexpr int32_t kWhiteAsh = 11083;
constexpr int32_t kGoldLeaf = 11084;
constexpr int32_t kStew = 11091;
constexpr int32_t kFeastCap = 11101;
constexpr int32_t kSilkCap = 11102;

class Making : public WorkshopTest
{
protected:
    Making() { g_pMyPlayer->m_llMoney = 1'000'000; }

    void Open(const char* reply)
    {
        world.Receive(reply);
        world.TakeRequests();
        said.Take();
    }

    // Points at a cell of an area that has many.
    static void PointAt(const CJ8UIBase& window, std::string_view area, Point offset)
    {
        const Point point = window.GetChildByID(area)->GetPos() + offset;
        g_pLocalInput->SetMousePos(point.x, point.y);
    }

    // Past the end of any effect.
    void Wait(double seconds = 5)
    {
        for (; seconds > 0; seconds -= 0.13)
        {
            world.GetClock().Advance(0.13);
            world.Frames();
        }
    }

    std::string TextIn(const CJ8UIBase& window, std::string_view id)
    {
        world.Frames();
        return window.GetChildByID<CJ8UIString>(id)->GetString();
    }

    void AnswerYes()
    {
        if (const AnswerCallback answer = said.TakeAnswer())
            answer(BoxAnswer::Ok);
    }

    static std::string Text(int32_t messageId) { return GetMessageText(messageId); }

    Messages said;
};
}  // namespace

// ---- Recipes

TEST_F(Making, ARequestNamesTheMainItemItsMaterialsAndTheFreePlace)
{
    const struct
    {
        const char* open;
        std::vector<ItemInstance> items;
        std::initializer_list<int> sent;
        const char* cost;
        const char* request;
    } cases[] = {
        {"57 0F 01",
         {ItemAt(0, kRuby, 2), ItemAt(0, kOre, 9), ItemAt(0, kHerb, 2), ItemAt(0, kRedSpice, 3)},
         {11, 12, 13, 14},
         "300 coins",
         "540403"
         "0B00"
         "0C0002"
         "0D0002"
         "0E00"
         "0F00"},
        {"57 32 01",
         {ItemAt(0, 12), ItemAt(0, kOre), ItemAt(0, kHerb)},
         {11, 12, 13},
         "200 coins",
         "540903"
         "0B000C000D000000"
         "0E00"},
        {"57 45 01",
         {ItemAt(0, kAmberBead), ItemAt(0, kOre, 9), ItemAt(0, kHerb, 9), ItemAt(0, kGoldLeaf)},
         {11, 12, 13, 14},
         "900 coins",
         "542503"
         "0B00"
         "0C0003"
         "0D0003"
         "00000E00"
         "0F00"},
        {"57 46 01",
         {ItemAt(0, 10004), ItemAt(0, kOre, 9), ItemAt(0, kHerb, 9), ItemAt(0, kBeadSalt)},
         {11, 12, 13, 14},
         "700 coins",
         "542603"
         "0B000C000D000E000000"
         "0F00"},
    };
    CUIItemMaking& window = *g_pUIHandler->GetUIItemMaking();
    for (const auto& test : cases)
    {
        SCOPED_TRACE(test.request);
        for (int slot = kFirst; slot < 20; ++slot)
            g_pMyPlayer->DeleteInvenItem(slot);
        Have(test.items);
        Open(test.open);
        Send(window, test.sent);
        EXPECT_EQ(TextIn(window, "Text_Money"), test.cost);
        Press(window, "Button_OK");
        Wait();
        EXPECT_THAT(world.TakeRequests(), ElementsAre(test.request));
        Press(window, "Button_OK");
        Press(window, "Button_Cancel");
        EXPECT_TRUE(window.IsVisible());
        // A refusal changes nothing. The reply's second byte is the request's.
        world.Receive("54" + std::string(test.request).substr(2, 2) + "0710");
        EXPECT_EQ(TextIn(window, "Text_Money"), test.cost);
        window.SetVisible(false);
    }
}

TEST_F(Making, ThePlayerIsToldTheRecipeAndWhatIsWrong)
{
    CUIItemMaking& window = *g_pUIHandler->GetUIItemMaking();
    Have({ItemAt(0, kRuby), ItemAt(0, kOre, 9), ItemAt(0, kHerb, 1), ItemAt(0, kPotion),
          ItemAt(0, kAmberBead), ItemAt(0, kJade), ItemAt(0, kPelt), ItemAt(0, kWhiteAsh),
          ItemAt(0, kRedSpice)});
    Open("57 0F 01");
    const auto put = [&](std::initializer_list<int> slots) {
        Send(window, slots);
        return said.Take();
    };
    EXPECT_THAT(put({12}), ElementsAre(Text(4103)));
    EXPECT_THAT(put({15}), ElementsAre(Text(4103)));
    EXPECT_THAT(put({11}), ElementsAre("Given: Ruby Chip1, Copper Ore2, River Herb2, Received: Prism Chip"));
    EXPECT_THAT(put({13}), ElementsAre(Text(4100)));
    EXPECT_THAT(put({14}), ElementsAre(Text(4103)));
    EXPECT_THAT(put({12}), IsEmpty());
    window.SetVisible(false);

    // The second recipe wants white ash, and not spice.
    Open("57 0F 01");
    const auto make = [&] {
        Press(window, "Button_OK");
        return said.Take();
    };
    EXPECT_THAT(put({16}),
                ElementsAre("Given: Jade Chip1, Copper Ore2, Wolf Pelt1, White Ash1, Received: Azure Chip"));
    EXPECT_THAT(make(), ElementsAre(Text(10010)));
    put({12, 17, 19});
    EXPECT_THAT(make(), ElementsAre(Text(4103)));
    window.SetVisible(false);
    Open("57 0F 01");
    put({16, 12, 17, 18});
    EXPECT_EQ(TextIn(window, "Text_Money"), "500 coins");
    g_pMyPlayer->m_llMoney = 499;
    EXPECT_THAT(make(), ElementsAre(Text(10030)));
    const_cast<ItemMakingRow*>(g_pTableMgr->itemMakings.Find(kJade))->classRule = 30;
    g_pMyPlayer->m_llMoney = 500;
    EXPECT_THAT(make(), ElementsAre(Text(4102)));
    g_pMyPlayer->m_iJob = 30;
    EXPECT_THAT(make(), IsEmpty());
    window.SetVisible(false);

    Open("57 45 01");
    EXPECT_THAT(put({11}), ElementsAre(Text(9012)));
}

TEST_F(Making, WhatIsMadeIsShownUntilTheNextWorkIsLaidIn)
{
    CUIItemMaking& window = *g_pUIHandler->GetUIItemMaking();
    const std::string noOptions(60, '0');
    Have({ItemAt(0, kRuby, 5), ItemAt(0, kOre, 9), ItemAt(0, kHerb, 9)});
    const auto make = [&] {
        Send(window, {11, 12, 13});
        Press(window, "Button_OK");
        Wait();
        return world.TakeRequests().size();
    };
    Open("57 0F 01");
    EXPECT_EQ(make(), 1u);
    EXPECT_EQ(OwnIconAt(12)->item.count, 7);
    world.Receive("57 0A 0C000000 00 00 0100 0E00" + noOptions + "00000000");
    world.Receive("54 04 0810 01");
    EXPECT_FALSE(OwnIconAt(14)->IsVisible());
    EXPECT_EQ(OwnIconAt(12)->item.count, 9);  // which only the bag's own news change
    EXPECT_EQ(make(), 1u);
    EXPECT_TRUE(OwnIconAt(14)->IsVisible());
    said.Take();
    world.Receive("54 04 0910 00");
    EXPECT_THAT(said.Take(), ElementsAre(Text(4105)));
    EXPECT_EQ(OwnIconAt(12)->item.count, 9);
    EXPECT_EQ(make(), 1u);
}

TEST_F(Making, TheFlamesBurnInFrontOfTheItems)
{
    CUIItemMaking& window = *g_pUIHandler->GetUIItemMaking();
    Have({ItemAt(0, kRuby), ItemAt(0, kOre, 2), ItemAt(0, kHerb, 2)});
    Open("57 0F 01");
    Send(window, {11, 12, 13});
    Press(window, "Button_OK");
    world.Frames();
    const std::vector<CJ8UIBase*>& children = window.GetChildren();
    const auto front = std::find_if(children.rbegin(), children.rend(), std::mem_fn(&CJ8UIBase::IsVisible));
    EXPECT_THAT((*front)->GetID(), testing::StartsWith("Image_Burn"));
}

// ---- Handing options over

TEST_F(Making, OptionsAreHandedOverAfterAQuestionAndFiveSeconds)
{
    CUIItemHandover& window = *g_pUIHandler->GetUIItemHandover();
    ItemInstance cap = ItemAt(0, kFeastCap);
    cap.options = {10, 11, 0, 12};
    Have({cap, ItemAt(0, kSilkCap), ItemAt(0, kSword)});
    Open("57 38 01");
    EXPECT_EQ(TextIn(window, "Text_Cost"), "0");
    Drop(window, 13, "Area_BeforeItem");
    EXPECT_THAT(said.Take(), ElementsAre(Text(53022)));
    CUIItemWndBase::CancelPickedItem();
    Drop(window, 12, "Area_BeforeItem");
    EXPECT_THAT(said.Take(), ElementsAre(Text(53021)));
    DropOn(window, "Area_AfterItem");
    Drop(window, 11, "Area_BeforeItem");
    EXPECT_THAT(said.Take(), ElementsAre(Text(53095)));
    EXPECT_EQ(TextIn(window, "Text_Cost"), "30,000 coins");

    const auto start = [&] {
        Press(window, "Button_Start");
        const std::vector<std::string> question = said.Take();
        AnswerYes();
        return question;
    };
    EXPECT_THAT(start(), ElementsAre("The options of [+2 Feast Cap] go to [+0 Silk Cap]. Do you agree?"));
    world.GetClock().Advance(2.5);
    world.Frames();
    EXPECT_NEAR(window.GetChildByID<J8UIProgress>("Progress_ING")->GetValue(), 50, 2);
    Press(window, "Button_Start");
    Wait(6);
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    start();
    Wait(6);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("54120B000C00"));
    // Neither pressing again nor reopening sends a second one.
    Press(window, "Button_Start");
    window.SetVisible(false);
    Open("57 38 01");
    Drop(window, 11, "Area_BeforeItem");
    EXPECT_FALSE(CUIItemWndBase::IsItemPicked());
    said.Take();
    world.Receive("54 12 0A00 01");
    EXPECT_THAT(said.Take(), ElementsAre(Text(50070)));
    EXPECT_TRUE(window.IsVisible());

    Drop(window, 11, "Area_BeforeItem");
    Drop(window, 12, "Area_AfterItem");
    said.Take();
    start();
    Wait(6);
    EXPECT_TRUE(OwnIconAt(11)->IsDisabled());
    Wait(6);
    EXPECT_FALSE(OwnIconAt(11)->IsDisabled()) << "no answer has come";
    world.Receive("54 12 0710");
    EXPECT_FALSE(window.IsVisible());
}

// ---- Mixing

TEST_F(Making, TheListShowsItsRecipesInPagesOrTheOneOfTheRecipeItem)
{
    CUIItemMix_List& list = *g_pUIHandler->GetUIItemMix_List();
    list.SetMixId(11052);
    list.SetVisible(true);
    EXPECT_EQ(TextIn(list, "String_3"), "Wolf Pelt");
    Press(list, "Button_1");
    EXPECT_EQ(TextIn(list, "String_1"), "1");
    Press(list, "Button_2");
    Press(list, "Button_2");
    EXPECT_EQ(TextIn(list, "String_1"), "2");
    EXPECT_EQ(TextIn(list, "String_3"), "Copper Ore");
    EXPECT_EQ(TextIn(list, "String_6"), "");
    Press(list, "Button_3");
    EXPECT_TRUE(list.IsVisible());
    const Point firstRow = list.GetChildByID("Area_6")->GetRegion().Center();
    list.MouseProc(mouse::kLeftPress, firstRow, firstRow);
    Press(list, "Button_3");
    EXPECT_FALSE(list.IsVisible());
    CUIItemMix& mix = *g_pUIHandler->GetUIItemMix();
    EXPECT_TRUE(mix.IsVisible());
    list.SetVisible(true);
    EXPECT_FALSE(list.IsVisible());
    mix.SetVisible(false);

    list.SetMixId(11051);
    list.SetVisible(true);
    EXPECT_EQ(TextIn(list, "String_3"), "Red Potion");
    EXPECT_EQ(TextIn(list, "String_6"), "");
    Press(list, "Button_2");
    EXPECT_EQ(TextIn(list, "String_1"), "1");

    // Another recipe item is used from the quick slots.
    list.SetMixId(11052);
    EXPECT_EQ(TextIn(list, "String_3"), "Wolf Pelt");
    list.SetVisible(false);
    Have({ItemAt(0, 11051)});
    Open("57 08 01");
    UseOwnItem(*OwnIconAt(11));
    EXPECT_THAT(said.Take(), ElementsAre(Text(720)));
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}

TEST_F(Making, AMixtureTakesWhatTheRecipeStillNeedsIfItIsUpgradedAlike)
{
    CUIItemMix& window = *g_pUIHandler->GetUIItemMix();
    ItemInstance odd = ItemAt(0, kHerb);
    odd.options[3] = 1;
    Have({ItemAt(0, kHerb), ItemAt(0, kHerb), odd, ItemAt(0, kRuby), ItemAt(0, kHerb, 4)});
    window.Open(2);  // three herbs
    said.Take();
    const auto drop = [&](int slot, std::string_view area) {
        g_pUIHandler->PickUpItem(OwnIconAt(slot));
        const Point point = window.GetChildByID(area)->GetRegion().Center();
        window.MouseProc(mouse::kLeftPress, point, point);
        CUIItemWndBase::CancelPickedItem();
        return said.Take();
    };
    EXPECT_THAT(drop(14, "Area_0"), ElementsAre(Text(4110)));
    EXPECT_THAT(drop(11, "Area_0"), IsEmpty());
    EXPECT_THAT(drop(13, "Area_1"), ElementsAre(Text(4111)));
    EXPECT_THAT(drop(12, "Area_1"), IsEmpty());
    Press(window, "BUT_OK");
    Wait();
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    EXPECT_THAT(drop(15, "Area_2"), IsEmpty());
    EXPECT_EQ(TextIn(window, "String"), "+0 Red Spice will be made");
    EXPECT_TRUE(OwnIconAt(15)->IsDisabled());

    for (int slot = 16; slot <= item_slot::kFirstTab.last; ++slot)
        g_pMyPlayer->AddInvenItem(ItemAt(slot, kRuby));
    Press(window, "BUT_OK");
    Wait();
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "the bag has no room for it";
    g_pMyPlayer->DeleteInvenItem(16);
    Press(window, "BUT_OK");
    g_pMyPlayer->AddInvenItem(ItemAt(16, kRuby));
    Wait();
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "nor has it any more";
    g_pMyPlayer->DeleteInvenItem(16);

    for (const bool refused : {true, false})
    {
        Press(window, "BUT_OK");
        Press(window, "BUT_CLOSE");
        Wait();
        EXPECT_THAT(world.TakeRequests(), ElementsAre("5407"
                                                      "02000000"
                                                      "03"
                                                      "0B000C000F00"
                                                      "1000"));
        EXPECT_FALSE(OwnIconAt(15)->IsDisabled());
        if (!refused)
            break;
        world.Receive("54 07 0410");
        drop(11, "Area_0");
        drop(12, "Area_1");
        drop(15, "Area_2");
    }
    world.Receive("54 07 1010 00 4A2B0000 02 03");
    EXPECT_EQ(TextIn(window, "String"), "+3 Red Spice will be made");
    Press(window, "BUT_OK");
    Wait();
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    Press(window, "BUT_CLOSE");
    EXPECT_FALSE(window.IsVisible());
}

// ---- The cube

TEST_F(Making, TheCubeDimsWhatItDoesNotTakeAndClosesWhenTheServerSays)
{
    CUIItemCube& window = *g_pUIHandler->GetUIItemCube();
    Have({ItemAt(0, kStew, 3), ItemAt(0, kPelt), ItemAt(0, kFeastCap),
          ItemAt(0, kStew, 1, ItemState::Started)});
    Open("54 13 0A00");
    EXPECT_TRUE(OwnIconAt(12)->IsDisabled());
    EXPECT_FALSE(OwnIconAt(11)->IsDisabled());
    Send(window, {14});
    CUIItemWndBase::PickUpItem(OwnIconAt(11), PickMode::Equipment);
    DropOn(window, "area_item");
    EXPECT_FALSE(CUIItemWndBase::IsItemPicked());
    EXPECT_THAT(said.Take(), ElementsAre(Text(4411), Text(4411)));

    // Into the second row's third cell, and then into the first free one.
    PointAt(window, "area_item", {70, 40});
    Drop(window, 11, "area_item");
    g_pUIHandler->GetInventory()->OnRightPress(*OwnIconAt(13));
    EXPECT_TRUE(OwnIconAt(13)->IsDisabled());
    Press(window, "button_accept");
    EXPECT_THAT(said.Take(), ElementsAre(Text(50098)));
    AnswerYes();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5415020D000B00"));
    EXPECT_FALSE(OwnIconAt(13)->IsDisabled());
    world.Receive("54 15 0A00 13270000");
    EXPECT_THAT(said.Take(), ElementsAre("+ River Pearl"));
    world.Receive("54 15 0A00 00000000");
    EXPECT_THAT(said.Take(), ElementsAre(Text(50097)));

    Press(window, "button_cancel");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5414"));
    EXPECT_TRUE(window.IsVisible());
    world.Receive("54 14 0A00");
    EXPECT_FALSE(window.IsVisible());
    EXPECT_FALSE(OwnIconAt(12)->IsDisabled());

    // The second tab closes meanwhile.
    g_pMyPlayer->m_bSecondTabOpen = true;
    g_pMyPlayer->AddInvenItem(ItemAt(item_slot::kSecondTab.first, kPelt));
    Open("54 13 0A00");
    g_pMyPlayer->m_bSecondTabOpen = false;
    world.Receive("54 14 0A00");
    EXPECT_FALSE(OwnIconAt(item_slot::kSecondTab.first)->IsDisabled());
}

TEST_F(Making, ItemsComeAndChangeWithoutAWindow)
{
    const std::string pelts = "A10F0000 00 00 0300 0B00" + std::string(60, '0') + "00000000";
    world.Receive("54 01 0A00" + pelts);
    ASSERT_TRUE(g_pMyPlayer->GetInvenItem(11));
    g_pMyPlayer->UpdateInvenItem(ItemAt(11, kPelt));
    world.Receive("54 03 0710");
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(11)->count, 1);
    world.Receive("54 03 0A00" + pelts + "3930000000000000");
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(11)->count, 3);
    EXPECT_EQ(g_pMyPlayer->m_llMoney, 12345);
}

// ---- Rags and disposal

TEST_F(Making, AListNamesItsItemsInTheOrderInWhichTheyCameAndFollowsThem)
{
    Have({ItemAt(0, kPelt, 3), ItemAt(0, kHerb, 5), ItemAt(0, 10041)});
    Open("57 28 00");
    CUIItemRags& window = *g_pUIHandler->GetUIItemRags();
    const auto dropInto = [&](int slot, int column) {
        PointAt(window, "Area_Slot", {column * 32 + 16, 40});
        Drop(window, slot, "Area_Slot");
    };
    dropInto(13, 0);
    EXPECT_THAT(said.Take(), ElementsAre(Text(1019)));
    CUIItemWndBase::CancelPickedItem();
    dropInto(11, 0);
    dropInto(12, 1);
    EXPECT_FALSE(OwnIconAt(11)->IsDisabled());
    dropInto(11, 2);  // is listed already
    CUIItemWndBase::CancelPickedItem();

    // The first moves to another cell, which makes it the last.
    PointAt(window, "Area_Slot", {16, 40});
    DropOn(window, "Area_Slot");
    PointAt(window, "Area_Slot", {130, 10});
    DropOn(window, "Area_Slot");
    ItemInstance fewer = ItemAt(11, kPelt, 2);
    g_pMyPlayer->UpdateInvenItem(fewer);
    Press(window, "Button_OK");
    Press(window, "Button_OK");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5728"
                                                  "02"
                                                  "0C000500"
                                                  "0B000200"));
    world.Receive("57 28 01 A20F0000");
    EXPECT_THAT(said.Take(), ElementsAre("+ River Herb"));
    EXPECT_FALSE(window.IsVisible());

    // A trade that has begun meanwhile keeps out his window, but not his answer.
    g_pUIHandler->GetUIItemExchange()->SetVisible(true);
    world.Receive("57 28 00");
    EXPECT_FALSE(window.IsVisible());
    world.Receive("57 28 01 A20F0000");
    EXPECT_THAT(said.Take(), ElementsAre("+ River Herb"));
    EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUIItemExchange>());
    g_pUIHandler->GetUIItemExchange()->SetVisible(false);

    // Without anything in it, it asks all the same. What is put on after all is no longer in it.
    Have({ItemAt(0, kJerkin)});
    Open("57 28 00");
    dropInto(11, 0);
    EXPECT_TRUE(window.Lists(11));
    g_pMyPlayer->MoveInvenItem(11, item_slot::kClothes);
    world.Frames();
    Press(window, "Button_OK");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("572800"));
}

TEST_F(Making, ThingsAreDisposedOfAfterAQuestion)
{
    Have({ItemAt(0, kSword), ItemAt(0, kPelt, 2)});
    Open("57 27");
    CUIItemDelete& window = *g_pUIHandler->GetUIItemDelete();
    Press(window, "Button_OK");
    EXPECT_THAT(said.Take(), IsEmpty());

    PointAt(window, "Area_Slot", {16, 140});
    Drop(window, 12, "Area_Slot");
    EXPECT_THAT(said.Take(), ElementsAre(Text(30067)));
    CUIItemWndBase::CancelPickedItem();
    Drop(window, 11, "Area_Slot");
    EXPECT_TRUE(window.Lists(11));
    Press(window, "Button_OK");
    EXPECT_THAT(said.Take(), ElementsAre(Text(30065)));
    AnswerYes();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5727010B000100"));
    EXPECT_THAT(said.Take(), ElementsAre(Text(30066)));
    EXPECT_TRUE(window.IsVisible());
    AnswerYes();
    EXPECT_FALSE(window.IsVisible());
}

TEST_F(Making, WhatIsLockedIsNotGivenAway)
{
    ItemInstance cap = ItemAt(0, kFeastCap, 1, ItemState::Locked);
    cap.options = {10};
    Have({ItemAt(0, kSword, 1, ItemState::Locked), ItemAt(0, kStew, 1, ItemState::Locked), cap});
    const struct
    {
        const char* open;
        CUIItemWndBase& window;
        int slot;
        const char* area;
    } cases[] = {
        {"57 27", *g_pUIHandler->GetUIItemDelete(), 11, "Area_Slot"},
        {"57 28 00", *g_pUIHandler->GetUIItemRags(), 11, "Area_Slot"},
        {"54 13 0A00", *g_pUIHandler->GetUIItemCube(), 12, "area_item"},
        {"57 38 01", *g_pUIHandler->GetUIItemHandover(), 13, "Area_BeforeItem"},
    };
    for (const auto& test : cases)
    {
        SCOPED_TRACE(test.open);
        Open(test.open);
        PointAt(test.window, test.area, {16, 16});
        Drop(test.window, test.slot, test.area);
        EXPECT_THAT(said.Take(), ElementsAre(Text(52000)));
        CUIItemWndBase::CancelPickedItem();
        test.window.SetVisible(false);
    }
}

// What is dropped there has to be dragged. The right press would put it on instead.
TEST_F(Making, ARightPressInTheBagPutsNothingOnBesideAWindowThatTakesGear)
{
    Have({ItemAt(0, kJerkin)});
    for (const char* open : {"57 27", "57 28 00", "57 38 01", "57 31"})
    {
        SCOPED_TRACE(open);
        Open(open);
        world.Click(*OwnIconAt(11), TestClient::MouseButton::Right);
        EXPECT_THAT(said.Take(), ElementsAre(Text(15000)));
        EXPECT_THAT(world.TakeRequests(), IsEmpty());
        g_pUIHandler->CloseAll();
    }
}
