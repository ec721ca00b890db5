/*
 * Feeds made-up platform events through the event queue into CLocalInput and the global hotkey
 * manager and checks what a frame then reports. Frame plays one turn of the main loop: it posts
 * and pumps the events, ticks the input and then updates the hotkeys. The later tests save, damage
 * and reload hotkey files in a temporary installation. The manager is shared by all tests, so each
 * one starts by loading the default bindings.
 */
#include "input/HotkeyMgr.h"
#include "input/LocalInput.h"
#include "platform/Files.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"

#include <gtest/gtest.h>

using namespace platform;

namespace
{

Event Down(Key key)
{
    return KeyEvent{.key = key, .down = true};
}

Event Up(Key key)
{
    return KeyEvent{.key = key};
}

class Input : public testing::Test
{
protected:
    void SetUp() override
    {
        input.Init();
        ASSERT_TRUE(g_HotkeyMgr.LoadFile(kDefaultHotkeyFile));
    }

    // The order matters: hotkeys are worked out from the state that Tick has just set. Without
    // events it is a frame in which nothing new happens.
    void Frame(std::initializer_list<Event> events = {})
    {
        for (const Event& event : events)
            PostEvent(event);
        PumpEvents();
        input.Tick();
        g_HotkeyMgr.Update();
    }

    TempInstallation installation{TempInstallation::Contents::Sample};
    CLocalInput input;
};

TEST_F(Input, AQuickClickTakesTwoFramesAndKeepsItsPlace)
{
    // Press and release arrive in the same frame, but the release is held back for the next one;
    // otherwise the press would be over before anyone saw it. Each frame reports the place of its
    // own event, although the mouse is at {500, 500} by then.
    Frame({MouseButtonEvent{MouseButton::Right, true, {10, 20}, true},
           MouseButtonEvent{MouseButton::Right, false, {11, 20}, true}, MouseMoveEvent{{500, 500}}});
    EXPECT_EQ(input.GetMouseFlags(), 0x1140u);
    EXPECT_EQ(input.MousePos(), (Point{10, 20}));
    EXPECT_TRUE(g_HotkeyMgr.IsPushed(Hotkey::ContextClick));

    Frame();
    EXPECT_EQ(input.GetMouseFlags(), 0x1880u);
    EXPECT_EQ(input.MousePos(), (Point{11, 20}));

    // Two turns in one frame add up, and taking the sum resets it to 0.
    Frame({WheelEvent{120}, WheelEvent{120}});
    EXPECT_EQ(input.GetMouseFlags(), 0u);
    EXPECT_EQ(input.PrevMousePos(), (Point{11, 20}));
    EXPECT_EQ(input.TakeWheel(), 240.0f);
    EXPECT_EQ(input.Wheel(), 0.0f);
}

TEST_F(Input, AKeyLatchesOnReleaseAndAUsedPressDoesNotRepeat)
{
    Frame({Down(Key::Enter)});
    EXPECT_FALSE(input.TakeEnterLatch());
    EXPECT_TRUE(input.TakeKeyDown(Key::Enter));

    // Enter was taken above, so the system's key repeat must not make it look pressed again while
    // it is still held.
    Frame({KeyEvent{.key = Key::Enter, .down = true, .repeat = true}});
    EXPECT_FALSE(input.IsKeyDown(Key::Enter));
    EXPECT_TRUE(input.NoKeyPressed());

    Frame({Up(Key::Enter)});
    Frame();
    // The latch is set by letting go, not by pressing, and it can be taken once.
    EXPECT_TRUE(input.TakeEnterLatch());
    EXPECT_FALSE(input.TakeEnterLatch());
}

TEST_F(Input, TheLongestCombinationWins)
{
    // With Shift held, 1 belongs to the extra slot and must not set off the main slot as well. Tab
    // is in no such combination and works beside them.
    Frame({Down(Key::LeftShift), Down(Key::Digit1), Down(Key::Tab)});
    EXPECT_TRUE(g_HotkeyMgr.IsPushed(Hotkey::ExtraSlotFirst));
    EXPECT_FALSE(g_HotkeyMgr.IsDown(Hotkey::MainSlotFirst));
    EXPECT_TRUE(g_HotkeyMgr.IsPushed(Hotkey::NextTarget));
    EXPECT_TRUE(g_HotkeyMgr.IsDown(Hotkey::ClickThrough));

    // 1 is still held when Shift goes up, but that is no new press of the main slot. The 2 goes
    // down and up within the frame and still counts as pushed.
    Frame({Up(Key::LeftShift), Down(Key::Digit2), Up(Key::Digit2)});
    EXPECT_FALSE(g_HotkeyMgr.IsPushed(Hotkey::MainSlotFirst));
    EXPECT_TRUE(g_HotkeyMgr.IsPushed(Hotkey::MainSlotFirst + 1));
    EXPECT_TRUE(g_HotkeyMgr.TakeKeyFlag(Hotkey::MainSlotFirst + 1));
    EXPECT_FALSE(g_HotkeyMgr.IsDown(Hotkey::ExtraSlotLast + 1));

    g_HotkeyMgr.SetSuspend(true);
    Frame({Down(Key::W)});
    EXPECT_FALSE(g_HotkeyMgr.IsDown(Hotkey::MoveForward));
}

TEST_F(Input, ANewBindingSurvivesSavingAndLoading)
{
    HotkeyEntry entry;
    // The bar also separates the fields of a line in the file, so the name has to come through
    // saving unharmed.
    entry.SetName("Attack | hard");
    EXPECT_TRUE(entry.AddKey(ToKeyCode(Key::LeftCtrl)));
    EXPECT_FALSE(entry.AddKey(ToKeyCode(Key::LeftCtrl)));
    EXPECT_FALSE(entry.AddKey(ToKeyCode(Key::Escape)));
    EXPECT_TRUE(entry.AddKey(kCodeWheelDown));
    g_HotkeyMgr.SetEntry(2, entry);
    g_HotkeyMgr.SetEntry(3, {});
    ASSERT_TRUE(g_HotkeyMgr.SaveFile("userdata\\065\\hotkey.ini"));

    // Empties the bindings, so that the ones checked below can only come from the file.
    g_HotkeyMgr.ClearBindings();
    ASSERT_TRUE(g_HotkeyMgr.LoadFile("userdata\\065\\hotkey.ini"));
    EXPECT_EQ(g_HotkeyMgr.GetEntry(2).KeyText(), "Ctrl+WheelDown");
    EXPECT_EQ(g_HotkeyMgr.GetEntry(2).Name(), "Attack | hard");
    EXPECT_EQ(g_HotkeyMgr.GetEntry(3).KeyText(), "");
    EXPECT_TRUE(g_HotkeyMgr.GetEntry(60).IsLocked());

    Frame({Down(Key::LeftCtrl), WheelEvent{-120}});
    EXPECT_TRUE(g_HotkeyMgr.IsPushed(Hotkey::Attack));
}

TEST_F(Input, ADamagedHotkeyFileChangesNothing)
{
    const std::string good = *ReadTextFile(kDefaultHotkeyFile);
    // In turn: a file cut in half, an unknown key, a key used twice, a line without its other
    // fields, and an extra section at the end.
    const std::string damaged[] = {
        good.substr(0, good.size() / 2),    good + "2=261 | 0 | 0 | No such key\n",
        good + "2=57,57 | 0 | 0 | Twice\n", good + "2=57\n",
        good + "[KEYS]\nRESERVED=Escape\n",
    };
    // A file is taken as a whole or not at all: entry 2 still has its key after each attempt. The
    // log is captured anew per round, so an earlier message cannot pass for this one.
    for (const std::string& text : damaged)
    {
        const LogCapture log;
        SaveFile("hotkey.ini", text);
        EXPECT_FALSE(g_HotkeyMgr.LoadFile("hotkey.ini"));
        EXPECT_TRUE(log.Contains("hotkey.ini"));
        EXPECT_EQ(g_HotkeyMgr.GetEntry(2).KeyText(), "Space");
    }

    // Where there is no other, the rest of it still holds.
    SaveFile("hotkey.ini", good + "2=57\n");
    // Here the broken line costs entry 2 its key, while entry 3 is loaded as usual.
    g_HotkeyMgr.LoadSoundPart("hotkey.ini");
    EXPECT_EQ(g_HotkeyMgr.GetEntry(2).KeyText(), "");
    EXPECT_EQ(g_HotkeyMgr.GetEntry(3).KeyText(), "F");
}

}  // namespace
