// The forge and the kitchen, which work alike.

#include "net/PacketFields.h"
#include "tests/support/Hex.h"
#include "tests/support/Messages.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIString.h"
#include "ui/UIEventScope.h"
#include "windows/crafting/UIItemFood.h"
#include "windows/crafting/UIItemProduction.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemIcon.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using namespace sample_item;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
constexpr int32_t kHerb = 4002;
constexpr int32_t kOre = 4003;

// Where the two differ. The first recipe of either takes one stack of one material.
struct Workshop
{
    const char* open;
    // A function and not a pointer to the window, because these constants are set up before any
    // test has run, and g_pUIHandler has to be read once the world of the test exists.
    ProductionWnd* (*window)();
    const char* categories;
    const char* recipes;
    ItemInstance materials;  // for three pieces
    // Three pieces use up the whole stack: 3 * 3 = 9 ore in the forge, 3 * 2 = 6 herbs in the
    // kitchen.
    int perPiece;
    // The two requests of a piece as hex. They differ in the last byte alone: 00 asks to begin, 01
    // asks for the result once the work is over.
    const char* begin;
    const char* finish;
    // Replies to those requests: allowed starts the work, done ends the piece, and refused turns
    // the request to begin down.
    const char* allowed;
    const char* done;
    const char* refused;
    const char* maximum;
};

// GoogleTest finds this by the type of its argument and prints the opening packet for a parameter,
// not the raw bytes of the struct.
[[maybe_unused]] void PrintTo(const Workshop& workshop, std::ostream* out)
{
    *out << workshop.open;
}

const Workshop kForge{
    "57 3B 01",          [] { return static_cast<ProductionWnd*>(g_pUIHandler->GetUIItemProduction()); },
    "Area_Big_List_0",   "Area_Little_List_0",
    ItemAt(11, kOre, 9), 3,
    "54206500000000",    "54206500000001",
    "54 20 0A00 00",     "54 20 0A00 01 E9030000 02",
    "54 20 0410",        "String_4"};
const Workshop kKitchen{"57 3D",
                        [] { return static_cast<ProductionWnd*>(g_pUIHandler->GetUIItemFood()); },
                        "Area_0_0",
                        "Area_1_0",
                        ItemAt(11, kHerb, 6),
                        2,
                        "54211127000000",
                        "54211127000001",
                        "54 21 0A00 00",
                        "54 21 0A00 01 542B0000",
                        "54 21 0410 00",
                        "String_Material2_3"};

class Production : public testing::TestWithParam<Workshop>
{
protected:
    // The bag is filled before the window opens and the recipe is chosen, so each test starts with
    // material for three pieces and money to spare.
    Production()
    {
        g_pMyPlayer->m_llMoney = 1'000'000;
        Have(GetParam().materials);
        world.Receive(GetParam().open);
        Choose(GetParam().categories, GetParam().recipes);
    }

    void Have(const ItemInstance& item)
    {
        g_pMyPlayer->UpdateInvenItem(item);
        // Drops whatever requests have piled up, including any a test has not looked at yet.
        world.TakeRequests();
    }

    void Press(std::string_view control, UIMessage message = UIMessage::Click)
    {
        CJ8UIBase* child = window.GetChildByID(control);
        // A fatal assertion needs a function that returns void, and it leaves just this helper,
        // not the test that called it.
        ASSERT_TRUE(child) << control;
        const UIEventScope event(*child);
        window.ReceiveMessage(child, message);
    }

    void Choose(std::string_view category, std::string_view recipe)
    {
        Press(category, UIMessage::IconLeftPress);
        Press(recipe, UIMessage::IconLeftPress);
    }

    CJ8UIEdit& Count() { return *window.GetChildByID<CJ8UIEdit>("Edit_ItemCount"); }

    // Until the client asks for the result.
    void Work()
    {
        world.Receive(GetParam().allowed);
        // The material in slot 11 is dimmed while the work lasts. It is free again after 2.2
        // seconds, when the request for the result has gone out.
        EXPECT_TRUE(OwnIconAt(11)->IsDisabled());
        world.RunFor(2.2);
        EXPECT_FALSE(OwnIconAt(11)->IsDisabled());
    }

    // As the server does: the bag first, and then the reply.
    void GiveResult()
    {
        // A copy, so the bag itself changes through the packet alone. Slot 11 must still hold the
        // material: in the forge its count goes 9, 6, 3 and 0 over three calls.
        ItemInstance left = *g_pMyPlayer->GetInvenItem(11);
        left.count = static_cast<uint16_t>(left.count - GetParam().perPiece);
        ByteWriter body = ByteWriter().U8(0x57).U8(10).I32(left.itemId).U8(0).U8(0).U16(left.count).U16(11);
        world.Receive(ToHex(body.Zeros(34).Data()));
        world.Receive(GetParam().done);
    }

    // Comes before window, whose initializer looks the window up through the handler when the
    // fixture is built.
    TestWorld world;
    Messages said;
    ProductionWnd& window = *GetParam().window();
};

// The names go by position, so kForge has to stay first in Values.
INSTANTIATE_TEST_SUITE_P(Workshops, Production, testing::Values(kForge, kKitchen),
                         [](const auto& workshop) { return workshop.index == 0 ? "Forge" : "Kitchen"; });
}  // namespace

TEST_P(Production, EachPieceIsARoundOfItsOwn)
{
    Press("Button_2");
    // The count is one above left, as the piece in hand is still included: 3, 2, 1. The press asks
    // for the first piece; each result but the last brings the next request by itself.
    for (const int left : {2, 1, 0})
    {
        EXPECT_EQ(Count().GetString(), std::to_string(left + 1));
        EXPECT_THAT(world.TakeRequests(), ElementsAre(GetParam().begin));
        Work();
        EXPECT_THAT(world.TakeRequests(), ElementsAre(GetParam().finish));
        GiveResult();
    }
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    EXPECT_EQ(Count().GetString(), "0");
}

TEST_P(Production, MakesNoMoreThanWasTyped)
{
    Count().SetString("7");
    // Enter cuts the 7 down to the 3 that the bag is good for. Button_3 then takes one off, and
    // Button_5 starts a run of two.
    Press("Edit_ItemCount", UIMessage::EditEnter);
    EXPECT_EQ(Count().GetString(), "3");
    Press("Button_3");
    Press("Button_5");
    for (const bool last : {false, true})
    {
        Work();
        // Typed in the middle of a run, this must not lengthen it: two pieces are made and not
        // twelve.
        Count().SetString("12");  // for the next order
        world.TakeRequests();
        // With no money left, a try at a third piece would bring the complaint about money. Its
        // absence shows that the run ended by its own count.
        if (last)
            g_pMyPlayer->m_llMoney = 0;
        GiveResult();
        EXPECT_EQ(world.TakeRequests().empty(), last);
    }
    EXPECT_THAT(said.Take(), testing::Not(testing::Contains("You do not have enough money.")));
    // Two of three pieces are made, so the material of one is left: 9 - 6 = 3 or 6 - 4 = 2.
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(11)->count, GetParam().perPiece);
}

TEST_P(Production, MakesOneForWhoHasNotSaidHowMany)
{
    Press("Button_5");
    EXPECT_EQ(Count().GetString(), "1");
    EXPECT_THAT(world.TakeRequests(), ElementsAre(GetParam().begin));
}

TEST_P(Production, ShowsWhatTheBagIsGoodForByNow)
{
    const auto maximum = [this] {
        world.Frames();
        return window.GetChildByID<CJ8UIString>(GetParam().maximum)->GetString();
    };
    EXPECT_EQ(maximum(), "[ 3 ]");
    // A second stack with enough for one piece. Stacks are added up without the recipe being
    // chosen again: (9 + 3) / 3 = 4, or (6 + 2) / 2 = 4.
    Have(ItemAt(12, GetParam().materials.itemId, GetParam().perPiece));
    EXPECT_EQ(maximum(), "[ 4 ]");
}

// What has been paid for is still made, and nothing after it.
TEST_P(Production, StoppingOrClosingEndsTheRunWhileAResultIsOut)
{
    for (const char* button : {"Button_1", "Button_0"})
    {
        SCOPED_TRACE(button);
        Press("Button_2");
        Work();
        Count().SetString("12");  // for the next order
        Press(button);
        // Either the window is gone, or it is still open and the typed number has been cleared.
        EXPECT_FALSE(window.IsVisible() && Count().GetString() == "12");
        world.TakeRequests();
        GiveResult();
        // An answer that belongs to no run. It must neither start work nor dim the material, even
        // after 3 seconds, which is longer than a piece takes.
        world.Receive(GetParam().allowed);
        world.RunFor(3);
        EXPECT_THAT(world.TakeRequests(), IsEmpty());
        EXPECT_FALSE(OwnIconAt(11)->IsDisabled());
    }
}

TEST_P(Production, ALostAnswerHoldsNothingForLong)
{
    // First the answer to the request to begin is missing, then the one to the request for the
    // result. After 6 seconds both leave the material free and let a new run begin.
    for (const bool works : {false, true})
    {
        Press("Button_2");
        if (works)
            Work();
        world.TakeRequests();
        world.RunFor(6);
        EXPECT_FALSE(OwnIconAt(11)->IsDisabled());
        Press("Button_2");
        EXPECT_THAT(world.TakeRequests(), ElementsAre(GetParam().begin));
        Press("Button_1");
    }
}

TEST_P(Production, SaysWhyItCannotBegin)
{
    said.Take();
    Press("Button_2");
    // The first press is still waiting for its answer, and that alone counts as being at work.
    Press("Button_2");
    EXPECT_THAT(said.Take(), ElementsAre("You are at work already."));
    world.Receive(GetParam().refused);
    EXPECT_FALSE(OwnIconAt(11)->IsDisabled());
    said.Take();

    g_pMyPlayer->m_llMoney = 1;
    Press("Button_2");
    g_pMyPlayer->m_llMoney = 100;
    // Together with the material in slot 11 these pelts leave no room for a result. The money was
    // raised first, so that the bag is the one thing left to complain about.
    for (int slot = 12; slot <= 66; ++slot)
        Have(ItemAt(slot, kPelt));
    Press("Button_2");
    EXPECT_THAT(said.Take(), ElementsAre("You do not have enough money.", "Your bag is full."));
    // Have has emptied the queue since the first press, so this speaks for the last one.
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}

TEST_P(Production, OnlyDimsWhatIsFree)
{
    Have(ItemAt(12, kSword));
    // Dimmed by something other than the work. Stopping may free slot 11, which the run dimmed
    // itself, but not this one.
    OwnIconAt(12)->SetDisabled(true);
    Press("Button_2");
    Press("Button_1");
    EXPECT_TRUE(OwnIconAt(12)->IsDisabled());
    EXPECT_FALSE(OwnIconAt(11)->IsDisabled());
}

namespace
{
// Its third recipe takes one sword of the player's choice, of which there are two.
class Forge : public testing::Test
{
protected:
    Forge()
    {
        g_pMyPlayer->m_llMoney = 1'000'000;
        for (const ItemInstance& item :
             {ItemAt(11, kOre, 9), ItemAt(12, kRuby, 5), ItemAt(13, kSword), ItemAt(20, kSword)})
            g_pMyPlayer->UpdateInvenItem(item);
        world.Receive("57 3B 01");
        Press(window.GetChildByID("Area_Big_List_0"), UIMessage::IconLeftPress);
        Press(window.GetChildByID("Area_Little_List_2"), UIMessage::IconLeftPress);
        world.TakeRequests();
    }

    void Press(CJ8UIBase* control, UIMessage message)
    {
        const UIEventScope event(*control);
        window.ReceiveMessage(control, message);
    }

    void Make() { Press(window.GetChildByID("Button_2"), UIMessage::Click); }

    // The material, and then those that can be chosen.
    std::vector<CUIItemIcon*> Swords() const
    {
        // In the order of the window's children, which the tests rely on: front() is the material
        // of the recipe, and back() is the last sword on offer.
        std::vector<CUIItemIcon*> icons;
        for (CJ8UIBase* child : window.GetChildren())
            if (auto* icon = dynamic_cast<CUIItemIcon*>(child);
                icon && icon->IsVisible() && icon->item.itemId == kSword)
                icons.push_back(icon);
        return icons;
    }

    void ChooseLast()
    {
        Press(Swords().front(), UIMessage::IconLeftPress);
        // The material and the two swords of the bag. Picking one closes the list, which leaves
        // the material alone.
        ASSERT_EQ(Swords().size(), 3u);
        Press(Swords().back(), UIMessage::IconLeftPress);
        EXPECT_EQ(Swords().size(), 1u);
    }

    TestWorld world;
    CUIItemProduction& window = *g_pUIHandler->GetUIItemProduction();
};
}  // namespace

TEST_F(Forge, TheSwordThatThePlayerPicksIsNamedInTheRequest)
{
    ASSERT_EQ(Swords().size(), 1u);
    ChooseLast();
    Make();
    // The last two bytes name the slot of the sword, low byte first: 1400 is 0x14, slot 20.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("542067000000001400"));
    // The work must not go on with another sword.
    world.Receive("54 20 0A00 00");
    g_pMyPlayer->DeleteInvenItem(20);
    world.RunFor(3);
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}

TEST_F(Forge, ThePickedSwordStaysThroughARefusalAndAMove)
{
    ChooseLast();
    Make();
    world.Receive("54 20 0410");
    // Moves the sword from slot 20 (1400) to slot 30 (1E00). The pick follows it, so the next
    // request names 1E00.
    world.Receive("59 03 0A00 E9030000 1400 1E00");
    world.TakeRequests();
    Make();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("542067000000001E00"));
}

TEST_F(Forge, AfterTheChosenSwordNoOtherIsUsedUp)
{
    ChooseLast();
    Make();
    world.Receive("54 20 0A00 00");
    world.RunFor(2.2);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("542067000000001400", "542067000000011400"));
    g_pMyPlayer->DeleteInvenItem(20);
    world.Receive("54 20 0A00 01 E9030000 02");
    // The run had more to make and a sword still lies in slot 13, but the pick was for the one in
    // slot 20. So no new request goes out, and slot 13 is not dimmed.
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    EXPECT_FALSE(OwnIconAt(13)->IsDisabled());
}

TEST_F(Forge, ASwordThatWasMovedIsNamedWhereItLiesNow)
{
    ChooseLast();
    Press(window.GetChildByID("Button_1"), UIMessage::Click);
    // The rubies change places with the one sword, and then with the other.
    const std::string rubies = ToHex(ByteWriter().I32(kRuby).Data());
    const std::string sword = ToHex(ByteWriter().I32(kSword).Data());
    // The rubies go from slot 12 to 20 and the picked sword from 20 to 12, so the request has to
    // say 0C00.
    world.Receive("59 07 0A00 00" + rubies + "0C00 1400" + sword + "1400 0C00");
    Make();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("542067000000000C00"));
    Press(window.GetChildByID("Button_1"), UIMessage::Click);
    // Now the rubies go from 20 to 13 and the other sword from 13 to 20. Slot 20 is named again
    // below, but for a different sword than at first.
    world.Receive("59 07 0A00 00" + rubies + "1400 0D00" + sword + "0D00 1400");
    ChooseLast();
    Make();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("542067000000001400"));
}

TEST_F(Forge, WorkThatWasBegunWithOneSwordDoesNotEndWithAnother)
{
    ItemInstance upgraded = ItemAt(13, kSword);
    upgraded.options[0] = 1;
    // Three ways to lose the sword in slot 13 during the work: another is picked, it changes in
    // place, or it disappears.
    const std::function<void()> changes[] = {
        [&] { ChooseLast(); },
        [&] { g_pMyPlayer->UpdateInvenItem(upgraded); },
        [&] { g_pMyPlayer->DeleteInvenItem(13); },
    };
    for (const auto& change : changes)
    {
        g_pMyPlayer->UpdateInvenItem(ItemAt(13, kSword));
        // Choosing the recipe anew forgets the pick of the pass before, so that the work begins
        // with slot 13 again.
        Press(window.GetChildByID("Area_Little_List_2"), UIMessage::IconLeftPress);
        Make();
        world.Receive("54 20 0A00 00");
        change();
        world.RunFor(3);
        // Just the request to begin is there. The one for the result, which would end in 010D00,
        // must not follow.
        EXPECT_THAT(world.TakeRequests(), ElementsAre("542067000000000D00")) << &change - changes;
    }
}

TEST_F(Forge, AsksBeforeASwordWithStonesGoes)
{
    ItemInstance upgraded = ItemAt(13, kSword);
    upgraded.options[0] = 1;
    g_pMyPlayer->UpdateInvenItem(upgraded);
    CJ8UIBase* recipe = window.GetChildByID("Area_Little_List_2");
    Press(recipe, UIMessage::IconLeftPress);
    Make();
    // Slot 13 comes first but holds the upgraded sword, so the plain one in slot 20 is taken
    // without a question.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("542067000000001400")) << "a plain one goes first";

    g_pMyPlayer->DeleteInvenItem(20);
    Press(recipe, UIMessage::IconLeftPress);
    Make();
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    // Choosing the recipe closes the open question. Enter would otherwise answer for a choice that
    // no longer stands.
    Press(recipe, UIMessage::IconLeftPress);
    EXPECT_EQ(world.MessageBoxText(), "") << "it is no longer about that sword";
    Make();
    world.Press(TestClient::Key::Enter);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("542067000000000D00"));
}

TEST_F(Forge, TakesTheOnlySwordOffThePlayerWhoPicksIt)
{
    g_pMyPlayer->DeleteInvenItem(13);
    // A worn sword is not taken by itself, so the first Make sends nothing. Once picked from the
    // list it is named by its slot, 0300.
    g_pMyPlayer->MoveInvenItem(20, item_slot::kWeapon);
    Press(window.GetChildByID("Area_Little_List_2"), UIMessage::IconLeftPress);
    Make();
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    Press(Swords().front(), UIMessage::IconLeftPress);
    Press(Swords().back(), UIMessage::IconLeftPress);
    Make();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("542067000000000300"));
}

TEST_F(Forge, ASwordOnTheSecondTabMustBeBroughtToTheFirst)
{
    g_pMyPlayer->DeleteInvenItem(13);
    // No sword is left on the first tab, and the one on the second is not taken in its place.
    g_pMyPlayer->MoveInvenItem(20, item_slot::kSecondTab.first);
    Press(window.GetChildByID("Area_Little_List_2"), UIMessage::IconLeftPress);
    Make();
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}

TEST_F(Forge, UsesUpNothingThatIsLockedOrThatThePlayerWearsUnasked)
{
    const auto lock = [](int slot) {
        ItemInstance sword = ItemAt(slot, kSword);
        sword.state = ItemState::Locked;
        g_pMyPlayer->UpdateInvenItem(sword);
    };
    // One sword is worn in slot 4, a locked one lies in 13 and a free one in 20, so 20 is the one
    // taken unasked.
    g_pMyPlayer->UpdateInvenItem(ItemAt(4, kSword));
    lock(13);
    Press(window.GetChildByID("Area_Little_List_2"), UIMessage::IconLeftPress);
    Make();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("542067000000001400"));
    Press(window.GetChildByID("Button_1"), UIMessage::Click);

    // In the list: the worn one, which may be picked, and the two of the bag.
    Press(Swords().front(), UIMessage::IconLeftPress);
    ASSERT_EQ(Swords().size(), 4u);
    // The list runs by slot after the material: 4, 13, 20. Index 2 is therefore the locked sword,
    // and the list stays open after the refusal for the next press.
    Press(Swords()[2], UIMessage::IconLeftPress);
    EXPECT_EQ(Swords().front()->item.slot, 20) << "the locked one is refused";
    Press(Swords()[1], UIMessage::IconLeftPress);
    Make();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("542067000000000400"));
    Press(window.GetChildByID("Button_1"), UIMessage::Click);

    lock(20);
    // This drops the pick of the worn sword. With 13 and 20 both locked, nothing is left that may
    // be taken unasked.
    Press(window.GetChildByID("Area_Little_List_2"), UIMessage::IconLeftPress);
    Make();
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}
