#include "procedures/ProcedureSwitch.h"

#include "base/Clock.h"
#include "base/Math.h"
#include "engine/sound/J8SoundMgr.h"
#include "net/GameSocket.h"
#include "platform/Cursor.h"
#include "platform/Window.h"
#include "procedures/GameProcMain.h"
#include "settings/OptionMgr.h"
#include "ui/UIMsgBox.h"
#include "world/CurrentZone.h"
#include "world/GameEng.h"

namespace
{

constexpr int kLostScreenPauseMilliseconds = 300;
// The fade draws nothing at exactly 0.
constexpr float kFadeJustBegun = 0.0001f;

// A procedure that was made for one visit.
struct Visit
{
    std::unique_ptr<CGameProc> procedure;
    std::function<void()> forget;
};

Visit g_activeVisit;
Visit g_nextVisit;
SwitchState s_iSwitchState = SwitchState::Idle;

void End(Visit& visit)
{
    Visit ended = std::exchange(visit, {});
    ended.procedure.reset();
    if (ended.forget)
        ended.forget();
}

void SetActive(CGameProc* procedure)
{
    CGameProc::s_pProcActive = procedure;
    g_bInMainGame = procedure && procedure == CGameProc::s_pProcMain.get();
}

void SwitchNow()
{
    if (CGameProc::s_pProcNext == CGameProc::s_pProcActive)
        return;

    // They are about the scene that is being left.
    if (g_pMsgBox)
        g_pMsgBox->DropQuestions();
    if (g_activeVisit.procedure)
        End(g_activeVisit);
    else if (CGameProc::s_pProcActive)
        CGameProc::s_pProcActive->Release();

    g_activeVisit = std::exchange(g_nextVisit, {});
    SetActive(CGameProc::s_pProcNext);
    if (CGameProc::s_pProcActive)
        CGameProc::s_pProcActive->Init();
}

// The fade finds its end when it is drawn, which a procedure that is still loading does not do.
bool AdvanceFade()
{
    const CDissolve& fade = *CGameProc::s_pDissolve;
    const bool over = fade.IsFinished() || fade.GetElapsed() > fade.GetDuration();
    if (!over)
        TickFade();
    return over;
}

// A full-screen window gives its screen up while it is minimised.
bool IsScreenLost()
{
    return g_bWindowMinimized && platform::Window::Current()->IsFullScreen();
}

void RenderOrRecover()
{
    CGameProcMain& main = *CGameProc::s_pProcMain;
    if (g_bWindowMinimized)
    {
        g_pSoundMgr->Tick();
        CGameProc::s_pEng->EndFrame();
        if (IsScreenLost())
        {
            Clock::Sleep(kLostScreenPauseMilliseconds);
            main.SetDeviceLost(true);
        }
    }
    else if (main.IsDeviceLost())
    {
        main.RebuildDeviceObjects(true);
        main.SetDeviceLost(false);
    }
    else
        CGameProc::s_pProcActive->Render();
}

}  // namespace

void RequestProcedure(CGameProc* next, Fade fade)
{
    if (!next || next == CGameProc::s_pProcActive)
        return;

    if (next != g_nextVisit.procedure.get())
        End(g_nextVisit);
    CGameProc::s_pProcNext = next;
    s_iSwitchState = fade == Fade::Out ? SwitchState::FadeOutRequested : SwitchState::Idle;
}

void RequestProcedure(std::unique_ptr<CGameProc> next, Fade fade, std::function<void()> forget)
{
    RequestProcedure(next.get(), fade);
    g_nextVisit = {std::move(next), std::move(forget)};
}

void TickActiveProcedure()
{
    if (CGameProc::s_pProcActive)
    {
        CGameProc::SendKeepAlive();
        CGameProc::s_pProcActive->Tick();
    }
    UpdateProcedureSwitch();
}

void RenderActiveProcedure()
{
    if (CGameProc::s_pProcActive)
        RenderOrRecover();
    if (CGameProc::s_pSocket)
        CGameProc::s_pSocket->Poll();
}

void UpdateProcedureSwitch()
{
    // The next scene would put its own message in the place of the last one.
    if (g_bDisconnected)
        return;

    const CDissolve& fade = *CGameProc::s_pDissolve;
    switch (s_iSwitchState)
    {
    case SwitchState::Idle: SwitchNow(); break;

    case SwitchState::FadeOutRequested:
        StartFade(CDissolve::Direction::ToOpaque, false, 0.0f, fade.GetDuration());
        s_iSwitchState = SwitchState::FadingOut;
        break;

    case SwitchState::FadingOut:
        if (AdvanceFade())
        {
            // Set first, because the new procedure's Init may ask for the next switch.
            s_iSwitchState = SwitchState::FadeInRequested;
            SwitchNow();
        }
        break;

    case SwitchState::FadeInRequested:
        // After a fade-out the time stays at its end, so the new procedure shows at once.
        StartFade(CDissolve::Direction::ToTransparent, false,
                  ToInt(fade.GetElapsed()) == 1 ? fade.GetElapsed() : kFadeJustBegun, fade.GetDuration());
        s_iSwitchState = SwitchState::FadingIn;
        break;

    case SwitchState::FadingIn:
        if (AdvanceFade())
            s_iSwitchState = SwitchState::Idle;
        if (!g_pOptionMgr->windowed)
            platform::SetCursorConfined(true);
        break;
    }
}

void DropProcedures()
{
    End(g_nextVisit);
    End(g_activeVisit);
    SetActive(nullptr);
    CGameProc::s_pProcNext = nullptr;
    s_iSwitchState = SwitchState::Idle;
}

SwitchState GetSwitchState()
{
    return s_iSwitchState;
}

void SetSwitchState(SwitchState state)
{
    s_iSwitchState = state;
}

void StartFade(CDissolve::Direction direction, bool finished, float elapsed, float duration)
{
    CDissolve& fade = *CGameProc::s_pDissolve;
    fade.SetFinished(finished);
    fade.SetDirection(direction);
    fade.SetElapsed(elapsed);
    fade.SetDuration(duration);
}

void TickFade()
{
    CGameProc::s_pDissolve->Tick(g_fFrameTime);
}

void RenderFade()
{
    // Not over the last message either.
    if (s_iSwitchState != SwitchState::Idle && !g_bDisconnected)
        CGameProc::s_pDissolve->Render();
}
