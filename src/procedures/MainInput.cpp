/*
 * Handles a frame's input for the main game in a fixed order: hotkeys are updated, the camera
 * moves, commands and movement keys run, and the mouse comes last. The mouse goes to the first
 * taker: aiming and the bag's destroy mode, then the windows, an item in the hand, a house being
 * placed, and at the end the wheel zoom and the world. The wheel is shared state in g_pLocalInput:
 * CameraControl may rewrite it, and whoever uses it up sets it to zero or takes it. m_bAutoCamera
 * links the turning methods, as turning by hand switches it off.
 */
#include "procedures/MainInput.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "input/HotkeyMgr.h"
#include "input/LocalInput.h"
#include "net/EntryWait.h"
#include "platform/Cursor.h"
#include "procedures/GameProcMain.h"
#include "settings/OptionMgr.h"
#include "ui/Attention.h"
#include "ui/J8UIEdit.h"
#include "ui/UIHooks.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/UIWebPage.h"
#include "windows/items/UIZazaCashNew.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/CurrentZone.h"
#include "world/ExitCountdown.h"
#include "world/GameEng.h"
#include "world/items/DropedItemMgr.h"
#include "world/player/HouseSiteMgr.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr float kKeyZoom = 36;  // a second
constexpr float kNotchZoom = 0.5f;
constexpr float kTiltRate = ToRadians(30);
constexpr int kEdgeWidth = 2;

bool IsTyping()
{
    // An edit that has kept the focus while hidden does not count as typing.
    return g_pFocusedEdit && g_pFocusedEdit->IsVisible();
}

bool BrowserHasKeys()
{
    const CUIZazaCashNew* shop = g_pUIHandler->GetUIZazaCashNew();
    return g_pUIHandler->IsAnyVisible<CUIWebPage>() || (shop && shop->IsChargePageShown());
}

// +1, -1 or 0; the first key wins.
float Axis(Hotkey first, float firstSign, Hotkey second)
{
    return g_HotkeyMgr.IsDown(first) ? firstSign : g_HotkeyMgr.IsDown(second) ? -firstSign : 0;
}
}  // namespace

void MainInput::Reset()
{
    // Only the memory of the movement keys is cleared; the camera's state carries over.
    m_byPrevMoveKeys = 0;
    m_fMoveKeyTime = {};
}

void MainInput::ProcessInput()
{
    g_pLocalInput->Tick();
    if (!g_EntryWait.IsWorldShown())
        g_pLocalInput->KeepOnlyHeld();
    ReadAnswers();
    // A question leaves the hotkeys alone: whoever is asked in a fight can still drink. Nobody types into
    // what is hidden.
    g_HotkeyMgr.SetSuspend(g_pGameEng->IsInterfaceShown() && g_UIHooks.isTypedInto());
    // Comes after SetSuspend, so that the decision already holds for this frame's keys.
    g_HotkeyMgr.Update();
    if (g_HotkeyMgr.IsPushed(Hotkey::ScreenShot))
    {
        WriteLog("eScreenShot is pushed");
        // Only a request; no picture is taken at this point.
        m_game.m_bScreenShot = true;
    }

    // Before anything can take the mouse, or the names would outstay their key.
    g_pDropedItemMgr->SetLabelsShown(g_HotkeyMgr.IsDown(Hotkey::ItemNames));

    // Has to run before the windows and ZoomByWheel look at the wheel, because it may reverse the
    // wheel's direction to suit the hotkeys.
    CameraControl();
    if (!IsTyping())
        BrowserHasKeys() ? RefuseByKey() : HotkeyCommands();
    KeyboardMove();

    // Read before the windows get the mouse, as a click there may begin or end the placing. The
    // click is then judged by the state in which it was made.
    const bool isPlacingHouse = g_pHouseSiteMgr->IsActive();
    m_isOnWindow = IsUIHandlingMouse();
    // Wheel movement over a window is thrown away, so that it does not zoom the camera as well.
    if (m_isOnWindow)
        return g_pLocalInput->SetWheel(0);
    if (isPlacingHouse)
        return g_pHouseSiteMgr->OnMouse(*g_pLocalInput);
    ZoomByWheel();
    WorldMouse();
}

bool MainInput::IsUIHandlingMouse()
{
    const MouseFlags flags = g_pLocalInput->GetMouseFlags();
    const Point pointer = g_pLocalInput->MousePos();
    CUIChrInventory_New& bag = *g_pUIHandler->GetInventory();
    const bool isSecondPress = g_pLocalInput->IsSecondPress();
    if ((flags & mouse::kAnyPress) && !isSecondPress)
    {
        // Both begin with a click, which may be a double one.
        if (g_pMyPlayer->m_casting.IsAppraising())
            g_pMyPlayer->m_casting.CancelCasting(false);
        g_ExitCountdown.Cancel();
        // Noted at the first press, before that press can end the mode. If a click places a skill,
        // the player no longer aims at the second press of a double click, but this is still true,
        // and the check further down swallows that press instead of letting the player walk off.
        m_wasAimed = g_pMyPlayer->IsAiming() || g_pHouseSiteMgr->IsActive() || bag.IsInDestroyMode() ||
                     CUIItemWndBase::IsItemPicked();
    }
    if ((flags & mouse::kRightPress) && g_pMyPlayer->IsAiming())
    {
        g_pMyPlayer->StopAiming();
        return true;
    }

    // A left press outside the bag only leaves the mode. It is used up, so it does not reach a
    // window or the world.
    if (bag.IsInDestroyMode() && (flags & mouse::kLeftPress) && !bag.IsIn(pointer))
    {
        bag.LeaveDestroyMode();
        return true;
    }
    if (g_pUIHandler->Tick())
        return true;
    if (!CUIItemWndBase::IsItemPicked())
        return isSecondPress && m_wasAimed;

    // An item in the hand claims the mouse completely, even without a press. A left press that no
    // window took is read as the wish to throw the item away.
    CUIItemWndBase::DragPickedItem(pointer, bag.IsVisible() && bag.IsIn(pointer));
    if (flags & mouse::kLeftPress)
        bag.ConfirmThrowAway();
    return true;
}

void MainInput::ZoomByWheel()
{
    // Taken before the check for the page, so that scrolling the page leaves nothing behind for
    // the camera.
    const float wheel = g_pLocalInput->TakeWheel();
    const bool pageShown = g_pUIHandler->IsAnyVisible<CUIWebPage>();
    if (pageShown && g_pUIHandler->GetUIWebPage()->IsIn(g_pLocalInput->MousePos()))
        return;
    // A notch is one frame's news, however long that frame is.
    if (wheel != 0)
        CGameProc::s_pEng->ZoomBy(std::copysign(kNotchZoom, wheel));
    if (!pageShown)
        CGameProc::s_pEng->SmoothZoom(wheel);
}

void MainInput::CameraControl()
{
    CGameEng& engine = *CGameProc::s_pEng;
    const bool rightHeld = g_pLocalInput->GetMouseFlags() & mouse::kRightHeld;
    // Turning by hand switches this off; it comes back once the player is busy and the right
    // button is up.
    if (!m_bAutoCamera && g_pMyPlayer->IsBusy() && !rightHeld)
        m_bAutoCamera = true;
    if (engine.IsFreeCamera())
        return LookAround();
    if (!engine.IsFollowing())
        return;

    // The option is in degrees a second: 90 in a frame of 0.02 seconds gives 1.8 degrees.
    const float step = ToRadians(static_cast<float>(g_pOptionMgr->cameraSpeed)) * g_fFrameTime;
    TurnAtEdge(step);
    // The wheel may be bound to these hotkeys, either way round. It is the window's under the pointer; the
    // keys are not.
    const float zoom = Axis(Hotkey::ZoomOut, 1, Hotkey::ZoomIn);
    // With the wheel at rest the hotkey is a held key and zooms steadily. Otherwise the wheel
    // keeps its size and takes the hotkey's sign: a wheel of 1 bound to ZoomIn becomes -1, and
    // ZoomByWheel uses it later if no window does.
    if (g_pLocalInput->Wheel() == 0)
        engine.Zoom(zoom * kKeyZoom);
    else if (zoom != 0)
        g_pLocalInput->SetWheel(std::copysign(g_pLocalInput->Wheel(), zoom));

    if (!g_pFocusedEdit)
    {
        if (const float turn = Axis(Hotkey::TurnLeft, -1, Hotkey::TurnRight); turn != 0)
        {
            engine.Turn(turn * step);
            m_bAutoCamera = false;
        }
        engine.Tilt(Axis(Hotkey::TiltUp, 1, Hotkey::TiltDown) * kTiltRate);
    }

    if (engine.GetCameraMode() != CameraMode::Follow)
        return;
    if (rightHeld)
    {
        m_bAutoCamera = false;
        // In a slow frame the pointer has come from afar before it was pressed.
        if (engine.IsCameraLocked() || (g_pLocalInput->GetMouseFlags() & mouse::kRightPress))
            return;
        const Point moved = g_pLocalInput->MousePos() - g_pLocalInput->PrevMousePos();
        const Size screen = CJ8Eng::GetScreenSize();
        engine.TiltBy(moved.y / static_cast<float>(screen.height));
        // A drag across the full width turns by half a circle, so 480 of 1920 pixels give 45
        // degrees at any frame rate.
        engine.Turn(moved.x * kPi / screen.width);
    }
    else if (g_HotkeyMgr.IsPushed(Hotkey::LookBack))
        engine.Turn(kPi);
}

void MainInput::LookAround()
{
    constexpr float kPixelsPerRadian = 500;
    // Measured from the centre, where the pointer was put last frame. 50 pixels to the right turn
    // the view by 0.1 radians.
    const Point moved = g_pLocalInput->MousePos() - g_pLocalInput->PrevMousePos();
    CGameProc::s_pEng->GetCamera().FreeLook(-moved.y / kPixelsPerRadian, moved.x / kPixelsPerRadian);
    g_pLocalInput->SetWheel(0);

    const Point centre = Rect::At({}, CJ8Eng::GetScreenSize()).Center();
    platform::WarpCursor(centre);
    // The stored position must be moved along with the real pointer, or the jump to the centre
    // would count as movement and turn the view back.
    g_pLocalInput->SetMousePos(centre.x, centre.y);
}

void MainInput::TurnAtEdge(float step)
{
    const int x = g_pLocalInput->MousePos().x;
    // With a width of 1920 the left edge is x up to 2 and the right edge is x from 1917.
    const int side = x <= kEdgeWidth ? -1 : x >= CJ8Eng::GetScreenSize().width - 1 - kEdgeWidth ? 1 : 0;
    if (!g_pOptionMgr->edgeTurning || side == 0)
    {
        // Leaving the edge allows a new full turn.
        m_fEdgeTurnSum = 0;
        m_bEdgeTurnOn = true;
        // A held movement key points where the view does, so that stays.
        if (g_pOptionMgr->autoCamera && m_bAutoCamera && m_byPrevMoveKeys == 0)
            CGameProc::s_pEng->FollowPlayer();
        return;
    }
    if (!m_bEdgeTurnOn)
        return;

    // A pointer that was merely left at the edge gets one full turn.
    CGameProc::s_pEng->Turn(side * step);
    // Counts the angle without its direction. At 90 degrees a second the limit is reached after
    // four seconds.
    m_fEdgeTurnSum += step;
    if (m_fEdgeTurnSum >= kTwoPi)
    {
        m_bEdgeTurnOn = false;
        m_fEdgeTurnSum = 0;
    }
}
