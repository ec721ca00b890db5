#pragma once

#include "engine/core/ResManager.h"
#include "ui/J8UIManager.h"

// The loaded layouts of the windows that float over characters. A crowd has a thousand of each, so the
// file is read once and the windows are copies.
using OverheadTemplates = CResManager<CJ8UIBase>;

inline OverheadTemplates g_UISEntityResManager;  // info plates
inline OverheadTemplates g_UISBoardResManager;   // signboards, shop titles and speech balloons

// A hidden window of the UI manager that may leave the screen, as its character does. The class binds its
// children both in Load and, for the target, in CopyTo.
template <class Window>
UIPtr<Window> CreateOverhead(OverheadTemplates& templates, std::string_view layoutFile, int layer)
{
    UIPtr<Window> window = MakeUI<Window>();
    window->Init(g_pJ8UIManager);
    if (const ResourceRef<CJ8UIBase> pattern = templates.Find(layoutFile))
        pattern->CopyTo(*window);
    else if (window->LoadFromFile(layoutFile))
    {
        auto first = std::make_unique<Window>();
        static_cast<const CJ8UIBase&>(*window).CopyTo(*first);
        templates.Add(layoutFile, std::move(first));
    }
    window->SetKeptOnScreen(false);
    window->SetVisible(false);
    window->SetLayer(layer);
    return window;
}
