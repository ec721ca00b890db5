/*
 * Feeds server messages to the client and compares the requests that it sends back. A stall
 * message begins with 55 and a kind; answers go on with a 16-bit result, where 0A00 means success,
 * and numbers are little-endian. A keeper asks with 55 09, puts items out at a price, opens with
 * 55 01 and closes with 55 02; a visitor asks with 55 03, buys with 55 04 and leaves with 55 05.
 * One window serves both roles, so late answers must not mix them up. The last test plays the
 * client against a random model of the server.
 */
#include "base/ByteReader.h"
#include "base/ByteWriter.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "tests/support/Hex.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestSkills.h"
#include "tests/support/TestWorld.h"
#include "tests/support/TooltipLines.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIString.h"
#include "windows/community/UIPartyMenuSelf.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/crafting/UIItemExchange.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIPersonShop.h"
#include "windows/items/UIShopLIstCash.h"
#include "windows/quest/UIPetStateButton.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "world/Trade.h"
#include "world/VisitedStall.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/Player.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

#include <gmock/gmock.h>

#include <deque>
#include <random>

using namespace sample_item;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;
using namespace sample_skill;

namespace
{
// 120 is 0x78, the 7800 in the messages below.
constexpr int kKeeperSid = 120;
// Enough for goods at 100 coins, too little for the one at 10,000,000,000 in SellsToAVisitor.
constexpr int64_t kMoney = 1'000'000'000;

class Stall : public testing::Test
{
protected:
    Stall()
    {
        g_pMyPlayer->m_iLevel = 20;
        g_pMyPlayer->m_llMoney = kMoney;
        world.AddPlayer(kKeeperSid, world.Near(6, 0)).m_strShopTitle = "Herbs";
        // Throws away what the setup has sent, so a test sees its own requests.
        world.TakeRequests();
    }

    // Needs an own item in the slot. TakeItem opens the keypad, whose item.toSlot names the cell
    // that was chosen. The price has to be set before the keypad is hidden, because hiding it
    // without a price takes the item out of the stall again.
    void Put(int slot, int64_t price)
    {
        stall.TakeItem(*OwnIconAt(slot));
        CUICalculation& keypad = *g_pUIHandler->GetUICalculation();
        ASSERT_TRUE(keypad.IsVisible());
        stall.SetCellPrice(keypad.item.toSlot, price);
        keypad.SetVisible(false);
    }

    std::string Text(std::string_view id)
    {
        // The labels catch up with the window's state in the frames, so these have to run before
        // the text is read.
        world.Frames();
        return stall.GetChildByID<CJ8UIString>(id)->GetString();
    }

    TestWorld world;
    CUIPersonShop& stall = *g_pUIHandler->GetUIPersonShop();
};

TEST_F(Stall, SellsWhatThePlayerPutsOut)
{
    ItemInstance sabre = ItemAt(15, kSabre);
    // The three options that are not zero give the +3 in the name.
    sabre.options = {1, 0, 1, 1};
    g_pMyPlayer->AddInvenItem(sabre);
    g_pMyPlayer->AddInvenItem(ItemAt(16, kPelt, 7));
    g_pMyPlayer->AddInvenItem(ItemAt(17, kKey));

    CUIPartyMenuSelf& menu = *g_pUIHandler->GetUIPartyMenuSelf();
    const auto askForStall = [&] {
        menu.SetVisible(true);
        world.Click(menu.GetPos() + Point{40, 80});
        return world.TakeRequests();
    };
    g_pMyPlayer->WalkTo(world.Near(9, 0));
    world.Frames();
    EXPECT_THAT(askForStall(), Not(Contains("550900"))) << "on the way";
    // The result is true although no request goes out, so it does not tell whether the server was
    // asked.
    EXPECT_TRUE(CUIPersonShop::AskForStall());
    EXPECT_THAT(world.TakeRequests(), Not(Contains("550900"))) << "nor by the bag's button";
    g_pMyPlayer->ResetToStand();
    EXPECT_THAT(askForStall(), Contains("550900"));
    world.Receive("55 09 0A00 00");
    EXPECT_EQ(stall.GetDragRect().right, stall.GetRegion().right) << "the bag lies there";
    stall.TakeItem(*OwnIconAt(17));
    EXPECT_FALSE(OwnIconAt(17)->IsDisabled()) << "it must stay in the bag";
    Put(15, 1000);
    stall.TakeItem(*OwnIconAt(16));
    world.Press(TestClient::Key::Enter);
    EXPECT_TRUE(g_pUIHandler->GetUICalculation()->IsVisible()) << "nobody means a single coin by that";
    g_pUIHandler->GetUICalculation()->SetVisible(false);
    world.Frames();
    EXPECT_FALSE(OwnIconAt(16)->IsDisabled()) << "it has got no price";
    stall.TakeItem(*OwnIconAt(16));
    world.Click(*stall.GetChildByID("Area_Inven1"), TestClient::MouseButton::Right);
    EXPECT_FALSE(OwnIconAt(16)->IsDisabled() || g_pUIHandler->GetUICalculation()->IsVisible());
    Put(16, 70);
    // The name and price of cell 0 and the number in cell 1, joined into one string.
    EXPECT_EQ(Text("Text_ItemName0") + Text("Text_Price0") + Text("Text_Num1"),
              "[+3] Golden Sabre1,000 coins7");

    world.Click("Edit_Title");
    world.Type("ab");
    // The second click must keep what has been typed; the request below carries it as 02'ab'.
    world.Click("Edit_Title");  // to correct it
    CPlayer& keeper = *g_pLifeEntityMgr->FindPlayer(kKeeperSid);
    const Vector3 place = keeper.GetPosition();
    // A selling keeper on the player's own spot blocks the start. His old place is kept so that he
    // can be sent back and the next try succeeds.
    keeper.m_iShopState = ShopState::Selling;
    keeper.SetPosition(g_pMyPlayer->GetPosition());
    world.Click("Button_Start");
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "another stall stands here";
    keeper.SetPosition(place);
    // The first click starts the sale and brings Button_Stop under the pointer. The second must
    // not press that button, so a single request goes out.
    world.DoubleClick(*stall.GetChildByID("Button_Start"));  // the other button takes its place
    // After the title comes the number of items, then slot, cell and 64-bit price of each: slot 15
    // in cell 0 for 0x3E8 = 1000, and slot 16 in cell 1 for 0x46 = 70.
    EXPECT_THAT(
        world.TakeRequests(),
        ElementsAre(ToHex(Hex("55 01 02'ab' 02 0F00 0000 E803000000000000 1000 0100 4600000000000000"))));
    world.Receive("55 01 0A00");

    // A sale names the cell, the new balance and the buyer. The balance is a total and not the
    // proceeds: the money goes from kMoney to 1.
    world.Receive("55 07 0A00 0000 0100000000000000 7800");
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(15), nullptr);
    EXPECT_EQ(g_pMyPlayer->m_llMoney, 1);
    EXPECT_TRUE(stall.IsVisible());

    // The player closes the stall while the next sale is on its way.
    world.Click("Button_Stop");
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5502"));
    // The stop has been requested but not answered, so this sale still counts and must take the
    // item of cell 1.
    world.Receive("55 07 0A00 0100 0200000000000000 7800");
    world.Receive("55 02 0A00");
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(16), nullptr);
    EXPECT_EQ(g_pMyPlayer->m_llMoney, 2);
}

TEST_F(Stall, SellsToAVisitor)
{
    // An item record: the 32-bit id 3001, two bytes, count 5, slot 20 and 34 zero bytes. In a list
    // of goods its cell and 64-bit price follow.
    const std::string potion = "B90B0000 00 00 0500 1400" + std::string(68, '0');
    stall.VisitPlayer(kKeeperSid);
    stall.VisitPlayer(kKeeperSid);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("55037800")) << "one visit at a time";
    world.RunFor(5.1);
    stall.VisitPlayer(kKeeperSid);
    EXPECT_THAT(world.TakeRequests(), testing::Contains("55037800")) << "unless no answer comes";

    // Two goods: cell 3 at 100 coins, and cell 9 at 0x2540BE400, which is 10,000,000,000 and more
    // than the player has.
    world.Receive("55 03 0A00 02" + potion + "0300 6400000000000000" + potion + "0900 00E40B5402000000");
    EXPECT_EQ(Text("Edit_Title"), "Herbs");
    EXPECT_TRUE(stall.GetChildByID("Area_Inven11")->IsVisible()) << "more than half the cells";
    world.TakeRequests();

    const auto dragToBag = [&](std::string_view cell, int slot) {
        world.Click(*stall.GetChildByID(cell));
        const CJ8UIBase& area = *g_pUIHandler->GetInventory()->GetChildByID("Area_Base_0");
        // Bag cells are 38 apart, seven to a row, and begin with slot 11. Slot 20 has index 9, so
        // it is in column 2 of row 1, and the click lands at 92, 54 inside the area.
        world.Click(area.GetPos() + Point{38 * ((slot - 11) % 7) + 16, 38 * ((slot - 11) / 7) + 16});
    };
    dragToBag("Area_Inven9", 20);
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "too dear";
    dragToBag("Area_Inven3", 20);
    // The request names the keeper, cell 3 and bag slot 0x14, which is 20.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("55047800"
                                                  "0300"
                                                  "1400"));

    // On the way to the next stall nothing can be bought at the last.
    stall.VisitPlayer(kKeeperSid);
    world.TakeRequests();
    dragToBag("Area_Inven3", 21);
    EXPECT_THAT(world.TakeRequests(), IsEmpty());
    stall.EndVisitRequest();

    // The answer finds its item even when the player is at another stall, whose goods it leaves alone.
    stall.SetVisible(false);
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5505"));
    const std::string pelts =
        " 0A00 01 A10F0000 00 00 0500 1400" + std::string(68, '0') + "0300 6400000000000000";
    // Changed goods do not open a closed window; the answer to a visit, 55 03, does.
    world.Receive("55 08" + pelts);
    EXPECT_FALSE(stall.IsVisible()) << "the player has left";
    world.Receive("55 03" + pelts);
    // This answers the purchase made at the first stall. The stall now open has goods in cell 3 as
    // well, and their 5 must stay, so the item for slot 20 has to come from what was remembered
    // with the request.
    world.Receive("55 06 0A00 0300 1400 0700000000000000");
    EXPECT_EQ(Text("Text_Num0") + Text("Text_Num3"), "5");
    ASSERT_TRUE(g_pMyPlayer->GetInvenItem(20));
    EXPECT_EQ(g_pMyPlayer->GetInvenItem(20)->count, 5);
    EXPECT_EQ(g_pMyPlayer->m_llMoney, 7);

    // The answer to having left the last one.
    world.TakeRequests();
    world.Receive("55 05 0A00");
    EXPECT_FALSE(stall.IsVisible());
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "a second such request would close the next one";

    world.Receive("55 03" + pelts);
    world.Receive("55 02 0A00");
    EXPECT_FALSE(stall.IsVisible()) << "its keeper has closed it";

    world.Receive("55 03" + pelts);
    world.TakeRequests();
    EXPECT_TRUE(CUIPersonShop::AskForStall());
    // The order matters: the visit is ended before the player's own stall is asked for.
    EXPECT_THAT(world.TakeRequests(), ElementsAre("5505", "550900")) << "no keeper is a visitor";
}

TEST_F(Stall, StandsBesideTheBagThatFillsItWhateverItsWidth)
{
    CUIChrInventory_New& bag = *g_pUIHandler->GetInventory();
    for (const std::string_view hasAllCells : {"00", "01"})
    {
        // The bag's button is pressed again in both rounds, and the stall has to line up with the
        // left edge that the bag then has.
        bag.ReceiveMessage(bag.GetChildByID("Button_2"), UIMessage::Click);
        world.Receive(std::string("55 09 0A00") + std::string(hasAllCells));
        EXPECT_TRUE(bag.IsVisible());
        EXPECT_EQ(stall.GetRegion().right, bag.GetPos().x) << hasAllCells;
        stall.SetVisible(false);
    }
}

TEST_F(Stall, GoesOnSellingWhenItIsAskedForAgain)
{
    g_pMyPlayer->AddInvenItem(ItemAt(15, kPelt, 7));
    world.Receive("55 09 0A00 00");
    Put(15, 70);
    world.Click("Button_Start");
    world.Receive("55 01 0A00");
    world.TakeRequests();
    // False because the stall is selling already. The answer that follows must neither change it
    // nor cause a request.
    EXPECT_FALSE(CUIPersonShop::AskForStall());
    world.Receive("55 09 0A00 00");
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    // A late sale finds what was sold, wherever it lies by then.
    stall.SetVisible(false);
    // The stack on sale moves to slot 16 and another of the same kind takes slot 15, so neither
    // the old slot nor the item id is enough to find what was sold.
    g_pMyPlayer->MoveInvenItem(15, 16);
    g_pMyPlayer->AddInvenItem(ItemAt(15, kPelt, 2));
    world.Receive("55 07 0A00 0000 0100000000000000 7800");
    EXPECT_TRUE(g_pMyPlayer->GetInvenItem(15));
    EXPECT_FALSE(g_pMyPlayer->GetInvenItem(16));
}

// Behind the counter nobody can move or fall.
TEST_F(Stall, NeverKeepsItsKeeperFromWhatHappens)
{
    g_pMyPlayer->AddInvenItem(ItemAt(15, kPelt, 7));
    // Builds a running stall from scratch: permission, an item with its price, the start and its
    // confirmation. Nothing is sold in this test, so the item in slot 15 can be put out again on
    // the next call.
    const auto sell = [this] {
        world.Receive("55 09 0A00 00");
        Put(15, 70);
        world.Click("Button_Start");
        world.Receive("55 01 0A00");
        world.TakeRequests();
        return g_pMyPlayer->IsStallShown();
    };
    constexpr int kPoseBehindTheCounter = 245;
    ASSERT_TRUE(sell());
    const Vector3 there = world.Near(4, 0);
    // Message 24 carries x and z as floats and moves the player from the server's side.
    world.Receive("24" + HexFloat(there.x) + HexFloat(there.z));
    EXPECT_TRUE(g_pMyPlayer->IsStallShown()) << "it comes along";
    g_pMyPlayer->Teleport(world.Near(20, 0));
    world.Frames(2);
    EXPECT_FALSE(g_pMyPlayer->IsStallShown()) << "but not as far as that";
    EXPECT_THAT(world.TakeRequests(), Contains("5502"));

    ASSERT_TRUE(sell());
    // Closing takes the counter away at once, without waiting for the server, and a start that is
    // confirmed afterwards must not bring it back.
    stall.SetVisible(false);
    EXPECT_FALSE(g_pMyPlayer->IsStallShown()) << "the answer may never come";
    world.RunFor(1);
    EXPECT_NE(g_pMyPlayer->GetClip(), kPoseBehindTheCounter);
    world.Receive("55 01 0A00");
    EXPECT_FALSE(g_pMyPlayer->IsStallShown()) << "or be late";

    ASSERT_TRUE(sell());
    // Kills the player. The stall has to end by itself, and 5502 has to tell the server so.
    world.Receive("12 01");
    world.RunFor(5);
    EXPECT_EQ(g_pMyPlayer->GetLifeState(), LifeState::Dead);
    EXPECT_THAT(world.TakeRequests(), Contains("5502"));
}

TEST_F(Stall, HoldsItsKeeperWhateverIsOrderedMeanwhile)
{
    constexpr int kFoe = 20001;
    CMyPlayer& me = *g_pMyPlayer;
    // Skill, mana, stance, foe, walkable ground and a mount with health are all provided, because
    // without them the orders would come to nothing even with no stall in the way.
    g_SkillBook.techniques[0] = {.id = kWillowSword};
    g_SkillBook.techniques[0].PlaceSkill(0, kWillowCut, 1);
    me.SetMP(100);
    me.SetCombatStance(true, true);
    world.AddNpc(kFoe, 2001, world.Near(6, 0), -1);
    const GridCell start = GridCell::Of(world.Near(0, 0));
    for (int x = start.x; x <= start.x + 8; ++x)
        g_pTerrain->SetTileFlags(x, start.z, tile_flag::kWalkable);
    me.AddInvenItem(ItemAt(15, kPelt, 7));
    ItemInstance mount = ItemAt(item_slot::kPet, 6002, 100);
    mount.options[0] = 90;  // its health
    me.AddInvenItem(mount);

    // Gives four orders in a row, to use a skill, to follow, to ride and to visit a stall, and
    // returns what was sent. Requests that begin with CF are left out and count for neither
    // expectation.
    const auto order = [&] {
        g_pLifeEntityMgr->SelectTarget(kFoe);
        me.UseSkill(kWillowCut);
        g_pLifeEntityMgr->SelectTarget(kKeeperSid);
        CUIPartyMenuTarget& menu = *g_pUIHandler->GetUIPartyMenuTarget();
        menu.SetVisible(true);
        world.Click(menu.GetPos() + Point{40, 55});  // to follow
        g_pUIHandler->GetUIPetStateButton()->ToggleRide();
        // A list with one stall, of keeper 0x78 and titled ab. Clicking its row and then the
        // button asks for a visit.
        world.Receive("55 10 0A00 0100 7800 02 02'ab'");
        world.Click("String_Text0");
        world.Click("Button_0");
        world.RunFor(1);
        std::vector<std::string> sent = world.TakeRequests();
        std::erase_if(sent, [](const std::string& body) { return body.starts_with("CF"); });
        return sent;
    };
    world.Receive("55 09 0A00 00");
    Put(15, 70);
    world.Click("Button_Start");
    world.Receive("55 01 0A00");
    world.TakeRequests();
    EXPECT_THAT(order(), IsEmpty());
    stall.SetVisible(false);
    world.TakeRequests();
    // The same orders go through once the stall is closed, which shows that the stall was what
    // held them back.
    EXPECT_THAT(order(), AllOf(Contains(StartsWith("22")), Contains("5101"), Contains("55037800")));
}

TEST_F(Stall, StaysAsItIsWhileOthersBuyOrAsk)
{
    const std::string goods =
        " 0A00 01 A10F0000 00 00 0500 1400" + std::string(68, '0') + "0300 6400000000000000";
    stall.VisitPlayer(kKeeperSid);
    world.Receive("55 03" + goods);
    // The list of stalls and a question to trade arrive while the visitor looks at the goods. The
    // fresh goods that follow must leave the list, the question and the stall standing.
    world.Receive("55 10 0A00 0100 7800 02 02'ab'");
    world.Receive("53 01 0A00 7800");
    world.TakeRequests();
    world.Receive("55 08" + goods);
    EXPECT_THAT(world.TakeRequests(), IsEmpty()) << "neither a refusal nor a farewell";
    EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUIShopLIstCash>() && stall.IsVisible());
    EXPECT_NE(world.MessageBoxText(), "");
}

TEST_F(Stall, WhatIsOnThePointerCanBeBoughtAlsoWhenSomethingElseHasBeenSold)
{
    const std::string pelts = "A10F0000 00 00 0500 1400" + std::string(68, '0');
    const std::string first = pelts + "0300 6400000000000000";
    stall.VisitPlayer(kKeeperSid);
    world.Receive("55 03 0A00 02" + first + pelts + "0400 6400000000000000");
    world.Click("Area_Inven3");
    // The new list still has cell 3 but no longer cell 4. The item on the pointer came from cell
    // 3, so it must outlast the refresh.
    world.Receive("55 08 0A00 01" + first);
    EXPECT_EQ(Text("Text_Num3") + Text("Text_Num4"), "5");
    world.TakeRequests();
    // The point 16, 16 is inside the first bag cell, slot 11, which is the 0B00 in the request.
    world.Click(g_pUIHandler->GetInventory()->GetChildByID("Area_Base_0")->GetPos() + Point{16, 16});
    EXPECT_THAT(world.TakeRequests(), ElementsAre("55047800"
                                                  "0300"
                                                  "0B00"));
}

TEST_F(Stall, NoClickThatWasOnItsWayPaysARaisedPrice)
{
    const std::string pelts = "A10F0000 00 00 0500 1400" + std::string(68, '0') + "0300";
    stall.VisitPlayer(kKeeperSid);
    world.Receive("55 03 0A00 01" + pelts + "6400000000000000");
    world.RunFor(1);
    // The price in cell 3 rises from 0x64 = 100 to 0x65 = 101. A click straight after that is
    // ignored, while one a second later picks the item up.
    world.Receive("55 08 0A00 01" + pelts + "6500000000000000");
    world.Click("Area_Inven3");
    EXPECT_FALSE(CUIItemWndBase::IsItemPicked());
    world.RunFor(1);
    world.Click("Area_Inven3");
    EXPECT_TRUE(CUIItemWndBase::IsItemPicked());

    stall.SetVisible(false);
    world.Frames();
    stall.VisitPlayer(kKeeperSid);
    world.Receive("55 03 0A00 01" + pelts + "6500000000000000");
    world.Frames();
    world.Click("Area_Inven3");
    EXPECT_TRUE(CUIItemWndBase::IsItemPicked()) << "nothing has changed during this visit";
}

TEST_F(Stall, StaysOpenForWhoeverIsStillWalkingUpToIt)
{
    g_pMyPlayer->Teleport(world.Near(-20, 0));
    // The walk begins before the answer comes, so the stall opens while the player is still far
    // away. Distance must not close it during the approach; after the last teleport, with no walk
    // under way, it does.
    g_pMyPlayer->SetOff(world.Near(4, 0));
    stall.VisitPlayer(kKeeperSid);
    world.Receive("55 03 0A00 00");
    ASSERT_TRUE(world.RunUntil([] { return !g_pMyPlayer->IsBusy(); }, 30));
    EXPECT_TRUE(stall.IsVisible());
    g_pMyPlayer->Teleport(world.Near(-20, 0));
    world.Frames();
    EXPECT_FALSE(stall.IsVisible());
}

// The news that the visited stall closes would close the own one.
TEST_F(Stall, NobodyKeepsAStallWhileVisitingAnother)
{
    const std::string goods =
        "55 03 0A00 01 A10F0000 00 00 0500 1400" + std::string(68, '0') + "0300 6400000000000000";
    const std::string prepared = "55 09 0A00 00";
    // Both answers arrive in both orders. Either way the visit is given up with 5505 and the
    // player's own stall is what stays open.
    for (const auto& replies : {std::pair(goods, prepared), std::pair(prepared, goods)})
    {
        world.Receive(replies.first);
        world.TakeRequests();
        world.Receive(replies.second);
        EXPECT_THAT(world.TakeRequests(), ElementsAre("5505"));
        EXPECT_TRUE(stall.IsVisible() && !stall.IsVisitorView());
        stall.SetVisible(false);
    }

    // Nor does a late answer end a trade.
    g_Trade.partnerSid = kKeeperSid;
    world.Receive("53 02 0A00");
    for (const std::string& reply : {goods, prepared})
    {
        world.Receive(reply);
        EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUIItemExchange>() && !stall.IsVisible());
    }

    // Nor does it open for the dead.
    world.Receive("12 01");
    for (const std::string& reply : {goods, prepared})
    {
        world.Receive(reply);
        EXPECT_FALSE(stall.IsVisible());
    }
}

TEST_F(Stall, ABookNamesThePriceThatItsKeeperHasSet)
{
    g_pMyPlayer->AddInvenItem(ItemAt(15, kNotes));
    world.Receive("55 09 0A00 00");
    Put(15, 70);
    world.Frames();
    // The price must come from the cell, here 70, so it is read from the icons inside the stall;
    // children that are not item icons are passed over.
    for (CJ8UIBase* child : stall.GetChildren())
        if (auto* icon = dynamic_cast<CUIItemIcon*>(child))
            EXPECT_THAT(TooltipLines(*icon), Contains("Price: 70"));
}

TEST_F(Stall, AQuestionLeavesThePriceThatIsBeingTyped)
{
    g_pMyPlayer->AddInvenItem(ItemAt(15, kPelt, 7));
    world.Receive("55 09 0A00 00");
    stall.TakeItem(*OwnIconAt(15));
    world.Receive("53 01 0A00 7800");
    // The click answers the question and must not reach the keypad. The item stays dim because its
    // cell is still waiting for a price.
    world.Click("Button_Cancel");
    EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUICalculation>());
    EXPECT_TRUE(OwnIconAt(15)->IsDisabled());

    g_pMyPlayer->DeleteInvenItem(15);
    world.Frames();
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUICalculation>()) << "there is nothing left to price";
}

// The other end of the wire. It answers late, refuses now and then, and says some things twice.
class Market
{
public:
    explicit Market(std::mt19937& random) : m_random(random) {}

    void Take(const Bytes& request)
    {
        constexpr uint16_t kRefused = 50030;
        ByteReader in(request);
        in.Skip(1);
        const uint8_t sub = in.U8();
        // One request in five is refused. The draw is made for each request, even for kind 5,
        // whose answer does not use it.
        const bool accepted = !Chance(5);
        const auto reply = [&](uint8_t what) {
            return ByteWriter().U8(Command::PersonShop).U8(what).U16(accepted ? 10 : kRefused);
        };
        switch (sub)
        {
        case 1:
            in.Text8();
            // A refused start reads no items and leaves the stall as it was.
            for (int left = accepted ? in.U8() : 0; left > 0; --left)
            {
                const int slot = in.U16();
                stall[in.U16()] = slot;
                in.I64();
            }
            return Say(reply(1));
        // A stop empties the stall whatever result the answer carries.
        case 2: stall.clear(); return Say(reply(2));
        // A visit refills the same four goods, so there is something to buy again.
        case 3: goods = {{0, kSword}, {1, kPelt}, {2, kRuby}, {8, kFox}}; return Say(ListGoods(reply(3)));
        case 4:
        {
            in.Skip(2);
            const int cell = in.U16();
            const int slot = in.U16();
            // A purchase also fails when the goods are gone or the bag slot is taken. The refusal
            // carries no cell, slot or balance.
            if (!accepted || !goods.contains(cell) || bag.contains(slot))
                return Say(ByteWriter().U8(Command::PersonShop).U8(6).U16(kRefused));
            // extract removes the entry and hands over its item id in one step, so the same goods
            // cannot be sold twice.
            bag[slot] = goods.extract(cell).mapped();
            ++bought;
            // 10 is the price that ListGoods quotes, just as 25 in SellSomething is the price that
            // the test sets.
            money -= 10;
            return Say(reply(6).U16(static_cast<uint16_t>(cell)).U16(static_cast<uint16_t>(slot)).I64(money));
        }
        case 5: return Say(ByteWriter().U8(Command::PersonShop).U8(5).U16(10));
        case 9: return Say(reply(9).U8(Chance(2)));
        }
    }

    void SellSomething()
    {
        if (stall.empty())
            return;
        // A copy of the entry, because erase destroys the one in the map.
        const auto [cell, slot] = *stall.begin();
        stall.erase(cell);
        bag.erase(slot);
        money += 25;
        ++sold;
        Say(ByteWriter()
                .U8(Command::PersonShop)
                .U8(7)
                .U16(10)
                .U16(static_cast<uint16_t>(cell))
                .I64(money)
                .U16(kKeeperSid));
    }

    std::map<int, int32_t> bag;
    std::map<int, int> stall;  // the slots of what is on sale, by cell
    std::map<int, int32_t> goods;
    int64_t money = kMoney;
    std::deque<Bytes> replies;
    int bought = 0;
    int sold = 0;

    bool Chance(unsigned outOf) { return m_random() % outOf == 0; }

private:
    // About one answer in six is queued twice, so the client must not book the same purchase or
    // sale a second time.
    void Say(const ByteWriter& reply)
    {
        replies.push_back(reply.Data());
        if (Chance(6))
            replies.push_back(reply.Data());
    }

    ByteWriter ListGoods(ByteWriter reply)
    {
        reply.U8(static_cast<uint8_t>(goods.size()));
        // The same layout as the goods in the tests above: id, two bytes, count 1, slot 20, 34
        // zero bytes, cell and price.
        for (const auto& [cell, item] : goods)
            reply.I32(item).U8(0).U8(0).U16(1).U16(20).Zeros(34).U16(static_cast<uint16_t>(cell)).I64(10);
        return reply;
    }

    // Shared with the test, which must keep it alive. Server and player draw from one generator,
    // so the seed fixes the whole run.
    std::mt19937& m_random;
};

TEST_F(Stall, LosesAndDoublesNothingWhateverTheServerSaysAndWhen)
{
    std::mt19937 random(20);
    Market market(random);
    // Both sides begin with the same twenty items, pelts in the odd slots and swords in the even
    // ones.
    for (int slot = 11; slot < 31; ++slot)
    {
        market.bag[slot] = slot % 2 ? kPelt : kSword;
        g_pMyPlayer->AddInvenItem(ItemAt(slot, market.bag[slot]));
    }

    const auto pick = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    const auto play = [&](int action) {
        // Drawn from slots 11 to 50 whatever the action. At first only 11 to 30 are filled, so the
        // icon is often null.
        CUIItemIcon* icon = OwnIconAt(11 + pick(40));
        switch (action)
        {
        case 0:
            if (!stall.IsVisible())
                CUIPersonShop::AskForStall();
            return;
        case 1:
            if (!stall.IsVisible())
                stall.VisitPlayer(kKeeperSid);
            return;
        case 2:
        case 3:
            if (icon && stall.IsVisible())
                stall.TakeItem(*icon);
            return;
        case 4:
        case 5:
            // An open keypad stands for an item without a price. Two times in three it gets 25,
            // otherwise its cell is emptied. The keypad is hidden last, as in Put.
            if (CUICalculation& keypad = *g_pUIHandler->GetUICalculation(); keypad.IsVisible())
            {
                if (pick(3) > 0)
                    stall.SetCellPrice(keypad.item.toSlot, 25);
                else
                    stall.RemoveCell(keypad.item.toSlot);
                keypad.SetVisible(false);
            }
            return;
        case 6: stall.ReceiveMessage(stall.GetChildByID("Button_Start"), UIMessage::Click); return;
        case 7:
            if (pick(4) == 0)
                stall.SetVisible(false);
            return;
        case 8:
        case 9:
            // Cells 0 to 8 are tried, but goods lie in 0, 1, 2 and 8 at most, so some tries do
            // nothing. The bag slot may be taken, which the market answers with a refusal.
            if (const auto good = market.goods.find(pick(9));
                good != market.goods.end() && stall.IsVisible() && stall.IsVisitorView())
                stall.Buy({.itemId = good->second, .count = 1, .toSlot = static_cast<uint16_t>(good->first)},
                          11 + pick(40));
            return;
        // Action 10 is a sale, which reaches the client without any request from it.
        default: return market.SellSomething();
        }
    };

    for (int step = 0; step < 2000; ++step)
    {
        play(pick(11));
        // 2000 steps of 0.2 seconds make 400 seconds, so waits such as the one for an unanswered
        // visit can run out on the way.
        world.GetClock().Advance(0.2);
        for (const std::string& request : world.TakeRequests())
            market.Take(Hex(request));
        // None to three answers arrive in a step, so they fall behind the requests and often come
        // when the player has already gone on.
        for (int late = pick(4); late > 0 && !market.replies.empty(); --late)
        {
            world.Receive(ToHex(market.replies.front()));
            market.replies.pop_front();
        }
        // While answers are under way the two sides may differ. They have to agree once the queue
        // is empty.
        if (!market.replies.empty())
            continue;
        ASSERT_EQ(g_pMyPlayer->m_llMoney, market.money) << step;
        for (int slot = 11; slot < 67; ++slot)
        {
            const ItemInstance* own = g_pMyPlayer->GetInvenItem(slot);
            ASSERT_EQ(own ? own->itemId : 0, market.bag.contains(slot) ? market.bag[slot] : 0)
                << step << " " << slot;
            // With the stall closed no item may be left dim, whatever happened to the requests
            // about it.
            ASSERT_FALSE(own && !stall.IsVisible() && OwnIconAt(slot)->IsDisabled()) << step << " " << slot;
        }
    }
    // Guards against a run in which hardly anything was traded and the comparisons above proved
    // nothing.
    EXPECT_GT(market.bought, 10);
    EXPECT_GT(market.sold, 10);
}
}  // namespace
