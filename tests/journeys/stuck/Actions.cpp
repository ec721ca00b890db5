// What a player does: walking, fighting, skills, items, windows, people, villagers, pets and keys.

#include "engine/core/J8Eng.h"
#include "tests/journeys/stuck/Deeds.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIEdit.h"
#include "ui/UIMsgBox.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/items/ItemSlots.h"
#include "world/movement/WorldHeight.h"
#include "world/player/MyPlayer.h"

#include <algorithm>

namespace never_stuck
{
namespace
{
using platform::Key;
using Button = TestClient::MouseButton;

// Type also looks rows up by name, in upper case, so the name of a letter key must be its capital
// for that search to find it.
struct NamedKey
{
    Key key;
    std::string_view name;
};

constexpr NamedKey kMoveKeys[] = {{Key::W, "W"}, {Key::A, "A"}, {Key::S, "S"}, {Key::D, "D"}};

// All but those that take the interface away or change the view for good.
constexpr NamedKey kHotkeys[] = {
    {Key::R, "R"},           {Key::Space, "Space"}, {Key::F, "F"},           {Key::T, "T"},
    {Key::Z, "Z"},           {Key::Y, "Y"},         {Key::V, "V"},           {Key::E, "E"},
    {Key::Tab, "Tab"},       {Key::X, "X"},         {Key::F1, "F1"},         {Key::F2, "F2"},
    {Key::Digit1, "1"},      {Key::Digit2, "2"},    {Key::Digit3, "3"},      {Key::Digit4, "4"},
    {Key::H, "H"},           {Key::M, "M"},         {Key::N, "N"},           {Key::O, "O"},
    {Key::C, "C"},           {Key::I, "I"},         {Key::K, "K"},           {Key::U, "U"},
    {Key::G, "G"},           {Key::P, "P"},         {Key::L, "L"},           {Key::Q, "Q"},
    {Key::B, "B"},           {Key::J, "J"},         {Key::Escape, "Escape"}, {Key::Enter, "Enter"},
    {Key::Backspace, "<--"}, {Key::Slash, "/"},     {Key::Grave, "`"},
};

// Windows in which a player may change what the keys and the mouse do.
constexpr std::string_view kOptions[] = {"ui_Option", "ui_GraphicOption", "ui_HotkeyOption", "ui_GameOption",
                                         "ui_Displaymode"};

// Buttons, and fields to type in.
void CollectControls(const CJ8UIBase& window, std::vector<const CJ8UIBase*>& controls)
{
    // The search ends at a button or a field and looks inside everything else, so what is nested
    // in panels is found at any depth.
    for (const CJ8UIBase* child : window.GetChildren())
    {
        // Skips the whole branch: a control below a hidden parent is left out even when it counts
        // as visible itself.
        if (!child->IsVisible())
            continue;
        if (dynamic_cast<const CJ8UIButton*>(child) || dynamic_cast<const CJ8UIEdit*>(child))
            controls.push_back(child);
        else
            CollectControls(*child, controls);
    }
}

std::string NameOf(const CJ8UIBase& control)
{
    const auto* button = dynamic_cast<const CJ8UIButton*>(&control);
    // A field has no label to show, so its entry ends in a pair of empty quotes.
    return fmt::format("{} \"{}\"", control.GetID(), button ? button->GetText() : "");
}

std::vector<const CUIItemIcon*> VisibleIcons()
{
    std::vector<const CUIItemIcon*> icons;
    // Slots without an icon give null and are passed over. The list is empty while the icons are
    // hidden, so callers open the bag first.
    for (const int slot : item_slot::kBag)
        if (const CUIItemIcon* icon = OwnIconAt(slot); icon && icon->IsVisible())
            icons.push_back(icon);
    return icons;
}

// ---- On foot

void WalkByKey(Player& player, Dice& dice)
{
    const NamedKey& key = dice.OneOf(kMoveKeys);
    player.Tell(key.name);
    player.Hold(key.key);
    player.client.RunFor(dice.Between(0.1f, 1.5f));
    // Otherwise the key is still down when this returns, and the next deed begins with the player
    // walking.
    if (dice.Happens(70))
        player.LetGo();
    else
        player.Tell("held on");
}

void WalkByClick(Player& player, Dice& dice)
{
    // The angle is a full turn on the flat: 0 leads along z, a quarter turn with distance 10 gives
    // the offset (10, 0, 0). OnGround then takes care of the height, which the offset leaves
    // alone.
    const float angle = dice.Between(0, kTwoPi);
    const float distance = dice.Between(3, 20);
    player.ClickPoint(
        OnGround(g_pMyPlayer->GetPosition() + Vector3{std::sin(angle), 0, std::cos(angle)} * distance));
}

void ClickAnywhere(Player& player, Dice& dice)
{
    const Size screen = CJ8Eng::GetScreenSize();
    const Point point{static_cast<int>(dice.Below(screen.width)),
                      static_cast<int>(dice.Below(screen.height))};
    const Button button = dice.Happens(80) ? Button::Left : Button::Right;
    player.Tell(fmt::format("{} at {}, {}", button == Button::Left ? "left" : "right", point.x, point.y));
    player.client.Click(point, button);
}

// ---- People and beasts

// Whoever the player wants to deal with is mostly near.
void DealWithSomebodyNear(Player& player, Dice& dice)
{
    using Kind = stand_in::Figure::Kind;
    // The second throw is made only when the first fails: of 100 times, about 30 go to Sora, 35 to
    // a villager and 35 to a monster. BringSora gives no sid here, which is why sid starts out as
    // hers.
    constexpr int32_t kVillagers[] = {1001, 1002, 1003, 1004, 1101};
    int sid = stand_in::Scene::kSora;
    if (dice.Happens(30))
        player.BringSora();
    else if (dice.Happens(50))
        sid = player.Bring({Kind::Villager, dice.OneOf(kVillagers), {}});
    else
        sid = player.Bring({Kind::Monster, 2101, {}, 4});

    // Only the log needs the entity. When it is not found, the clicks are still made by sid.
    if (const CLifeEntity* somebody = FindEntity(sid))
        player.Tell(fmt::to_string(somebody->GetTID()));
    for (size_t click = 1 + dice.Below(3); click > 0; --click)
    {
        // Goes by sid and not by a kept pointer, because time runs between the clicks and the
        // entity may be gone by the next one.
        player.ClickOn(sid);
        player.client.RunFor(dice.Between(0, 1));
    }
}

// From the menu of another player.
void AskSora(Player& player, Dice& dice)
{
    player.BringSora();
    player.ClickOn(stand_in::Scene::kSora, Button::Right);
    // Null when the right click has not opened the menu; the deed then ends without a choice.
    const CJ8UIBase* menu = g_pUIHandler->IfVisible<CUIPartyMenuTarget>();
    if (!menu)
        return;
    std::vector<const CJ8UIBase*> entries;
    CollectControls(*menu, entries);
    const CJ8UIBase& entry = *dice.OneOf(entries);
    player.Tell(NameOf(entry));
    player.client.Click(entry);
}

void GoThroughThePortal(Player& player, Dice&)
{
    player.WalkIntoPortal();
}

// Unlike DealWithSomebodyNear, this brings nobody and takes whoever is in the scene of the server,
// however far away.
void DealWithSomebody(Player& player, Dice& dice)
{
    const auto& figures = player.Visit().scene.figures;
    if (figures.empty())
        return;
    // The map can only be walked step by step. With 5 figures the dice give 0 to 4, so the end is
    // never reached; the check for an empty map above is needed for that.
    const auto entry = std::next(figures.begin(), static_cast<ptrdiff_t>(dice.Below(figures.size())));
    const int sid = entry->first;
    const size_t clicks = 1 + dice.Below(3);
    const Button button = dice.Happens(80) ? Button::Left : Button::Right;
    // The last use of entry. The clicks below need only the copied sid, so it does not matter to
    // them if the figure leaves the scene.
    player.Tell(fmt::format("{} x {} on {} ({})", clicks, button == Button::Left ? "left" : "right", sid,
                            entry->second.tableId));
    for (size_t click = 0; click < clicks; ++click)
        player.ClickOn(sid, button);
}

void FightTheNearest(Player& player, Dice& dice)
{
    // Tab comes once and before the blows, so that there is somebody for Space to strike.
    player.client.Press(Key::Tab);
    for (size_t press = 1 + dice.Below(3); press > 0; --press)
    {
        player.client.Press(Key::Space);
        player.client.RunFor(dice.Between(0.1f, 1));
    }
}

// ---- Windows

void PressKey(Player& player, Dice& dice)
{
    const NamedKey& key = dice.OneOf(kHotkeys);
    player.Tell(key.name);
    player.client.Press(key.key);
}

void PressButtons(Player& player, Dice& dice)
{
    constexpr size_t kMostInARow = 4;
    std::vector<CJ8UIBase*> windows = Player::OpenWindows();
    // A changed setting would outlast this deed and give the keys and clicks of later deeds
    // another meaning.
    std::erase_if(windows, [](const CJ8UIBase* window) {
        return std::ranges::count(kOptions, Player::NameOfWindow(*window)) > 0;
    });
    // What has just been opened is more tempting than the panels.
    if (dice.Happens(70) &&
        std::ranges::any_of(windows, [&](const CJ8UIBase* window) { return !player.IsUsual(*window); }))
        std::erase_if(windows, [&](const CJ8UIBase* window) { return player.IsUsual(*window); });
    // The step before drops the usual windows only when another one remains, so it cannot empty
    // the list. It is empty here only if nothing but option windows was open, or nothing at all.
    if (windows.empty())
        return;

    const CJ8UIBase& window = *dice.OneOf(windows);
    player.Tell(Player::NameOfWindow(window));
    // One to four clicks. A click can take the player out of the world, so this is asked before
    // the window is looked at again.
    for (size_t left = 1 + dice.Below(kMostInARow); left > 0 && player.IsInWorld(); --left)
    {
        // Gathered anew for each click, because the one before may have shown, hidden or replaced
        // controls.
        std::vector<const CJ8UIBase*> controls;
        if (window.IsVisible())
            CollectControls(window, controls);
        // Also the way out when the last click has closed the window, since nothing is collected
        // then.
        if (controls.empty())
            return;
        const CJ8UIBase& control = *dice.OneOf(controls);
        // Told before the click, while the control still has the label that was chosen.
        player.Tell(NameOf(control));
        player.client.Click(control);
        player.client.RunFor(dice.Between(0, 0.5f));
    }
}

void AnswerTheQuestion(Player& player, Dice& dice)
{
    // Without a question the turn is not lost but goes to the buttons of some open window.
    if (!g_pMsgBox->IsVisible())
        return PressButtons(player, dice);
    constexpr std::string_view kAnswers[] = {"Button_OK", "Button_Cancel", "Button_Center"};
    // Chosen without looking which of the three the box is showing.
    const std::string_view answer = dice.OneOf(kAnswers);
    player.Tell(answer);
    player.ClickButton(answer, g_pMsgBox);
}

// Where nothing is typed into, the letters are hotkeys.
void Type(Player& player, std::string_view text)
{
    // Each letter goes out twice, as a key press and as text, the way a real keyboard does it.
    for (const char letter : text)
    {
        const std::string name(1, static_cast<char>(std::toupper(letter)));
        // Letters without a row are sent as text only. Of "Sora" just O and R are pressed as keys,
        // as S and A stand in kMoveKeys; "hello" has a key for every letter.
        if (const auto* key = std::ranges::find(kHotkeys, name, &NamedKey::name); key != std::end(kHotkeys))
            player.client.Press(key->key);
        player.client.Type({&letter, 1});
    }
}

void TypeSomething(Player& player, Dice& dice)
{
    constexpr std::string_view kTexts[] = {"12", "Sora", "hello", "/home"};
    const std::string_view text = dice.OneOf(kTexts);
    player.Tell(text);
    // The two throws for Enter are independent, so text may land in the chat and be sent, stay
    // there unsent, or fall on the hotkeys with no chat open.
    if (dice.Happens(60))
        player.client.Press(Key::Enter);  // opens the chat
    Type(player, text);
    if (dice.Happens(60))
        player.client.Press(Key::Enter);
}

// ---- Items

void UseAnItem(Player& player, Dice& dice)
{
    // Pressed only when the bag is closed, so that a bag already open is left as it is. The icons
    // must be gathered after this.
    if (!g_pUIHandler->GetInventory()->IsVisible())
        player.client.Press(Key::I);
    const std::vector<const CUIItemIcon*> icons = VisibleIcons();
    if (icons.empty())
        return;
    const CUIItemIcon& icon = *dice.OneOf(icons);
    // Told first, because using the item may change what the icon holds.
    player.Tell(fmt::format("item {} of slot {}", icon.item.itemId, icon.item.slot));
    player.client.Click(icon, Button::Right);
}

void CarryAnItem(Player& player, Dice& dice)
{
    if (!g_pUIHandler->GetInventory()->IsVisible())
        player.client.Press(Key::I);
    const std::vector<const CUIItemIcon*> icons = VisibleIcons();
    if (icons.empty())
        return;
    const CUIItemIcon& icon = *dice.OneOf(icons);
    const Size screen = CJ8Eng::GetScreenSize();
    // Any point of the screen will do: the ground, another window or the bag itself.
    const Point place{static_cast<int>(dice.Below(screen.width)),
                      static_cast<int>(dice.Below(screen.height))};
    player.Tell(
        fmt::format("item {} of slot {} to {}, {}", icon.item.itemId, icon.item.slot, place.x, place.y));
    // Both ways of carrying are tried: one drag with the button held, or a click to pick up and
    // another to put down.
    if (dice.Happens(50))
        return player.client.Drag(icon.GetRegion().Center(), place);
    player.client.Click(icon);
    player.client.Click(place);
}

// Until the server has answered, no item can be used.
void SortTheBag(Player& player, Dice&)
{
    // The button belongs to the bag window, so that has to be open before it can be clicked.
    if (!g_pUIHandler->GetInventory()->IsVisible())
        player.client.Press(Key::I);
    player.ClickButton("Button_3", g_pUIHandler->GetInventory());
}

void Wait(Player& player, Dice& dice)
{
    player.client.RunFor(dice.Between(0.5f, 4));
}

// ---- What takes its time

constexpr float kFarAway = 14;

// Too far away for a blow, or for a skill.
void SelectFarWolf(Player& player)
{
    // Bring gives the sid of the new wolf, and the click on it makes it the target for the key
    // that the caller presses next.
    player.ClickOn(player.Bring({stand_in::Figure::Kind::Monster, 2101, {}, 4}, {}, kFarAway));
}

void RunUpToABlow(Player& player, Dice&)
{
    // The order matters: the key acts on what is selected, and the wolf has to be still out of
    // reach when it is pressed.
    SelectFarWolf(player);
    player.client.Press(Key::Space);
}

void RunUpToASkill(Player& player, Dice&)
{
    SelectFarWolf(player);
    player.client.Press(Key::Digit2);
}

void WalkUpToAVillager(Player& player, Dice&)
{
    const int villager = player.Bring({stand_in::Figure::Kind::Villager, 1003, {}}, {}, kFarAway);
    for (int click = 0; click < 2; ++click)
        player.ClickOn(villager);
}

void FollowSora(Player& player, Dice&)
{
    constexpr int32_t kTextFollow = 188;
    // Asks for one fixed entry, whereas the AskSora above lets the dice choose among all that the
    // menu shows.
    player.AskSora(kTextFollow);
}

// Makes a function of the shape that a Deed holds out of a single key, so that rows can name the
// key directly.
template <Key Pressed>
void Press(Player& player, Dice&)
{
    player.client.Press(Pressed);
}

// These only set something going and return without letting time run themselves, so that whatever
// comes next can fall in the middle of it.
constexpr Deed kBeginnings[] = {
    {"runs up to a blow", RunUpToABlow, 2},
    {"runs up to a skill", RunUpToASkill, 2},
    {"walks up to a villager", WalkUpToAVillager},
    {"follows Sora", FollowSora},
    {"sits down", Press<Key::Z>},
    {"aims at the ground", Press<Key::Digit4>},
    {"casts", Press<Key::Digit3>},
};

// A deed that finds nothing to work on, such as an empty bag or no open window, simply returns, so
// the rows can be tried in any order.
constexpr Deed kActions[] = {
    {"walks by key", WalkByKey, 3},
    {"walks by click", WalkByClick, 3},
    {"clicks anywhere", ClickAnywhere, 2},
    {"clicks on somebody", DealWithSomebody, 2},
    {"clicks on somebody near", DealWithSomebodyNear, 4},
    {"asks Sora", AskSora, 4},
    {"walks into the portal", GoThroughThePortal, 2},
    {"fights the nearest", FightTheNearest, 3},
    {"presses a key", PressKey, 8},
    {"presses buttons", PressButtons, 10},
    {"answers the question", AnswerTheQuestion, 3},
    {"types", TypeSomething, 3},
    {"uses an item", UseAnItem, 3},
    {"carries an item", CarryAnItem, 2},
    {"sorts the bag", SortTheBag, 3},
    {"waits", Wait, 2},
};
}  // namespace

std::span<const Deed> Beginnings()
{
    // The table lasts as long as the program, so the span may be kept.
    return kBeginnings;
}

std::span<const Deed> Actions()
{
    return kActions;
}

}  // namespace never_stuck
