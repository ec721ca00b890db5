#pragma once

#include "tests/support/TestClient.h"
#include "ui/J8UIManager.h"

#include <gtest/gtest.h>

// Writes that part of the last frame to build/shots/windows/<name>.png.
void PhotographArea(std::string_view name, const Rect& area);

// The started client on the real device, for taking a picture of every window. Each topic has a file in
// this folder with a test named Journey.Gallery..., which opens its windows and fills them as the game would:
//
//     TEST(Journey, GalleryOfTheLogIn)
//     {
//         Gallery gallery;
//         auto& login = gallery.Open<CUILogin>("UI\\Login.uif");
//         gallery.Show("login", login);
//     }
//
// The main game's own windows come from a CUIHandler, as in Events.cpp. A "Load Fail" line in the log fails
// the test.
class Gallery : public TestClient
{
public:
    Gallery();
    ~Gallery();

    // Loads a window that the client does not make by itself, and shows it in the middle of the screen.
    template <class Window = CJ8UIBase>
    Window& Open(std::string_view layoutFile)
    {
        Window& window = g_pJ8UIManager->CreateChild<Window>();
        Load(window, layoutFile);
        return window;
    }

    // Runs a frame, writes the window to build/shots/windows/<name>.png and hides it.
    void Show(std::string_view name, CJ8UIBase& window);
    // For what is drawn in some other way.
    void Photograph(std::string_view name, const Rect& area) { PhotographArea(name, area); }

private:
    static void Load(CJ8UIBase& window, std::string_view layoutFile);
};
