#pragma once

#include "app/Application.h"
#include "base/Clock.h"
#include "platform/Events.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"

#include <functional>
#include <optional>

class CJ8UIBase;

// The whole client in a private copy of the sample installation, on a driven clock. A journey works it
// as a player would:
//
//     OnlineClient client(TestClient::Screen::Real);
//     client.Start();
//     client.Click("edit_id");
//     client.Type("mira");
//     client.Press(Key::Enter);
//     ASSERT_TRUE(client.RunUntil([&] { return client.MessageBoxText() != ""; }));
//     client.Shot("login");
//
// Between construction and Start the installation can be changed through platform/Files.h and CIniFile.
class TestClient
{
public:
    using Key = platform::Key;
    using MouseButton = platform::MouseButton;

    enum class Screen
    {
        Counting,  // draws nothing, and starts much faster
        Real,
        Desktop,  // a window on the display that a SpareDisplay gives
    };

    static constexpr double kFrameSeconds = 1.0 / 30;

    explicit TestClient(Screen screen = Screen::Counting);
    ~TestClient();

    // ---- Life

    // Starts up with the token and these words, and runs the frame that enters the first procedure.
    bool Start(std::vector<std::string> words);
    // Without a server, on an empty black screen. OnlineClient is the client with one.
    bool Start();
    bool StartWithArguments(const std::vector<std::string>& arguments);
    bool IsRunning() const;
    // Shuts down and gives the exit code. The client can then be started again.
    int Stop();

    void SetScreenSize(Size size);

    // ---- Time

    // Runs before every frame; a server or another thread's work is waited for here.
    std::function<void()> beforeFrame;

    void Frames(int count = 1);
    void RunFor(double seconds);
    // False when the client ends, or that much of its time passes, first.
    [[nodiscard]] bool RunUntil(const std::function<bool()>& done, double seconds = 10);
    DrivenClock& GetClock() { return m_clock; }

    // ---- Input. Each call runs the frames in which the client takes it in.

    void Post(platform::Event event);
    void KeyDown(Key key);
    void KeyUp(Key key);
    void Press(Key key);
    void Type(std::string_view utf8);

    void MoveMouse(Point point);
    void MouseDown(MouseButton button = MouseButton::Left);
    void MouseUp(MouseButton button = MouseButton::Left);
    void Wheel(int notches);
    void Click(Point point, MouseButton button = MouseButton::Left);
    void Click(const CJ8UIBase& control, MouseButton button = MouseButton::Left);
    // Fails the test when no such control is shown.
    void Click(std::string_view id, MouseButton button = MouseButton::Left);
    // The second press of a double click, where the pointer is.
    void ClickAgain(MouseButton button = MouseButton::Left);
    void DoubleClick(const CJ8UIBase& control);
    void Drag(Point from, Point to, MouseButton button = MouseButton::Left);

    // ---- Looking

    // The frontmost shown control with this ID, anywhere or within one window; null for none.
    static CJ8UIBase* Find(std::string_view id, const CJ8UIBase* within = nullptr);
    // As UTF-8; empty while the box is hidden.
    static std::string MessageBoxText();
    // Writes the screen to build/shots/<name>.png.
    static void Shot(std::string_view name);

    LogCapture& Log() { return m_log; }
    // What the desktop's own message boxes would have said.
    const std::vector<std::string>& SystemMessages() const { return m_systemMessages; }
    const std::filesystem::path& Folder() const { return m_installation.Folder(); }

private:
    Screen m_screen;
    TempInstallation m_installation{TempInstallation::Contents::Sample};
    DrivenClock m_clock;
    LogCapture m_log;
    std::vector<std::string> m_systemMessages;
    Point m_pointer;
    std::optional<Application> m_application;
};
