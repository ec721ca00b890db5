/*
 * Finds out whether a player can still do everything a player should be able to do, and names the
 * first ability that is lost. Each trial acts through keys and clicks, watches the game's state or
 * the requests that reach the server, and returns an empty string on success or a short phrase on
 * failure. FindWhatIsLost brings the player to rest, runs the trials in shuffled order with
 * leaving the game last, and calms things down before each. A trial that fails after a change of
 * zone gets a second chance.
 */
#include "tests/journeys/stuck/Abilities.h"

#include "data/Texts.h"
#include "input/LocalInput.h"
#include "procedures/GameProcCharacterSelect.h"
#include "sandbox/server/Script.h"
#include "ui/J8UIButton.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/events/UIAuto2.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/quest/UIQuestIllustration.h"
#include "windows/quest/UIQuestText.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UISystemMenu.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/movement/WorldHeight.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

#include <algorithm>

namespace never_stuck
{
namespace
{
using platform::Key;
using stand_in::Figure;
using Button = TestClient::MouseButton;

constexpr int32_t kTextTrade = 189;

Vector3 Here()
{
    return g_pMyPlayer->GetPosition();
}

// ---- The trials

std::string WalksByKey(Player& player)
{
    // One direction that works is enough, since a wall may block the others. The key is released
    // before the distance is measured, so that no key stays down for the next trial.
    for (const Key key : {Key::W, Key::S, Key::A, Key::D})
    {
        const Vector3 start = Here();
        player.client.KeyDown(key);
        player.client.RunFor(0.8);
        player.client.KeyUp(key);
        player.client.RunFor(0.8);
        // Height does not count, and more than one unit is asked for, so that a fall or a slight
        // shift is not taken for a walk.
        if (Here().FlatDistance(start) > 1)
            return "";
    }
    return "walk by key";
}

std::string WalksByClick(Player& player)
{
    constexpr float kDistance = 6;
    // Tries points on a circle around the player, 45 degrees apart, beginning along the z axis.
    for (float angle = 0; angle < kTwoPi; angle += kPi / 4)
    {
        const Vector3 start = Here();
        player.ClickPoint(OnGround(start + Vector3{std::sin(angle), 0, std::cos(angle)} * kDistance));
        // Success is reported as soon as the player has moved, while the walk may still be going
        // on.
        if (player.client.RunUntil([&] { return Here().FlatDistance(start) > 1; }, 1.5))
            return "";
    }
    return "walk by click";
}

bool IsSpokenTo()
{
    return g_pUIHandler->IsAnyVisible<CUIQuestIllustration, CUIQuestText>();
}

// A step towards a place, or around what stands in the way.
void StepTowards(Player& player, const Vector3& goal)
{
    constexpr float kStep = 8;
    if (IsSpokenTo())  // a click has met a villager
        player.client.Press(Key::Escape);
    const Vector3 start = Here();
    // At most 8 units at a time: a goal 20 away gives a step of 8, and one 3 away a step of 3, so
    // the goal is not overshot.
    const Vector3 way = (goal - start).Flat().Normalized() * std::min(start.FlatDistance(goal), kStep);
    // Angles in radians, straight ahead first and then ever wider to either side. The last ones,
    // about 115 degrees, lead slightly back, out of a corner.
    for (const float turn : {0.0f, 0.6f, -0.6f, 1.2f, -1.2f, 2.0f, -2.0f})
    {
        // A turn about the vertical axis that keeps the length. A step of (0, 8) in x and z turned
        // by 0.6 becomes about (4.5, 6.6).
        const Vector3 aside{way.x * std::cos(turn) + way.z * std::sin(turn), 0,
                            way.z * std::cos(turn) - way.x * std::sin(turn)};
        player.ClickPoint(OnGround(start + aside));
        // Once the player moves, the click has worked, and the step is given up to 8 seconds to
        // end. If no direction works, the method returns without a word, so callers must check
        // where the player stands.
        if (player.client.RunUntil([&] { return Here().FlatDistance(start) > 1; }, 1))
            return void(player.client.RunUntil([] { return !g_pMyPlayer->IsBusy(); }, 8));
    }
}

// Also on its edge, from where a fight may lead back in.
bool IsNearTheVillage()
{
    constexpr float kMargin = 6;
    // Looks 6 units to each of the four sides. A player 4 units east of the edge still counts as
    // near, because the point to the west lies inside.
    constexpr Vector3 kAround[] = {{kMargin, 0, 0}, {-kMargin, 0, 0}, {0, 0, kMargin}, {0, 0, -kMargin}};
    return std::ranges::any_of(kAround, [](const Vector3& way) { return IsInSafeZone(Here() + way); });
}

// Nobody fights in the village. The nearest way out may be blocked.
bool LeavesTheVillage(Player& player)
{
    constexpr int kMostSteps = 10;
    // The bounds to walk to. Each way keeps one coordinate of the start, and so leads straight out
    // on its side.
    constexpr float kWest = 208, kEast = 294, kSouth = 190, kNorth = 272;
    const Vector3 start = Here();
    std::array<Vector3, 4> ways = {
        {{kWest, 0, start.z}, {kEast, 0, start.z}, {start.x, 0, kSouth}, {start.x, 0, kNorth}}};
    // Nearest side first. From x 250 and z 230 the distances are 42 west, 44 east, 40 south and 42
    // north, so south is tried first.
    std::ranges::sort(ways, {}, [&](const Vector3& way) { return way.FlatDistance(start); });
    // Ten steps for each side, then the next one, so a blocked way cannot hold the trial forever.
    // A player already outside takes no step at all.
    for (const Vector3& way : ways)
        for (int step = 0; step < kMostSteps && IsNearTheVillage(); ++step)
            StepTowards(player, way);
    return !IsNearTheVillage();
}

// As at the start: with potions, a sword, full health and the same quick slots.
void Equip(Player& player)
{
    stand_in::Visit visit = player.Visit();
    // Zero lost means full. The server's character is changed first, and SendVitals then tells the
    // client.
    visit.character.hpLost = visit.character.mpLost = 0;
    SendVitals(visit);
    const stand_in::Character fresh = Player::Wanderer();
    for (const uint16_t slot : {stand_in::Character::kWeaponSlot, stand_in::Character::kFirstBagSlot})
    {
        // Read before the slot is overwritten, because ShowSlot needs to know what was there.
        const int32_t formerId = visit.character.items[slot].id;
        visit.character.items[slot] = fresh.items.at(slot);
        ShowSlot(visit, slot, formerId);
    }
    visit.character.quickSlots = fresh.quickSlots;
    visit.Send(stand_in::Body(stand_in::kQuickSlots).U8(1).Append(fresh.quickSlots));
    player.client.Press(Key::F5);  // the first page of the quick slots
}

uint16_t BringWolf(Player& player)
{
    // Equipping comes first, so that the player is armed and healthy when the monster appears. The
    // caller keeps the returned id to select the wolf and to send it away.
    Equip(player);
    return player.Bring({Figure::Kind::Monster, 2101, {}, 5});
}

// By a click, or by key where something lies in front.
bool Selects(Player& player, int sid)
{
    // Success is judged by the target's id, so a Tab that picks somebody else does not count and
    // the attempt is repeated.
    return player.Until(
        4, [=] { return g_pLifeEntityMgr->GetTargetSID() == sid; },
        [&] {
            if (!player.ClickOn(sid))
                player.client.Press(Key::Tab);
        });
}

std::string Attacks(Player& player)
{
    // A player who cannot get out is reported for that, not for the attack that never took place.
    if (!LeavesTheVillage(player))
        return "walk out of the village";
    const uint16_t wolf = BringWolf(player);
    if (!Selects(player, wolf))
        return "select an enemy";
    // Empties the list of requests, so that a blow from an earlier trial is not taken for this
    // one.
    player.client.server.TakeRequests();
    const bool hurt = player.Until(
        10, [&] { return player.HasAsked({stand_in::kBlowLanded}); },
        [&] { player.client.Press(Key::Space); });
    // Lets the fight run on for a moment before the wolf is taken away. The result is already kept
    // in hurt.
    player.client.RunFor(3);
    player.SendAway(wolf);
    return hurt ? "" : "attack";
}

std::string UsesASkill(Player& player)
{
    if (!LeavesTheVillage(player))
        return "walk out of the village for a skill";
    const uint16_t wolf = BringWolf(player);
    if (!Selects(player, wolf))
        return "select an enemy for a skill";
    player.client.server.TakeRequests();
    // Digit2 uses a quick slot, which works because BringWolf has equipped the player and turned
    // to the first page. The request is what counts, not the skill's effect.
    const bool used = player.Until(
        10, [&] { return player.HasAsked({stand_in::kSkill}); }, [&] { player.client.Press(Key::Digit2); });
    player.client.RunFor(3);
    player.SendAway(wolf);
    return used ? "" : "use a skill";
}

std::string DrinksAPotion(Player& player)
{
    Equip(player);
    stand_in::Visit visit = player.Visit();
    // Equip has just restored full health, so some is taken away again to give the potion
    // something to heal.
    visit.character.hpLost = 20;
    SendVitals(visit);
    player.client.server.TakeRequests();
    const bool used = player.Until(
        6,
        [&] {
            return player.HasAsked({stand_in::kItem, 4});
        },
        [&] { player.client.Press(Key::Digit1); });
    return used ? "" : "use a potion";
}

std::string Talks(Player& player)
{
    const uint16_t smith = player.Bring({Figure::Kind::Villager, 1003, {}});
    const bool talks = player.Until(8, IsSpokenTo, [&] {
        // The first click selects, and the next one speaks. Elsewhere somebody's name may lie in front.
        if (!player.ClickOn(smith) || player.client.RunUntil(IsSpokenTo, 0.7))
            return;
        // Clicks where ClickOn has left the mouse. It is reached only when the first click hit the
        // smith and nobody spoke within 0.7 seconds.
        player.client.Click(g_pLocalInput->MousePos());
    });
    // If no talk began, this holds at once, so ends is true and the result below names the talk
    // itself as lost.
    const bool ends = player.Until(
        4, [] { return !IsSpokenTo(); }, [&] { player.client.Press(Key::Escape); });
    player.client.RunFor(1);
    player.SendAway(smith);
    return !talks ? "talk to a villager" : ends ? "" : "end a talk";
}

std::string Trades(Player& player)
{
    if (!player.AskSora(kTextTrade))
        return "open another player's menu";
    const auto isOpen = [] { return g_pUIHandler->IsAnyVisible<CUIItemExchange>(); };
    const bool opens = player.client.RunUntil(isOpen, 3);
    // Leaves the trade even if it opened too late for the check above, so that no window is left
    // for the next trial.
    const bool ends = player.Until(
        4, [&] { return !isOpen(); }, [&] { player.client.Press(Key::Escape); });
    return !opens ? "trade" : ends ? "" : "leave a trade";
}

// Gives each set of window types a plain function, whose address fits the isOpen pointer in the
// table of OpensWindows.
template <class... Windows>
bool IsOpen()
{
    return g_pUIHandler->IsAnyVisible<Windows...>();
}

std::string OpensWindows(Player& player)
{
    struct Row
    {
        std::string_view name;
        Key key;
        bool (*isOpen)();
    };
    static constexpr Row kWindows[] = {
        {"the bag", Key::I, [] { return g_pUIHandler->GetInventory()->IsVisible(); }},
        {"the character", Key::C, IsOpen<CUICharacterInfo>},
        {"the techniques", Key::K, IsOpen<CUISingong>},
        {"the guild", Key::G, IsOpen<CUIMunpaSimple_ex>},
        {"the party", Key::P, IsOpen<CUIPartyInfo>},
        {"master and disciples", Key::L, IsOpen<CUIMasterInfo>},
        {"the quests", Key::Q, IsOpen<CUIQuestWindow>},
        {"the friends", Key::O, IsOpen<CUIFriendList>},
        {"the jewels", Key::J, IsOpen<CUIJewel>},
        {"hunting by itself", Key::H, IsOpen<CUIAuto2>},
        {"the help", Key::N, IsOpen<CUIHelpTip>},
    };
    for (const Row& window : kWindows)
    {
        const bool was = window.isOpen();
        // The same key must work both ways. A closed window is opened and then closed, an open one
        // closed and then opened, so each ends as it was found.
        for (const bool opens : {!was, was})
        {
            player.client.Press(window.key);
            if (!player.client.RunUntil([&] { return window.isOpen() == opens; }, 1))
                return fmt::format("{} {}", opens ? "open" : "close", window.name);
            player.client.RunFor(0.3);
        }
    }
    return "";
}

// Also when somebody asks something meanwhile.
std::string Chats(Player& player)
{
    constexpr int kLongestRest = 50;  // of a line that was begun before
    player.BringSora();
    player.client.server.TakeRequests();
    player.client.Press(Key::Enter);
    // Clears what an earlier trial may have left in the input line, up to 50 letters, so that the
    // new line starts empty.
    for (int letter = 0; letter < kLongestRest; ++letter)
        player.client.Press(Key::Backspace);
    player.client.Type("hel");
    stand_in::Visit visit = player.Visit();
    // The invitation arrives in the middle of the word. If it took the keyboard away, the
    // remaining letters and Enter would not reach the chat and no line would be sent.
    stand_in::InviteByWord(visit, "trade");
    player.client.RunFor(1);
    player.client.Type("lo");
    player.client.Press(Key::Enter);
    player.client.Frames(3);
    if (!player.HasAsked({stand_in::kChat}))
        return "chat";
    // The invitation may still be open as well, so everything must close, and the input line must
    // have let go of the keyboard.
    return ClosesEverything(player) && !g_pUIHandler->IsChatInputActive() ? "" : "end a chat";
}

// Each key does something, and undoes it.
std::string ChangesStance(Player& player)
{
    struct Row
    {
        std::string_view name;
        Key key;
        bool (*isOn)();
    };
    static constexpr Row kStances[] = {
        {"run or walk", Key::R, [] { return g_pMyPlayer->m_moveMode == MoveMode::Run; }},
        {"draw or sheathe", Key::X, [] { return g_pMyPlayer->m_bCombatStance; }},
        {"sit or stand", Key::Z, [] { return g_pMyPlayer->m_bMeditating; }},
    };
    // An earlier trial may have left the player walking or fighting. A change of stance is only
    // judged from rest, and up to 90 seconds are allowed for it.
    if (!player.client.RunUntil([] { return !g_pMyPlayer->IsBusy(); }, 90))
        return "come to rest";
    Equip(player);
    for (const Row& stance : kStances)
    {
        // Nobody sits down with a drawn weapon.
        if (stance.key == Key::Z && g_pMyPlayer->m_bCombatStance)
            player.client.Press(Key::X);
        // Both values are worked out before the first press. For a running player they are false
        // and then true, so the second round leads back to the start.
        for (const bool on : {!stance.isOn(), stance.isOn()})
        {
            const auto isDone = [&] { return stance.isOn() == on; };
            if (!player.Until(6, isDone, [&] { player.client.Press(stance.key); }))
                return std::string(stance.name);
            // Gives the movement time to finish before the next key.
            player.client.RunFor(1.5);
        }
    }
    return "";
}

// Only two zones have one.
std::string TakesThePortal(Player& player)
{
    const int zone = g_pMyPlayer->GetZoneId();
    // Elsewhere there is nothing to try, and the empty string counts as success.
    if (zone != stand_in::Scene::kValley && zone != stand_in::Scene::kHollow)
        return "";
    // Being in the world is part of the goal, so a journey that stops while loading does not pass.
    const auto isThere = [&] { return player.IsInWorld() && g_pMyPlayer->GetZoneId() != zone; };
    const bool arrives = player.Until(12, isThere, [&] {
        // Nothing is done while the next zone loads, when there is no portal to walk into.
        if (player.IsInWorld())
            player.WalkIntoPortal();
    });
    return arrives ? "" : "take the portal";
}

std::string Leaves(Player& player)
{
    const auto isMenuOpen = [] { return g_pUIHandler->IsAnyVisible<CUISystemMenu>(); };
    if (!player.Until(4, isMenuOpen, [&] { player.client.Press(Key::Escape); }))
        return "open the system menu";
    player.ClickButton("Button_2", g_pUIHandler->IfVisible<CUISystemMenu>());
    // Ends at the character selection and not in the world, which is why no trial can follow this
    // one.
    return player.client.RunUntil(
               [] { return CGameProc::s_pProcActive == CGameProc::s_pProcCharacterSelect; }, 15)
               ? ""
               : "leave the game";
}

// A mount comes along to another zone.
bool GetsOff(Player& player)
{
    return player.Until(
        6, [] { return !g_pMyPlayer->IsRiding(); },
        [&] {
            // The key is pressed only while riding, since it would otherwise call the mount again.
            if (g_pMyPlayer->IsRiding())
                player.client.Press(Key::F2);
        });
}

bool StopsFollowing(Player& player)
{
    const auto isFree = [] { return g_pMyPlayer->m_iFollowSid == kNoSid; };
    // Walking is what ends the following, so the result of the walk itself is ignored.
    return isFree() || player.Until(10, isFree, [&] { WalksByClick(player); });
}
}  // namespace

// Returns the first ability that is lost, or an empty string. The dice are taken by value, so the
// caller's own are not advanced.
std::string FindWhatIsLost(Player& player, Dice dice, size_t holds)
{
    // A player who is at rest but not in the world leaves nothing to try, so the empty string is
    // returned as it is.
    if (std::string lost = ComesToRest(player, dice); !lost.empty() || !player.IsInWorld())
        return lost;
    if (!StopsFollowing(player))
        return "stop following somebody";

    std::vector<std::function<std::string()>> trials;
    for (const auto trial : {WalksByKey, WalksByClick, Attacks, UsesASkill, DrinksAPotion, Talks, Trades,
                             OpensWindows, Chats, ChangesStance, TakesThePortal})
        trials.emplace_back([&player, trial] { return trial(player); });
    // Only the eleven trials added so far are shuffled. The holds and leaving the game are
    // appended afterwards and keep their places at the end.
    dice.Shuffle(trials);
    for (const size_t hold : ChooseHolds(holds, dice))
        trials.emplace_back([&player, hold] {
            // Passes only if the hold is let go and all windows can be closed after it. The first
            // failure is the one reported.
            std::string lost = AsksAgain(player, hold);
            return !lost.empty() ? lost : ClosesEverything(player) ? "" : "close the windows";
        });
    trials.emplace_back([&player] { return Leaves(player); });
    for (const auto& trial : trials)
    {
        CalmDown(player);
        // Checked before each trial, because any of them may have led to another zone with the
        // mount.
        if (!GetsOff(player))
            return "get off the mount";
        // Remembered to tell a lost ability from a trial that was cut short by a change of zone.
        const int zone = g_pMyPlayer->GetZoneId();
        std::string lost = trial();
        if (lost.empty())
            continue;
        // A portal near by, or the end of a dungeon, has led the player away from it.
        player.answers.GiveOwed();
        // The second try needs all three: back in the world, in another zone than before, and with
        // every window closed. In the same zone the first failure stands, and so does a failure of
        // the second try.
        if (player.client.RunUntil([&] { return player.IsInWorld(); }) && g_pMyPlayer->GetZoneId() != zone &&
            ClosesEverything(player))
            lost = trial();
        if (!lost.empty())
            return lost;
    }
    return "";
}

}  // namespace never_stuck
