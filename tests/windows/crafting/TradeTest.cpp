/*
 * Plays a trade between two players by feeding the client the server's messages in hex and
 * checking the requests it sends, the question on screen and the bag. Open puts a partner into
 * g_Trade and lets the server accept; then come offers (53 04), items taken back (53 08), locks
 * (53 09), the question whether to agree (53 13) and the end (53 10 or 53 03). Requests pile up in
 * world until they are taken, so tests clear them before the step they look at. The last test
 * replaces the fixed order with random events and checks after each that no item is lost.
 */
#include "world/Trade.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "net/PacketFields.h"
#include "net/commands/TradeCommands.h"
#include "settings/OptionMgr.h"
#include "tests/support/Hex.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestSkills.h"
#include "tests/support/TestWorld.h"
#include "ui/UIMsgBox.h"
#include "windows/crafting/UIItemExchange.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

#include <gmock/gmock.h>

#include <random>

using namespace sample_item;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
// Written 6500 in the messages, low byte first. The player's own number appears there as 0700.
constexpr int kPartnerSid = 0x65;
constexpr int kFirst = 11;

// Ten bytes describe the item, and 34 zero bytes fill the record up to 44. Options that the item
// has are therefore not written.
std::string Record(const ItemInstance& item)
{
    ByteWriter out;
    out.I32(item.itemId).U8(item.state).U8(item.grade).U16(item.count).U16(item.slot);
    return ToHex(out.Zeros(34).Data());
}

// The reply to an offer, for either side: result, who offers, the cell in the window and the item.
// The slot inside the record tells the client which item of the bag is meant when the offer is the
// player's own.
std::string Offered(int sid, int cell, const ItemInstance& item, std::string_view result = "0A00")
{
    return "53 04" + std::string(result) +
           ToHex(ByteWriter().U16(static_cast<uint16_t>(sid)).U8(static_cast<uint8_t>(cell)).Data()) +
           Record(item);
}

class Trading : public testing::Test
{
protected:
    Trading()
    {
        world.AddPlayer(kPartnerSid, world.Near(2, 0)).SetName("Sora");
        world.TakeRequests();
    }

    // Skips the invitation by naming the partner directly; the reply then opens the window. What
    // the client sends meanwhile is dropped.
    void Open()
    {
        g_Trade.partnerSid = kPartnerSid;
        world.Receive("53 02 0A00");
        world.TakeRequests();
    }

    TestWorld world;
    // Must stay below world, as members are built in the order of their declaration and the window
    // is looked up while the fixture is being built.
    CUIItemExchange& window = *g_pUIHandler->GetUIItemExchange();
};
}  // namespace

TEST_F(Trading, AQuestionIsAnsweredOnceAndOnlyWhenThePlayerIsFree)
{
    world.Receive("53 01 0A00 FF00");
    EXPECT_EQ(g_Trade.partnerSid, Trade::kNobody) << "somebody out of view";

    // With trading switched off the client refuses by itself and shows no question. In the answer
    // 00 means no and 01 yes, followed by the number of the one who asked.
    g_pOptionMgr->tradePermit = false;
    world.Receive("53 01 0A00 6500");
    g_pOptionMgr->tradePermit = true;
    EXPECT_EQ(TestClient::MessageBoxText(), "");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5302006500"));

    world.Receive("53 01 0A00 6500");
    EXPECT_EQ(TestClient::MessageBoxText(), "Sora wants to trade, or to share secrets. Do you accept?");
    // While the question is open, somebody else is refused at once, and the same partner asking
    // again causes no second answer.
    world.Receive("53 01 0A00 6600");
    world.Receive("53 01 0A00 6500");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5302006600")) << "busy with the question";
    EXPECT_EQ(g_Trade.partnerSid, kPartnerSid);
    // A click right after a question appears doesn't count, so the test waits a second before it
    // answers.
    world.RunFor(1);
    world.Click("Button_Cancel");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5302006500"));
    world.RunFor(12);
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "no time runs out for what has been refused";

    world.Receive("53 01 0A00 6500");
    world.RunFor(1);
    world.Click("Button_OK");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5302016500"));
}

TEST_F(Trading, ARefusedRequestBarsNoOther)
{
    g_Trade.opening.SendCommand(Request(Command::Trade, TradeSub::Invite).U16(kPartnerSid));
    g_Trade.partnerSid = kPartnerSid;
    world.Receive("53 01 8017 0000");
    EXPECT_EQ(g_Trade.partnerSid, Trade::kNobody);
    // Removes the invitation itself. If the refusal left the request waiting, calling it off would
    // show up within the next 12 seconds.
    world.TakeRequests();
    world.RunFor(12);
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "there is nothing to call off";
}

TEST_F(Trading, NeitherSkillsNorFightsLeadAwayFromIt)
{
    constexpr int kFoe = 20001;
    CMyPlayer& me = *g_pMyPlayer;
    g_SkillBook.techniques[0] = {.id = sample_skill::kWillowSword};
    g_SkillBook.techniques[0].PlaceSkill(0, sample_skill::kWillowCut, 1);
    me.SetMP(100);
    me.SetCombatStance(true, true);
    world.AddNpc(kFoe, 2001, world.Near(12, 0), -1);
    const GridCell start = GridCell::Of(world.Near(0, 0));
    // The foe is 12 away and the ground towards it is made walkable, so that attacking sets the
    // player in motion and keeps him busy.
    for (int x = start.x; x <= start.x + 8; ++x)
        g_pTerrain->SetTileFlags(x, start.z, tile_flag::kWalkable);
    g_pLifeEntityMgr->SelectTarget(kFoe);

    // The round without a trade proves that the attack and the skill do keep the player busy;
    // otherwise the round with a trade would show nothing.
    for (const bool trades : {false, true})
    {
        me.Teleport(GridCellCentre(world.Near(0, 0)));
        me.ResetToStand();
        me.AttackTarget();
        world.RunFor(0.3);
        ASSERT_TRUE(me.IsBusy());
        if (trades)
            Open();
        world.Frames(3);
        EXPECT_NE(me.IsBusy(), trades);
        me.m_attack.repeats = true;
        me.UseSkill(sample_skill::kWillowCut);
        world.RunFor(0.5);
        EXPECT_NE(me.IsBusy(), trades);
    }
}

TEST_F(Trading, NobodyIsAskedToAgreeToATradeThatHasFailed)
{
    Open();
    world.Receive("53 13 0A00 0000 0000000000000000 00");
    // The failure has to remove the waiting question as well as report its reason. Once the reason
    // is closed, no question may come up behind it.
    world.Receive("53 10 D007");
    g_pMsgBox->Close(BoxAnswer::Ok);  // the reason
    EXPECT_EQ(TestClient::MessageBoxText(), "");
}

TEST_F(Trading, WhoHasClosedTheTradeIsNeitherAskedToAgreeNorLosesTheBag)
{
    Open();
    window.SetVisible(false);
    world.Receive("53 13 0A00 0000 0000000000000000 00");
    EXPECT_EQ(TestClient::MessageBoxText(), "");
    // The bag was opened along with the trade, but now it's open for another purpose, so the end
    // of the trade must not close it.
    g_pUIHandler->GetInventory()->SetVisible(true);  // for something else
    world.Receive("53 03 0A00");
    EXPECT_TRUE(g_pUIHandler->GetInventory()->IsVisible());
}

TEST_F(Trading, ALateRefusalDoesNotKeepTheTradeThatIsBeingCalledOff)
{
    Open();
    window.SetVisible(false);
    // The refusal arrives after the player has begun to call the trade off. It must not leave the
    // client busy, or the next invitation would be refused without a question.
    world.Receive("53 02 8017");
    world.RunFor(12);
    world.TakeRequests();
    world.Receive("53 01 0A00 6500");
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "the player can be asked again";
    EXPECT_NE(TestClient::MessageBoxText(), "");
}

TEST_F(Trading, EachStepHasItsBytesAndALockedSideStays)
{
    g_pMyPlayer->AddInvenItem(ItemAt(kFirst, kPotion, 3));
    Open();
    ASSERT_TRUE(window.IsVisible() && g_pUIHandler->GetInventory()->IsVisible());
    g_pMyPlayer->AddInvenItem(ItemAt(item_slot::kWeapon, kSword));
    window.TakeItem(*OwnIconAt(item_slot::kWeapon));
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "it must be taken off first";
    // The request holds slot 11 and the count 3 in four bytes. The item appears in the window when
    // the server's reply arrives, which the next step supplies.
    window.TakeItem(*OwnIconAt(kFirst));
    EXPECT_THAT(world.TakeRequests(), ElementsAre("53040B0003000000"));
    world.Receive(Offered(TestWorld::kMySid, 0, ItemAt(kFirst, kPotion, 3)));

    const Point cell = window.GetChildByID("Area_MyInven")->GetPos() + Point{10, 10};
    world.Click(cell, TestClient::MouseButton::Right);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("53080B0003000000"));
    // The second click of the pair must not undo the first, so one request to lock goes out.
    world.DoubleClick(*world.Find("Button_MyOK"));
    EXPECT_THAT(world.TakeRequests(), ElementsAre("530901"));
    EXPECT_TRUE(g_Trade.wantedLock);
    world.Receive("53 09 0A00 0700 00");
    EXPECT_FALSE(g_Trade.wantedLock) << "the server has not locked it";
    world.Receive("53 09 0A00 0700 01");
    world.Click(cell, TestClient::MouseButton::Right);
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    const std::string bothLocked = "53 13 0A00 0000 0000000000000000 00";
    world.Receive(bothLocked);
    // The partner's lock is gone, so the question is withdrawn until both sides are locked again.
    world.Receive("53 09 0A00 6500 00");
    EXPECT_EQ(TestClient::MessageBoxText(), "") << "the partner changes something";
    world.Receive(bothLocked);
    world.Receive(bothLocked);
    world.Click("Button_OK");
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "the click was on its way to the question before";
    EXPECT_TRUE(g_pMsgBox->GetRegion().Intersection(window.GetRegion()).IsEmpty());
    world.RunFor(1);
    world.Click("Button_OK");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5313"));
    EXPECT_EQ(TestClient::MessageBoxText(), "");
    // The end brings the money, E803 or 1000, and one item. The ruby goes into slot 11, which the
    // potion given away has just left.
    world.Receive("53 10 0A00 E803000000000000 01" + Record(ItemAt(kFirst, kRuby, 2)));
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(kFirst)->itemId, kRuby);
    EXPECT_EQ(g_pMyPlayer->m_llMoney, 1000);
    EXPECT_FALSE(window.IsVisible());
    EXPECT_FALSE(g_Trade.wantedLock);
}

TEST_F(Trading, WhatThePartnerChangesTakesThePlayersLockBack)
{
    Open();
    for (const std::string& change :
         {Offered(kPartnerSid, 0, ItemAt(kFirst, kRuby, 9)), std::string("53 08 0A00 6500 00"),
          std::string("53 06 0A00 6500 E803000000000000")})
    {
        world.Receive("53 09 0A00 0700 01");
        // The same change comes twice, but the lock is taken back with a single request. After the
        // server has confirmed this, a further change has nothing left to take back.
        world.Receive(change);
        world.Receive(change);
        EXPECT_THAT(world.TakeRequests(), ElementsAre("530900")) << change;
        world.Receive("53 13 0A00 0000 0000000000000000 00");
        EXPECT_EQ(TestClient::MessageBoxText(), "") << "the server has not heard of that yet";
        world.Receive("53 09 0A00 0700 00");
        world.Receive(change);
        EXPECT_THAT(world.TakeRequests(), IsEmpty()) << change;
    }

    // Once both sides are locked, the server may let them stay so.
    world.Receive("53 09 0A00 0700 01");
    world.Receive("53 08 0A00 6500 00");
    world.Receive("53 13 0A00 0000 0000000000000000 00");
    // The server refuses to unlock and reports the player as still locked. The question held back
    // since 53 13 can now be asked.
    world.Receive("53 09 8017 0700 01");
    EXPECT_EQ(TestClient::MessageBoxText(), "Do you agree with Sora on this?");
}

// The server's replies come late, twice, or for another cell than asked, and the window goes at any moment.
TEST_F(Trading, NoOrderOfRepliesLosesAnItemOrLeavesItDim)
{
    constexpr int kItems = 4;
    // A fixed seed gives the same events in every run, so a failing step can be repeated. The
    // remainder is taken by hand because the standard leaves the results of its distributions to
    // the library.
    std::minstd_rand random(11);
    const auto oneOf = [&random](int count) {
        return static_cast<int>(random() % static_cast<unsigned>(count));
    };
    // The counts run from 1 to 4, one for each slot, so a count that is lost or swapped shows at
    // once.
    for (int i = 0; i < kItems; ++i)
        g_pMyPlayer->AddInvenItem(ItemAt(kFirst + i, i % 2 ? kPotion : kSword, 1 + i));

    for (int step = 0; step < 600; ++step)
    {
        const int event = oneOf(12);
        const int slot = kFirst + oneOf(kItems);
        SCOPED_TRACE(testing::Message() << "step " << step << ", event " << event << ", slot " << slot);
        const ItemInstance item = *g_pMyPlayer->GetInvenItem(slot);
        // About one message in four concerns the partner's side, although the item shown is one of
        // the player's own.
        const int sid = oneOf(4) == 0 ? kPartnerSid : TestWorld::kMySid;
        const std::string side = sid == kPartnerSid ? "6500" : "0700";
        const std::string cell = fmt::format("{:02X}", oneOf(30));
        if (event < 2)
            Open();
        else if (event < 5)
            window.TakeItem(*OwnIconAt(slot));
        else if (event == 5)
            world.Receive(Offered(sid, oneOf(30), item));
        else if (event == 6)
            world.Receive(Offered(sid, oneOf(30), item, "D007"));
        else if (event == 7)
            world.Receive("53 08 0A00" + side + cell);
        else if (event == 8)
            world.Receive("53 09 0A00" + side + (oneOf(2) ? "01" : "00"));
        else if (event == 9)
            window.SetVisible(false);
        else if (event == 10)
            world.Receive(oneOf(2) ? "53 03 0A00" : "53 10 D007");
        else
            world.Receive("53 13 0A00 0000 0000000000000000 00");

        int dim = 0;
        for (int i = 0; i < kItems; ++i)
        {
            const CUIItemIcon* icon = OwnIconAt(kFirst + i);
            ASSERT_TRUE(icon);
            EXPECT_EQ(icon->item.count, 1 + i);
            dim += icon->IsDisabled();
        }
        // Items may be dim while a trade runs. Without one, none may be dim and no lock may be
        // wanted.
        ASSERT_TRUE(window.IsTrading() || (dim == 0 && !g_Trade.wantedLock));
    }

    // What is given in the end is what the server has accepted, and no more.
    world.Receive("53 03 0A00");
    // Of two items one is accepted and the other still waits for its reply when the window closes.
    // The success that follows takes the first from the bag and gives the second back undimmed.
    Open();
    world.Receive(Offered(TestWorld::kMySid, 3, ItemAt(kFirst, kSword)));
    window.TakeItem(*OwnIconAt(kFirst + 1));  // never answered
    window.SetVisible(false);
    world.Receive("53 10 0A00 0000000000000000 00");
    EXPECT_FALSE(g_pMyPlayer->GetInvenItem(kFirst));
    ASSERT_TRUE(g_pMyPlayer->GetInvenItem(kFirst + 1));
    EXPECT_FALSE(OwnIconAt(kFirst + 1)->IsDisabled());
}
