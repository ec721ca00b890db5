#pragma once

#include "ui/J8UIManager.h"
#include "ui/UIScreen.h"

// A window beside that of its owner: loaded, and hidden until the owner shows it.
template <class Window = CJ8UIBase, class... Args>
UIPtr<Window> OpenSubWindow(std::string_view layout, UIAnchor anchor = UIAnchor::None, Args&&... args)
{
    UIPtr<Window> window = MakeUI<Window>(std::forward<Args>(args)...);
    window->Init(g_pJ8UIManager);
    window->LoadFromFile(layout);
    window->SetLayer(kWindowLayer);
    window->SetAnchor(anchor);
    window->SetVisible(false);
    return window;
}

inline void CentreOnScreen(CJ8UIBase& window)
{
    const Size screen = g_UIScreen.size;
    window.SetPos((screen.width - window.GetWidth()) / 2, (screen.height - window.GetHeight()) / 2);
}
