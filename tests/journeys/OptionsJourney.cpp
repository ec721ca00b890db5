#include "engine/core/J8Eng.h"
#include "settings/OptionMgr.h"
#include "tests/support/PlayingClient.h"
#include "ui/J8UIManager.h"
#include "ui/J8UIString.h"
#include "ui/J8UITrackBar.h"
#include "ui/UIScreen.h"
#include "windows/character/UIDisplayOption.h"
#include "windows/character/UIGameOption.h"
#include "windows/character/UIGraphicOption.h"
#include "windows/character/UIHotkeyOption.h"
#include "windows/character/UIOption.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"
#include "world/GameEng.h"

#include <gmock/gmock.h>

namespace
{
using platform::Key;
using testing::Contains;

constexpr Size kWide{1600, 900};

class Player : public PlayingClient
{
public:
    Player() : PlayingClient(Screen::Real) {}

    template <class Window>
    void ClickIn(std::string_view id)
    {
        Click(*g_pUIHandler->Existing<Window>()->GetChildByID(id));
    }

    // From the system menu through the options' own, as their buttons stand there.
    void OpenOptions(std::string_view entry)
    {
        Press(Key::Escape);
        ChooseInSystemMenu(1);
        ClickIn<CUIOption>(entry);
    }

    void ChooseSize(Size size, bool windowed)
    {
        const CUIDisplayOption& window = *g_pUIHandler->Existing<CUIDisplayOption>();
        const std::string text = fmt::format("{} * {}", size.width, size.height);
        for (const CJ8UIBase* child : window.GetChildren())
        {
            const auto* row = dynamic_cast<const CJ8UIString*>(child);
            if (row && row->GetID().starts_with("Str_Display_") && row->GetString().starts_with(text))
                Click(*row);
        }
        ClickIn<CUIDisplayOption>(windowed ? "Imgae_Screen_Mode_0" : "Imgae_Screen_Mode_1");
        ClickIn<CUIDisplayOption>("Ctrl0");
        Frames(3);
    }

    static bool AreWindowsOnScreen()
    {
        const Rect screen = Rect::At({0, 0}, g_UIScreen.size);
        return std::ranges::all_of(g_pJ8UIManager->GetChildren(), [&](const CJ8UIBase* window) {
            return !window->IsVisible() || window->GetRegion().IsEmpty() ||
                   window->GetRegion().Intersection(screen) == window->GetRegion();
        });
    }
};

TEST(Journey, Options)
{
    Player player;
    player.Press(Key::I);

    // The screen
    player.OpenOptions("Button_3");
    player.ChooseSize(kWide, false);
    EXPECT_EQ(CJ8Eng::GetScreenSize(), kWide);
    EXPECT_FALSE(g_pOptionMgr->windowed);
    EXPECT_TRUE(g_pUIHandler->IsAnyVisible<CUIDisplayOption>());
    EXPECT_TRUE(Player::AreWindowsOnScreen());
    player.Shot("options-full-screen");

    // The display has lost a mode since the start.
    const_cast<std::vector<platform::DisplayMode>&>(g_pGameEng->GetDisplayModes()).push_back({1100, 800});
    player.ClickIn<CUIDisplayOption>("Ctrl2");
    player.ClickIn<CUIOption>("Button_3");
    player.ChooseSize({1100, 800}, false);
    EXPECT_EQ(CJ8Eng::GetScreenSize(), kWide);
    EXPECT_EQ(g_pOptionMgr->screenWidth, kWide.width);
    player.ClickIn<CUIDisplayOption>("Ctrl2");

    // The picture. Going back drops what has been tried.
    player.ClickIn<CUIOption>("Button_0");
    CUIGraphicOption& graphics = *g_pUIHandler->GetUIGraphicOption();
    const auto brighten = [&] {
        const CJ8UIBase& slider = *graphics.GetChildByID("Scroll_0");
        player.Click({slider.GetRegion().right - 8, slider.GetRegion().Center().y});
    };
    for (int i = 0; i < 5; ++i)
        brighten();
    EXPECT_FLOAT_EQ(g_pOptionMgr->GetBrightness(), 0.5f);
    player.Shot("options-graphics");
    player.ClickIn<CUIGraphicOption>("Ctrl_3");
    EXPECT_EQ(g_pOptionMgr->GetBrightness(), 0.0f);
    player.ClickIn<CUIOption>("Button_0");
    brighten();
    player.ClickIn<CUIGraphicOption>("Ctrl_1");
    player.ClickIn<CUIGraphicOption>("Ctrl_3");

    // The game. The server is told who may look at the player's things.
    player.ClickIn<CUIOption>("Button_2");
    player.TakeRequests();
    const Point corner = g_pUIHandler->GetUIGameOption()->GetPos();
    player.Click(corner + Point{31 + 8, 77 + 30 * 6 + 8});
    player.ClickIn<CUIGameOption>("Ctrl1");
    EXPECT_THAT(player.TakeRequests(), Contains("620201"));
    player.ClickIn<CUIGameOption>("Ctrl3");

    // The keys: the first quick slot moves to Shift and F1.
    player.ClickIn<CUIOption>("Button_1");
    CUIHotkeyOption& keys = *g_pUIHandler->GetUIHotkeyOption();
    for (int i = 0; i < 10; ++i)
    {
        player.MoveMouse(keys.GetRegion().Center());
        player.Wheel(-1);
    }
    player.ClickIn<CUIHotkeyOption>("str7");
    player.KeyDown(Key::LeftShift);
    player.Press(Key::B);
    player.KeyUp(Key::LeftShift);
    player.Shot("options-keys");
    player.ClickIn<CUIHotkeyOption>("Ctrl1");
    player.ClickIn<CUIHotkeyOption>("Ctrl2");
    const auto firstKey = [] {
        return g_pUIHandler->GetUIQuickSlot()->GetChildByID<CJ8UIString>("TextNum_0")->GetString();
    };
    EXPECT_EQ(firstKey(), "S+B");
}
}  // namespace
