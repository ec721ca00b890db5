/*
 * Takes pictures of windows in a client with a real screen. Load opens a layout in the middle of
 * the screen, Show runs frames, pictures the window and hides it, and PhotographArea cuts an area
 * out of the back buffer and saves it.
 */
#include "tests/journeys/gallery/Gallery.h"

#include "engine/core/Device.h"
#include "platform/gfx/Device.h"
#include "tests/support/TestDevice.h"
#include "ui/UIScreen.h"

#include <gmock/gmock.h>

namespace
{
constexpr int kMargin = 16;
}  // namespace

Gallery::Gallery() : TestClient(Screen::Real)
{
    // Throws, because a fatal test assertion returns from its function and cannot be used in a
    // constructor.
    if (!Start())
        throw std::runtime_error("the client did not start");
}

Gallery::~Gallery()
{
    EXPECT_THAT(Log().LinesWith("Load Fail"), testing::IsEmpty());
    EXPECT_THAT(SystemMessages(), testing::IsEmpty());
}

void Gallery::Load(CJ8UIBase& window, std::string_view layoutFile)
{
    EXPECT_TRUE(window.LoadFromFile(layoutFile)) << layoutFile;
    window.SetVisible(true);
    window.SetCenter(g_UIScreen.size.width / 2, g_UIScreen.size.height / 2);
}

void Gallery::Show(std::string_view name, CJ8UIBase& window)
{
    // The frames may destroy the window, so the reference is tested before the window is touched
    // again.
    const UIRef<> shown(&window);
    Frames();
    ASSERT_TRUE(shown && shown->IsShown()) << name << " is not shown";
    // Shrinking by a negative margin widens the area by 16 on each side.
    Photograph(name, window.GetRegion().Shrunk(-kMargin));
    window.SetVisible(false);
}

void PhotographArea(std::string_view name, const Rect& area)
{
    const platform::Image screen = g_pD3DDevice->ReadBackBuffer();
    // A window at the screen's edge has a margin reaching beyond it, for instance to -16, which is
    // cut back to 0.
    const Rect visible = area.Intersection({0, 0, screen.width, screen.height});
    ASSERT_FALSE(visible.IsEmpty()) << name << " is off the screen";

    const platform::Image picture = Cropped(screen, visible);
    // Looks for two neighbouring pixels that differ; if there are none, the picture has a single
    // colour.
    EXPECT_NE(std::adjacent_find(picture.pixels.begin(), picture.pixels.end(), std::not_equal_to()),
              picture.pixels.end())
        << name << " is blank";
    SaveShot(picture, "windows/" + std::string(name), visible.TopLeft());
}
