/*
 * Steps the application inside the test, frame by frame, on a clock that moves only as the frames
 * do. Input, RunFor and RunUntil all end in Frames, which is also where the beforeFrame hook lets
 * OnlineClient catch up with its server. An input call posts platform events and runs a frame
 * after each, so the client sees them one at a time.
 */
#include "tests/support/TestClient.h"

#include "app/CommandLine.h"
#include "base/CodePage.h"
#include "engine/core/Device.h"
#include "platform/Desktop.h"
#include "platform/Files.h"
#include "settings/OptionMgr.h"
#include "tests/support/TestDevice.h"
#include "ui/J8UIManager.h"
#include "ui/UIMsgBox.h"

#include <gtest/gtest.h>

using namespace platform;

TestClient::TestClient(Screen screen) : m_screen(screen)
{
    // A log left by a run of the sample itself would be a hard link to it.
    RemoveFile("Log.txt");
    SetSystemMessageHook(
        [this](std::string_view, std::string_view text) { m_systemMessages.push_back(cp949::ToUtf8(text)); });
}

TestClient::~TestClient()
{
    Stop();
    // The hook captures this object, so it must not outlive it, but it stays until Stop is through
    // to catch messages from the shutdown.
    SetSystemMessageHook({});
    if (!testing::Test::HasFailure())
        return;

    fmt::print("The client's log:\n");
    for (const std::string& line : m_log.Lines())
        fmt::print("    {}\n", line);
}

bool TestClient::Start(std::vector<std::string> words)
{
    words.insert(words.begin(), HandOffToken());
    return StartWithArguments(words);
}

bool TestClient::Start()
{
    // Connecting there fails, and the message box is hidden afterwards to leave the screen empty.
    constexpr const char* kClosedPort = "1";
    if (!Start({"XPROCESS", "127.0.0.1", kClosedPort}))
        return false;
    g_pMsgBox->SetVisible(false);

    // The pause of the attempt to connect is not to count as the time of a test's first frame.
    Frames();
    return true;
}

bool TestClient::StartWithArguments(const std::vector<std::string>& arguments)
{
    // In the order of the Screen enumerators, whose values are the index: Counting is 0 and gives
    // Headless.
    constexpr WindowKind kKinds[] = {WindowKind::Headless, WindowKind::Offscreen, WindowKind::Desktop};
    m_application.emplace(arguments, kKinds[static_cast<int>(m_screen)]);
    Frames();
    return IsRunning();
}

bool TestClient::IsRunning() const
{
    return m_application && !QuitRequested();
}

int TestClient::Stop()
{
    // Has no effect when nothing is running, so the destructors can call Stop after a test has
    // done so.
    m_application.reset();
    return QuitExitCode();
}

void TestClient::SetScreenSize(Size size)
{
    ASSERT_FALSE(m_application) << "The size is read at start-up";
    COptionMgr().SaveScreen(size.width, size.height);
}

void TestClient::Frames(int count)
{
    // Asked before each frame, so a client that quits midway is not stepped again.
    for (int frame = 0; frame < count && IsRunning(); ++frame)
    {
        if (beforeFrame)
            beforeFrame();

        // The main loop's own pause is part of the frame.
        m_clock.Advance(kFrameSeconds - 0.001);
        // A frame is 1/30 s, about 33.3 ms: some 32.3 ms were added above, and the pause in here
        // makes up the last one.
        m_application->Step();
    }
}

void TestClient::RunFor(double seconds)
{
    // Half a second is 15 frames. Rounding keeps a quotient just below a whole number from losing
    // a frame.
    Frames(static_cast<int>(std::lround(seconds / kFrameSeconds)));
}

bool TestClient::RunUntil(const std::function<bool()>& done, double seconds)
{
    // The condition is tested before the first frame, so one that holds already costs no time. The
    // default of 10 seconds is about 300 frames, whatever real time they take.
    for (double waited = 0; !done(); waited += kFrameSeconds)
    {
        if (!IsRunning() || waited >= seconds)
            return false;
        Frames();
    }
    return true;
}

void TestClient::Post(Event event)
{
    PostEvent(std::move(event));
    Frames();
}

void TestClient::KeyDown(Key key)
{
    Post(KeyEvent{.key = key, .down = true});
}

void TestClient::KeyUp(Key key)
{
    Post(KeyEvent{.key = key, .down = false});
}

void TestClient::Press(Key key)
{
    // Down and up fall into separate frames.
    KeyDown(key);
    KeyUp(key);
}

void TestClient::Type(std::string_view utf8)
{
    // The whole text arrives in one event, in the client's own code page.
    Post(TextEvent{cp949::FromUtf8(utf8)});
}

void TestClient::MoveMouse(Point point)
{
    // Remembered because button events carry a position too, so MouseDown and MouseUp act where
    // the pointer was last moved.
    m_pointer = point;
    Post(MouseMoveEvent{point});
}

void TestClient::MouseDown(MouseButton button)
{
    Post(MouseButtonEvent{.button = button, .down = true, .position = m_pointer});
}

void TestClient::MouseUp(MouseButton button)
{
    Post(MouseButtonEvent{.button = button, .down = false, .position = m_pointer});
}

void TestClient::Wheel(int notches)
{
    Post(WheelEvent{notches * kWheelNotch});
}

void TestClient::Click(Point point, MouseButton button)
{
    MoveMouse(point);
    MouseDown(button);
    MouseUp(button);
}

void TestClient::Click(const CJ8UIBase& control, MouseButton button)
{
    // Aims at the middle of the region without asking whether another control covers it.
    Click(control.GetRegion().Center(), button);
}

void TestClient::Click(std::string_view id, MouseButton button)
{
    const CJ8UIBase* control = Find(id);
    ASSERT_NE(control, nullptr) << "No control \"" << id << "\" is shown";
    Click(*control, button);
}

void TestClient::ClickAgain(MouseButton button)
{
    // Both events carry the double-click mark. After a plain Click this makes five frames in all:
    // move, down, up, down, up.
    for (const bool down : {true, false})
        Post(MouseButtonEvent{.button = button, .down = down, .position = m_pointer, .doubleClick = true});
}

void TestClient::DoubleClick(const CJ8UIBase& control)
{
    Click(control);
    ClickAgain();
}

void TestClient::Drag(Point from, Point to, MouseButton button)
{
    MoveMouse(from);
    MouseDown(button);
    MoveMouse(to);
    MouseUp(button);
}

// Searches depth first and from the last child to the first, since later children lie in front. A
// match deep inside a front window therefore wins over one in a window behind it. Hidden controls
// are passed over with all they contain, and the case of the ID does not matter.
CJ8UIBase* TestClient::Find(std::string_view id, const CJ8UIBase* within)
{
    // There is no manager before the client has started, and then nothing is found.
    const CJ8UIBase* parent = within ? within : g_pJ8UIManager;
    if (!parent)
        return nullptr;

    const std::vector<CJ8UIBase*>& children = parent->GetChildren();
    for (auto child = children.rbegin(); child != children.rend(); ++child)
    {
        if (!(*child)->IsVisible())
            continue;
        if (CJ8UIBase* found = cp949::EqualsNoCase((*child)->GetID(), id) ? *child : Find(id, *child))
            return found;
    }
    return nullptr;
}

std::string TestClient::MessageBoxText()
{
    return g_pMsgBox && g_pMsgBox->IsVisible() ? cp949::ToUtf8(g_pMsgBox->GetText()) : "";
}

void TestClient::Shot(std::string_view name)
{
    SaveShot(*g_pD3DDevice, name);
}
