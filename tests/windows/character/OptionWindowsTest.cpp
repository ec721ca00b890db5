/*
 * Works the option menu and its game, graphic and hotkey windows with simulated clicks and key
 * presses, and compares the outcome with the option manager, the hotkey manager, the settings
 * files and the requests to the server. In the game and graphic windows the button numbered 0
 * brings the defaults, 1 applies, and 2 closes and returns to what was last applied, so the tests
 * reopen a window after 2. The hotkey tests build on the same fixture but load the default keys
 * first.
 */
#include "input/HotkeyMgr.h"
#include "platform/Files.h"
#include "settings/Account.h"
#include "settings/IniFile.h"
#include "settings/OptionMgr.h"
#include "tests/support/TestWorld.h"
#include "ui/J8UIScrollBar.h"
#include "ui/J8UIString.h"
#include "ui/UIMsgBox.h"
#include "windows/character/UIDisplayOption.h"
#include "windows/character/UIGameOption.h"
#include "windows/character/UIGraphicOption.h"
#include "windows/character/UIHotkeyOption.h"
#include "windows/character/UIInfoMainLeft.h"
#include "windows/character/UIOption.h"
#include "windows/chat/ChatMgr.h"
#include "windows/shell/UICharExp.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "windows/shell/UISystemMenu.h"
#include "world/characters/LifeEntityMgr.h"

#include <gmock/gmock.h>

using platform::Key;
using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;

namespace
{
class OptionWindows : public testing::Test
{
protected:
    // Also serves to reopen a window that a test has closed. Requests sent while it opens are
    // thrown away, so a later TakeRequests sees only what the test itself caused.
    template <class Window>
    Window& Open()
    {
        Window& window = *g_pUIHandler->Get<Window>();
        window.SetVisible(true);
        world.Frames();
        world.TakeRequests();
        return window;
    }

    void Click(const CJ8UIBase& window, std::string_view id) { world.Click(*window.GetChildByID(id)); }

    void Lower(const CJ8UIBase& window, std::string_view slider)
    {
        // Eight pixels in from the left edge lies left of the thumb of a slider that stands high,
        // so one press takes one step off it.
        const Rect& region = window.GetChildByID(slider)->GetRegion();
        world.Click({region.left + 8, region.Center().y});
    }

    static const std::string& Text(const CJ8UIBase& window, std::string_view id)
    {
        return window.GetChildByID<CJ8UIString>(id)->GetString();
    }

    // Must stay above the reference below: members are initialised in the order of declaration,
    // and the world has to exist before a manager is taken from it.
    TestWorld world;
    COptionMgr& options = *g_pOptionMgr;
};

// In the order of the window, two columns of them.
Point SwitchOf(const CUIGameOption& window, int index)
{
    // Seven switches to a column. Index 6 is the last of the first column, at (39, 267) from the
    // window's corner; index 8 is the second of the other column, at (172, 117).
    return window.GetPos() + Point{31 + 133 * (index / 7) + 8, 77 + 30 * (index % 7) + 10};
}
}  // namespace

// Each step hides the window it leaves: the menu gives way to the graphic options, their Ctrl_3
// leads back to the menu, and Button_Back leads on to the system menu.
TEST_F(OptionWindows, OnlyOneOfTheMenuAndItsWindowsIsOpen)
{
    CUIOption& menu = Open<CUIOption>();
    Click(menu, "Button_0");
    EXPECT_FALSE(menu.IsVisible());
    EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUIGraphicOption>());

    Click(*g_pUIHandler->GetUIGraphicOption(), "Ctrl_3");
    EXPECT_TRUE(menu.IsVisible());
    EXPECT_FALSE(g_pUIHandler->IsAnyVisible<CUIGraphicOption>());

    Click(menu, "Button_Back");
    EXPECT_FALSE(menu.IsVisible());
    EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUISystemMenu>());
}

TEST_F(OptionWindows, GameOptionsCountWhenApplied)
{
    constexpr int kItemView = 6;
    constexpr int kValueView = 8;
    constexpr std::string_view kMayLook = "620201";
    constexpr std::string_view kMayNotLook = "620200";

    CUIGameOption& window = Open<CUIGameOption>();
    CUICharExp& bar = Open<CUICharExp>();
    world.Click(SwitchOf(window, kItemView));
    world.Click(SwitchOf(window, kValueView));
    Lower(window, "scroll_0");
    EXPECT_FALSE(options.itemView);
    EXPECT_TRUE(options.uiValueView);
    EXPECT_FLOAT_EQ(options.GetSfxVolume(), 0.9f) << "heard at once";

    // Closing without applying takes the volume from 0.9 back to 1.0, and the server hears nothing
    // of the switches that were tried.
    Click(window, "Ctrl2");
    EXPECT_EQ(options.GetSfxVolume(), 1.0f);
    EXPECT_THAT(world.TakeRequests(), IsEmpty());

    Open<CUIGameOption>();
    world.Click(SwitchOf(window, kItemView));
    world.Click(SwitchOf(window, kValueView));
    Click(window, "Ctrl1");
    EXPECT_THAT(world.TakeRequests(), ElementsAre(kMayLook));
    world.Frames();
    EXPECT_FALSE(bar.GetChildByID("StrExp")->IsVisible());

    // The defaults hold until the window closes, for the server too.
    Click(window, "Ctrl0");
    // The defaults switch itemView off and tell the server so; closing switches it on again, which
    // needs a second request. Without that one the server would keep the dropped value.
    EXPECT_FALSE(options.itemView);
    Click(window, "Ctrl2");
    EXPECT_TRUE(options.itemView);
    EXPECT_THAT(world.TakeRequests(), ElementsAre(kMayNotLook, kMayLook));
}

TEST_F(OptionWindows, GraphicsAreTriedAndDroppedOrKept)
{
    CUIGraphicOption& window = Open<CUIGraphicOption>();
    Lower(window, "Scroll_0");
    EXPECT_EQ(options.GetBrightness(), 0) << "works in full screen only";
    Click(window, "bglevel_0");
    Click(window, "texturlevel_2");
    Click(window, "checkimage_1");
    // The sight level still has its old value 2 here, because bglevel_0 takes effect only when
    // Ctrl_1 applies it as 0. The defaults below bring 2 back at once, and closing returns to the
    // applied 0.
    EXPECT_EQ(options.sightLevel, 2);

    Click(window, "Ctrl_1");
    EXPECT_EQ(options.sightLevel, 0);
    EXPECT_TRUE(options.fineTextures);
    EXPECT_FALSE(g_pLifeEntityMgr->m_bShowNames);

    Click(window, "Ctrl_0");
    EXPECT_EQ(options.sightLevel, 2);
    EXPECT_TRUE(g_pLifeEntityMgr->m_bShowNames);
    Click(window, "Ctrl_2");
    EXPECT_EQ(options.sightLevel, 0);
    EXPECT_FALSE(g_pLifeEntityMgr->m_bShowNames);

    // A press beside its thumb moves a slider by a tenth, and it comes back to where the player left it.
    const Rect& speed = window.GetChildByID("Scroll_3")->GetRegion();
    // Set before the window is opened again, so that the slider starts from it. A tenth of 240 is
    // 24, which leaves 216 without anything being applied.
    options.cameraSpeed = 240;
    Open<CUIGraphicOption>();
    world.Click({speed.left + 30, speed.Center().y});
    EXPECT_EQ(options.cameraSpeed, 216);
    // The brightness slider did nothing in windowed mode above, so full screen has to be on before
    // it can be tried.
    options.windowed = false;
    options.SaveScreen(0, 0);
    Open<CUIGraphicOption>();
    const auto& brightness = *window.GetChildByID<CJ8UIScrollBar>("Scroll_0");
    Lower(window, "Scroll_0");
    Click(window, "Ctrl_1");
    // Kept as the position that was applied, to be compared after the window has been closed and
    // opened once more.
    const int position = brightness.GetCurrentPos();
    EXPECT_EQ(position, 9);
    Click(window, "Ctrl_2");
    Open<CUIGraphicOption>();
    EXPECT_EQ(brightness.GetCurrentPos(), position);
}

TEST_F(OptionWindows, WhatWasAppliedHoldsWhateverTheFileSays)
{
    CUIGraphicOption& window = Open<CUIGraphicOption>();
    // Another client of the installation has gone to full screen.
    CIniFile(kSharedSettingsFile).SetInt("GRAPHIC", "WINDOW", 0);
    // Closing goes back to the options held in memory. If it read the file again, the other
    // client's WINDOW=0 would switch this one to full screen.
    Click(window, "Ctrl_2");
    EXPECT_TRUE(options.windowed);

    // A folder in its place cannot be written to.
    ASSERT_TRUE(platform::RemoveFile(kSharedSettingsFile));
    std::filesystem::create_directory(world.Folder() / kSharedSettingsFile);
    Open<CUIGraphicOption>();
    Click(window, "bglevel_0");
    Click(window, "Ctrl_1");
    Click(window, "Ctrl_2");
    // The save has failed, yet the sight level that was applied survives the closing of the
    // window.
    EXPECT_EQ(options.sightLevel, 0);
}

// ---- Keys

namespace
{
class HotkeyWindow : public OptionWindows
{
protected:
    HotkeyWindow()
    {
        // The tests count on the default keys, such as R in row 1 and F in row 3, so these are
        // loaded before the window shows its rows.
        g_HotkeyMgr.LoadFile(kDefaultHotkeyFile);
        window = &Open<CUIHotkeyOption>();
    }

    // The rows show the first hotkeys.
    void Bind(int row, Key key)
    {
        // The click makes the row wait, and the next key becomes its own. A modifier has to be
        // held down before this is called.
        Click(*window, fmt::format("str{}", row));
        world.Press(key);
    }

    std::string KeysIn(int row) const { return Text(*window, fmt::format("str{}", row)); }

    CUIHotkeyOption* window = nullptr;
};
}  // namespace

TEST_F(HotkeyWindow, BindsAKeyWithItsModifiersAndTakesItFromAnother)
{
    const CUIInfoMainLeft& panel = *g_pUIHandler->GetUIInfoMainLeft();
    EXPECT_THAT(panel.GetChildByID("Button_3")->GetTooltipText(), EndsWith("[I]"));

    world.KeyDown(Key::LeftCtrl);
    Bind(1, Key::J);
    world.KeyUp(Key::LeftCtrl);
    EXPECT_EQ(KeysIn(1), "Ctrl+J");

    // F picks things up.
    Bind(2, Key::F);
    EXPECT_EQ(KeysIn(2), "F");
    EXPECT_EQ(KeysIn(3), "");
    EXPECT_EQ(TestClient::MessageBoxText(), "Pick up has no key now.");
    g_pMsgBox->SetVisible(false);

    Click(*window, "Ctrl1");
    EXPECT_EQ(g_HotkeyMgr.GetEntry(1).KeyText(), "Ctrl+J");
    // A second manager reads the user's file, which shows that applying wrote the keys out and did
    // not just change the ones in memory. The key lost by row 3 is stored as empty.
    CHotkeyMgr stored;
    ASSERT_TRUE(stored.LoadFile(UserFilePath(kUserHotkeyFile)));
    EXPECT_EQ(stored.GetEntry(2).KeyText(), "F");
    EXPECT_EQ(stored.GetEntry(3).KeyText(), "");
}

TEST_F(HotkeyWindow, TakesTheKeysFromTheChatUntilEscapeCallsItOff)
{
    g_pUIHandler->GetChatMgr()->SetInputActive(true);
    Bind(1, Key::Comma);
    EXPECT_EQ(KeysIn(1), ",");

    Click(*window, "str1");
    // Escape ends only the waiting and leaves the window open. The period that follows finds no
    // row waiting, so the comma stays.
    world.Press(Key::Escape);
    EXPECT_TRUE(window->IsVisible());
    world.Press(Key::Period);
    EXPECT_EQ(KeysIn(1), ",");
}

TEST_F(HotkeyWindow, KeepsTheKeysThatWereNotApplied)
{
    Bind(1, Key::J);
    Click(*window, "Ctrl2");
    Open<CUIHotkeyOption>();
    EXPECT_EQ(KeysIn(1), "R");

    // Hotkeys rest while one of them waits for its keys, and no longer.
    const auto isPushed = [&] {
        // Posted as a bare key down, because the key must still be held when the hotkeys are
        // updated and read. It is released only after that.
        world.Post(platform::KeyEvent{.key = Key::R, .down = true});
        world.Frames();
        g_HotkeyMgr.Update();
        const bool pushed = g_HotkeyMgr.IsDown(Hotkey::ToggleRun);
        world.KeyUp(Key::R);
        return pushed;
    };
    // The row is left waiting when the window closes. Closing has to end the wait, or R would not
    // reach the hotkey for running.
    Click(*window, "str1");
    Click(*window, "Ctrl2");
    EXPECT_TRUE(isPushed());
}
