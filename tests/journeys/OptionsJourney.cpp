/*
 * Works through the option windows by clicks and keys. One test changes the screen mode back and
 * forth and checks that the windows still fit; the other tries choices that fail, are dropped or
 * are kept, then restarts the client to see which were saved. Both go through Chooser, which opens
 * the menu on construction, so a test can click in CUIOption at once. Moving between option
 * windows goes by way of that menu.
 */
#include "engine/core/J8Eng.h"
#include "settings/OptionMgr.h"
#include "tests/support/PlayingClient.h"
#include "ui/J8UIScrollBar.h"
#include "ui/J8UIString.h"
#include "ui/J8UITrackBar.h"
#include "ui/UIScreen.h"
#include "windows/character/UIDisplayOption.h"
#include "windows/character/UIGameOption.h"
#include "windows/character/UIGraphicOption.h"
#include "windows/character/UIHotkeyOption.h"
#include "windows/character/UIInfoMainLeft.h"
#include "windows/character/UIInfoMainRight.h"
#include "windows/character/UIOption.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/maps/UIMap.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/GameEng.h"

#include <gmock/gmock.h>

namespace
{
using platform::Key;
using testing::Contains;
using testing::EndsWith;

constexpr Size kLarge{1280, 1024};
constexpr Size kUsual{1024, 768};

// A player who has opened the menu of options.
class Chooser : public PlayingClient
{
public:
    explicit Chooser(Screen screen) : PlayingClient(screen) { OpenMenu(); }

    void OpenMenu()
    {
        Press(Key::Escape);
        ChooseInSystemMenu(1);
    }

    // Neither the window nor the child is checked for null, so the window must have been made
    // already and the id must be one of its own.
    template <class Window>
    void ClickIn(std::string_view id)
    {
        Click(*g_pUIHandler->Existing<Window>()->GetChildByID(id));
    }

    // Picks a mode by its label, sets windowed or full screen, and applies both with Ctrl0. The
    // size {1280, 1024} becomes "1280 * 1024"; just the start of a label is compared, as more text
    // may follow. With no matching row nothing is picked, yet Ctrl0 is still clicked.
    void ChooseMode(Size size, bool windowed)
    {
        const std::string text = fmt::format("{} * {}", size.width, size.height);
        for (int row = 0; row < 10; ++row)
        {
            const std::string id = fmt::format("Str_Display_{}", row);
            const auto* label = g_pUIHandler->GetUIDisplayOption()->GetChildByID<CJ8UIString>(id);
            if (label->GetString().starts_with(text))
                Click(*label);
        }
        ClickIn<CUIDisplayOption>(windowed ? "Imgae_Screen_Mode_0" : "Imgae_Screen_Mode_1");
        ClickIn<CUIDisplayOption>("Ctrl0");
        Frames(2);
    }

    // Presses the keys that the bag's hotkey shall have from now on.
    void BindBagToShiftB()
    {
        // Dragging from 5 pixels below the bar's top to a third of its height scrolls the list
        // until the bag's row is among the 17 shown. On a bar 300 high that is from 5 to 100. The
        // label "stringN" tells which row it is, and the click goes to "strN" of the same number.
        const CUIHotkeyOption& window = *g_pUIHandler->GetUIHotkeyOption();
        const Rect& bar = window.GetChildByID<CJ8UIScrollBar>("ScrollBar")->GetTrackBar()->GetRegion();
        Drag({bar.Center().x, bar.top + 5}, {bar.Center().x, bar.top + bar.Height() / 3});
        for (int row = 0; row < 17; ++row)
            if (window.GetChildByID<CJ8UIString>(fmt::format("string{}", row))->GetString() == "Bag")
                Click(*window.GetChildByID(fmt::format("str{}", row)));
        PressShiftB();
    }

    // Shift is held down while B is pressed and let go afterwards, so that both count as one
    // combination.
    void PressShiftB()
    {
        KeyDown(Key::LeftShift);
        Press(Key::B);
        KeyUp(Key::LeftShift);
    }
};

// A window lies wholly on the screen when cutting it to the screen changes nothing: one that
// reaches to 1300 on a screen 1280 wide would be cut and differ. Hidden windows fail too, so the
// bag has to be opened before this is called.
bool IsAllOnScreen()
{
    CUIHandler& ui = *g_pUIHandler;
    const Rect screen = Rect::At({0, 0}, g_UIScreen.size);
    const CJ8UIBase* const windows[] = {ui.GetInventory(),   ui.GetUIDisplayOption(), ui.GetUIMap(),
                                        ui.GetUIQuickSlot(), ui.GetUIInfoMainRight(), ui.GetUIInfoMainLeft()};
    return std::ranges::all_of(windows, [&](const CJ8UIBase* window) {
        return window->IsVisible() && window->GetRegion().Intersection(screen) == window->GetRegion();
    });
}

TEST(Journey, Options)
{
    Chooser player(TestClient::Screen::Real);
    player.ClickIn<CUIOption>("Button_3");
    player.Press(Key::I);
    player.ChooseMode(kLarge, false);
    EXPECT_EQ(CJ8Eng::GetScreenSize(), kLarge);
    EXPECT_TRUE(IsAllOnScreen());
    player.Shot("options-full-screen");
    // Going from the large mode to the small one is the harder case, as windows placed near the
    // far edges must come back inside.
    player.ChooseMode(kUsual, true);
    EXPECT_EQ(CJ8Eng::GetScreenSize(), kUsual);
    EXPECT_TRUE(IsAllOnScreen());
    player.Press(Key::I);

    player.ClickIn<CUIDisplayOption>("Ctrl2");
    player.ClickIn<CUIOption>("Button_0");
    player.Shot("options-graphics");
    player.ClickIn<CUIGraphicOption>("Ctrl_3");
    player.ClickIn<CUIOption>("Button_1");
    player.BindBagToShiftB();
    player.Shot("options-keys");
}

// The order matters: the large mode, the brightness, the item view and the bag's keys are set one
// after another, and the end of the test expects all of them after a restart.
TEST(Journey, OptionsLast)
{
    Chooser player(TestClient::Screen::Counting);
    player.ClickIn<CUIOption>("Button_3");
    player.ChooseMode(kLarge, false);

    // The display has lost a mode since the start.
    const_cast<std::vector<platform::DisplayMode>&>(g_pGameEng->GetDisplayModes()).push_back({1910, 1070});
    player.ClickIn<CUIDisplayOption>("Ctrl2");
    player.ClickIn<CUIOption>("Button_3");
    // The list offers this mode but the display cannot show it, so both the screen and the stored
    // width must stay at the mode before.
    player.ChooseMode({1910, 1070}, false);
    EXPECT_EQ(CJ8Eng::GetScreenSize(), kLarge);
    EXPECT_EQ(g_pOptionMgr->screenWidth, kLarge.width);
    player.ClickIn<CUIDisplayOption>("Ctrl2");

    // The way back drops what has been tried.
    const auto brighten = [&] {
        // Clicks 8 pixels inside the right end, so the value lands near the top of the range. The
        // region is read at each call, when the window is open.
        const Rect& slider = g_pUIHandler->GetUIGraphicOption()->GetChildByID("Scroll_0")->GetRegion();
        player.Click({slider.right - 8, slider.Center().y});
    };
    player.ClickIn<CUIOption>("Button_0");
    brighten();
    // Kept for the comparison after the restart, as the second click on the same spot must give
    // the same value.
    const float brightness = g_pOptionMgr->GetBrightness();
    EXPECT_GT(brightness, 0);
    player.ClickIn<CUIGraphicOption>("Ctrl_3");
    EXPECT_EQ(g_pOptionMgr->GetBrightness(), 0);
    player.ClickIn<CUIOption>("Button_0");
    // This time Ctrl_1 comes before Ctrl_3, and so the brightness outlasts the way back.
    brighten();
    player.ClickIn<CUIGraphicOption>("Ctrl_1");
    player.ClickIn<CUIGraphicOption>("Ctrl_3");

    // The server is told who may look at the player's things.
    player.ClickIn<CUIOption>("Button_2");
    // The result is dropped, to clear away earlier requests before the one looked for below.
    player.TakeRequests();
    player.Click(g_pUIHandler->GetUIGameOption()->GetPos() + Point{39, 267});
    player.ClickIn<CUIGameOption>("Ctrl1");
    EXPECT_THAT(player.TakeRequests(), Contains("620201"));
    player.ClickIn<CUIGameOption>("Ctrl3");

    player.ClickIn<CUIOption>("Button_1");
    player.BindBagToShiftB();
    player.ClickIn<CUIHotkeyOption>("Ctrl1");
    player.ClickIn<CUIHotkeyOption>("Ctrl2");

    // Checks the tooltip and the keys themselves, since either could be changed without the other.
    const auto expectBagKey = [&] {
        EXPECT_THAT(g_pUIHandler->GetUIInfoMainLeft()->GetChildByID("Button_3")->GetTooltipText(),
                    EndsWith("[Shift+B]"));
        player.PressShiftB();
        player.Frames(2);
        EXPECT_TRUE(g_pUIHandler->GetInventory()->IsVisible());
    };
    expectBagKey();

    player.server.onRequest = {};  // the road into the world is noted by the journeys about it
    player.Stop();
    // Each step needs the one before, and && stops at the first that fails.
    ASSERT_TRUE(player.Start() && player.LogIn() && player.ChooseServer() && player.EnterWorld() &&
                player.AwaitArrival(stand_in::Scene::kValley));
    // The size is still the large one, so the mode that could not be shown was not saved either.
    EXPECT_EQ(CJ8Eng::GetScreenSize(), kLarge);
    EXPECT_FALSE(g_pOptionMgr->windowed);
    EXPECT_EQ(g_pOptionMgr->GetBrightness(), brightness);
    EXPECT_TRUE(g_pOptionMgr->itemView);
    expectBagKey();
}
}  // namespace
