/*
 * Draws the credits window on a black screen and adds up frame times until a click, a key or the
 * time limit requests the program's end.
 */
#include "procedures/GameProcCredits.h"

#include "base/Clock.h"
#include "input/LocalInput.h"
#include "procedures/LoadWindow.h"
#include "world/GameEng.h"

namespace
{

// The key that led here must not end the credits at once.
constexpr float kKeysIgnoredSeconds = 0.5f;
constexpr float kShowSeconds = 10.0f;

}  // namespace

void CGameProcCredits::Init()
{
    s_pEng->ResetCameras();
    m_window = LoadWindow<CJ8UIBase>("ui\\credits.uif");
    m_window->SetPos(0, 0);
}

void CGameProcCredits::Release()
{
    m_window.reset();
}

void CGameProcCredits::Tick()
{
    CGameProc::Tick();

    const bool clicked = s_pLocalInput->GetMouseFlags() & mouse::kAnyPress;
    // Compares the time before this frame is added, so keys count from the frame after the sum
    // passes 0.5, while a click counts at once.
    const bool keyPressed = s_fCreditsTime > kKeysIgnoredSeconds && !s_pLocalInput->NoKeyPressed();
    s_fCreditsTime += g_fFrameTime;
    if (clicked || keyPressed || s_fCreditsTime > kShowSeconds)
        platform::RequestQuit();
}

void CGameProcCredits::Render()
{
    s_pEng->Clear(kBlack);
    CGameProc::Render();
    s_pEng->Present();
}
