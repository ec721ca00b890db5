// Whatever the player is asked ends without an answer when what it was about has gone.
//
// A case for each text of the message table that asks something; a new one without a case stands out.
#include "data/TableMgr.h"
#include "tests/support/AuctionBodies.h"
#include "tests/support/GuildBodies.h"
#include "tests/support/Hex.h"
#include "tests/support/TestItems.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIManager.h"
#include "ui/Question.h"
#include "ui/UIMsgBox.h"
#include "windows/character/UIBattleRealm.h"
#include "windows/character/UIBottle.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/character/UIMemorial.h"
#include "windows/character/UISingong.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/UIChatListRow.h"
#include "windows/chat/UIChatListWnd.h"
#include "windows/community/UIMasterInfo.h"
#include "windows/community/UIMunpaSimple_ex.h"
#include "windows/community/UIMunpa_MemberOfficial.h"
#include "windows/community/UIParty.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/community/UIPost.h"
#include "windows/community/UIPostSub.h"
#include "windows/crafting/UIItemChange2.h"
#include "windows/crafting/UIItemChangeDress.h"
#include "windows/crafting/UIItemCube.h"
#include "windows/crafting/UIItemDelete.h"
#include "windows/crafting/UIItemExchange.h"
#include "windows/crafting/UIItemHandover.h"
#include "windows/crafting/UIItemMakingInv.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/crafting/UIItem_Teleport.h"
#include "windows/events/UIBoardGame.h"
#include "windows/events/UIChamhap.h"
#include "windows/events/UIHouse.h"
#include "windows/events/UIHunterStatus.h"
#include "windows/events/UIPrice.h"
#include "windows/items/ItemUse.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIAuctionHouse.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIWasteBasket.h"
#include "windows/items/UIZazaCashNew.h"
#include "windows/maps/UIPKSystem.h"
#include "windows/maps/UIWorldMap.h"
#include "windows/quest/UIKillerSearch.h"
#include "windows/quest/UIQuestWindow.h"
#include "windows/shell/OpenWithBag.h"
#include "windows/shell/UICalculation.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIWarpMenu.h"
#include "windows/shell/WhileOpen.h"
#include "world/House.h"
#include "world/Premium.h"
#include "world/Trade.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRequests.h"
#include "world/overhead/OverheadLabel.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace sample_item;

namespace
{
// Written low byte first in the packets below, where it reads 6500.
constexpr int kSora = 101;
constexpr int kBagSlot = 11;
// These are hex digits, so they stand for 34 zero bytes.
const std::string kRestOfRecord(68, '0');

struct Case
{
    const char* what;
    // Brings the question up, and tells whose it is.
    std::function<Asker()> ask;
    // The question is put by the number keypad and not by the message box, so FindYes has to look
    // there.
    bool isNumber = false;
};

class Asking : public testing::Test
{
protected:
    // Gives the character what the questions presuppose: money, a high level, another player 3
    // steps away, and the lead of a guild with a second member who can be expelled. The cases
    // share this one world, so what one of them changes is still there for the next.
    Asking()
    {
        CMyPlayer& me = *g_pMyPlayer;
        me.m_llMoney = 10'000'000;
        me.m_iLevel = 150;
        // This 77 is the 4D000000 that stands before Sora's name in the packets below.
        world.AddPlayer(kSora, TestWorld::Near(3, 0)).m_iTID = 77;
        world.Receive(ToHex(OwnGuildBody(
            1, "White Peak",
            {{.id = me.GetTID(),
              .name = me.GetName(),
              .level = 10,
              .position = guild_position::kLeader,
              .online = 1,
              .zoneId = 2},
             {.id = 4, .name = "Chun", .level = 120, .position = 2, .online = 1, .zoneId = 2}})));
    }

    CJ8UIBase& Show(CJ8UIBase& window)
    {
        window.SetVisible(true);
        // The frames let the window catch up with its data before a test looks for its buttons or
        // icons.
        world.Frames();
        return window;
    }
    // As a click would, wherever the button lies.
    void Push(const CJ8UIBase& window, std::string_view id)
    {
        CJ8UIBase* button = window.GetChildByID(id);
        // Ends just this function, so the caller goes on without the click; the missing question
        // is then noticed by the test itself.
        ASSERT_TRUE(button) << id;
        // The parent is told directly and the pointer takes no part, so a button that lies behind
        // another window works too.
        button->GetParent()->ReceiveMessage(button, UIMessage::Click);
        world.Frames();
    }
    Asker Press(CJ8UIBase& window, std::string_view id)
    {
        Push(Show(window), id);
        // The window turns into an Asker here, which is how the test later knows whose closing has
        // to end the question.
        return window;
    }
    CUIItemIcon& Own(const ItemInstance& item)
    {
        // Each case is asked four times, so the slot may still hold the item from the time before.
        g_pMyPlayer->DeleteInvenItem(item.slot);
        g_pMyPlayer->AddInvenItem(item);
        Show(*ui.GetInventory());
        // Looked up after the frames in Show, when the bag has had the chance to make an icon for
        // the new item. The reference is good until the slot changes again.
        return *OwnIconAt(item.slot);
    }
    // Carries it from the bag to a place in the window.
    void Put(const ItemInstance& item, CJ8UIBase& window, std::string_view place)
    {
        CJ8UIBase* area = window.GetChildByID(place);
        ASSERT_TRUE(area) << place;
        // The item has to be in the pointer's hand before the press, as the window takes what is
        // being carried.
        ui.PickUpItem(&Own(item));
        // A little inside the area, since its corner itself would be a borderline hit.
        world.MoveMouse(area->GetPos() + Point{16, 16});
        area->GetParent()->ReceiveMessage(area, UIMessage::IconLeftPress);
    }
    static ItemTableRow& AddKind(int kind)
    {
        constexpr int32_t kItem = 880000;
        // The potion lends the new row sensible values for whatever a case does not set. The copy
        // brings the potion's id and kind along, so both are set again afterwards: kind 86 becomes
        // item 880086.
        ItemTableRow& row = g_pTableMgr->items.Add(kItem + kind) = *ItemTable::Find(kPotion);
        row.id = kItem + kind;
        row.kind = static_cast<uint8_t>(kind);
        return row;
    }
    Asker Use(const ItemTableRow& row, ItemState state = ItemState::Plain)
    {
        UseOwnItem(Own(ItemAt(kBagSlot, row.id, 1, state)));
        world.Frames();
        // Using an item from the bag makes the bag the asker, so closing the bag must end the
        // question.
        return *ui.GetInventory();
    }

    static const CJ8UIBase* FindYes(const Case& c)
    {
        // Null stands for no question: a hidden box or keypad still has its button, so visibility
        // is tested first. Both call their yes Button_OK.
        const CJ8UIBase* asks = g_pMsgBox;
        if (c.isNumber)
            asks = g_pUIHandler->GetUICalculation();
        return asks->IsVisible() ? TestClient::Find("Button_OK", asks) : nullptr;
    }

    TestWorld world;
    CUIHandler& ui = *g_pUIHandler;
};

bool IsQuestion(const MessageTableRow& row)
{
    // Goes by the text alone, so a new row with a question mark anywhere in it is asked for a case
    // without further ado.
    return row.text.find('?') != std::string::npos;
}

// The ids that the last loop of the test accepts without a case. A question that is neither
// reached by a case nor listed here makes it fail.
constexpr int32_t kNotTriedHere[] = {
    // Others ask these, and they stay.
    8049, 8074, 10001, 30016, 30020, 32074, 50001, 50050,
    // Asked before the character is in the world.
    10014, 53182, 53183, 53224,
    // Asks for a name.
    50009,
    // Shown as another text, with the price.
    41001,
    // Need another server: the messenger's, or one to move to.
    50004, 53062};

// Whether the row's text, with anything in place of its marks, is part of what is shown.
bool Says(const std::string& shown, const std::string& row)
{
    // Pieces must come in the order of the row. For "Sell [item] for [price]?" these are "Sell ",
    // " for " and "?", and each is looked for behind the end of the one before, so "Sell a cap for
    // 5?" fits and "for 5? Sell" does not.
    size_t from = 0;
    for (size_t at = 0; at < row.size();)
    {
        // Without a further mark this is the end of the row, and the piece is all that is left.
        const size_t mark = std::min(row.find('[', at), row.size());
        const std::string piece = row.substr(at, mark - at);
        const size_t found = shown.find(piece, from);
        if (found == std::string::npos)
            return false;
        from = found + piece.size();
        // Goes on behind the closing bracket. If there is none, the position passes the end and
        // the loop is over.
        at = std::min(row.find(']', mark), row.size()) + 1;
    }
    // An empty row has no piece that could be missing and would otherwise fit any text.
    return !row.empty();
}

// Takes each case through the same steps. The question is brought up and answered with yes once,
// to learn which requests that sends. Then it is brought up anew for each way of losing its
// subject, and after that neither Enter nor a click on the old place of the button may send one of
// those requests. At the end, each question in the message table must have been seen or be listed
// as not tried.
TEST_F(Asking, EndsWithWhatItIsAbout)
{
    // One item record as the waste basket's packet carries it: 10 bytes written out and the zeros
    // behind them.
    const std::string sword = "E9030000 00 00 0100 0000" + kRestOfRecord;
    CUIAuctionHouse& house = *ui.GetUIAuctionHouse();
    // Hands the body straight to the window, without the packet header that world.Receive is
    // given, and lets the frames run so that the rows exist before a button is pushed.
    const auto auction = [&](const Bytes& body) {
        ByteReader in(body);
        house.OnAuctionPacket(in);
        world.Frames();
    };
    // The merchant stands 2 steps away and is selected before the server opens the shop, so the
    // window has somebody it belongs to.
    const auto openShop = [&] {
        world.AddNpc(20001, 1002, TestWorld::Near(2, 0), kNoCamp);
        g_pLifeEntityMgr->SelectTarget(20001);
        world.Receive("57 03 01 01000000");
    };
    std::vector<Case> cases{
        {"destroying an item",
         [&]() -> Asker {
             CUIChrInventory_New& bag = *ui.GetInventory();
             CUIItemIcon& icon = Own(ItemAt(kBagSlot, kPelt));
             // An earlier round may have left destroy mode on, and the button has to be pressed
             // from a known state.
             bag.LeaveDestroyMode();
             Push(bag, "Button_5");
             world.Click(icon);
             return bag;
         }},
        {"throwing an item away",
         [&]() -> Asker {
             // The question is about what the pointer carries, so the item is picked up before the
             // bag is asked to throw it away.
             ui.PickUpItem(&Own(ItemAt(kBagSlot, kPelt)));
             ui.GetInventory()->ConfirmThrowAway();
             return *ui.GetInventory();
         }},
        {"an item for the waste basket",
         [&]() -> Asker {
             Show(*ui.GetUIWasteBasket());
             ui.GetInventory()->ConfirmDiscard(Own(ItemAt(kBagSlot, kPelt)));
             return *ui.GetInventory();
         }},
        {"emptying the waste basket",
         [&]() -> Asker {
             world.Receive("AF 04 01" + sword);
             return Press(*ui.GetUIWasteBasket(), "btn_clear");
         }},
        {"taking something back from it",
         [&]() -> Asker {
             CUIWasteBasket& basket = *ui.GetUIWasteBasket();
             world.Receive("AF 04 01" + sword);
             Show(basket);
             // Relies on the icon of the record just received being the last child of the window.
             basket.ConfirmRestore(dynamic_cast<CUIItemIcon*>(basket.GetChildren().back()), 0);
             return basket;
         }},
        {"something to wear for a time",
         [&]() -> Asker {
             world.Click(Own(ItemAt(kBagSlot, kBorrowedSabre)), TestClient::MouseButton::Right);
             return *ui.GetInventory();
         }},
        {"a charm",
         [&]() -> Asker {
             world.Click(Own(ItemAt(kBagSlot, kCharm, 120)), TestClient::MouseButton::Right);
             return *ui.GetInventory();
         }},
        {"a delivery",
         [&]() -> Asker {
             world.Click(Own(ItemAt(327, kPelt)), TestClient::MouseButton::Right);
             return *ui.GetInventory();
         }},
        {"a part of a stack",
         [&]() -> Asker {
             // Splits the stack of 5 towards slot 12. The keypad asks for the number, which is why
             // this case is marked as one.
             ui.GetUICalculation()->Ask(*ui.GetInventory(), KeypadMode::Split,
                                        Own(ItemAt(kBagSlot, kPotion, 5)).item.Towards(12));
             return *ui.GetInventory();
         },
         true},
        {"the cash shop",
         [&]() -> Asker {
             world.Receive("64 01 0A00");
             CUIZazaCashNew& shop = *ui.GetUIZazaCashNew();
             Show(shop);
             shop.SelectTabAndGoods(3, 11102);
             // Enough for the goods; the case with too little money does the same with a balance
             // of 1 and gets another question.
             shop.SetBalances(100'000, 0);
             Push(shop, "btn_purchase_1");
             return shop;
         }},
        {"a house's tax",
         [&]() -> Asker {
             world.Receive("AC 06 0A00 01000000 01000000 01 02'3d' 00006443 00000000 00009243");
             world.Receive("AC 0B 0A00 02 8813000000000000 01");
             ui.GetUIHouse()->ShowOwnHouse();
             // The news about the tax has been received already, so the window's own request for
             // it is closed by hand before the button is pressed.
             ui.GetUIHouse()->EndTaxRequest();
             return Press(*ui.GetUIHouse(), "Btn_Tax");
         }},
        {"taking the house down",
         [&]() -> Asker {
             world.Receive("AC 06 0A00 01000000 01000000 01 02'3d' 00006443 00000000 00009243");
             world.Receive(
                 "AC 03 0A00 14000100 01000000 01000000 00000000 00006443 00000000 00009243 01 00 04'Mira'");
             // The packet names the house as 14000100, which is 0x00010014 with the low byte
             // first.
             ui.GetUIHouse()->ShowHouse(dynamic_cast<const CHouseEntity*>(g_pLifeEntityMgr->Find(0x10014)));
             return Press(*ui.GetUIHouse(), "Btn_Remove");
         }},
        {"sending a treasure hunter out",
         [&]() -> Asker {
             Show(*ui.GetUIHunterStatus());
             ui.GetUIHunterStatus()->ShowHunter(3, {});
             return Press(*ui.GetUIHunterStatus(), "Btn_Send");
         }},
        {"a bounty",
         [&]() -> Asker {
             world.Receive("57 18 00");
             CUIPKSystem& window = *ui.GetUIPKSystem();
             window.GetChildByID<CJ8UIEdit>("Edit_Name")->SetString("Kang");
             // The first tab sets a bounty; the case of a higher bounty takes the same steps on
             // the second.
             Push(window, "ButtonTap_0");
             world.Click(*window.GetChildByID("AreaCheck_2"));
             return Press(window, "Button_0");
         }},
        {"finding a killer",
         [&]() -> Asker {
             world.Receive("2F F2 01 01000000 01 41 01 02 03 04 00000000");
             return Press(*ui.GetUIKillerSearch(), "button0");
         }},
        {"forgetting a killer",
         [&]() -> Asker {
             world.Receive("2F F2 01 01000000 01 41 01 02 03 04 00000000");
             return Press(*ui.GetUIKillerSearch(), "delete0");
         }},
        {"a villager's service",
         [&]() -> Asker {
             world.Receive("57 22 E803000000000000");
             return Asker::Npc;
         }},
        {"what a villager takes",
         [&]() -> Asker {
             world.Receive("57 25 05000000 E803000000000000");
             return Asker::Npc;
         }},
        {"how many a villager takes",
         [&]() -> Asker {
             world.Receive("57 26 06000000 03000000");
             return Asker::Npc;
         }},
        {"dissolving the guild", [&]() -> Asker { return Press(*ui.GetUIMunpaSimple_ex(), "btn_5"); }},
        {"expelling from the guild",
         [&]() -> Asker { return Press(*ui.GetUIMunpa_MemberOfficial(), "Button_ok_1"); }},
        {"founding a master's group",
         [&]() -> Asker {
             world.Receive("8A 06");
             // Closes the request the window may still have out, as the packet above came without
             // being asked for. The other cases of this window do the same.
             ui.GetUIMasterInfo()->EndRequest();
             return Press(*ui.GetUIMasterInfo(), "Ui_Button_1");
         }},
        {"dissolving it",
         [&]() -> Asker {
             world.Receive(
                 "8A 07 00 01000000 04'Mira' 01 96000000 01 00 4D000000 04 04'Sora' 0C000000 02 01");
             ui.GetUIMasterInfo()->EndRequest();
             return Press(*ui.GetUIMasterInfo(), "Ui_Button_2");
         }},
        {"sending a disciple away",
         [&]() -> Asker {
             world.Receive(
                 "8A 07 00 01000000 04'Mira' 01 96000000 01 00 4D000000 04 04'Sora' 0C000000 02 01");
             ui.GetUIMasterInfo()->EndRequest();
             return Press(*ui.GetUIMasterInfo(), "Button_0");
         }},
        {"leaving the master",
         [&]() -> Asker {
             // The body of the two cases before with Sora and Mira changed over, so Sora is the
             // master now and the same Button_0 asks about leaving.
             world.Receive(
                 "8A 07 00 4D000000 04'Sora' 01 96000000 01 00 01000000 04 04'Mira' 0C000000 02 01");
             ui.GetUIMasterInfo()->EndRequest();
             return Press(*ui.GetUIMasterInfo(), "Button_0");
         }},
        {"asking for a disciple",
         [&]() -> Asker {
             world.Receive("8A 07 00 01000000 04'Mira' 01 96000000 01 00");
             // The player takes Sora's faction, so that a difference between the two cannot stand
             // in the way of the invitation.
             g_pMyPlayer->m_byFaction = g_pLifeEntityMgr->FindPlayer(kSora)->m_byFaction;
             ui.GetUIMasterInfo()->InviteTarget(kSora);
             // No window of its own stands behind this question, so closing windows does not apply
             // to it, but leaving the zone does.
             return Asker::Player;
         }},
        {"removing a party member",
         [&]() -> Asker {
             world.Receive(
                 "52 04 0A00 01 4D000000 04'Sora' 32000000 64000000 02 0000803F 00000040 05000000 0A000000 "
                 "69000000 00 00 00 FFFFFFFF 01");
             world.Receive("52 0B 00");
             return Press(*ui.GetUIParty(), "Button_0");
         }},
        {"a journey by the world map",
         [&]() -> Asker {
             world.Receive("50 01");
             // The last byte but one is 00 here; the dangerous journey below sends 01 in its place
             // and is asked about in other words.
             world.Receive("01 B9 0A00 03 00 01");
             return *ui.GetUIWorldMap();
         }},
        {"a journey to the battle realm",
         [&]() -> Asker {
             world.Receive("BB 03 00");
             CUIBattleRealm& window = *ui.GetUIBattleRealm();
             Show(window);
             // In the corner, the point 256 pixels into the map is sure to be as far up and left
             // on the screen as it can be.
             window.SetPos(0, 0);
             world.Click(window.GetChildByID("map")->GetPos() + Point{256, 256});
             return window;
         }},
        {"sending a letter",
         [&]() -> Asker {
             CUIPostSub& letter = *ui.GetUIPostSub();
             letter.OpenWrite();
             letter.GetChildByID<CJ8UIEdit>("Edit_0")->SetString("Sora");
             letter.GetChildByID<CJ8UIEdit>("Edit_1")->SetString("Hi");
             Push(letter, "Btn_2");
             world.Click("Button_0");
             return letter;
         }},
        {"deleting a letter",
         [&]() -> Asker {
             Show(*ui.GetUIPost());
             world.Receive("8B 01 0A00 0100 0500'Hello' 0400'Sora' 02000000 00 01000000 00 00");
             world.Click(*ui.GetUIPost()->GetChildByID("Image_0"));
             Push(*ui.GetUIPost(), "Btn_0");
             return *ui.GetUIPost();
         }},
        {"a bid",
         [&]() -> Asker {
             world.Receive(
                 "BF 00 0100 01000000 E9030000 D9360000 00000000 00000000 03'one' 01'a' 01'b' 05 0000");
             g_pMyPlayer->DeleteInvenItem(20);
             // The offer in the packet names D9360000, which is 14041, and 9 of that item are
             // enough for the bid of 5.
             g_pMyPlayer->AddInvenItem(ItemAt(20, 14041, 9));
             Show(*ui.GetUIPrice());
             ui.GetUIPrice()->ConfirmBid(1, 5);
             return *ui.GetUIPrice();
         }},
        {"too little for the cash shop",
         [&]() -> Asker {
             world.Receive("64 01 0A00");
             CUIZazaCashNew& shop = *ui.GetUIZazaCashNew();
             Show(shop);
             shop.SelectTabAndGoods(3, 11102);
             shop.SetBalances(1, 0);
             Push(shop, "btn_purchase_1");
             return shop;
         }},
        {"a purchase at the auction",
         [&]() -> Asker {
             Show(house);
             // Each answer is given before the next step: the found page for opening the house
             // here, and in the two cases below also the list of own offers for the second tab.
             auction(FoundPage({{1, kSword, 100}}));
             Push(*house.GetChildByID("base_item_1"), "btn_decision");
             return house;
         }},
        {"an offer to the auction",
         [&]() -> Asker {
             Show(house);
             auction(FoundPage({}));
             Push(house, "btn_tab_1");
             auction(OwnOffers({}));
             house.PlaceItemForSale(Own(ItemAt(kBagSlot, kPotion, 5)));
             house.SetPrice(1000);
             Push(*house.GetChildByID("base_register"), "btn_3");
             return house;
         }},
        {"taking an offer back",
         [&]() -> Asker {
             Show(house);
             auction(FoundPage({}));
             Push(house, "btn_tab_1");
             auction(OwnOffers({{6, kCharm, 400, 110}}));
             Push(*house.GetChildByID("base_item_0"), "btn_decision");
             return house;
         }},
        {"a purchase from a merchant",
         [&]() -> Asker {
             openShop();
             // The goods are icons among other children, so each child is tried and the spear is
             // found by its item id.
             for (CJ8UIBase* child : ui.GetUIItemShop()->GetChildren())
                 if (const auto* icon = dynamic_cast<CUIItemIcon*>(child);
                     icon && icon->item.itemId == kSpear)
                     ui.GetUIItemShop()->BuyItem(*icon);
             return *ui.GetUIItemShop();
         }},
        {"a sale to a merchant",
         [&]() -> Asker {
             openShop();
             ui.GetInventory()->ConfirmSell(Own(ItemAt(kBagSlot, kPelt)));
             return *ui.GetUIItemShop();
         }},
        {"forgetting a technique",
         [&]() -> Asker {
             // Row 2 gets a technique, so Button_Delete_2 has something to forget.
             g_SkillBook.SetRow(2, 7100);
             return Press(*ui.GetUISingong(), "Button_Delete_2");
         }},
        {"a day to remember",
         [&]() -> Asker {
             world.Receive("A9 01 00");
             for (const auto& [id, text] : {std::pair{"Edit_0", "3"}, {"Edit_1", "14"}})
                 ui.GetUIMemorial()->GetChildByID<CJ8UIEdit>(id)->SetString(text);
             world.Click(*ui.GetUIMemorial()->GetChildByID("Image_4"));
             return *ui.GetUIMemorial();
         }},
        {"the cube",
         [&]() -> Asker {
             OpenWithBag(*ui.GetUIItemCube());
             ui.GetUIItemCube()->TakeItem(Own(ItemAt(kBagSlot, 11091, 3)));
             Push(*ui.GetUIItemCube(), "button_accept");
             return *ui.GetUIItemCube();
         }},
        {"an appraisal",
         [&]() -> Asker {
             ItemInstance spear = ItemAt(kBagSlot, kSpear);
             spear.options[25] = 1;
             world.Click(Own(spear), TestClient::MouseButton::Right);
             return *ui.GetInventory();
         }},
        {"leaving the guild",
         [&]() -> Asker {
             // Only a leader dissolves the guild with this button, so a lower position turns the
             // same press into leaving. The rank stays for later cases, and those that need the
             // lead have to take it back.
             g_pMyPlayer->m_iGuildPosition = guild_position::kOfficial;
             return Press(*ui.GetUIMunpaSimple_ex(), "btn_5");
         }},
        {"a higher bounty",
         [&]() -> Asker {
             world.Receive("57 18 00");
             CUIPKSystem& window = *ui.GetUIPKSystem();
             window.GetChildByID<CJ8UIEdit>("Edit_Name")->SetString("Kang");
             Push(window, "ButtonTap_1");
             world.Click(*window.GetChildByID("AreaCheck_2"));
             Push(window, "Button_0");
             return window;
         }},
        {"a period that the server starts",
         [&]() -> Asker {
             Own(ItemAt(kBagSlot, kBorrowedSabre));
             // The slot is kBagSlot: 0B00 is 11 with the low byte first.
             world.Receive("59 20 0A00 0B00");
             return Asker::Player;
         }},
        {"a dangerous journey",
         [&]() -> Asker {
             world.Receive("50 01");
             world.Receive("01 B9 0A00 03 01 01");
             return *ui.GetUIWorldMap();
         }},
        {"what a hunter has found",
         [&]() -> Asker {
             // The state decides what the window offers: back from the hunt there is something to
             // receive, while a hunter who is away can be called back.
             ui.GetUIHunterStatus()->ShowHunter(3, {.state = HunterEntry::State::Back});
             return Press(*ui.GetUIHunterStatus(), "Btn_Receive");
         }},
        {"ending a charm",
         [&]() -> Asker { return Use(AddKind(item_kind::kChanceCharm), ItemState::Running); }},
        {"a hunter's return",
         [&]() -> Asker {
             ui.GetUIHunterStatus()->ShowHunter(3, {.state = HunterEntry::State::Away});
             return Press(*ui.GetUIHunterStatus(), "Btn_Cancel");
         }},
        {"reporting somebody",
         [&]() -> Asker {
             g_pLifeEntityMgr->SelectTarget(kSora);
             ui.GetUIPartyMenuTarget()->SetVisible(true);
             // Rows of the menu are 25 pixels apart and the first is hit at 55, so the row with
             // index 10 is hit at 55 + 250 = 305.
             world.Click(ui.GetUIPartyMenuTarget()->GetPos() + Point{40, 55 + 25 * 10});
             return Asker::Player;
         }},
        {"giving up a quest",
         [&]() -> Asker {
             world.Receive("57 40 01000000 0100 01000000" + HexZeros(36));
             CUIQuestWindow& book = *ui.GetUIQuestWindow();
             Show(book);
             // Picks the quest in the list first, since the button gives up the one that is
             // selected.
             world.Click(book.GetPos() + Point{80, 78});
             return Press(book, "btn_Cancel");
         }},
        {"a game with golden herbs",
         [&]() -> Asker {
             ui.GetUIChamhap()->AskMode();
             return Asker::Player;
         }},
        {"handing the guild over",
         [&]() -> Asker {
             CUIMunpa_MemberOfficial& window = *ui.GetUIMunpa_MemberOfficial();
             // The case of leaving the guild has lowered the rank in the shared world, and just a
             // leader can hand the guild over.
             g_pMyPlayer->m_iGuildPosition = guild_position::kLeader;
             Press(window, "Button_down_1");
             Push(window, "Button_5");
             return window;
         }},
        {"an item that still has time left",
         [&]() -> Asker {
             CUIChrInventory_New& bag = *ui.GetInventory();
             // The same steps as for destroying the pelt, but the time that has started on this
             // item leads to a different question.
             CUIItemIcon& icon = Own(ItemAt(kBagSlot, kBorrowedSabre, 1, ItemState::Started));
             bag.LeaveDestroyMode();
             Push(bag, "Button_5");
             world.Click(icon);
             return bag;
         }},
        {"leaving the board",
         [&]() -> Asker {
             world.Receive("A4 01 0A00 6500");
             world.RunFor(1);  // until it could have been read
             // Accepts the invitation, so the message box is free again for the question about
             // leaving.
             world.Click(*world.Find("Button_OK", g_pMsgBox));
             return Press(*ui.GetUIBoardGame(), "Button_Lose");
         }},
        {"leaving it in the middle of the game",
         [&]() -> Asker {
             world.Receive("A4 01 0A00 6500");
             world.RunFor(1);
             world.Click(*world.Find("Button_OK", g_pMsgBox));
             // This packet puts the game under way, which sets this case apart from the one
             // before.
             world.Receive("A4 03 0A00 0800 0800");
             return Press(*ui.GetUIBoardGame(), "Button_Close");
         }},
        {"melting what holds stones",
         [&]() -> Asker {
             world.Receive("57 16 01");
             ItemInstance sword = ItemAt(kBagSlot, kSword);
             // A filled first option is what makes the sword hold a stone, and without one there
             // would be less to ask about.
             sword.options[0] = 1;
             ui.GetUIItemMakingInv()->TakeItem(Own(sword));
             return Press(*ui.GetUIItemMakingInv(), "Button_OK");
         }},
        {"disposing of things",
         [&]() -> Asker {
             world.Receive("57 27");
             Put(ItemAt(kBagSlot, kSword), *ui.GetUIItemDelete(), "Area_Slot");
             return Press(*ui.GetUIItemDelete(), "Button_OK");
         }},
        {"a place for the travel book",
         [&]() -> Asker {
             constexpr int32_t kTravelBook = 11072;
             CUIItem_Teleport& book = *ui.GetUIItem_Teleport();
             Own(ItemAt(kBagSlot, kTravelBook));
             Show(book);
             book.SetItem(*ItemTable::Find(kTravelBook), kBagSlot);
             world.Frames();
             world.Click(*book.GetChildByID("Area_1"));
             Push(book, "Button_2");
             return book;
         }},
        {"handing options over",
         [&]() -> Asker {
             world.Receive("57 38 01");
             CUIItemHandover& window = *ui.GetUIItemHandover();
             ItemInstance cap = ItemAt(kBagSlot, 11101);
             cap.options = {10, 11};
             Put(cap, window, "Area_BeforeItem");
             Put(ItemAt(12, 11102), window, "Area_AfterItem");
             return Press(window, "Button_Start");
         }},
        {"taking a look",
         [&]() -> Asker {
             CUIItemChangeDress& window = *ui.GetUIItemChangeDress();
             window.Open(CUIItemChangeDress::Mode::TakeLook);
             // Two swords from slots 11 and 12 go to Area_0 and Area_1, as the window needs both
             // places filled.
             for (const int place : {0, 1})
                 Put(ItemAt(kBagSlot + place, kSword), *window.GetChildByID("base_itemRegister"),
                     fmt::format("Area_{}", place));
             return Press(window, "Button_1");
         }},
        {"giving it back",
         [&]() -> Asker {
             CUIItemChangeDress& window = *ui.GetUIItemChangeDress();
             window.Open(CUIItemChangeDress::Mode::RestoreLook);
             ItemInstance sword = ItemAt(kBagSlot, kSword);
             // The sword has to look like something else first, or there would be no look to give
             // back.
             sword.appearanceId = kSabre;
             Put(sword, *window.GetChildByID("base_result"), "Area_0");
             return Press(window, "Button_1");
         }},
        {"a charm for a change",
         [&]() -> Asker {
             const ItemInstance charm = ItemAt(12, 11042);
             CUIItemChange2& window = *ui.GetUIItemChange2();
             // The charm is in the bag before the window opens on it. It has slot 12, because the
             // ring below takes kBagSlot and Own would clear the charm away.
             Own(charm);
             window.Open(*ItemTable::Find(charm.itemId));
             window.SetCharm(charm);
             ItemInstance ring = ItemAt(kBagSlot, kRing);
             ring.options[25] = 2;
             Put(ring, window, "Area_item");
             return Press(window, "Btn_0");
         }},
        {"more than the bottle holds",
         [&]() -> Asker {
             ItemInstance bottle = ItemAt(kBagSlot, 12001);
             // The amount is kept with the low byte first: 0x1387 is 4999, so whatever is poured
             // in beyond 1 is too much.
             bottle.options = {0x87, 0x13};  // all but one of 5000
             CUIItemIcon& icon = Own(bottle);
             // Shift has to be down during the right click and up again afterwards, or the
             // following steps and cases would run with it held.
             world.KeyDown(TestClient::Key::LeftShift);
             world.Click(icon, TestClient::MouseButton::Right);
             world.KeyUp(TestClient::Key::LeftShift);
             ui.GetUIBottle()->TakeItem(Own(ItemAt(12, 12003)));
             return Press(*ui.GetUIBottle(), "button_0");
         }},
        {"selling something personal",
         [&]() -> Asker {
             openShop();
             // Kind 0 keeps the row free of a special use, so that the sub-kind alone changes the
             // question about the sale.
             ItemTableRow& row = AddKind(0);
             row.subKind = item_sub_kind::kPersonal;
             ui.GetInventory()->ConfirmSell(Own(ItemAt(kBagSlot, row.id)));
             return *ui.GetUIItemShop();
         }},
        {"a hunter's permit",
         [&]() -> Asker {
             // With the hunters 0 and 1 away, sending out number 3 is a matter for the permit that
             // goes into the bag below.
             for (const size_t busy : {0, 1})
                 g_OwnHouse.hunters[busy].state = HunterEntry::State::Away;
             Own(ItemAt(kBagSlot, AddKind(item_kind::kHunterPermit).id));
             ui.GetUIHunterStatus()->ShowHunter(3, {});
             return Press(*ui.GetUIHunterStatus(), "Btn_Send");
         }},
        {"returning a letter",
         [&]() -> Asker {
             Show(*ui.GetUIPost());
             world.Receive("8B 01 0A00 0100 0500'Hello' 0400'Sora' 02000000 00 01000000 00 00");
             // Opens the letter with number 1, the one the packet above has just delivered.
             ui.GetUIPostSub()->OpenRead(1, false);
             return Press(*ui.GetUIPostSub(), "Btn_1");
         }},
        {"points for the stats",
         [&]() -> Asker {
             g_pMyPlayer->m_info.statPoints = {12, 0};
             ui.GetUICharacterInfo()->SetPage(CharacterPage::Character);
             Show(*ui.GetUICharacterInfo());
             world.Click(*TestClient::Find("ButtonGroup_1_2", ui.GetUICharacterInfo()));
             // Asks for 5 of the 12 points, and Enter hands the number over; the question comes
             // after that.
             world.Type("5");
             world.Press(TestClient::Key::Enter);
             return *ui.GetUICharacterInfo();
         }},
        {"going to the cash shop", [&] { return Press(*ui.GetInventory(), "Button_1"); }},
        {"blocking somebody",
         [&]() -> Asker {
             world.Receive("71 03 6500 04'Sora' 0200'Hi'");
             // The line received last is at the back, and its front part is the one that answers a
             // right click with this question.
             world.Click(*ui.GetChatMgr()->GetListWindows().front()->GetLines().back().front(),
                         TestClient::MouseButton::Right);
             return Asker::Player;
         }},
        {"a trade",
         [&]() -> Asker {
             g_Trade = {.partnerSid = kSora};
             world.Receive("53 02 0A00");
             world.Receive("53 13 0A00 0000 0000000000000000 00");
             return *ui.GetUIItemExchange();
         }},
        {"more of a premium service",
         [&]() -> Asker {
             g_Premium.charms.resize(1);
             return Use(AddKind(52));
         }},
        {"a charge of it",
         [&]() -> Asker {
             // Removes the entry that the case before has left, since with a service running the
             // item would add to it instead.
             g_Premium.charms.clear();
             ItemTableRow& row = AddKind(86);
             row.equipPos = equip_pos::kCounter;
             return Use(row);
         }},
    };
    // Each kind of decoration has a question of its own.
    HouseTableRow& lamp = g_pTableMgr->houses.Add(99) = *g_pTableMgr->houses.Find(90);
    // The copy brought the id 90 along, so it is set again; the different kind is what leads to
    // the other question.
    lamp.id = 99;
    lamp.kind = 3;
    // The loop variable is captured by value because the cases run after the loop, when a
    // reference to it would dangle. In the packet, 90 is written as 5A and 99 as 63.
    for (const int32_t decoration : {90, 99})
        cases.push_back({"taking a decoration away", [&, decoration]() -> Asker {
                             world.Receive(
                                 "AC 06 0A00 01000000 01000000 01 02'3d' 00006443 00000000 00009243");
                             world.Receive(fmt::format("AC 03 0A00 15000100 01000000 {:02X}000000 00000000 "
                                                       "00006443 00000000 00009A43 01 00 04'Mira'",
                                                       decoration));
                             // This house is 15000100 in the packet and so 0x10015 here, apart
                             // from the own house used above.
                             ui.GetUIHouse()->ShowHouse(
                                 dynamic_cast<const CHouseEntity*>(g_pLifeEntityMgr->Find(0x10015)));
                             return Press(*ui.GetUIHouse(), "Btn_Remove");
                         }});
    for (const bool open : {false, true})
        cases.push_back({"a gate", [&, open]() -> Asker {
                             constexpr int32_t kGate = 2901;
                             // The gate is placed from the same start each time, 3 and 5 steps
                             // off, so its place on the screen does not depend on the case before.
                             g_pMyPlayer->Teleport(TestWorld::Near(0, 0));
                             CHumanEntity& gate =
                                 world.AddNpc(20002, kGate, TestWorld::Near(3, 5), g_pMyPlayer->m_iCamp);
                             gate.SetMaxMP(1);
                             // An empty gauge stands for an open gate and a full one for a closed
                             // one, and the two have a question each.
                             gate.SetMP(open ? 0 : 1);
                             world.RunFor(0.5);
                             // Aims one unit above the ground, at the body of the gate and not at
                             // its foot.
                             world.Click(ProjectToScreen(gate.GetPosition() + Vector3{0, 1, 0})->point,
                                         TestClient::MouseButton::Right);
                             return Asker::Npc;
                         }});

    const struct
    {
        const char* what;
        // Tells from the asker whether this end concerns the question at all; the others are
        // skipped.
        std::function<bool(const Asker&)> applies;
        std::function<void(const Asker&)> happen;
    } ends[] = {
        {"its window closes", [](const Asker& asker) { return asker.IsWithin(*g_pJ8UIManager); },
         [](const Asker& asker) {
             // Walks over a copy of the list, as hiding a window may change the manager's own list
             // under the loop.
             for (CJ8UIBase* window : std::vector(g_pJ8UIManager->GetChildren()))
                 if (window->IsVisible() && asker.IsWithin(*window))
                     window->SetVisible(false);
         }},
        {"the player walks away", [](const Asker& asker) { return asker.Is(Asker::Npc); },
         [this](const Asker&) {
             // The player comes straight back, so a question that was merely hidden by the
             // distance would show up again and be noticed. The frames in between let the distance
             // take effect.
             g_pMyPlayer->Teleport(TestWorld::Near(20, 0));
             world.Frames(2);
             g_pMyPlayer->Teleport(TestWorld::Near(0, 0));
         }},
        {"the player is in another zone", [](const Asker& asker) { return !asker.Is(Asker::Others); },
         [this](const Asker&) {
             // All windows are closed before the zone is left, so this end covers a question
             // without a window as well.
             ui.CloseAll();
             ui.LeaveZone();
         }},
    };

    std::set<ItemUse> uses;
    // Takes one kind for each use that asks, as insert succeeds just for the first. The range
    // relies on the order of ItemUse, so a new asking use placed between Ask and AskDice gets a
    // case by itself. The kind is captured by value, since the case runs after the loop.
    for (int kind = 1; kind < 256; ++kind)
        if (const ItemUse use = KindOf(static_cast<uint8_t>(kind)).use;
            use >= ItemUse::Ask && use <= ItemUse::AskDice && use != ItemUse::AskRandomBox &&
            uses.insert(use).second)
            cases.push_back({"an item's use", [this, kind] { return Use(AddKind(kind)); }});
    // Added behind all the others, because the cases share one world and this one leaves the
    // character in need of a revival.
    cases.push_back({"paying for a revival", [&]() -> Asker {
                         world.Receive("12 01");
                         world.RunFor(4);
                         world.Receive("12 02 01 00 00");
                         return Press(*ui.GetUIWarpMenu(), "Button_2");
                     }});
    // The ids of all question rows that some case has put on the screen, gathered for the check at
    // the end.
    std::set<int32_t> asked;
    for (const Case& c : cases)
    {
        SCOPED_TRACE(c.what);
        // Brings each question up from the same state: no focus, no open windows, the player back
        // in place and no request waiting.
        const auto ask = [&] {
            world.GetClock().Advance(1);  // what is said after an answer can be read
            world.Frames();
            CJ8UIEdit::ReleaseAllFocus();
            ui.CloseOpenWindows();
            g_pMyPlayer->Teleport(TestWorld::Near(0, 0));  // a click on what has gone leads away
            // A request left over from an earlier round would hold back the same one now, and the
            // question might not come up.
            Pending::EndAll();
            // Drops what the cleaning up has sent, and the second call below what led to the
            // question, so that whatever is taken later comes from the answer.
            world.TakeRequests();
            const Asker asker = c.ask();
            world.TakeRequests();
            return asker;
        };
        ask();
        // Without a question the rest would prove nothing, so the whole test stops here.
        ASSERT_TRUE(FindYes(c));
        // Goes by what the player reads, with names and numbers in place of the marks, so one text
        // may fit several rows and count for each.
        for (const MessageTableRow& row : g_pTableMgr->messages)
            if (IsQuestion(row) && Says(world.MessageBoxText(), row.text))
                asked.insert(row.id);
        world.Click(*FindYes(c));
        // What a yes sends. These requests are the measure for all the ends below.
        const std::vector<std::string> wanted = world.TakeRequests();

        for (const auto& end : ends)
        {
            // The asker is known once the question is up, so it is asked even for an end that
            // turns out not to apply.
            const Asker asker = ask();
            if (!end.applies(asker))
                continue;
            SCOPED_TRACE(end.what);
            const CJ8UIBase* button = FindYes(c);
            ASSERT_TRUE(button);
            // Noted while the question is still up; afterwards the button may have no place any
            // more.
            const Point place = button->GetRegion().Center();
            end.happen(asker);
            EXPECT_FALSE(FindYes(c));
            // The end itself may send something, such as the closing of a window, and that is not
            // an answer.
            world.TakeRequests();
            // Tries both ways of saying yes, the key and a click where the button was.
            world.Press(TestClient::Key::Enter);
            world.Click(place);
            // Compares with the requests of a yes instead of expecting none, because the click may
            // now hit something else that sends a request of its own.
            for (const std::string& request : world.TakeRequests())
                EXPECT_EQ(std::ranges::count(wanted, request), 0) << request;
        }
    }
    // Holds the cases against the whole table, so a question without a case is reported with its
    // text.
    for (const MessageTableRow& row : g_pTableMgr->messages)
        if (IsQuestion(row))
            EXPECT_TRUE(asked.contains(row.id) || std::ranges::count(kNotTriedHere, row.id) > 0)
                << "\"" << row.text << "\" has no case";
}

// Its text seldom says what it is about: the player sees that in the window.
TEST_F(Asking, EndsWhenItsWindowTurnsToSomethingElse)
{
    // Gives null for an id that is unknown or belongs to something else than a house.
    const auto houseOf = [](int sid) {
        return dynamic_cast<const CHouseEntity*>(g_pLifeEntityMgr->Find(sid));
    };
    const struct
    {
        const char* what;
        std::function<void()> ask;
        // Changes what the asking window shows while it stays open, so closing cannot be what ends
        // the question.
        std::function<void()> turn;
    } cases[] = {
        {"a letter",
         [&] {
             // Delivers two letters, 1 and 2, that differ in nothing but their number, so a
             // question must hang on the number and not on the text.
             world.Receive("8B 01 0A00 0200 0500'Hello' 0400'Sora' 01000000 00 01000000 00 00"
                           "0500'Hello' 0400'Sora' 02000000 00 01000000 00 00");
             world.Click("Image_0");
             ui.GetUIPostSub()->OpenRead(1, false);
             Push(*ui.GetUIPostSub(), "Btn_1");
         },
         [&] { ui.GetUIPostSub()->OpenRead(2, false); }},
        {"a treasure hunter",
         [&] {
             ui.GetUIHunterStatus()->ShowHunter(3, {});
             Press(*ui.GetUIHunterStatus(), "Btn_Send");
         },
         [&] { ui.GetUIHunterStatus()->ShowHunter(4, {}); }},
        {"a treasure hunter who comes home",
         [&] {
             // The hunter stays the same and just the state changes, which has to end the question
             // too.
             ui.GetUIHunterStatus()->ShowHunter(4, {.state = HunterEntry::State::Away});
             Press(*ui.GetUIHunterStatus(), "Btn_Cancel");
         },
         [&] { ui.GetUIHunterStatus()->ShowHunter(4, {.state = HunterEntry::State::Back}); }},
        {"a tax that has been paid",
         [&] {
             world.Receive("AC 06 0A00 01000000 01000000 01 02'3d' 00006443 00000000 00009243");
             world.Receive("AC 0B 0A00 02 8813000000000000 01");
             ui.GetUIHouse()->ShowOwnHouse();
             Push(*ui.GetUIHouse(), "Btn_Tax");
         },
         [&] { world.Receive("AC 0B 0A00 00 0000000000000000 01"); }},
        {"a house",
         [&] {
             world.Receive("AC 06 0A00 01000000 01000000 01 02'3d' 00006443 00000000 00009243");
             // Two houses, 0x10014 and 0x10015, so that the window can turn from the one it asks
             // about to the other.
             for (const char* sid : {"14000100 01000000", "15000100 02000000"})
                 world.Receive(fmt::format(
                     "AC 03 0A00 {} 01000000 00000000 00006443 00000000 00009243 01 00 04'Mira'", sid));
             ui.GetUIHouse()->OpenFor(houseOf(0x10014));
             Push(*ui.GetUIHouse(), "Btn_Remove");
         },
         [&] { ui.GetUIHouse()->OpenFor(houseOf(0x10015)); }},
        {"a bid",
         [&] {
             // Two offers, so that the button to the right has a second one to turn to.
             world.Receive("BF 00 0200 01000000 E9030000 D9360000 00000000 00000000 03'one' 01'a' 01'b' 05"
                           "02000000 E9030000 D9360000 00000000 00000000 03'two' 01'a' 01'b' 05 0000");
             Show(*ui.GetUIPrice());
             ui.GetUIPrice()->ConfirmBid(1, 5);
         },
         [&] { Push(*ui.GetUIPrice(), "button_right"); }},
        {"a place for the travel book",
         [&] {
             constexpr int32_t kTravelBook = 11072;
             Own(ItemAt(kBagSlot, kTravelBook));
             Show(*ui.GetUIItem_Teleport());
             ui.GetUIItem_Teleport()->SetItem(*ItemTable::Find(kTravelBook), kBagSlot);
             ui.GetUIItem_Teleport()->SetPos(0, 0);  // not behind the question
             world.Click("Area_1");
             Push(*ui.GetUIItem_Teleport(), "Button_2");
         },
         [&] { world.Click("Area_2"); }},
        {"a journey by the world map",
         [&] {
             world.Receive("50 01");
             world.Receive("01 B9 0A00 03 00 01");
         },
         [&] { world.Click("Image2_249"); }},
    };
    for (const auto& c : cases)
    {
        SCOPED_TRACE(c.what);
        // Windows of the case before would lie in the way of the clicks, and a question of theirs
        // could be taken for this one.
        ui.CloseOpenWindows();
        c.ask();
        // Makes sure that there was a question, as the check after the turn would otherwise pass
        // without one.
        EXPECT_NE(world.MessageBoxText(), "");
        c.turn();
        EXPECT_EQ(world.MessageBoxText(), "");
    }
}
}  // namespace
