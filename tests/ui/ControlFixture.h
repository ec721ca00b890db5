/*
 * Gives UI tests a manager, a mouse and a window that logs the messages it receives. Open loads a
 * layout into such a window, the mouse helpers split a gesture into the calls that the manager
 * takes, and TakeMessages returns the log and empties it.
 */
#pragma once

#include "input/LocalInput.h"
#include "tests/support/TestLayout.h"
#include "ui/J8UIManager.h"

#include <gmock/gmock.h>

// A window that notes every message before its handlers get it.
class RecordingWindow : public CJ8UIBase
{
public:
    using CJ8UIBase::CJ8UIBase;
    using Message = std::pair<std::string, UIMessage>;

    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override
    {
        // Noted before the handlers run, so a message that a handler sets off is listed after its
        // cause. The sender must not be null.
        m_messages.emplace_back(sender->GetID(), message);
        return CJ8UIBase::ReceiveMessage(sender, message);
    }

    std::vector<Message> TakeMessages() { return std::exchange(m_messages, {}); }

private:
    std::vector<Message> m_messages;
};

using Messages = std::vector<RecordingWindow::Message>;

// A UI manager and a mouse.
class ControlFixture : public testing::Test
{
protected:
    UIPtr<RecordingWindow> Open(const TestLayout& layout)
    {
        auto window = MakeUI<RecordingWindow>();
        window->Init(&manager);
        EXPECT_TRUE(layout.LoadInto(*window));
        return window;
    }

    MouseResult Mouse(MouseFlags flags, Point point)
    {
        return manager.MouseProc(flags, point, manager.GetPointer());
    }
    MouseResult Press(Point point) { return Mouse(mouse::kLeftPress | mouse::kLeftHeld, point); }
    MouseResult SecondPress(Point point)
    {
        return Mouse(mouse::kLeftPress | mouse::kLeftHeld | mouse::kSecondPress, point);
    }
    void Click(Point point) { Drag(point, point); }
    // The second press and its release both carry kSecondPress, and only that release carries
    // kLeftDoubleClick.
    void DoubleClick(Point point)
    {
        Click(point);
        SecondPress(point);
        Mouse(mouse::kLeftRelease | mouse::kLeftDoubleClick | mouse::kSecondPress, point);
    }
    void Drag(Point from, Point to)
    {
        Press(from);
        // The move comes before the release, so a control follows the drag to its end while the
        // button is still held.
        Mouse(mouse::kLeftHeld, to);
        Mouse(mouse::kLeftRelease, to);
    }

    CLocalInput input;
    // Declared after the input and so destroyed before it. Windows that a test holds as locals are
    // gone before either.
    CJ8UIManager manager;
};
