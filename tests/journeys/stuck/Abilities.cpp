#include "tests/journeys/stuck/Abilities.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "input/LocalInput.h"
#include "procedures/GameProcCharacterSelect.h"
#include "sandbox/server/Script.h"
#include "ui/J8UIButton.h"
#include "ui/J8UIString.h"
#include "ui/UIMsgBox.h"
#include "windows/character/UIAutoPassword.h"
#include "windows/community/UIMunpa_Recommend.h"
#include "windows/community/UIPartyInvite.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/events/UIAuto2.h"
#include "windows/events/UIBoardGame.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIMunpaInvenRental.h"
#include "windows/items/UIZazaCashNew.h"
#include "windows/quest/UIQuestIllustration.h"
#include "windows/quest/UIQuestInfo.h"
#include "windows/quest/UIQuestText.h"
#include "windows/quest/UIQuestion.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UISystemMenu.h"
#include "windows/shell/UIWarpMenu.h"
#include "world/AutoHunt.h"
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

// Tries again for as long as a player would.
bool Until(Player& player, double seconds, const std::function<bool()>& done,
           const std::function<void()>& act)
{
    constexpr double kPause = 0.7;
    for (double left = seconds; left > 0; left -= kPause)
    {
        act();
        if (player.client.RunUntil(done, kPause))
            return true;
    }
    return false;
}

// ---- Before the trial

// In place of what stands there.
void TypeInto(Player& player, std::string_view edit, const CJ8UIBase& window, std::string_view text)
{
    player.ClickButton(edit, &window);
    player.client.Press(Key::End);
    for (size_t i = window.GetChildByID<CJ8UIString>(edit)->GetString().size(); i > 0; --i)
        player.client.Press(Key::Backspace);
    player.client.Type(text);
}

// With a no, where there is one.
void AnswerQuestions(Player& player)
{
    for (const std::string_view button : {"Button_Center", "Button_Cancel"})
        if (g_pMsgBox->IsVisible())
            player.ClickButton(button, g_pMsgBox);
    if (const CJ8UIBase* password = g_pUIHandler->IfVisible<CUIAutoPassword>())
    {
        TypeInto(player, "edit_password", *password,
                 password->GetChildByID<CJ8UIString>("text_password")->GetString());
        player.ClickButton("button_accept", password);
    }
    // Escape closes none of these.
    const std::pair<const CJ8UIBase*, std::string_view> windows[] = {
        {g_pUIHandler->IfVisible<CUIPartyInvite>(), "Button_1"},
        {g_pUIHandler->IfVisible<CUIMunpa_Recommend>(), "Button_1"},
        {g_pUIHandler->IfVisible<CUIZazaCashNew>(), "btn_close"},
        {g_pUIHandler->IfVisible<CUIMunpaInvenRental>(), "Button_Cancel"},
        {g_pUIHandler->IfVisible<CUIQuestInfo>(), "Button_Close"},
    };
    for (const auto& [window, button] : windows)
        if (window)
            player.ClickButton(button, window);
    if (const CJ8UIBase* riddle = g_pUIHandler->IfVisible<CUIQuestion>())
    {
        TypeInto(player, "Edit_Reply", *riddle, "42");
        player.ClickButton("Button_Qs", riddle);
    }
}

// Hunting by itself goes on until the player ends it.
bool StopsHunting(Player& player)
{
    return Until(
        player, 6, [] { return !g_AutoHunt.running; },
        [&] {
            if (!g_AutoHunt.running)
                return;
            if (g_pUIHandler->IsChatInputActive())
                player.client.Press(Key::Escape);
            if (!g_pUIHandler->IsAnyVisible<CUIAuto2>())
                player.client.Press(Key::H);
            player.ClickButton("Btn_Start", g_pUIHandler->IfVisible<CUIAuto2>());
        });
}

// At the board no key closes a window, and others may lie over its buttons.
void GiveUpBoardGame(Player& player)
{
    if (!g_pUIHandler->IsAnyVisible<CUIBoardGame>())
        return;
    for (const CJ8UIBase* window : Player::OpenWindows())
        for (const std::string_view button :
             {"Button_Cancel", "btn_close", "Btn_AutoEnd", "Button_Close", "Button_Exit"})
            if (!player.IsUsual(*window) && window->IsVisible())
                player.ClickButton(button, window);
    for (const std::string_view button : {"Button_Lose", "Button_Close"})
        if (const CJ8UIBase* game = g_pUIHandler->IfVisible<CUIBoardGame>())
        {
            player.BringToFront(*game);
            player.ClickButton(button, game);
            player.ClickButton("Button_OK", g_pMsgBox);
        }
}

bool ComesBackToLife(Player& player)
{
    constexpr double kLongestWait = 25;
    if (!g_pMyPlayer->IsDyingOrDead())
        return true;
    return Until(
        player, kLongestWait, [] { return !g_pMyPlayer->IsDyingOrDead(); },
        [&] {
            AnswerQuestions(player);
            GiveUpBoardGame(player);
            for (int press = 0; press < 2; ++press)  // the first puts down what a click has picked up
                player.client.Press(Key::Escape);
            if (const CJ8UIBase* menu = g_pUIHandler->IfVisible<CUIWarpMenu>())
                player.ClickButton("Button_0", menu);
        });
}

// With Escape, which opens the system menu when nothing is left to close.
bool ClosesEverything(Player& player)
{
    const auto isMenuOpen = [] { return g_pUIHandler->IsAnyVisible<CUISystemMenu>(); };
    const auto closesMenu = [&] {
        return Until(
            player, 3, [&] { return !isMenuOpen(); },
            [&] {
                AnswerQuestions(player);
                if (const CJ8UIBase* menu = g_pUIHandler->IfVisible<CUISystemMenu>())
                    player.ClickButton("Button_5", menu);
                if (isMenuOpen())  // behind something
                    player.client.Press(Key::Escape);
            });
    };
    const auto isDone = [&] { return isMenuOpen() && !g_pMsgBox->IsVisible(); };
    return closesMenu() &&
           Until(player, 10, isDone,
                 [&] {
                     AnswerQuestions(player);
                     GiveUpBoardGame(player);
                     player.client.Press(Key::Escape);
                 }) &&
           closesMenu();
}

bool StandsUp(Player& player)
{
    return Until(
        player, 6, [] { return !g_pMyPlayer->m_bActionLoop; },
        [&] {
            if (g_pMyPlayer->m_bActionLoop)
                player.client.Press(Key::Z);
        });
}

bool GetsOff(Player& player)
{
    return Until(
        player, 6, [] { return !g_pMyPlayer->IsRiding(); },
        [&] {
            if (g_pMyPlayer->IsRiding())
                player.client.Press(Key::F2);
        });
}

// ---- The trials

std::string WalksByKey(Player& player)
{
    for (const Key key : {Key::W, Key::S, Key::A, Key::D})
    {
        const Vector3 start = Here();
        player.client.KeyDown(key);
        player.client.RunFor(0.8);
        player.client.KeyUp(key);
        player.client.RunFor(0.8);
        if (Here().FlatDistance(start) > 1)
            return "";
    }
    return "walk by key";
}

std::string WalksByClick(Player& player)
{
    constexpr float kDistance = 6;
    for (float angle = 0; angle < kTwoPi; angle += kPi / 4)
    {
        const Vector3 start = Here();
        player.ClickPoint(OnGround(start + Vector3{std::sin(angle), 0, std::cos(angle)} * kDistance));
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
    const Vector3 way = (goal - start).Flat().Normalized() * std::min(start.FlatDistance(goal), kStep);
    for (const float turn : {0.0f, 0.6f, -0.6f, 1.2f, -1.2f, 2.0f, -2.0f})
    {
        const Vector3 aside{way.x * std::cos(turn) + way.z * std::sin(turn), 0,
                            way.z * std::cos(turn) - way.x * std::sin(turn)};
        player.ClickPoint(OnGround(start + aside));
        if (player.client.RunUntil([&] { return Here().FlatDistance(start) > 1; }, 1))
            return void(player.client.RunUntil([] { return !g_pMyPlayer->IsBusy(); }, 8));
    }
}

// Also on its edge, from where a fight may lead back in.
bool IsNearTheVillage()
{
    constexpr float kMargin = 6;
    constexpr Vector3 kAround[] = {{kMargin, 0, 0}, {-kMargin, 0, 0}, {0, 0, kMargin}, {0, 0, -kMargin}};
    return std::ranges::any_of(kAround, [](const Vector3& way) { return IsInSafeZone(Here() + way); });
}

// Nobody fights in the village. The nearest way out may be blocked.
bool LeavesTheVillage(Player& player)
{
    constexpr int kMostSteps = 10;
    constexpr float kWest = 208, kEast = 294, kSouth = 190, kNorth = 272;
    const Vector3 start = Here();
    std::array<Vector3, 4> ways = {
        {{kWest, 0, start.z}, {kEast, 0, start.z}, {start.x, 0, kSouth}, {start.x, 0, kNorth}}};
    std::ranges::sort(ways, {}, [&](const Vector3& way) { return way.FlatDistance(start); });
    for (const Vector3& way : ways)
        for (int step = 0; step < kMostSteps && IsNearTheVillage(); ++step)
            StepTowards(player, way);
    return !IsNearTheVillage();
}

// As at the start: with potions, a sword, full health and the same quick slots.
void Equip(Player& player)
{
    stand_in::Visit visit = player.Visit();
    visit.character.hpLost = visit.character.mpLost = 0;
    SendVitals(visit);
    const stand_in::Character fresh = Player::Wanderer();
    for (const uint16_t slot : {stand_in::Character::kWeaponSlot, stand_in::Character::kFirstBagSlot})
    {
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
    Equip(player);
    return player.Bring({Figure::Kind::Monster, 2101, {}, 5});
}

// By a click, or by key where something lies in front.
bool Selects(Player& player, int sid)
{
    return Until(
        player, 4, [=] { return g_pLifeEntityMgr->GetTargetSID() == sid; },
        [&] {
            if (!player.ClickOn(sid))
                player.client.Press(Key::Tab);
        });
}

std::string Attacks(Player& player)
{
    if (!LeavesTheVillage(player))
        return "walk out of the village";
    const uint16_t wolf = BringWolf(player);
    if (!Selects(player, wolf))
        return "select an enemy";
    player.client.server.TakeRequests();
    const bool hurt = Until(
        player, 10, [&] { return player.HasAsked({stand_in::kBlowLanded}); },
        [&] { player.client.Press(Key::Space); });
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
    const bool used = Until(
        player, 10, [&] { return player.HasAsked({stand_in::kSkill}); },
        [&] { player.client.Press(Key::Digit2); });
    player.client.RunFor(3);
    player.SendAway(wolf);
    return used ? "" : "use a skill";
}

std::string DrinksAPotion(Player& player)
{
    Equip(player);
    stand_in::Visit visit = player.Visit();
    visit.character.hpLost = 20;
    SendVitals(visit);
    player.client.server.TakeRequests();
    const bool used = Until(
        player, 6,
        [&] {
            return player.HasAsked({stand_in::kItem, 4});
        },
        [&] { player.client.Press(Key::Digit1); });
    return used ? "" : "use a potion";
}

std::string Talks(Player& player)
{
    const uint16_t smith = player.Bring({Figure::Kind::Villager, 1003, {}});
    const bool talks = Until(player, 8, IsSpokenTo, [&] {
        // The first click selects, and the next one speaks. Elsewhere somebody's name may lie in front.
        if (!player.ClickOn(smith) || player.client.RunUntil(IsSpokenTo, 0.7))
            return;
        player.client.Click(g_pLocalInput->MousePos());
    });
    const bool ends = Until(
        player, 4, [] { return !IsSpokenTo(); }, [&] { player.client.Press(Key::Escape); });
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
    const bool ends = Until(
        player, 4, [&] { return !isOpen(); }, [&] { player.client.Press(Key::Escape); });
    return !opens ? "trade" : ends ? "" : "leave a trade";
}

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

std::string Leaves(Player& player)
{
    const auto isMenuOpen = [] { return g_pUIHandler->IsAnyVisible<CUISystemMenu>(); };
    if (!Until(player, 4, isMenuOpen, [&] { player.client.Press(Key::Escape); }))
        return "open the system menu";
    player.ClickButton("Button_2", g_pUIHandler->IfVisible<CUISystemMenu>());
    return player.client.RunUntil(
               [] { return CGameProc::s_pProcActive == CGameProc::s_pProcCharacterSelect; }, 15)
               ? ""
               : "leave the game";
}

bool StopsFollowing(Player& player)
{
    const auto isFree = [] { return g_pMyPlayer->m_iFollowSid == kNoSid; };
    return isFree() || Until(player, 10, isFree, [&] { WalksByClick(player); });
}
}  // namespace

void CalmDown(Player& player)
{
    stand_in::Visit visit = player.Visit();
    if (!visit.IsDead())
        visit.character.hpLost = 0;
    SendVitals(visit);
    for (auto& [sid, figure] : visit.scene.figures)
        figure.provoked = false;
    constexpr uint8_t kStateEnds = 3;
    for (const BuffTableRow& state : g_pTableMgr->buffs)
        visit.Send(stand_in::Body(stand_in::kTimedState).U8(kStateEnds).I32(state.id));
}

std::string FindWhatIsLost(Player& player, Dice dice, size_t holds)
{
    constexpr double kQuietSeconds = 8;

    player.answers.manner = Manner::Done;
    player.LetGo();
    player.client.MoveMouse({512, 300});
    player.answers.GiveOwed();
    player.client.RunFor(kQuietSeconds);
    // The player's own choice, or the end of a visit: nothing is lost.
    if (!player.IsInWorld())
        return "";

    player.SendGuestsAway();
    CalmDown(player);
    if (!ComesBackToLife(player))
        return "come back to life";
    if (!StopsHunting(player))
        return "stop hunting";
    if (!ClosesEverything(player))
        return "close the windows";
    player.client.RunFor(1);
    if (!StandsUp(player))
        return "stand up";
    if (!GetsOff(player))
        return "get off the mount";
    if (!StopsFollowing(player))
        return "stop following somebody";

    std::vector<std::function<std::string()>> trials;
    for (const auto trial :
         {WalksByKey, WalksByClick, Attacks, UsesASkill, DrinksAPotion, Talks, Trades, OpensWindows})
        trials.emplace_back([&player, trial] { return trial(player); });
    dice.Shuffle(trials);
    for (const size_t hold : ChooseHolds(holds, dice))
        trials.emplace_back([&player, hold] {
            std::string lost = AsksAgain(player, hold);
            return !lost.empty() ? lost : ClosesEverything(player) ? "" : "close the windows";
        });
    trials.emplace_back([&player] { return Leaves(player); });
    for (const auto& trial : trials)
    {
        CalmDown(player);
        const int zone = g_pMyPlayer->GetZoneId();
        std::string lost = trial();
        // A portal near by has led the player away from it.
        if (!lost.empty() && player.IsInWorld() && g_pMyPlayer->GetZoneId() != zone &&
            ClosesEverything(player))
            lost = trial();
        if (!lost.empty())
            return lost;
    }
    return "";
}

}  // namespace never_stuck
