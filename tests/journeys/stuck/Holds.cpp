// What the client keeps back until the server has answered. Each row asks for something, gets silence, and
// must be able to ask again: whatever holds a `Pending` has a row, but for blows and skills, which
// Abilities.cpp tries.

#include "sandbox/server/Script.h"
#include "tests/journeys/stuck/Abilities.h"
#include "tests/support/TestItems.h"
#include "ui/J8UIManager.h"
#include "ui/UIMsgBox.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/community/UIMasterInfo.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/events/UIPrice.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIPersonShop.h"
#include "windows/items/UIWasteBasket.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <numeric>

namespace never_stuck
{
namespace
{
using platform::Key;
using Button = TestClient::MouseButton;
using namespace sample_item;

// No row fills more than two slots, 20 and 21, so slot 40 stays free for an item to be moved to.
constexpr uint16_t kFirst = 20;  // of the slots that are filled for a row
constexpr uint16_t kEmpty = 40;
// A row with this value accepts any request of its command, whatever the second byte says.
constexpr uint8_t kAnySub = 0;

// Ids of items that the rows put into the bag, beside the shared samples.
constexpr int32_t kRune = 20;
constexpr int32_t kHerb = 4002;
constexpr int32_t kReturnScroll = 3004;
constexpr int32_t kExchangeSlip = 11041;
constexpr int32_t kFeastCap = 11101;
constexpr int32_t kSilkCap = 11102;
constexpr int32_t kNameScroll = 11061;
constexpr int32_t kTravelBook = 11072;
constexpr int32_t kDice = 14043;
constexpr int32_t kRocket = 14051;

// Handed to AskSora to tell which of the questions to put to her.
constexpr int32_t kTextTrade = 189;
constexpr int32_t kTextParty = 190;
constexpr int32_t kTextDuel = 192;
constexpr int32_t kTextBoardGame = 193;
constexpr int32_t kTextInitiate = 361;

// How to ask.
struct Way
{
    // Handed out once, before both rounds of AsksAgain, as are the service and the preparation.
    // Only `ask` and `presses` are repeated.
    std::vector<stand_in::Item> items{};  // in the bag, from kFirst on
    int32_t service = 0;                  // the villager's answer that opens the window
    // Runs once, after the service has been opened and the bag is on its first tab. What the
    // second round must find still in place belongs here.
    void (*prepare)(Player&) = nullptr;
    // Runs in each round after the server has been silenced, and before `presses`. A row may leave
    // it out when its presses alone do the asking.
    void (*ask)(Player&) = nullptr;
    std::vector<std::string_view> presses{};  // which also ask
    // Seconds after which the client must have given up waiting. AsksAgain adds half a second, so
    // 5 becomes 5.5.
    double patience = 5;
    bool onlyOnce = false;  // once it is known, nobody asks any more
};

// One row of the table. The wish is worded to follow "the player can no longer", and command and
// sub are the request that must reach the server in both rounds.
struct Hold
{
    std::string_view wish;
    uint8_t command;
    uint8_t sub;
    Way way;
};

// ---- Hands

void GiveItems(Player& player, const std::vector<stand_in::Item>& items)
{
    // Lays the items side by side from kFirst on and shows each slot to the client. The caller
    // empties the bag first, so nothing else lies in between.
    stand_in::Visit visit = player.Visit();
    uint16_t slot = kFirst;
    for (const stand_in::Item& item : items)
    {
        // A slot that was empty gets an entry by this very access, and the id is then that of a
        // default item. It is read before the new item overwrites it.
        const int32_t former = visit.character.items[slot].id;
        visit.character.items[slot] = item;
        ShowSlot(visit, slot++, former);
    }
    player.client.Frames(2);
}

// With money enough for everything.
void EmptyBag(Player& player)
{
    // Taking the entry out of the map first means that the slot is already empty when it is shown,
    // while the extracted node still knows the former id. A negative payment adds money. Slots
    // outside the bag are left alone.
    stand_in::Visit visit = player.Visit();
    for (uint16_t slot = stand_in::Character::kFirstBagSlot; slot <= stand_in::Character::kLastBagSlot;
         ++slot)
        if (const auto item = visit.character.items.extract(slot))
            ShowSlot(visit, slot, item.mapped().id);
    stand_in::Pay(visit, -1'000'000);
    player.client.Frames(2);
}

void ClickSlot(Player& player, uint16_t slot, Button button = Button::Left)
{
    // A slot without a visible icon is passed over. The row then fails by the request that did not
    // come, not by an error here.
    if (const CUIItemIcon* icon = OwnIconAt(slot); icon && icon->IsVisible())
        player.client.Click(*icon, button);
}

void ClickEmptySlot(Player& player)
{
    constexpr int kColumns = 7;
    constexpr int kCell = 38;
    // An empty slot has no icon to click, so its place is worked out from the grid of seven
    // columns. Cell 30, for example, is column 2 of row 4, and its middle lies 95 to the right and
    // 171 down.
    const int cell = kEmpty - stand_in::Character::kFirstBagSlot;
    const CJ8UIBase* area = g_pUIHandler->GetInventory()->GetChildByID("Area_Base_0");
    player.client.Click(area->GetPos() +
                        Point{cell % kColumns * kCell + kCell / 2, cell / kColumns * kCell + kCell / 2});
}

// Looks only at direct children that are visible. An empty window throws, because a row that
// expects something there cannot be tried at all.
const CJ8UIBase& FirstItemIn(const CJ8UIBase& window)
{
    for (const CJ8UIBase* child : window.GetChildren())
        if (child->IsVisible() && dynamic_cast<const CUIItemIcon*>(child))
            return *child;
    throw std::logic_error("the window is empty");
}

// In the windows that have been opened, from front to back.
const CJ8UIBase* FindControl(const Player& player, std::string_view id)
{
    // Later children lie further in front, hence the reverse order. The bag is left out because it
    // is open during every row and has a `Button_1` of its own, which would be mistaken for that
    // of another window; ClickInBag serves it instead.
    const std::vector<CJ8UIBase*>& windows = g_pJ8UIManager->GetChildren();
    for (auto window = windows.rbegin(); window != windows.rend(); ++window)
        if ((*window)->IsVisible() && !player.IsUsual(**window) && *window != g_pUIHandler->GetInventory())
            if (const CJ8UIBase* control = TestClient::Find(id, *window))
                return control;
    return nullptr;
}

// One after the other.
void Press(Player& player, const std::vector<std::string_view>& controls)
{
    // Each control is looked up only when its turn comes, since the click before may have opened
    // the window that holds it. Missing ones are skipped, so a row can name a confirmation that
    // does not always appear.
    for (const std::string_view id : controls)
        if (const CJ8UIBase* control = FindControl(player, id))
        {
            player.client.Click(*control);
            player.client.Frames(2);
        }
}

void Drag(Player& player, uint16_t slot, std::string_view area)
{
    // The item is picked up by one click and put down by another; no button is held in between.
    ClickSlot(player, slot);
    Press(player, {area});
}

void ClickInBag(Player& player, std::string_view button)
{
    player.ClickButton(button, g_pUIHandler->GetInventory());
}

// On its first tab.
void OpenBag(Player& player)
{
    // The key is pressed only while the bag is hidden, so calling this again leaves it open.
    if (!g_pUIHandler->GetInventory()->IsVisible())
        player.client.Press(Key::I);
    ClickInBag(player, "Area_Inven_0");
}

// From where no item leads away.
void LeaveTheWar(Player& player)
{
    using stand_in::Scene;
    // Rows whose item takes the player elsewhere need a zone that can be left this way. Nothing
    // happens in the valley or the hollow; from anywhere else the server leads to the valley
    // first.
    stand_in::Visit visit = player.Visit();
    if (visit.character.zone == Scene::kValley || visit.character.zone == Scene::kHollow)
        return;
    GoToZone(visit, Scene::kValley);
    (void)player.client.RunUntil([&] { return player.IsInWorld() && player.Visit().scene.shown; });
    // The item is clicked in the bag right afterwards, and the bag may not have stayed open
    // through the change of zone.
    OpenBag(player);
}

void TypeIn(Player& player, std::string_view edit, std::string_view text)
{
    // The click gives the edit the focus, and the text goes to whatever has it.
    Press(player, {edit});
    player.client.Type(text);
}

void OpenByWord(Player& player, std::string_view word)
{
    // The frames after it let the client show the window before a row presses something in it.
    stand_in::Visit visit = player.Visit();
    stand_in::OpenByWord(visit, word);
    player.client.Frames(3);
}

void ClickAlarm(AlarmKind kind)
{
    // Goes straight to the handler, so it does not matter where the button lies or whether
    // something covers it.
    g_pUIHandler->GetUIAlramButton()->OnAlarmClicked(kind);
}

void UseFirst(Player& player)
{
    ClickSlot(player, kFirst, Button::Right);
}

void JoinFirstTwo(Player& player)
{
    // The first click picks up the item in slot 20, the second puts it on slot 21. Different items
    // change places; two stacks of potions, 4 and 5, are to be joined.
    ClickSlot(player, kFirst);
    ClickSlot(player, kFirst + 1);
}

// The text is a template argument so that each question is a plain function, which is what the
// pointer in Way can hold. A lambda that captures the number could not be stored there.
template <int32_t TextId>
void AskSora(Player& player)
{
    player.AskSora(TextId);
}

// Wolves do not wait.
void Wait(Player& player, double seconds)
{
    // Long waits are cut up so that the player is calmed again before each part: 10.5 seconds
    // become 5, 5 and 0.5.
    constexpr double kSafeSeconds = 5;
    for (; seconds > 0; seconds -= kSafeSeconds)
    {
        CalmDown(player);
        player.client.RunFor(std::min(seconds, kSafeSeconds));
    }
}

// ---- The table

const Hold kHolds[] = {
    // In the bag
    {"sort the bag", stand_in::kBagSlot, 1, {.ask = [](Player& player) { ClickInBag(player, "Button_3"); }}},
    {"use an item of the bag", stand_in::kItem, 4, {.items = {{kPotion, 5}}, .ask = UseFirst}},
    {"return by a scroll",
     stand_in::kItem,
     4,
     {.items = {{kReturnScroll, 3}}, .prepare = LeaveTheWar, .ask = UseFirst, .patience = 10}},
    {"travel by a book",
     stand_in::kItem,
     37,
     {.items = {{.id = kTravelBook, .options = {stand_in::Scene::kValley, 238, 0, 238, 0}}},
      .prepare = LeaveTheWar,
      .ask =
          [](Player& player) {
              // The book opens with an answer.
              player.answers.manner = Manner::Done;
              // Two requests are made here. The one that opens the book is answered within the
              // five frames; only then does the server fall silent, so that the presses, which ask
              // for the journey itself, get no answer.
              OpenBag(player);
              UseFirst(player);
              player.client.Frames(5);
              player.answers.manner = Manner::Never;
          },
      .presses = {"Area_0", "Button_1"},
      .patience = 10}},
    {"swap two items", stand_in::kItem, 7, {.items = {{kPelt}, {kPotion, 5}}, .ask = JoinFirstTwo}},
    {"join two stacks", stand_in::kItem, 6, {.items = {{kPotion, 4}, {kPotion, 5}}, .ask = JoinFirstTwo}},
    {"move an item",
     stand_in::kItem,
     3,
     {.items = {{kPelt}},
      .ask =
          [](Player& player) {
              // Picks the item up from slot 20 and puts it down on slot 40.
              ClickSlot(player, kFirst);
              ClickEmptySlot(player);
          }}},
    {"pick something up",
     stand_in::kItem,
     1,
     {.prepare =
          [](Player& player) {
              // Dropped where the player stands, so that it is within reach when the key is
              // pressed.
              stand_in::Visit visit = player.Visit();
              Drop(visit, visit.character.place, {.item = {kPelt}});
          },
      .ask = [](Player& player) { player.client.Press(Key::F); },
      .patience = 10}},
    {"throw the dice",
     stand_in::kItem,
     21,
     {.items = {{kDice, 3}}, .ask = UseFirst, .presses = {"Button_OK"}}},
    {"launch a firework",
     stand_in::kSystem,
     9,
     {.items = {{kRocket, 3}}, .ask = UseFirst, .presses = {"Button_Ok"}}},
    {"take something out of the waste basket",
     stand_in::kBasket,
     3,
     {.items = {{kPelt}},
      .prepare =
          [](Player& player) {
              // The item is thrown away on the server's side, without the client's own windows,
              // because this row is about taking it back. The frames let the basket learn of it
              // before it is shown.
              stand_in::Visit visit = player.Visit();
              ThrowIntoBasket(visit, kFirst);
              player.client.Frames(3);
              g_pUIHandler->GetUIWasteBasket()->SetVisible(true);
          },
      .ask =
          [](Player& player) {
              player.client.Click(FirstItemIn(*g_pUIHandler->GetUIWasteBasket()), Button::Right);
          },
      .presses = {"Button_OK"}}},
    {"rename the character",
     stand_in::kRename,
     3,
     {.items = {{kNameScroll}},
      .ask =
          [](Player& player) {
              // Using the scroll belongs to the asking, so each round starts with it. The name
              // goes into both edits alike.
              UseFirst(player);
              TypeIn(player, "EDIT_CHANGE", "Nuri");
              TypeIn(player, "EDIT_CONFIRM", "Nuri");
          },
      .presses = {"BTN_CONFIRM"}}},
    {"change an item",
     stand_in::kItemChange,
     1,
     {.items = {{kExchangeSlip}, {kSword}},
      .prepare =
          [](Player& player) {
              // The slip in slot 20 opens the window, and the sword from slot 21 is laid into it.
              // As this is done once, the second round also needs the sword to be still there.
              UseFirst(player);
              player.client.Frames(5);
              Drag(player, kFirst + 1, "Area_item");
          },
      .presses = {"Btn_0", "Button_OK"}}},
    {"add a rune",
     stand_in::kCrafting,
     16,
     {.items = {{kRune}, {kSword}},
      .prepare =
          [](Player& player) {
              // Shift must be held only for the right click on the sword. If it stayed down, the
              // clicks that lay the rune into the window would count as clicks with Shift.
              player.client.KeyDown(Key::LeftShift);
              ClickSlot(player, kFirst + 1, Button::Right);
              player.client.KeyUp(Key::LeftShift);
              Drag(player, kFirst, "area_addoption");
          },
      .presses = {"button_ok"}}},
    {"enter the cash shop",
     stand_in::kCashShop,
     1,
     {.ask = [](Player& player) { ClickInBag(player, "Button_1"); }, .presses = {"Button_OK"}}},
    {"leave the cash shop",
     stand_in::kCashShop,
     2,
     {.ask =
          [](Player& player) {
              // Entering is answered, so that there is a shop to leave; then the server falls
              // silent before `btn_close` is pressed. The request to enter does not count, as the
              // row looks for sub 2.
              player.answers.manner = Manner::Done;
              OpenBag(player);
              ClickInBag(player, "Button_1");
              Press(player, {"Button_OK"});
              player.client.Frames(5);
              player.answers.manner = Manner::Never;
          },
      .presses = {"btn_close"}}},
    {"put the pet away",
     stand_in::kPetButtons,
     2,
     {.items = {stand_in::kTameFox},
      .prepare =
          [](Player& player) {
              // The pet is called once for both rounds, with a second for it to appear.
              UseFirst(player);
              player.client.RunFor(1);
              // It opens to show the pet, and may cover the pet's bar.
              if (g_pUIHandler->IsAnyVisible<CUICharacterInfo>())
                  player.client.Press(Key::C);
          },
      .presses = {"btn_call"}}},

    // With villagers
    {"buy something",
     stand_in::kNpcShop,
     1,
     {.service = 201,
      .ask =
          [](Player& player) {
              // One piece is bought: the digit gives the number and Enter confirms it.
              player.client.Click(FirstItemIn(*g_pUIHandler->GetUIItemShop()), Button::Right);
              player.client.Press(Key::Digit1);
              player.client.Press(Key::Enter);
          }}},
    {"sell something",
     stand_in::kNpcShop,
     2,
     {.items = {{kPelt}}, .service = 201, .ask = UseFirst, .presses = {"Button_OK"}}},
    {"see what was sold",
     stand_in::kBasket,
     2,
     {.service = 201, .presses = {"Button_Item_0", "Button_Item_3"}, .onlyOnce = true}},
    {"search the auction house", stand_in::kAuction, kAnySub, {.service = 202, .presses = {"btn_search"}}},
    {"sort the storehouse", stand_in::kSecondBagSlot, 1, {.service = 203, .presses = {"Button_Sort"}}},
    {"unlock the storehouse",
     stand_in::kItemLock,
     4,
     {.prepare = [](Player& player) { player.client.Receive("56 05"); },
      .ask = [](Player& player) { TypeIn(player, "Edit_Input", "wolf7"); },
      .presses = {"Button_OK"}}},
    {"hand in rags",
     stand_in::kNpc,
     40,
     {.items = {{kPelt}}, .service = 205, .prepare = UseFirst, .presses = {"Button_OK"}}},
    {"improve an item",
     stand_in::kCrafting,
     2,
     {.items = {{kSword}, {kRuby, 5}},
      .service = 301,
      .ask =
          [](Player& player) {
              // The sword and the rubies are put in anew in each round. The three seconds leave
              // room for a request that follows the press only later, since AsksAgain itself waits
              // just five frames before it looks.
              ClickSlot(player, kFirst, Button::Right);
              ClickSlot(player, kFirst + 1, Button::Right);
              Press(player, {"Button_OK"});
              player.client.RunFor(3);
          },
      .patience = 35}},
    {"hand the options of a costume over",
     stand_in::kCrafting,
     18,
     {.items = {{.id = kFeastCap, .options = {10, 11}}, {kSilkCap}},
      .service = 307,
      .ask =
          [](Player& player) {
              // The first cap carries the options and the second has none, so the order of the two
              // areas matters. The time at the end serves the same purpose as when an item is
              // improved.
              Drag(player, kFirst, "Area_BeforeItem");
              Drag(player, kFirst + 1, "Area_AfterItem");
              Press(player, {"Button_Start", "Button_OK"});
              player.client.RunFor(5.5);
          }}},
    {"cook",
     stand_in::kCrafting,
     33,
     {.items = {{kHerb, 9}}, .service = 401, .presses = {"Area_0_0", "Area_1_0", "Button_2"}, .patience = 8}},
    {"have a look restored",
     stand_in::kCrafting,
     36,
     {.items = {{.id = kSword, .look = kSabre}},
      .service = 408,
      .prepare = [](Player& player) { Drag(player, kFirst, "Area_0"); },
      .presses = {"Button_1", "Button_OK"}}},
    {"change the channel", stand_in::kNpc, 41, {.service = 502, .presses = {"AREA_1", "BTN_CONNECT"}}},
    {"travel by the map",
     stand_in::kCharacter,
     185,
     {.service = 501,
      .ask =
          [](Player& player) {
              // The place to pick depends on where the player is, and random steps may have led to
              // either zone. It is read in each round.
              const bool inHollow = g_pMyPlayer->GetZoneId() == stand_in::Scene::kHollow;
              Press(player, {inHollow ? "Image2_2" : "Image2_3", "Button_OK"});
          }}},
    {"vote",
     stand_in::kSurvey,
     3,
     {.service = 106,
      .prepare = [](Player&) { ClickAlarm(AlarmKind::Survey); },
      .presses = {"btnselect1", "btnvote"}}},
    {"have a murderer sought",
     stand_in::kBounty,
     1,
     {.prepare = [](Player& player) { player.client.Receive("57 18 00"); },
      .ask =
          [](Player& player) {
              // The name is typed right after the tab is pressed, without a click on an edit.
              Press(player, {"ButtonTap_0"});
              player.client.Type("Kang");
          },
      .presses = {"Button_0", "Button_OK"},
      .patience = 10}},

    {"have a killer located",
     stand_in::kKillerSearch,
     243,
     {.prepare =
          [](Player& player) { player.client.Receive("2F F2 01 01000000 04'Kang' 01 02 03 04 00000000"); },
      .presses = {"button0", "Button_OK"}}},
    {"answer a riddle",
     stand_in::kSystem,
     6,
     {.prepare = [](Player& player) { player.client.Receive("72 05 11000000 19000000"); },
      .ask = [](Player& player) { TypeIn(player, "Edit_Reply", "42"); },
      .presses = {"Button_Qs"}}},

    // With others
    {"ask for a trade", stand_in::kExchange, 1, {.ask = AskSora<kTextTrade>, .patience = 10}},
    {"invite into the party", stand_in::kParty, kAnySub, {.ask = AskSora<kTextParty>, .patience = 10}},
    {"ask for a duel", stand_in::kDuel, kAnySub, {.ask = AskSora<kTextDuel>, .patience = 10}},
    {"ask for a board game", stand_in::kBoardGame, kAnySub, {.ask = AskSora<kTextBoardGame>, .patience = 10}},
    {"ask for an initiation", stand_in::kInitiation, 1, {.ask = AskSora<kTextInitiate>, .patience = 100}},
    {"visit a stall",
     stand_in::kStall,
     3,
     {.prepare =
          [](Player& player) {
              // The owner of the stall must be in the scene before the visit. He is brought once
              // and stays for the second round.
              player.Bring({stand_in::Figure::Kind::Player, 52, {}, 21, "Daon", "Herbs"},
                           stand_in::Scene::kDaon);
          },
      .ask = [](Player&) { g_pUIHandler->GetUIPersonShop()->VisitPlayer(stand_in::Scene::kDaon); }}},
    {"send a letter",
     stand_in::kMail,
     3,
     {.prepare =
          [](Player& player) {
              // The letter is written once. The second round only presses the buttons again, so
              // the window must have kept its text through the silence.
              ClickAlarm(AlarmKind::MailList);
              player.client.Frames(5);
              Press(player, {"String_2"});
              TypeIn(player, "Edit_0", "Sora");
              TypeIn(player, "Edit_1", "Herbs");
          },
      .presses = {"Btn_2", "Button_0", "Button_OK"}}},
    {"found, leave or dissolve a master's group",
     stand_in::kMasterGroup,
     kAnySub,
     {.prepare = [](Player& player) { player.client.Press(Key::L); },
      .ask =
          [](Player& player) {
              // Which of the buttons is there depends on what earlier steps made of the player:
              // without a group, a member, or the master. All are tried, and the row accepts any
              // request of the command.
              for (const std::string_view button : {"Ui_Button_1", "Ui_Button_2", "Button_0"})
                  player.ClickButton(button, g_pUIHandler->GetUIMasterInfo());
          },
      .presses = {"Button_OK"}}},
    {"found a guild",
     stand_in::kGuild,
     1,
     {.service = 101,
      .prepare = [](Player& player) { TypeIn(player, "Edit_0", "Crane"); },
      .presses = {"Button_1"}}},
    {"donate to the guild",
     stand_in::kGuild,
     50,
     {.prepare =
          [](Player& player) {
              // Into another guild, if the player has dissolved the own one.
              constexpr uint8_t kAnswer = 4;
              // Must come before the guild's window is opened, which shows what the player belongs
              // to at that time.
              player.AskServer(stand_in::Body(stand_in::kGuild).U8(kAnswer).U8(1).I32(0).U8(0));
              player.client.Press(Key::G);
              Press(player, {"btn_4"});
          },
      .ask = [](Player& player) { TypeIn(player, "EditMoney", "5"); },
      .presses = {"Button_1"}}},

    // Houses and feasts
    {"pay the tax",
     stand_in::kHouse,
     11,
     {.prepare =
          [](Player& player) {
              // The word makes the server speak of the tax first, and the alarm then opens what
              // there is to pay.
              OpenByWord(player, "tax");
              ClickAlarm(AlarmKind::House);
          },
      .presses = {"Btn_Tax", "Button_OK"}}},
    {"send out a treasure hunter",
     stand_in::kHunters,
     2,
     {.prepare =
          [](Player& player) {
              // The hunter is chosen once, and both rounds only send him out.
              OpenByWord(player, "hunters");
              Press(player, {"area_0"});
          },
      .presses = {"Btn_Send", "Button_OK"}}},
    {"bid",
     stand_in::kBidding,
     1,
     {.prepare =
          [](Player& player) {
              // The bidding must have begun before its window is shown.
              OpenByWord(player, "feast");
              g_pUIHandler->GetUIPrice()->SetVisible(true);
          },
      .ask =
          [](Player& player) {
              // Each round opens the entry again and bids 9. The confirmations differ only in the
              // case of a letter, and whichever is there gets pressed.
              Press(player, {"button_bid"});
              player.client.Press(Key::Digit9);
          },
      .presses = {"Button_Ok", "Button_OK"}}},
    {"claim a prize",
     stand_in::kBidding,
     3,
     {.prepare =
          [](Player& player) {
              // A prize must be won before it can be claimed. The player bids 900, the three
              // frames let the bid be answered, and the clock then jumps ahead so that the bidding
              // can end. After that the same `button_bid` is pressed to claim.
              OpenByWord(player, "feast");
              g_pUIHandler->GetUIPrice()->SetVisible(true);
              Press(player, {"button_bid"});
              for (const Key key : {Key::Digit9, Key::Digit0, Key::Digit0})
                  player.client.Press(key);
              Press(player, {"Button_Ok", "Button_OK"});
              player.client.Frames(3);
              player.client.GetClock().Advance(20);
              player.client.RunFor(1);
          },
      .presses = {"button_bid"}}},
};
}  // namespace

// Returns positions in kHolds, for AsksAgain. A smaller count draws from the rows that can be
// asked repeatedly, because earlier steps may have used up the others; a count that covers the
// table keeps them all. Asking for 2 gives two different rows in random order, and a count beyond
// the table gives each row once.
std::vector<size_t> ChooseHolds(size_t count, Dice& dice)
{
    std::vector<size_t> holds(std::size(kHolds));
    std::iota(holds.begin(), holds.end(), size_t{0});
    if (count < holds.size())
        std::erase_if(holds, [](size_t hold) { return kHolds[hold].way.onlyOnce; });
    dice.Shuffle(holds);
    holds.resize(std::min(count, holds.size()));
    return holds;
}

// Makes the same request twice with a silent server. The first round shows that the player can ask
// at all, the second that the client let go of its hold after the silence. Returns the wish of the
// row, with the round, if no request arrived.
std::string AsksAgain(Player& player, size_t hold)
{
    const Hold& row = kHolds[hold];
    const Way& way = row.way;
    (void)player.client.RunUntil([] { return !g_pMyPlayer->IsBusy(); });
    EmptyBag(player);
    GiveItems(player, way.items);
    if (way.service != 0)
        player.BeServed(way.service);
    OpenBag(player);
    if (way.prepare)
        way.prepare(player);
    // Lets whatever the preparation set going come to rest before the first round.
    player.client.RunFor(0.5);
    for (const std::string_view time : {"", " again after silence"})
    {
        player.client.MoveMouse({5, 5});  // what lies under it may look another way
        // Throws away what was asked so far, so that only a request of this round can count.
        player.client.server.TakeRequests();
        player.answers.manner = Manner::Never;
        if (way.ask)
            way.ask(player);
        Press(player, way.presses);
        player.client.Frames(5);
        // Set back before the check, so that a failed row does not leave the server silent for
        // whatever follows.
        player.answers.manner = Manner::Done;
        if (!(row.sub == kAnySub ? player.HasAsked({row.command}) : player.HasAsked({row.command, row.sub})))
            return fmt::format("{}{}", row.wish, time);
        // Waits after the second round too, so that the next row does not begin under a hold of
        // this one.
        Wait(player, way.patience + 0.5);
    }
    return "";
}

}  // namespace never_stuck
