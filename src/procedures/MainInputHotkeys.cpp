/*
 * Turns hotkeys and some fixed keys into commands. HotkeyCommands is a row of gates, each of which
 * may end the frame's commands: game master keys, a board game, the free camera, the class change,
 * a conversation. What stands above a gate therefore works in states where the rest does not, and
 * moving a line across one changes when its key is heard. ActionHotkeys comes last and has gates
 * of its own for what the player's body is doing. Pushed only looks at a hotkey, while TakeKeyDown
 * is used for the fixed keys that are meant to act once.
 */
#include "procedures/MainInput.h"

#include "engine/world/J8Terrain.h"
#include "input/CursorMgr.h"
#include "input/HotkeyMgr.h"
#include "input/LocalInput.h"
#include "net/commands/ItemCommands.h"
#include "procedures/GameProcMain.h"
#include "ui/UIScreen.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/character/UICharacterStatus2.h"
#include "windows/character/UIFuryNew.h"
#include "windows/chat/ChatMgr.h"
#include "windows/community/UIPartyInfo.h"
#include "windows/community/UIPartyMenuTarget.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIJewel.h"
#include "windows/items/UIShopLIstCash.h"
#include "windows/quest/UINPC_HP.h"
#include "windows/quest/UIPetStateButton.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIHelpTip.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/ExitCountdown.h"
#include "world/GameEng.h"
#include "world/OwnPet.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/PetMgr.h"
#include "world/items/DropedItemMgr.h"
#include "world/items/ItemRequests.h"
#include "world/player/HouseSiteMgr.h"
#include "world/player/MyPlayer.h"

using platform::Key;

namespace
{

bool Pushed(Hotkey hotkey)
{
    return g_HotkeyMgr.IsPushed(hotkey);
}

// Which of a run of hotkeys was pushed first, counted from 0.
std::optional<int> FirstPushed(Hotkey first, Hotkey last)
{
    // Relies on the hotkeys of a run having consecutive values, with the last included. If several
    // are pushed in one frame, the lowest wins and the others are ignored.
    for (int offset = 0; first + offset <= last; ++offset)
    {
        if (Pushed(first + offset))
            return offset;
    }
    return std::nullopt;
}

void Toggle(CJ8UIBase* window)
{
    window->SetVisible(!window->IsVisible());
}

void ToggleInfo(Hotkey hotkey, InfoButton button)
{
    if (Pushed(hotkey))
        g_pUIHandler->ToggleInfo(button);
}

void TogglePartyMenu()
{
    // An open menu is closed whatever the target is. Opening one needs a visible target plate and
    // a player as the target; without a target nothing happens.
    const CLifeEntity* target = g_pLifeEntityMgr->GetTarget();
    const CUINPC_HP* plate = g_pUIHandler->IfVisible<CUINPC_HP>();
    if (g_pUIHandler->IsAnyVisible<CUIPartyMenuTarget>())
        g_pUIHandler->HideExisting<CUIPartyMenuTarget>();
    else if (plate && target && target->GetKind() == EntityKind::Player)
        plate->OpenPartyMenu();
}

void QuickSlotHotkeys()
{
    CUIQuickSlot& slots = *g_pUIHandler->GetUIQuickSlot();
    // The extra slots are numbered after the first page: if a page had 10 slots, the third extra
    // key would use slot 12. The three runs are tested separately, so one key of each can act in
    // the same frame, with the page changed last.
    if (const auto slot = FirstPushed(Hotkey::ExtraSlotFirst, Hotkey::ExtraSlotLast))
        slots.UseByHotkey(CUIQuickSlot::kSlotsPerPage + *slot);
    if (const auto slot = FirstPushed(Hotkey::MainSlotFirst, Hotkey::MainSlotLast))
        slots.UseByHotkey(*slot);
    if (const auto page = FirstPushed(Hotkey::SlotPageFirst, Hotkey::SlotPageLast))
        slots.SetPage(*page);
}

void WindowHotkeys()
{
    CUIHandler& ui = *g_pUIHandler;
    ToggleInfo(Hotkey::Friends, InfoButton::Friends);
    ToggleInfo(Hotkey::Character, InfoButton::Character);
    ToggleInfo(Hotkey::Inventory, InfoButton::Inventory);
    ToggleInfo(Hotkey::Guild, InfoButton::Guild);
    ToggleInfo(Hotkey::Techniques, InfoButton::Singong);
    ToggleInfo(Hotkey::Quests, InfoButton::Quest);
    // The page is chosen before the same hotkey toggles the window, so that it opens on the pet's
    // page.
    if (Pushed(Hotkey::CharacterView))
        ui.GetUICharacterInfo()->SetPage(CharacterPage::Pet);
    ToggleInfo(Hotkey::CharacterView, InfoButton::Character);
    if (Pushed(Hotkey::Party))
        Toggle(ui.GetUIPartyInfo());
    ToggleInfo(Hotkey::Master, InfoButton::Master);
    if (Pushed(Hotkey::ShopList))
        ui.GetUIShopLIstCash()->ToggleShopList();
    if (Pushed(Hotkey::CycleMap))
        ui.ToggleMap();
    // The visibility has to be read before Get, which may make the window.
    if (Pushed(Hotkey::KeyWindow))
    {
        // A beginner's help is visible as soon as it is made.
        const bool wasShown = ui.IsAnyVisible<CUIHelpTip>();
        ui.Get<CUIHelpTip>()->SetVisible(!wasShown);
    }
    if (Pushed(Hotkey::ChatCommand))
        ui.GetChatMgr()->OpenWithSlash();
    ToggleInfo(Hotkey::AutoHunt, InfoButton::AutoHunting);
    if (Pushed(Hotkey::StatusLayout))
    {
        // One hotkey switches both, so the player's own display and the target's change together.
        ui.GetUICharacterStatus2()->ToggleCompact();
        ui.GetUINPC_HP()->ToggleLayout();
    }
    if (Pushed(Hotkey::Jewels))
        Toggle(ui.GetUIJewel());
}

void PickUpNearby(bool byPet)
{
    g_pDropedItemMgr->AutoPickUp(g_pMyPlayer->GetPosition(), byPet);
}

void SelectNextTarget()
{
    // With one of these windows open the hotkey does nothing, and the present target stays.
    if (g_pUIHandler->IsAnyVisible<CUIZazaCashNew, CUIChrInventory2, CUIItemShop, CUIInitiate>())
        return;
    const bool ownSide = g_pLocalInput->IsKeyDown(Key::LeftShift);
    g_pLifeEntityMgr->SelectNearestTarget(ownSide ? TargetSearch::OwnSide : TargetSearch::Enemy);
}

void SetFreeCamera(bool on)
{
    // View, cursor, the player's figure and the interface change together. Leaving the free view
    // shows the interface even if it was hidden before, so switch through here and not by the view
    // mode alone.
    CGameProc::s_pEng->SetViewMode(on ? ViewMode::Free : ViewMode::Player);
    CGameProc::s_pCursorMgr->HideCursor(on);
    g_pMyPlayer->m_bVisible = !on;
    g_bShowUI = !on;
}

// Gives true when one of the number keys was used.
bool CameraPathKeys()
{
    CGameEng& engine = *CGameProc::s_pEng;
    // Asking takes the press. The chain stops at the first digit found, so one command is carried
    // out in a frame.
    const auto took = [](Key key) { return g_pLocalInput->TakeKeyDown(key); };
    if (took(Key::Digit1))
        engine.SetPathRecording(true);
    else if (took(Key::Digit2))
        engine.SetPathRecording(false);
    else if (took(Key::Digit3))
        engine.ClearPath();
    else if (took(Key::Digit4))
    {
        // Playback is watched from outside the free view, so the figure and the interface are
        // brought back before it starts.
        SetFreeCamera(false);
        engine.SetPathPlayback(true);
    }
    else if (took(Key::Digit5))
        engine.SetPathPlayback(false);
    else if (took(Key::Digit6))
        engine.SavePath();
    else if (took(Key::Digit7))
        engine.LoadPath();
    else
        return false;
    return true;
}

float KeyAxis(Key positive, Key negative)
{
    // Both keys together cancel out to 0, unlike Axis in the main input, where the first key wins.
    return static_cast<float>(g_pLocalInput->IsKeyDown(positive) - g_pLocalInput->IsKeyDown(negative));
}
}  // namespace

void MainInput::HotkeyCommands()
{
    constexpr float kThresholdStep = 0.01f;
    CUIHandler& ui = *g_pUIHandler;
    if (GameMasterKeys())
        return;
    // This gate stands above the ordinary hotkeys, so during a board game the cancel key can
    // refuse a question and does nothing else.
    if (ui.IsAnyVisible<CUIBoardGame>())
        return RefuseByKey();
    if (CGameProc::s_pEng->IsFreeCamera())
        return FlyFreeCamera();
    // Acts in each frame while the key is held: 50 frames of F4 raise the threshold by 0.5, and F3
    // lowers it as fast.
    if (const float coarser = KeyAxis(Key::F4, Key::F3); coarser != 0)
        g_pTerrain->NudgeErrorThreshold(coarser * kThresholdStep);

    // Must stay above the next gate, since the cancel key is what ends the presentation of a class
    // change.
    if (Pushed(Hotkey::Cancel))
        CancelKey();
    if (g_pMyPlayer->m_classChange.presenting)
        return;
    // Stands above the check for a conversation, so these slots can be used while talking to an
    // NPC.
    if (const auto slot = FirstPushed(Hotkey::FuryFirst, Hotkey::FuryLast))
        ui.GetUIFuryNew()->UseSlot(*slot);
    if (ui.IsAnyVisible<CUINPCConver>())
        return;

    QuickSlotHotkeys();
    WindowHotkeys();
    if (Pushed(Hotkey::SelectSelf))
        SelectSelf();
    // The key picks up for the player. Without it, an open exchange or stall window ends the
    // commands here, which also stops those below. Otherwise a looting pet in slot 0 picks up in
    // each frame, with no key needed.
    if (Pushed(Hotkey::PickUp))
        PickUpNearby(false);
    else if (ui.IsAnyVisible<CUIItemExchange, CUIPersonShop>())
        return;
    else if (g_pPetMgr->FindBySlot(0) && g_OwnPet.IsLooting())
        PickUpNearby(true);

    if (Pushed(Hotkey::ToggleRun))
        g_pMyPlayer->ToggleRun(false);
    if (Pushed(Hotkey::AttackKind))
        g_pMyPlayer->ToggleAttackRepeat();
    if (Pushed(Hotkey::Meditate))
        ui.GetUIGameInfo()->RequestModeToggle();
    // Riding is toggled through the pet's window, so the hotkey works only while that is visible.
    if (Pushed(Hotkey::PetAction) && ui.IsAnyVisible<CUIPetStateNew>())
        ui.GetUIPetStateButton()->ToggleRide();
    ActionHotkeys();
}

// Those for the body. An attack waits until that is free, as a click does.
void MainInput::ActionHotkeys()
{
    CUIHandler& ui = *g_pUIHandler;
    CMyPlayer& me = *g_pMyPlayer;
    // Meditating or confused, the player's body obeys none of the hotkeys below, and the choice of
    // the next target is blocked too.
    if (me.m_bMeditating || me.HasBuff(BuffKind::Confused))
        return;

    if (Pushed(Hotkey::Attack))
    {
        // Leaves the whole method, so other action hotkeys pushed in the same frame are dropped
        // along with the attack.
        if (ui.IsAnyVisible<CUIZazaCashNew>() || (me.m_moveMode == MoveMode::LightStep && me.IsBusy()))
            return;
        // The order for a skill stays after that has been asked for, but without its id.
        const bool isSkillWaiting = me.m_click.command == ClickCommand::Skill && me.m_click.skillId != 0;
        // Needs a target. In a locked motion, a waiting skill with id 5 keeps its place and the
        // attack is dropped; with id 0 the skill has already been asked for, so the attack may
        // take over the order.
        if (g_pLifeEntityMgr->GetTargetSID() != kNoSid && !(me.IsMotionLocked() && isSkillWaiting))
            AttackOrTakeStance();
    }
    // One looks for the next foe in mid-blow, too, as a click chooses one there.
    if (Pushed(Hotkey::NextTarget))
        SelectNextTarget();
    // What follows needs a free body. A leap is the one locked motion that lets it through.
    if (me.IsMotionLocked() && !me.IsLeaping())
        return;
    if (Pushed(Hotkey::WeaponSwap))
        RequestOtherWeapon();
    const bool meditating = IsMeditationMotion(me.GetMotion());
    if (Pushed(Hotkey::DrawWeapon) && !meditating && !me.IsBusy())
        me.ToggleStance();
    if (Pushed(Hotkey::PartyMenu))
        TogglePartyMenu();
    if (Pushed(Hotkey::MoveMode))
        me.ToggleLightStep(false);
    // The key is asked for last, so F7 is taken only from a player whose mode allows it and
    // otherwise stays unread here.
    if (me.m_byGMMode != GMMode::None && me.m_byGMMode <= GMMode::Untargetable &&
        g_pLocalInput->TakeKeyDown(Key::F7))
        ui.ShowWorldMap();
}

void MainInput::RefuseByKey()
{
    if (Pushed(Hotkey::Cancel))
        g_pUIHandler->RefuseQuestion();
}

void MainInput::CancelKey()
{
    // Cancel tells whether a countdown was running. If so, the press is spent on it and nothing
    // else closes.
    if (g_ExitCountdown.Cancel())
        return;

    CMyPlayer& me = *g_pMyPlayer;
    if (me.m_classChange.presenting)
    {
        // Ends here as well, so the press that stops the presentation does not also reach the
        // windows one by one.
        me.m_classChange.EndClassChange();
        g_pUIHandler->CloseAll();
        return;
    }

    // One press ends one thing, and what holds the mouse goes before the windows. While aiming
    // with the item search open, the first press stops the aiming, the second hides the search,
    // and the third goes to OnEscape.
    if (me.IsAiming())
        me.StopAiming();
    else if (g_pHouseSiteMgr->IsActive())
        g_pHouseSiteMgr->EndPreview();
    else if (CUIItemWndBase::IsItemPicked())
        CUIItemWndBase::CancelPickedItem();
    else if (me.m_casting.IsAppraising())
        me.m_casting.CancelCasting(false);
    else if (g_pUIHandler->IsAnyVisible<CUIItemSearch>())
        g_pUIHandler->HideExisting<CUIItemSearch>();
    else
        g_pUIHandler->OnEscape();
}

void MainInput::SelectSelf()
{
    const int own = g_pMyPlayer->GetSID();
    // Works as a switch: a second push clears the target again.
    g_pLifeEntityMgr->SelectTarget(g_pLifeEntityMgr->GetTargetSID() == own ? kNoSid : own);
    // An order meant for the former target must not carry over to the new one.
    g_pMyPlayer->SetClickCommand(ClickCommand::None);
}

// True when a key was used that ends this frame's commands.
bool MainInput::GameMasterKeys()
{
    const CGameEng& engine = *CGameProc::s_pEng;
    // The modes are ordered: from the first above None up to and including Quiet has these rights.
    // The world map in ActionHotkeys has a different upper limit.
    const bool gameMaster =
        g_pMyPlayer->m_byGMMode != GMMode::None && g_pMyPlayer->m_byGMMode <= GMMode::Quiet;
    // F9 is taken from everybody but means two things: the free camera for a game master, and
    // hiding or showing the interface for others.
    if (g_pLocalInput->TakeKeyDown(Key::F9))
    {
        if (gameMaster)
            SetFreeCamera(!engine.IsFreeCamera());
        else
            g_bShowUI = !g_bShowUI;
    }
    // Who has lost the rights meanwhile comes back to the player.
    if (!gameMaster && engine.IsFreeCamera())
        SetFreeCamera(false);
    if (!gameMaster)
        return false;

    // Only the path keys end the frame's commands. After F9 or F11 the caller goes on, and may
    // enter the free camera in the same frame.
    if (engine.IsFreeCamera() && CameraPathKeys())
        return true;
    // In the free view the result is false either way, so the interface stays hidden there.
    if (g_pLocalInput->TakeKeyDown(Key::F11))
        g_bShowUI = !engine.IsFreeCamera() && !g_bShowUI;
    return false;
}

void MainInput::FlyFreeCamera()
{
    constexpr float kSpeedChange = 60;  // a second
    if (g_pLocalInput->TakeKeyDown(Key::NumLock))
        m_bFreeCamAutoMove = !m_bFreeCamAutoMove;
    if (const float change = KeyAxis(Key::KeypadPlus, Key::KeypadMinus); change != 0)
    {
        // Half a second of the plus key adds 30. The camera stands still while the speed changes,
        // because the method returns here.
        m_fFreeCamSpeed += change * kSpeedChange * g_fFrameTime;
        return;
    }
    // The minus key can take the speed below zero, which would reverse the directions. It is set
    // back to 1 in the first frame without a change.
    if (m_fFreeCamSpeed < 0)
        m_fFreeCamSpeed = 1;

    // Automatic flight replaces W and S, while the keys for side and height still work.
    const float forward = m_bFreeCamAutoMove ? 1 : KeyAxis(Key::W, Key::S);
    const Vector3 move =
        Vector3{2 * KeyAxis(Key::D, Key::A), 2.5f * KeyAxis(Key::E, Key::Q), 4.5f * forward} *
        (g_fFrameTime * m_fFreeCamSpeed);
    // With no key held the player gets no new order to walk.
    if (move == Vector3{})
        return;
    CJ8Camera& camera = CGameProc::s_pEng->GetCamera();
    camera.MoveForward(move.z);
    camera.MoveSide(move.x);
    camera.MoveUp(move.y);
    // Comes after the three moves, so that the player is sent to where the camera is now and not
    // to where it was.
    g_pMyPlayer->WalkTo(camera.GetEye());
}
