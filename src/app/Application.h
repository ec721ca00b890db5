#pragma once

#include "platform/Events.h"
#include "platform/Window.h"

#include <memory>
#include <span>
#include <string>

class CJ8SoundMgr;
class COptionMgr;
class LogFile;

// The client from start-up to shutdown. A process has one at a time.
class Application
{
public:
    // What the process ends with.
    enum ExitCode
    {
        kSuccess = 0,
        kBadInstallation = 1,
        kBadCommandLine = 2,
        kNoGraphics = 3,
    };

    // Starts up. When that fails, the player has been told why and the first Step gives false.
    explicit Application(std::span<const std::string> arguments,
                         platform::WindowKind windowKind = platform::WindowKind::Desktop);
    ~Application();
    Application(const Application&) = delete;
    Application& operator=(const Application&) = delete;

    // One pass of the main loop; false once the program is to end.
    bool Step();
    int GetExitCode() const { return platform::QuitExitCode(); }

private:
    bool ReadCommandLine(std::span<const std::string> arguments);
    bool OpenInstallation();
    bool OpenWindow(platform::WindowKind kind);
    void PauseUntilNextPass();
    void ShutDown();

    std::unique_ptr<LogFile> m_log;
    std::unique_ptr<CJ8SoundMgr> m_sound;
    std::unique_ptr<COptionMgr> m_options;
    std::unique_ptr<platform::Window> m_window;
    platform::Subscription m_windowEvents;
    int64_t m_passStart = 0;  // in milliseconds
};
