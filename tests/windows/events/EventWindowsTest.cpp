/*
 * Checks the event, house, hunter and rest windows by playing the server's part: a test hands
 * hex-written messages to the test world, works the windows, and compares the requests that come
 * out, also as hex, with what is expected. Numbers in both directions are written low byte first,
 * so D9360000 is 14041. Taking requests removes them, which lets a test ask for the same request
 * twice and know that the second is new. Text, colour and visibility are read from the window
 * itself. The cases lean on awkward orders: answers that arrive late, twice, refused, or while
 * another thing is on show.
 */
#include "data/TableMgr.h"
#include "tests/support/ShownTexts.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIImage.h"
#include "ui/J8UIString.h"
#include "ui/UIMsgBox.h"
#include "windows/events/UIEventProgress.h"
#include "windows/events/UIHouse.h"
#include "windows/events/UIHunterList.h"
#include "windows/events/UIHunterStatus.h"
#include "windows/events/UIPrice.h"
#include "windows/maps/UIMap.h"
#include "windows/quest/UIRest.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "world/House.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/movement/WorldHeight.h"
#include "world/overhead/HouseNamePlate.h"
#include "world/overhead/OverheadLabel.h"
#include "world/player/MyPlayer.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
// Pairs a test world with a short way to press a button and to agree to the message box. Both
// helpers let frames run afterwards, so that a test can look at the outcome at once.
class EventWindows : public testing::Test
{
protected:
    // The assertion leaves only this helper when no box is open; the test itself goes on with its
    // failure noted. A call therefore also checks that a question was asked.
    void Yes()
    {
        ASSERT_TRUE(g_pMsgBox->IsVisible());
        g_pMsgBox->Close(BoxAnswer::Ok);
        world.Frames();
    }

    // Hands the click straight to the button's parent, with the button as its sender, so the mouse
    // and whatever lies on top play no part. The id must name a child that has a parent, for
    // neither is checked here.
    void Press(const CJ8UIBase& window, std::string_view id)
    {
        window.GetChildByID(id)->GetParent()->ReceiveMessage(window.GetChildByID(id), UIMessage::Click);
        world.Frames();
    }

    // Must stay above the reference below it. Members are built in the order they are declared,
    // and the reference follows the global pointer at that moment, when this world has already
    // been constructed.
    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
};

// In the messages this is D9360000, the third number of an event.
constexpr int32_t kCoin = 14041;
constexpr int32_t kPermit = 14042;

// Two open events that take coins 14041; the second has two bids, of 5 and 7.
constexpr std::string_view kTwoEvents =
    "BF 00 0200"
    " 01000000 E9030000 D9360000 00000000 00000000 03'one' 01'a' 01'b' 05"
    " 02000000 E9030000 D9360000 00000000 00000000 03'two' 01'a' 01'b' 05"
    " 0200 02000000 0500000000000000 01000000 02000000 0700000000000000 02000000";

// Follows a bid from the calculator through the question to the request. The event is the one on
// show when the button was pressed, and the price is worked out from the bids that stand when the
// player agrees.
TEST_F(EventWindows, ABidPaysForTheEventThatWasAskedAbout)
{
    // The coins lie in two stacks, one here and nine below, to show that the count adds them up to
    // 10 and that a price of three has to draw on both slots.
    g_pMyPlayer->AddInvenItem(ItemAt(12, kCoin));
    g_pMyPlayer->AddInvenItem(ItemAt(345, kCoin, 9));
    world.Receive(kTwoEvents);
    CUIPrice& window = *ui.GetUIPrice();
    window.SetVisible(true);
    world.Frames();
    EXPECT_EQ(TextOf(window, "text_chance"), "10");

    // Each bid of the second event costs one coin more, and so the third takes three. Meanwhile the first
    // event opens, and is shown.
    window.ShowEvent(2);
    // Starts the bid while the second event is on show. The message after it brings up the first,
    // so an event number read from the window at the end would be 1 instead of 2.
    Press(window, "button_bid");
    world.Receive("BF 05 01000000");
    for (const std::string_view key : {"Button_7", "Button_0", "Button_0", "Button_Ok"})
        Press(*ui.GetUICalculation(), key);
    EXPECT_THAT(world.MessageBoxText(), testing::HasSubstr("3"));
    Yes();
    // Event 2, then the amount in eight bytes (02BC is 700, as typed), then two slots: 000C is 12
    // and 0159 is 345. One coin from slot 12 does not cover three, hence the second slot.
    EXPECT_THAT(world.TakeRequests("BF"), ElementsAre("BF0102000000BC0200000000000002000C005901"));
    window.ConfirmBid(2, 5);
    Yes();
    EXPECT_THAT(world.TakeRequests("BF"), IsEmpty()) << "the one that is on its way makes it dearer";
    // An error in place of an answer ends the wait for the bid of 700. Without it the next checks
    // would pass merely because a bid was still on its way.
    world.Receive("BF 07 2E27");

    // Amounts that do not fit a signed 32-bit number. Cut to 32 bits, the second would turn into
    // 5, which is an acceptable bid, so a careless conversion would show up here as a request.
    for (const int64_t amount : {int64_t{1} << 31, (int64_t{1} << 32) + 5})
    {
        window.ConfirmBid(2, amount);
        Yes();
    }
    EXPECT_THAT(world.TakeRequests("BF"), IsEmpty());

    // A second bid of the same amount is answered as well.
    for (int bid = 0; bid < 2; ++bid)
    {
        window.ConfirmBid(2, 5);
        Yes();
        EXPECT_THAT(world.TakeRequests("BF"), testing::SizeIs(1)) << bid;
        // Same event but an amount of 7, not the 5 that was sent. The message after it carries the
        // 5, and the second turn of the loop can send its bid because the wait is over by then.
        world.Receive("BF 02 02000000 0700000000000000 02000000");  // somebody else's
        world.Receive("BF 02 02000000 0500000000000000 01000000");
    }

    // The answer to the bid before makes this one dearer, which is asked about anew.
    window.ConfirmBid(2, 5);
    // Slips a third bid in while the box is open. With 5, 7 and 700 standing the next bid takes 4
    // coins, not the 3 that were agreed to, so agreeing sends nothing and opens a new question.
    window.AddBid(2, {.amount = 700});
    Yes();
    EXPECT_THAT(world.TakeRequests("BF"), IsEmpty());
    EXPECT_THAT(world.MessageBoxText(), testing::HasSubstr("4"));

    // Hiding the window has to take its open question along, or the player could agree to a bid
    // whose window has gone.
    window.SetVisible(false);
    EXPECT_EQ(world.MessageBoxText(), "");
}

// The same list sent again must not throw the window back to the first event. When a list comes
// without the event on show, the window turns to one that it does have.
TEST_F(EventWindows, AnEventThatIsOverMakesRoomForTheNext)
{
    world.Receive(kTwoEvents);
    CUIPrice& window = *ui.GetUIPrice();
    window.ShowEvent(2);
    world.Receive(kTwoEvents);
    EXPECT_EQ(TextOf(window, "text_describe"), "two");
    world.Receive("BF 00 0100 03000000 E9030000 D9360000 00000000 00000000 05'three' 01'a' 01'b' 05 0000");
    EXPECT_EQ(TextOf(window, "text_describe"), "three");
}

TEST_F(EventWindows, TheListOfEventsSaysWhetherThereIsAnythingToBidFor)
{
    const CUIEventProgress& list = *ui.GetUIEventProgress();
    ui.GetUIEventProgress()->SetVisible(true);
    // Runs frames first so that the list is laid out anew, then looks for the text among all that
    // is shown within the window's area.
    const auto expect = [&](const char* text) {
        world.Frames();
        EXPECT_THAT(ShownTexts(list.GetRegion()), testing::Contains(testing::HasSubstr(text)));
    };
    world.Receive(kTwoEvents);
    // Gives the two events a winner in turn. The text is checked before each message, so after the
    // first winner the one event still open has to be enough for bids to be taken.
    for (const char* event : {"01", "02"})
    {
        expect("Bids are taken");
        world.Receive("BF 06 " + std::string(event) + "000000 04'Sora' 0900000000000000");
    }
    expect("Nothing to bid for");
    world.Receive("BF 05 01000000");
    expect("Bids are taken");
}

// The name in the result is compared with the player's own: Sora's win leaves a button without
// effect, Mira's turns it into a claim.
TEST_F(EventWindows, OnlyTheWinnerClaimsThePrize)
{
    g_pMyPlayer->m_strName = "Mira";
    world.Receive(kTwoEvents);
    CUIPrice& window = *ui.GetUIPrice();
    window.SetVisible(true);

    world.Receive("BF 06 01000000 04'Sora' 0900000000000000");
    EXPECT_EQ(window.GetChildByID<CJ8UIButton>("button_bid")->GetText(), "Done");
    Press(window, "button_bid");
    EXPECT_THAT(world.TakeRequests("BF"), IsEmpty());

    world.Receive("BF 06 01000000 04'Mira' 0900000000000000");
    EXPECT_EQ(window.GetChildByID<CJ8UIButton>("button_bid")->GetText(), "Claim");
    Press(window, "button_bid");
    EXPECT_THAT(world.TakeRequests("BF"), ElementsAre("BF0301000000"));
    // A refused claim must stay open, as the next press shows by sending the same request. The
    // later message that carries the event's number settles it, and pressing then sends nothing.
    world.Receive("BF 07 2E27");  // for want of room
    Press(window, "button_bid");
    EXPECT_THAT(world.TakeRequests("BF"), ElementsAre("BF0301000000"));
    world.Receive("BF 04 01000000");
    Press(window, "button_bid");
    EXPECT_THAT(world.TakeRequests("BF"), IsEmpty());

    // Having claimed event 1 must not block event 2: what has been claimed is kept for each event
    // and not for the window as a whole.
    world.Receive("BF 06 02000000 04'Mira' 0900000000000000");
    window.ShowEvent(2);
    Press(window, "button_bid");
    EXPECT_THAT(world.TakeRequests("BF"), ElementsAre("BF0302000000"));
}

TEST_F(EventWindows, ABonusLeavesTheListWhenItsTimeIsOver)
{
    CUIEventProgress& list = *ui.GetUIEventProgress();
    list.SetVisible(true);
    // Looks two levels down for a box that holds a bonus. A missing list gives "no list" and a
    // list without a bonus gives an empty text, so the last check cannot pass just because nothing
    // was built.
    const auto text = [&]() -> std::string {
        CJ8UIString* const found = dynamic_cast<CJ8UIString*>(TestClient::Find("String_0", &list));
        for (const CJ8UIBase* part : list.GetChildren())
            for (const CJ8UIBase* box : part->GetChildren())
                if (const auto* event = dynamic_cast<const CUIEventBox*>(box); event && event->IsBonus())
                    return TextOf(*event, "String_0");
        return found ? "" : "no list";
    };
    world.Receive("E7 00 0000C03F 0A000000");
    EXPECT_EQ(text(), "Experience +150%, 1 min");
    world.Receive("E7 00 0000C03F 0A000000");
    EXPECT_EQ(text(), "Experience +50%, 1 min");
    // The bonus was given 0A000000, or 10 seconds, so 11 carry it past its end with no message
    // from the server to remove it.
    world.RunFor(11);
    EXPECT_EQ(text(), "");
}

// House 1 of the player, at a zone of its own.
constexpr std::string_view kOwnHouse = "AC 06 0A00 01000000 01000000 01 02'3d' 00006443 00000000 00009243";

// The house has id 0x10014, whose lower 16 bits are 0x14, or 20, the id of the character added
// first. Were the id cut to 16 bits anywhere, the house would replace that character.
TEST_F(EventWindows, AHouseKeepsOutOfTheWayOfOtherCharacters)
{
    world.AddNpc(20, 2101, TestWorld::Near(5, 0));
    const CLifeEntity* npc = g_pLifeEntityMgr->Find(20);
    world.Receive("AC 03 0A00 14000100 05000000 01000000 00000000 00006443 00000000 00009243 01 00 04'Bora'");
    EXPECT_EQ(g_pLifeEntityMgr->Find(20), npc);
    const auto* house = dynamic_cast<const CHouseEntity*>(g_pLifeEntityMgr->Find(0x10014));
    ASSERT_TRUE(house);
    EXPECT_TRUE(house->m_bOpenToVisitors);

    // One below the first id of a house.
    world.Receive("AC 03 0A00 E7FD0000 05000000 01000000 00000000 00006443 00000000 00009243 01 00 04'Bora'");
    EXPECT_FALSE(g_pLifeEntityMgr->Find(0xFDE7));
}

// Goes through tax, visitors and removal for the player's house, first in the window opened from
// afar and then at the house entity, which has the owner's number 1 but an id of its own.
TEST_F(EventWindows, TheOwnerPaysTheTaxAndOpensTheHouse)
{
    world.Receive(kOwnHouse);
    // The amount 8813000000000000 is 0x1388, or 5000, which the question shows as 5,000. The byte
    // before it is the state that the window marks with two exclamation marks.
    world.Receive("AC 0B 0A00 02 8813000000000000 01");
    CUIHouse& window = *ui.GetUIHouse();
    window.ShowOwnHouse();
    EXPECT_EQ(TextOf(window, "str_Tax"), "!!");
    Press(window, "Btn_Tax");
    EXPECT_THAT(world.MessageBoxText(), testing::HasSubstr("5,000"));
    Yes();
    EXPECT_THAT(world.TakeRequests("AC"), ElementsAre("AC0B01000000"));
    // Where the other answers have 0A00 this one has an error number. The tax must then still be
    // due, so the same press and request have to work again.
    world.Receive("AC 0B 2E27");  // for want of money
    Press(window, "Btn_Tax");
    Yes();
    EXPECT_THAT(world.TakeRequests("AC"), ElementsAre("AC0B01000000"));
    world.Receive("AC 0B 0A00 00 0000000000000000 01");
    EXPECT_FALSE(window.GetChildByID("Btn_Tax")->IsVisible());

    world.Click(window.GetChildByID("img_allowBase")->GetRegion().Center());
    // The request ends in 00, which asks for the house to be closed: the switch sends the opposite
    // of what it shows, and the house was open.
    EXPECT_THAT(world.TakeRequests("AC"), ElementsAre("AC0A010000000100000000"));
    world.Receive("AC 08 0A00 28000000 64000000");
    EXPECT_EQ(TextOf(window, "str_rest"), "40");

    // The same at the house itself.
    world.Receive("AC 03 0A00 14000100 01000000 01000000 00000000 00006443 00000000 00009243 01 00 04'Mira'");
    for (const bool due : {true, false})
    {
        world.Receive(due ? "AC 0B 0A00 01 8813000000000000 01" : "AC 0B 0A00 00 0000000000000000 01");
        // Opens the window on the first turn only. On the second the button has to vanish from a
        // window that is already open, by the message alone.
        if (due)
            window.ShowHouse(dynamic_cast<const CHouseEntity*>(g_pLifeEntityMgr->Find(0x10014)));
        EXPECT_EQ(window.GetChildByID("Btn_Tax")->IsVisible(), due);
    }

    Press(window, "Btn_Remove");
    Yes();
    // Names both the entity, 0x10014, and the house, 1, since the two numbers are unrelated.
    EXPECT_THAT(world.TakeRequests("AC"), ElementsAre("AC041400010001000000"));
    // A house message full of zeros means that the player has no house any more.
    world.Receive("AC 06 0A00 00000000 00000000 00 00 00000000 00000000 00000000");
    EXPECT_EQ(g_OwnHouse.id, 0);
}

// The tax belongs to one house. Losing the house clears it, and a house received later starts
// without it even though its message is the same to the byte.
TEST_F(EventWindows, AHouseThatIsGoneAsksForNoTax)
{
    world.Receive(kOwnHouse);
    world.Receive("AC 0B 0A00 02 8813000000000000 01");
    ui.GetUIHouse()->ShowOwnHouse();
    world.Receive("AC 06 0A00 00000000 00000000 00 00 00000000 00000000 00000000");
    EXPECT_FALSE(ui.GetUIHouse()->GetChildByID("Btn_Tax")->IsVisible());

    world.Receive(kOwnHouse);
    ui.GetUIHouse()->ShowOwnHouse();
    EXPECT_FALSE(ui.GetUIHouse()->GetChildByID("Btn_Tax")->IsVisible()) << "this is another one";
}

TEST_F(EventWindows, AHouseThatOwesTaxBlinksWhicheverIsToldFirst)
{
    constexpr std::string_view kTax = "AC 0B 0A00 01 8813000000000000 01";
    const auto& alarm = *ui.GetUIAlramButton()->GetChildByID<CJ8UIImage>("Image_8");
    // Tries both orders, because neither message can count on the other having come. The empty
    // house at the start of each turn wipes what the turn before left behind.
    for (const auto& [first, second] : {std::pair(kTax, kOwnHouse), std::pair(kOwnHouse, kTax)})
    {
        world.Receive("AC 06 0A00 00000000 00000000 00 00 00000000 00000000 00000000");
        world.Receive(first);
        world.Receive(second);
        world.RunFor(1.2);
        // The top eight bits of the colour are its opacity, so zero means that the picture is at
        // the dark end of a blink at this moment.
        EXPECT_EQ(alarm.GetColor() >> 24, 0);
    }
}

// The rest window opens when three things agree: a house message comes, the zone is a home, and
// the house last clicked is not somebody else's. Each step changes one of them.
TEST_F(EventWindows, WhoeverEntersTheGameAtHomeSeesHowRestedHeIs)
{
    const CUIRest& rest = *ui.GetUIRest();
    world.Receive(kOwnHouse);
    EXPECT_FALSE(rest.IsVisible());
    g_pTableMgr->zones.Find(TestWorld::kZoneId)->zoneType = ZoneType::Home;
    g_OwnHouse = {.clickedId = 77};
    world.Receive(kOwnHouse);
    EXPECT_FALSE(rest.IsVisible()) << "that is another's house";
    g_OwnHouse = {};
    world.Receive(kOwnHouse);
    EXPECT_TRUE(rest.IsVisible());
}

TEST_F(EventWindows, AHouseIsOpenOrClosedWhereverItIsShown)
{
    world.Receive(kOwnHouse);
    world.Receive("AC 03 0A00 14000100 01000000 01000000 00000000 00006443 00000000 00009243 01 00 04'Mira'");
    const auto& house = dynamic_cast<const CHouseEntity&>(*g_pLifeEntityMgr->Find(0x10014));
    CUIHouse& window = *ui.GetUIHouse();
    window.ShowOwnHouse();
    // Reads the name plate over the house and the mark in the window together. The opacity is
    // forced to full, so that only red, green and blue are compared.
    const auto look = [&] {
        return std::pair(house.GetPlate()->GetChildByID<CJ8UIString>("name")->GetColor() | 0xFF000000,
                         window.GetChildByID("img_allow")->IsVisible());
    };
    EXPECT_EQ(look(), std::pair(0xFFDCDC00, true));
    world.Receive("AC 0A 0A00 14000100 00");
    EXPECT_EQ(look(), std::pair(kWhite, false));
    // Fills the window afresh from the stored house, which would bring the mark back if the
    // message had changed only what was on the screen.
    window.ShowOwnHouse();
    EXPECT_EQ(look(), std::pair(kWhite, false));
}

TEST_F(EventWindows, TheTaxIsForTheOwnHouseWhateverIsClickedMeanwhile)
{
    world.Receive(kOwnHouse);
    world.Receive("AC 0B 0A00 02 8813000000000000 01");
    world.Receive("AC 03 0A00 14000100 05000000 01000000 00000000 00007A43 00002041 00007443 01 00 04'Bora'");
    world.RunFor(1);
    CUIHouse& window = *ui.GetUIHouse();
    window.ShowOwnHouse();
    // A point one unit above the house's foot is turned into a place on the screen and clicked
    // there. That makes 5 the clicked house, while the tax request below must still name house 1.
    world.Click(ProjectToScreen(g_pLifeEntityMgr->Find(0x10014)->GetPosition() + Vector3{0, 1, 0})->point);
    EXPECT_EQ(g_OwnHouse.clickedId, 5);
    Press(window, "Btn_Tax");
    Yes();
    EXPECT_THAT(world.TakeRequests("AC0B"), ElementsAre("AC0B01000000"));
}

TEST_F(EventWindows, AHouseThatLeavesTakesItsSwitchesAlong)
{
    world.Receive("AC 03 0A00 14000100 05000000 01000000 00000000 00006443 00000000 00009243 01 00 04'Bora'");
    CUIHouse& window = *ui.GetUIHouse();
    window.SetVisible(true);
    window.ShowHouse(dynamic_cast<const CHouseEntity*>(g_pLifeEntityMgr->Find(0x10014)));
    EXPECT_EQ(TextOf(window, "str_title") + TextOf(window, "str_name") + TextOf(window, "str_rest"),
              "CottageBora60");
    const CJ8UIBase& time = *window.GetChildByID("str_Time");
    EXPECT_EQ(time.GetTooltipText(), "How long the house will stand");
    world.Receive("AC 03 0A00 15000100 06000000 5A000000 00000000 00006443 00000000 00009A43 01 00 04'Bora'");
    window.ShowHouse(dynamic_cast<const CHouseEntity*>(g_pLifeEntityMgr->Find(0x10015)));
    EXPECT_EQ(time.GetTooltipText(), "How long it will last");
    window.ShowHouse(dynamic_cast<const CHouseEntity*>(g_pLifeEntityMgr->Find(0x10014)));
    // Removes the house whose details are on show. The window must let go of it: the name goes
    // blank, and the switch sends no request for an entity that no longer exists.
    world.Receive("AC 04 0A00 14000100");
    EXPECT_EQ(TextOf(window, "str_name"), "");
    world.Click(window.GetChildByID("img_allowBase")->GetRegion().Center());
    EXPECT_THAT(world.TakeRequests("AC"), IsEmpty());
}

TEST_F(EventWindows, OneWhoHasHarvestedStillRises)
{
    constexpr int kRisingClip = 728;
    const CPlayer& player = world.AddPlayer(30, TestWorld::Near(3, 0));
    world.Receive("AC 07 0A00 14000100 1E000000 01000000 00000000");
    // Expects clips 726, 727 and 728 in turn, one step for each answer to player 30 (1E000000). An
    // answer that comes again while he is getting up must not cut this short.
    for (int clip = kRisingClip - 2; clip <= kRisingClip; ++clip)
    {
        world.Frames();
        EXPECT_EQ(player.GetClip(), clip);
        world.Receive("AC 09 0A00 1E000000 3D000000");
    }

    // So does one who is refused the harvest.
    world.Receive("AC 07 0A00 14000100 07000000 01000000 00000000");
    // Waits for the middle clip, so that the refusal arrives while the harvest is under way.
    EXPECT_TRUE(world.RunUntil([] { return g_pMyPlayer->GetClip() == kRisingClip - 1; }));
    world.Receive("AC 09 4208");
    EXPECT_TRUE(world.RunUntil([] { return g_pMyPlayer->GetMotion() == Motion::Stand; }));
}

TEST_F(EventWindows, NobodyRestsOnFurnitureThatHasGone)
{
    world.Receive("AC 03 0A00 14000100 05000000 01000000 00000000 00007A43 00002041 00007443 01 00 04'Bora'");
    // The house stands at 250, 10, 244, so both players start one unit from it on either axis. The
    // codes 3 and 4 in the messages below make one sit and the other lie.
    const CPlayer& sitter = world.AddPlayer(30, OnGround({251, 0, 245}));
    const CPlayer& lazybones = world.AddPlayer(31, OnGround({251, 0, 245}));
    world.Receive("AC 07 0A00 14000100 1E000000 03000000 00000000");
    world.Receive("AC 07 0A00 14000100 1F000000 04000000 00000000");
    world.RunFor(2);
    EXPECT_EQ(sitter.GetActionState(), ActionState::Sitting);
    EXPECT_EQ(lazybones.GetActionState(), ActionState::LyingDown);
    world.Receive("AC 04 0A00 14000100");
    world.Frames(2);
    for (const CPlayer* player : {&sitter, &lazybones})
        EXPECT_EQ(player->GetActionState(), ActionState::Standing);
}

TEST_F(EventWindows, TheThirdHunterNeedsAPermit)
{
    // More than the 250 (FA000000) in hunter 3's entry, so that it is the missing permit that
    // keeps the question from opening.
    g_pMyPlayer->m_llMoney = 300;
    std::string list = "D7 01";
    for (const std::string_view entry :
         {"01000000 02000000 01 01'a'", "02000000 00000000 02 00", "03000000 FA000000 00 00"})
        list += " " + std::string(entry);
    // Fills the list up to hunter 12. Two hex digits for the number and six zeros after it make
    // four bytes, low byte first.
    for (int i = 4; i <= 12; ++i)
        list += fmt::format(" {:02X}000000 00000000 00 00", i);
    world.Receive(list);
    ASSERT_TRUE(ui.GetUIHunterList()->IsVisible());

    // The areas count from zero, so this one is hunter 3.
    world.Click("area_2");
    CUIHunterStatus& status = *ui.GetUIHunterStatus();
    ASSERT_EQ(status.GetNumber(), 3);
    Press(status, "Btn_Send");
    EXPECT_FALSE(g_pMsgBox->IsVisible());

    g_pMyPlayer->AddInvenItem(ItemAt(350, kPermit));
    Press(status, "Btn_Send");
    Yes();
    // Hunter 3, then the permit's slot: 015E is 350.
    EXPECT_THAT(world.TakeRequests("D7"), ElementsAre("D702030000005E01"));

    // Shows the hunter with an empty state first, so that the time can only have come from the
    // message that follows.
    status.ShowHunter(3, {});
    world.Receive("D7 02 03000000 FA000000 01 04'1:30'");
    EXPECT_EQ(TextOf(status, "time"), "1:30");
    Press(status, "Btn_Cancel");
    Yes();
    EXPECT_THAT(world.TakeRequests("D7"), ElementsAre("D70303000000"));
}
}  // namespace
