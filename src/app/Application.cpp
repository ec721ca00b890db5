#include "app/Application.h"

#include "app/CommandLine.h"
#include "app/LogFile.h"
#include "base/Clock.h"
#include "base/Random.h"
#include "data/Texts.h"
#include "engine/sound/J8SoundMgr.h"
#include "input/LocalInput.h"
#include "net/EntryWait.h"
#include "net/GameSocket.h"
#include "net/TickEcho.h"
#include "platform/Desktop.h"
#include "platform/Files.h"
#include "procedures/GameProcLogin.h"
#include "procedures/GameProcMain.h"
#include "procedures/ModelCharactor.h"
#include "procedures/ProcedureSwitch.h"
#include "procedures/SharedObjects.h"
#include "settings/OptionMgr.h"
#include "ui/DFont.h"
#include "windows/character/UIDisplayOption.h"
#include "world/CurrentZone.h"
#include "world/overhead/OverheadTemplates.h"

#include <fmt/format.h>

#include <cstdlib>

namespace
{

constexpr std::string_view kTitle = "Zaza Online";
constexpr std::string_view kStringTableFile = "Data\\tb_StringTable.tbl";

constexpr int64_t kShortestPauseMilliseconds = 1;
constexpr int64_t kUnseenPassMilliseconds = 50;
constexpr int kUsualRefreshRate = 60;
constexpr int kModeChangePauseMilliseconds = 100;

bool Fail(Application::ExitCode exitCode, std::string_view reason)
{
    platform::RequestQuit(exitCode);
    platform::ShowSystemMessage(kTitle, reason);
    return false;
}

// Whoever loses the display, as at the end of a desktop session, is ended by its library in the middle of a
// frame.
void EndAtOnceWithoutDisplay()
{
    if (!platform::Window::Current())
        return;
    WriteLog("The display is gone.");
    std::_Exit(Application::kNoGraphics);
}

// A launcher may start one client for each account, and each gets a log of its own.
std::string LogFileName()
{
    return g_bAutoLogin ? fmt::format("{}_Log.txt", MakeUserFolderName(g_strAccount)) : "Log.txt";
}

// In the world the close button is the Escape key, which leads to the menu that leaves properly.
void OnCloseRequest()
{
    if (g_bInMainGame && g_EntryWait.IsWorldShown() && !g_bDisconnected)
        CGameProc::s_pProcMain->OnCloseRequest();
    else
        platform::RequestQuit();
}

void OnWindowMove()
{
    if (CGameProc::s_pProcActive)
        CGameProc::s_pProcActive->OnWindowMove();
}

void OnFocus(bool focused)
{
    // The keys of the switch between programs are not meant for the game.
    g_pLocalInput->ClearAllKeys();
    if (!focused)
        g_pLocalInput->ReleaseButtons();
    if (focused && g_bInMainGame)
        CGameProc::s_pProcMain->OnWindowActivated();
    OnWindowMove();
}

void OnWindowEvent(const platform::Event& event)
{
    if (const auto* focus = std::get_if<platform::FocusEvent>(&event))
        OnFocus(focus->focused);
    else if (std::holds_alternative<platform::WindowMovedEvent>(event))
        OnWindowMove();
    else if (const auto* minimize = std::get_if<platform::MinimizeEvent>(&event))
        g_bWindowMinimized = minimize->minimized;
    else if (std::holds_alternative<platform::CloseEvent>(event))
        OnCloseRequest();
}

}  // namespace

Application::Application(std::span<const std::string> arguments, platform::WindowKind windowKind)
{
    platform::ResetEvents();
    if (!ReadCommandLine(arguments) || !OpenInstallation())
        return;

    Random::Seed(static_cast<uint32_t>(Clock::Microseconds()));
    pGameTime = std::make_unique<CTickEcho>();
    if (!OpenWindow(windowKind))
        return;

    m_windowEvents = platform::Subscription(OnWindowEvent);
    RequestNewProcedure(CGameProc::s_pProcLogin, Fade::None);
}

Application::~Application()
{
    ShutDown();
    pGameTime.reset();
}

bool Application::ReadCommandLine(std::span<const std::string> arguments)
{
    std::string error;
    const std::optional<CommandLine> line = CommandLine::Parse(arguments, HandOffToken(), error);
    if (!line)
        return Fail(kBadCommandLine, error);

    line->Apply();
    return true;
}

bool Application::OpenInstallation()
{
    // Looked for first, so that no log and no settings are left in a folder that is not the game's.
    if (!platform::FileExists(kStringTableFile))
    {
        return Fail(
            kBadInstallation,
            fmt::format("The game is not installed beside the program: {} is missing.", kStringTableFile));
    }

    m_log = std::make_unique<LogFile>(LogFileName());
    m_sound = std::make_unique<CJ8SoundMgr>();

    m_options = std::make_unique<COptionMgr>();
    m_options->hooks.setSfxVolume = [this](float volume) { m_sound->SetSFXVolume(volume); };
    m_options->hooks.setBgmVolume = [this](float volume) { m_sound->SetBGMVolume(volume); };
    m_options->Reload();
    g_strUIFontFace = m_options->fontFace;

    g_StringTable.OpenFromFolder();
    return !platform::QuitRequested();
}

bool Application::OpenWindow(platform::WindowKind kind)
{
    m_window = platform::Window::Create({
        .title = std::string(kTitle),
        .size = {m_options->screenWidth, m_options->screenHeight},
        .fullScreen = !m_options->windowed,
        .kind = kind,
    });
    if (!m_window || !InitSharedObjects(*m_window))
        return Fail(kNoGraphics, "The game could not open a window with OpenGL 3.3. Its log says why.");
    if (kind == platform::WindowKind::Desktop)
        std::atexit(EndAtOnceWithoutDisplay);
    return !platform::QuitRequested();
}

bool Application::Step()
{
    if (!platform::QuitRequested())
        platform::PumpEvents();
    if (platform::QuitRequested())
        return false;

    if (g_bRecreateDevice)
    {
        Clock::Sleep(kModeChangePauseMilliseconds);
        CGameProc::s_pProcMain->RebuildDeviceObjects(false);
        g_bRecreateDevice = false;
        return true;
    }

    TickActiveProcedure();
    RenderActiveProcedure();
    PauseUntilNextPass();
    return !platform::QuitRequested();
}

// Passes come as often as the display shows a new picture. The rounding makes them slightly too frequent, so
// that a driver that waits for the display itself never misses one.
void Application::PauseUntilNextPass()
{
    constexpr int64_t kSecond = 1000;
    const int refreshRate = m_window->DesktopMode().refreshRate;
    const int64_t pass = g_bWindowMinimized ? kUnseenPassMilliseconds
                                            : kSecond / (refreshRate > 0 ? refreshRate : kUsualRefreshRate);

    const int64_t wait = m_passStart + pass - Clock::Milliseconds();
    Clock::Sleep(std::max(wait, kShortestPauseMilliseconds));
    m_passStart = Clock::Milliseconds();
}

void Application::ShutDown()
{
    m_windowEvents = {};
    g_StringTable.Clear();
    if (m_window)
    {
        g_UISEntityResManager.ReleaseAll();
        g_UISBoardResManager.ReleaseAll();
        FlushCharacterModelCaches();
        ReleaseSharedObjects();
    }

    m_window.reset();
    m_options.reset();
    m_sound.reset();
    m_log.reset();
    ForgetAccount();
}
