// The smith's windows. That they lose no item is the business of tests/windows/placing.

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "packets/PacketHandler.h"
#include "procedures/GameProcMain.h"
#include "tests/support/Hex.h"
#include "tests/support/Messages.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "tests/windows/crafting/WorkshopTest.h"
#include "ui/J8UIString.h"
#include "ui/UIMsgBox.h"
#include "windows/crafting/UIItemMakingInv.h"
#include "windows/crafting/UIItemPetUpgrade.h"
#include "windows/crafting/UIItemSocket.h"
#include "windows/crafting/UIItemUpgrade.h"
#include "windows/crafting/UIItemUpgradeInv.h"
#include "windows/crafting/UIItemUpgradeSocket.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemRequests.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

#include <optional>

using namespace sample_item;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
// Messages in the form the server sends them, written in hex. A test passes one to Open, and the
// client answers it by showing the window that belongs to it.
constexpr const char* kOpenUpgrade = "57 08 01";
constexpr const char* kOpenUpgradeAppraised = "57 49 01";
constexpr const char* kOpenPetUpgrade = "57 31";
constexpr const char* kOpenTakingOut = "57 17 01";
constexpr const char* kOpenMelting = "57 16 01";
constexpr const char* kOpenSockets = "57 39";
constexpr const char* kOpenOptions = "57 3A";

// Works on its own copy of the item and leaves the options before and after the given ones as they
// were. With(ring, 25, {1}) sets options[25] and nothing else. The range isn't checked, so
// firstOption plus the number of values must not go past the end of the options.
ItemInstance With(ItemInstance item, size_t firstOption, std::initializer_list<uint8_t> options)
{
    std::ranges::copy(options, item.options.begin() + static_cast<std::ptrdiff_t>(firstOption));
    return item;
}

class Smith : public WorkshopTest
{
protected:
    // Enough money that no price in these tests holds up an OK. The melting test takes it away for
    // a moment to see the opposite.
    Smith() { g_pMyPlayer->m_llMoney = 1'000'000'000; }

    // What the client sends while the window opens is thrown away here, so that a later
    // TakeRequests shows what the test itself has caused.
    void Open(const char* reply)
    {
        world.Receive(reply);
        world.TakeRequests();
    }

    // Past the end of the effect.
    void Wait()
    {
        // Thirty steps of 0.13 seconds make 3.9 seconds. Frames run after each step, because the
        // effect has to be carried through frame by frame before the request goes out.
        for (int frame = 0; frame < 30; ++frame)
        {
            world.GetClock().Advance(0.13);
            world.Frames();
        }
    }

    // The request isn't sent at the press but when the effect has ended, hence the wait in
    // between. An empty result means that OK was turned down. Requests left over from before would
    // be in the result too.
    std::vector<std::string> RequestsAfterOk(CJ8UIBase& window)
    {
        Press(window, "Button_OK");
        Wait();
        return world.TakeRequests();
    }

    // The frame comes first because the window works out its price while frames run. Without it
    // the text could still show the price from before the last change.
    std::string CostIn(const CJ8UIBase& window)
    {
        world.Frames();
        return window.GetChildByID<CJ8UIString>("Text_Money")->GetString();
    }

    static std::string Text(int32_t messageId) { return GetMessageText(messageId); }

    // Gathers what the player is told. Tests call Take just before the step they look at, so that
    // older messages don't count.
    Messages said;
};
}  // namespace

TEST_F(Smith, AnUpgradeNamesTheGearItsMaterialsTheAidAndTheGuard)
{
    // A 1 at index 25 makes the ring a case for the appraised upgrade. The next test shows the
    // ordinary upgrade refusing the same ring.
    const ItemInstance ring = With(ItemAt(0, kRing), 25, {1});
    const struct
    {
        const char* open;
        // The items go into the bag from slot 11 on, in this order, so the second one lies in slot
        // 12, which is 0C00 in a request.
        std::vector<ItemInstance> items;
        // Slots in the order in which they are sent to the window. A slot that is named again
        // gives one more unit of its stack: the second case sends slot 12 four times, and the
        // request still carries three units.
        std::initializer_list<int> sent;
        const char* cost;
        // After 54 02 come the slot of the gear, the number of material units as one byte, one
        // slot for each unit, and then the slots of the aid and the guard. A place that is empty
        // is sent as 0000. In the last case 0D00 stands twice, since one item fills both places.
        const char* request;
    } cases[] = {
        {kOpenUpgrade,
         {ItemAt(0, kSword), ItemAt(0, kRuby, 5)},
         {11, 12},
         "12 coins",
         "54020B0001"
         "0C00"
         "00000000"},
        {kOpenUpgrade,
         {With(ItemAt(0, kSword), 0, {1, 1}), ItemAt(0, kRuby, 5), ItemAt(0, 11001), ItemAt(0, 11003)},
         {11, 12, 12, 12, 12, 13, 14},
         "144 coins",
         "54020B0003"
         "0C000C000C00"
         "0D000E00"},
        {kOpenUpgrade,
         {ItemAt(0, kSword), ItemAt(0, kRuby, 5), ItemAt(0, 11004)},
         {11, 12, 13},
         "12 coins",
         "54020B0001"
         "0C00"
         "0D000000"},
        // The judge's seal is its own guard.
        {kOpenUpgradeAppraised,
         {ring, ItemAt(0, 13, 5), ItemAt(0, 11005)},
         {11, 12, 13},
         "150 coins",
         "54020B0001"
         "0C00"
         "0D000D00"},
    };
    CUIItemUpgrade& window = *g_pUIHandler->GetUIItemUpgrade();
    for (const auto& test : cases)
    {
        SCOPED_TRACE(test.request);
        Have(test.items);
        Open(test.open);
        Send(window, test.sent);
        EXPECT_EQ(CostIn(window), test.cost);
        EXPECT_THAT(RequestsAfterOk(window), ElementsAre(test.request));
        Press(window, "Button_OK");
        // This refusal answers the request, so the next case doesn't begin with one still open.
        world.Receive("54 02 0B00");
        window.SetVisible(false);
    }
}

TEST_F(Smith, WhatDoesNotFitAnUpgradeIsRefusedWithItsReason)
{
    const struct
    {
        // Left empty, with item id 0, when the tried item is dropped on a window that has no gear
        // yet. Those cases test the gear's own place, or a material that comes too early.
        ItemInstance gear;
        ItemInstance item;
        const char* area;
        // An empty list means that the item is turned down without a word, as the potion is when
        // it is dropped in the place for gear.
        std::vector<std::string> reasons;
        // A refused item normally stays in the player's hand. The appraised ring is the exception
        // and goes back at once.
        bool staysPicked = true;
    } cases[] = {
        {{}, ItemAt(0, kRuby), "Area_Item1", {Text(4005)}},
        {{}, With(ItemAt(0, kRing), 25, {1}), "Area_Item0", {Text(4025)}, false},
        {{},
         With(ItemAt(0, kSword), 0, {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}),
         "Area_Item0",
         {Text(4006)}},
        {{}, ItemAt(0, kPotion), "Area_Item0", {}},
        {ItemAt(0, kSword), ItemAt(0, kPotion), "Area_Item1", {Text(4004)}},
        {ItemAt(0, kSword), ItemAt(0, 13), "Area_Item1", {Text(4025)}},
        {ItemAt(0, kSword), ItemAt(0, 11), "Area_Item1", {"That material is for gear of +3 and more."}},
        {ItemAt(0, 11101), ItemAt(0, kRuby), "Area_Item1", {Text(4010)}},
        {ItemAt(0, 6101), ItemAt(0, 10), "Area_Item1", {Text(4012)}},
        {ItemAt(0, kSword), ItemAt(0, 11002), "Area_Item4", {Text(4026)}},
        {ItemAt(0, kSword), ItemAt(0, 11001), "Area_Item5", {}},
    };
    CUIItemUpgrade& window = *g_pUIHandler->GetUIItemUpgrade();
    for (const auto& test : cases)
    {
        SCOPED_TRACE(testing::Message() << test.item.itemId << " on " << test.area);
        Open(kOpenUpgrade);
        // The tried item is in slot 11 and the gear in slot 12. Without gear a pelt fills slot 12,
        // and nothing is sent to the window beforehand.
        Have({test.item, test.gear.itemId != 0 ? test.gear : ItemAt(0, kPelt)});
        if (test.gear.itemId != 0)
            Send(window, {12});
        // Laying down the gear may have said something already; the reasons below must come from
        // the drop alone.
        said.Take();
        Drop(window, 11, test.area);
        EXPECT_EQ(said.Take(), test.reasons);
        EXPECT_EQ(CUIItemWndBase::IsItemPicked(), test.staysPicked);
        // An item still in hand would spoil the next case, which begins by picking one up.
        CUIItemWndBase::CancelPickedItem();
        window.SetVisible(false);
    }
}

TEST_F(Smith, TheReplyDecidesAboutTheGearAndARefusalChangesNothing)
{
    // An item as the server writes it, low byte first: id 0x3E9, state, grade, count 1, slot 11,
    // thirty option bytes and four more. The first option is 0C, so a sword that was taken over
    // from the reply has options[0] equal to 12.
    const std::string sword = "E9030000 00 00 0100 0B00 0C" + std::string(58, '0') + "00000000";
    const struct
    {
        std::string body;
        // Five are in the bag at the start, so 4 means that the reply used up one and 5 that it
        // used up none.
        int rubies;
        int upgrades;  // -1: the sword is gone
    } cases[] = {
        {"54 02 A10F 01" + sword, 4, 12},  // succeeded
        {"54 02 B40F 00" + sword, 4, 12},  // failed without harm
        {"54 02 A20F 00 E9030000", 4, -1}, {"54 02 A50F", 5, 0}, {"54 02 0B00", 5, 0},
    };
    CUIItemUpgrade& window = *g_pUIHandler->GetUIItemUpgrade();
    for (const auto& test : cases)
    {
        SCOPED_TRACE(test.body);
        Have({ItemAt(0, kSword), ItemAt(0, kRuby, 5)});
        Open(kOpenUpgrade);
        Send(window, {11, 12});
        ASSERT_EQ(RequestsAfterOk(window).size(), 1u);

        // Half a reply changes nothing, and OK asks again.
        for (Bytes part = Hex(test.body); part.size() > 5;)
        {
            part.pop_back();
            ByteReader in(part);
            // Calls the handler directly instead of world.Receive, because the test needs the
            // reader afterwards to see that it ran out of bytes. The handler has to notice this
            // before it touches the bag.
            g_pPacketHandler->ProcessPacket(in);
            EXPECT_TRUE(in.Failed()) << part.size();
            EXPECT_EQ(g_pMyPlayer->GetInvenItem(12)->count, 5);
        }
        if (Hex(test.body).size() > 5)
        {
            EXPECT_EQ(RequestsAfterOk(window).size(), 1u);
        }

        world.Receive(test.body);
        const ItemInstance* left = g_pMyPlayer->GetInvenItem(11);
        // No item in the slot counts as -1, which keeps a broken sword apart from one without
        // upgrades.
        EXPECT_EQ(left ? left->options[0] : -1, test.upgrades);
        EXPECT_EQ(g_pMyPlayer->GetInvenItem(12)->count, test.rubies);
        // After a refusal OK asks again, and otherwise a material is missing.
        EXPECT_EQ(RequestsAfterOk(window).size(), test.rubies == 5 ? 1u : 0u);
        // Where the OK above did send a request, this answers it before the window closes.
        world.Receive("54 02 0B00");
        window.SetVisible(false);
    }
}

TEST_F(Smith, AnUpgradeThatIsBrokenOffIsNotAskedFor)
{
    CUIItemUpgrade& window = *g_pUIHandler->GetUIItemUpgrade();
    Have({ItemAt(0, kSword), ItemAt(0, kRuby, 5)});
    Open(kOpenUpgrade);
    Send(window, {11, 12});
    Press(window, "Button_OK");
    // Three frames start the effect but don't finish it, so the window is closed while the request
    // is still waiting to be sent.
    world.Frames(3);
    said.Take();
    window.SetVisible(false);
    EXPECT_THAT(said.Take(), ElementsAre(Text(4106)));

    // The window is opened again before the time runs on. If the effect outlived the closing, its
    // request would go out during this wait.
    Open(kOpenUpgrade);
    Wait();
    EXPECT_TRUE(window.IsVisible());
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
}

TEST_F(Smith, AReplyIsNoLongerAwaitedInTheNextZone)
{
    CUIItemUpgrade& window = *g_pUIHandler->GetUIItemUpgrade();
    PendingItemRequests& pending = g_PendingItems;
    Have({ItemAt(0, kSword), ItemAt(0, kRuby, 5)});
    // In the second round the player is in zone 3 already, and the open requests must be dropped
    // all the same.
    for (const int zone : {3, 3})  // the second time it is only built anew
    {
        Open(kOpenUpgrade);
        Send(window, {11, 12});
        EXPECT_EQ(RequestsAfterOk(window).size(), 1u);
        // Set by hand to stand for another kind of request, so that the test covers more than the
        // upgrade.
        pending.use = true;

        // Until the player has been placed the reply may still be on its way.
        CGameProc::s_pProcMain->ChangeZoneTo(zone);
        EXPECT_TRUE(OwnIconAt(11)->IsDisabled() && pending.use);
        // This message places the player in the zone. It is the moment from which the old reply
        // can't come any more, so the icons light up again and the waiting ends, with no ruby
        // spent.
        world.Receive("24 00007D43 00008C43");
        EXPECT_FALSE(OwnIconAt(11)->IsDisabled() || pending.use);
        EXPECT_EQ(OwnIconAt(12)->item.count, 5);
    }
}

TEST_F(Smith, APetTakesTheMaterialOfItsGradeByTheUnit)
{
    CUIItemPetUpgrade& window = *g_pUIHandler->GetUIItemPetUpgrade();
    ItemInstance fox = With(ItemAt(0, kFox), 10, {1, 0, 0, 0, 1});  // the third pair does not count
    fox.grade = 30;
    Have({fox, ItemAt(0, 11032, 3), ItemAt(0, 11031, 3), ItemAt(0, 11032, 2)});
    Open(kOpenPetUpgrade);
    // A material can't be laid down before the pet and stays in hand.
    Drop(window, 12, "Area_Item1");
    EXPECT_TRUE(CUIItemWndBase::IsItemPicked());
    CUIItemWndBase::CancelPickedItem();
    Drop(window, 11, "Area_Item0");
    Drop(window, 12, "Area_Item1");
    // Slot 13 holds 11031, which doesn't suit this fox of grade 30, while 11032 does.
    Drop(window, 13, "Area_Item2");
    EXPECT_TRUE(CUIItemWndBase::IsItemPicked());
    CUIItemWndBase::CancelPickedItem();
    // Slot 12 gives a second unit. The request therefore lists three units, 0C00 twice and 0E00
    // once, and the reply leaves one in slot 12 (3 - 2) and one in slot 14 (2 - 1).
    Drop(window, 12, "Area_Item2");
    Drop(window, 14, "Area_Item3");
    EXPECT_EQ(CostIn(window), "3,600,000 coins");
    EXPECT_THAT(RequestsAfterOk(window), ElementsAre("54080B00030C000C000E00"));

    // The same result A20F that took away the sword in an upgrade leaves the pet alone and uses up
    // the materials.
    world.Receive("54 08 A20F 00 71170000");
    EXPECT_TRUE(g_pMyPlayer->GetInvenItem(11) && g_pMyPlayer->GetInvenItem(13));
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(12)->count, 1);
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(14)->count, 1);

    said.Take();
    // The result is itself the number of the message: 26 27 with the low byte first is 0x2726, or
    // 10022.
    world.Receive("54 08 2627");
    EXPECT_THAT(said.Take(), ElementsAre(Text(10022)));
}

TEST_F(Smith, StonesThatWereTakenOutMustLeaveTheWindowFirst)
{
    CUIItemUpgradeInv& window = *g_pUIHandler->GetUIItemUpgradeInv();
    Have({With(ItemAt(0, kSword), 0, {1, 12}), ItemAt(0, 11011, 3), ItemAt(0, 12), ItemAt(0, kSword)});
    Open(kOpenTakingOut);
    // The second sword has no stones in it, so OK gives a reason and sends nothing.
    Send(window, {14});
    said.Take();
    EXPECT_THAT(RequestsAfterOk(window), IsEmpty());
    EXPECT_THAT(said.Take(), ElementsAre(Text(4302)));
    window.SetVisible(false);

    Open(kOpenTakingOut);
    Send(window, {11, 12});
    // The price is 9.6 before rounding, and the fraction is dropped.
    EXPECT_EQ(CostIn(window), "9 coins");  // 4 to the power of 1.5, per cent of 120
    EXPECT_THAT(RequestsAfterOk(window), ElementsAre("54060B000C00"));

    // Two of a kind have joined one stack.
    said.Take();
    const std::string noOptions(60, '0');
    // Both records in the reply describe the same stack, slot 13 with a count of 2 after the
    // joining. The client must take that count over and not add the two.
    const std::string stone = "0C000000 00 00 0200 0D00" + noOptions + "00000000 ";
    world.Receive("54 06 CC10 01 E9030000 00 00 0100 0B00" + noOptions + "00000000 02 " + stone + stone +
                  "00");
    EXPECT_THAT(said.Take(), ElementsAre(Text(4300)));
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(12)->count, 2);
    // The stone is in the bag already but is still shown in the smith's window, so its icon in the
    // bag stays hidden until that window closes.
    EXPECT_FALSE(OwnIconAt(13)->IsVisible());
    Press(window, "Button_OK");
    EXPECT_THAT(said.Take(), ElementsAre(Text(4304)));
    window.SetVisible(false);
    EXPECT_TRUE(OwnIconAt(13)->IsVisible());
}

TEST_F(Smith, MeltingAsksAboutStonesAndMeltsOnlyWhatWasAskedAbout)
{
    CUIItemMakingInv& window = *g_pUIHandler->GetUIItemMakingInv();
    Have({With(ItemAt(0, kSword), 0, {1}), ItemAt(0, kJerkin)});
    // Gives back the answer function of the question that OK brought up, or an empty one if
    // nothing was asked.
    const auto ask = [&] {
        Press(window, "Button_OK");
        return said.TakeAnswer();
    };
    Open(kOpenMelting);
    Send(window, {11});
    const AnswerCallback late = ask();
    ASSERT_TRUE(late);
    window.SetVisible(false);
    Open(kOpenMelting);
    Send(window, {12});
    // The question was about the sword, but now the jerkin lies in the window. An answer that
    // comes this late must not melt it.
    late(BoxAnswer::Ok);
    Wait();
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    window.SetVisible(false);

    Open(kOpenMelting);
    Send(window, {11});
    // Without money OK doesn't get as far as the question. The old sum is kept and put back for
    // the real attempt.
    const int64_t money = std::exchange(g_pMyPlayer->m_llMoney, 0);
    EXPECT_FALSE(ask()) << "it costs money";
    g_pMyPlayer->m_llMoney = money;
    ask()(BoxAnswer::Ok);
    Wait();
    EXPECT_THAT(world.TakeRequests(), ElementsAre("54050B000000"));
}

TEST_F(Smith, ChosenOptionsStay)
{
    CUIItemUpgradeSocket& window = *g_pUIHandler->GetUIItemUpgradeSocket();
    // The option at index 15 says how many follow it, here three: 20, 21 and 22.
    Have({With(ItemAt(0, 11101), 15, {3, 20, 21, 22}), ItemAt(0, 11023, 2), ItemAt(0, 11026, 2)});
    Open(kOpenOptions);
    Send(window, {11, 12, 13});
    EXPECT_EQ(CostIn(window), "1,000 coins");
    EXPECT_EQ(window.GetChildByID<CJ8UIString>("String_option_2")->GetString(), "Defence +15");

    said.Take();
    Press(window, "Button_OK");
    // The OK before this is refused because nothing has been chosen yet. Options 0 and 2 are then
    // accepted and option 1 is turned down, which is why the request ends in 01 00 01 00 00.
    for (const char* option : {"btn_option_0", "btn_option_2", "btn_option_1"})
        Press(window, option);
    EXPECT_THAT(said.Take(), ElementsAre(Text(53105), Text(53101)));
    EXPECT_THAT(RequestsAfterOk(window), ElementsAre("54170B000C0000000D00"
                                                     "0100010000"));

    world.Receive("54 17 F303");
    // The refusal leaves both units in the bag. The icon shows one, because the other still lies
    // in the window.
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(12)->count, 2);
    EXPECT_EQ(OwnIconAt(12)->item.count, 1);
}

TEST_F(Smith, NewOptionsAreKeptOrTakenBackBeforeAnythingElse)
{
    CUIItemUpgradeSocket& window = *g_pUIHandler->GetUIItemUpgradeSocket();
    const std::string cap = "5D2B0000 00 00 0100 0B00" + std::string(60, '0') + "00000000";
    // Brings the window to the point where new options have arrived and the player has yet to
    // decide. Nothing is chosen to stay, so the request ends after the slots. Until the decision,
    // closing is refused with a message.
    const auto change = [&] {
        Have({With(ItemAt(0, 11101), 15, {1, 20}), ItemAt(0, 11025, 3)});
        Open(kOpenOptions);
        Send(window, {11, 12});
        EXPECT_THAT(RequestsAfterOk(window), ElementsAre("54170B00000000000C00"));
        world.Receive("54 17 0A00" + cap);
        for (int i = 0; i < 3; ++i)
        {
            world.Click(*window.GetChildByID("Button_OK"));  // was on its way, and decides nothing
            world.RunFor(0.7);
        }
        said.Take();
        window.SetVisible(false);
        EXPECT_TRUE(window.IsVisible());
        EXPECT_THAT(said.Take(), ElementsAre(Text(53102)));
    };
    // Who is carried off can still decide, and is not reminded in every frame.
    change();
    // Being far from the smith would otherwise close the window. Here it has to stay, and without
    // repeating the reminder.
    g_pMyPlayer->Teleport(TestWorld::Near(20, 0));
    world.Frames(5);
    EXPECT_TRUE(window.IsVisible());
    EXPECT_THAT(said.Take(), IsEmpty());
    Press(window, "Button_OK");
    window.SetVisible(false);
    EXPECT_FALSE(window.IsVisible());
    world.Frames();
    g_pMyPlayer->Teleport(TestWorld::Near(0, 0));

    // By OK, by opening the service anew, because the gear is gone, or in the next zone.
    const std::function<void()> keeps[] = {
        [&] { EXPECT_THAT(RequestsAfterOk(window), IsEmpty()); },
        [&] { Open(kOpenOptions); },
        [&] {
            g_pMyPlayer->DeleteInvenItem(11);
            world.Frames();
        },
        [&] {
            CGameProc::s_pProcMain->ChangeZoneTo(3);
            world.Receive("24 00007D43 00008C43");
            EXPECT_FALSE(window.IsVisible());
        },
    };
    for (const auto& keep : keeps)
    {
        change();
        keep();
        window.SetVisible(false);
        EXPECT_FALSE(window.IsVisible());
    }

    // Taking back does need a request, and whether the server agrees or refuses, its reply ends
    // the decision.
    for (const char* reply : {"54 18 0A00", "54 18 F303"})
    {
        change();
        Press(window, "Button_Cancel");
        Wait();
        EXPECT_THAT(world.TakeRequests(), ElementsAre("54180B00"));
        world.Receive(reply);
        window.SetVisible(false);
        EXPECT_FALSE(window.IsVisible()) << reply;
    }
}

TEST_F(Smith, ABuffMakesChangingOptionsCheaperButNotOpeningSockets)
{
    CUIItemUpgradeSocket& window = *g_pUIHandler->GetUIItemUpgradeSocket();
    const_cast<ItemTableRow*>(ItemTable::Find(11101))->baseValue = 1000;
    BuffEntry buff = TestWorld::Buff(BuffKind{});
    // A copy, so that the bonus doesn't change the table. The buff points to this local row, which
    // is why the buffs are cleared before the test ends.
    BuffTableRow row = *buff.row;
    row.bonus[2] = 100;
    buff.row = &row;
    g_pMyPlayer->m_buffs.push_back(buff);
    for (const auto& [open, cost] : {std::pair{kOpenOptions, "899 coins"}, {kOpenSockets, "1,000 coins"}})
    {
        Have({ItemAt(0, 11101)});
        Open(open);
        Send(window, {11});
        EXPECT_EQ(CostIn(window), cost);
        // The buff is taken away while the gear stays in the window, so the price must follow
        // without anything being laid down anew.
        const auto buffs = std::exchange(g_pMyPlayer->m_buffs, {});
        EXPECT_EQ(CostIn(window), "1,000 coins") << "it has worn off";
        g_pMyPlayer->m_buffs = buffs;
        window.SetVisible(false);
    }
    g_pMyPlayer->m_buffs.clear();
}

TEST_F(Smith, ARuneGoesToTheGearThatIsShown)
{
    CUIItemSocket& window = *g_pUIHandler->GetUIItemSocket();
    Have({ItemAt(0, kSword), ItemAt(0, 20, 2), ItemAt(0, 21), ItemAt(0, kPotion), ItemAt(0, kSabre)});
    g_pUIHandler->SetInfo(InfoButton::Inventory, true);
    g_pUIHandler->GetInventory()->OpenSocketWindow(*OwnIconAt(11));
    Drop(window, 14, "area_addoption");
    EXPECT_THAT(said.Take(), testing::Contains(Text(4101)));
    EXPECT_FALSE(CUIItemWndBase::IsItemPicked() || OwnIconAt(14)->IsDisabled());

    // A locked item is left alone and not dimmed. As soon as it is plain again, the same drop
    // works.
    g_pMyPlayer->SetInvenItemState(12, ItemState::Locked);
    Drop(window, 12, "area_addoption");
    EXPECT_FALSE(OwnIconAt(12)->IsDisabled());
    g_pMyPlayer->SetInvenItemState(12, ItemState::Plain);
    Drop(window, 12, "area_addoption");
    // The second rune takes the place of the first, which becomes free in the bag.
    Send(window, {13});
    EXPECT_FALSE(OwnIconAt(12)->IsDisabled());
    EXPECT_TRUE(OwnIconAt(13)->IsDisabled());
    // Opening the window for the sabre keeps the rune that was laid in. The request names slot 15
    // for the gear and slot 13 for the rune.
    g_pUIHandler->GetInventory()->OpenSocketWindow(*OwnIconAt(15));
    Press(window, "button_ok");
    EXPECT_THAT(world.TakeRequests(), testing::Contains("54100F000D00"));

    // Once the gear has gone there is nothing to ask for.
    g_pMyPlayer->DeleteInvenItem(15);
    world.Frames();
    Press(window, "button_ok");
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    // The reply to the earlier request still has to close the window and free the rune, although
    // its gear no longer exists.
    world.Receive("54 10 0A00");
    EXPECT_FALSE(window.IsVisible());
    EXPECT_FALSE(OwnIconAt(13)->IsDisabled());

    Open(kOpenUpgrade);
    Send(*g_pUIHandler->GetUIItemUpgrade(), {11});
    said.Take();
    EXPECT_FALSE(g_pUIHandler->GetInventory()->OpenSocketWindow(*OwnIconAt(11)));
    EXPECT_THAT(said.Take(), ElementsAre(Text(50030))) << "the smith has it already";
}
