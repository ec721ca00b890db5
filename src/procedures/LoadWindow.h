#pragma once

#include "platform/Desktop.h"
#include "ui/J8UIManager.h"

// A window of the screens before the game. There is no going on without one, so a damaged layout ends
// the program with a message.
template <class Window>
UIPtr<Window> LoadWindow(std::string_view fileName)
{
    auto window = MakeUI<Window>();
    window->Init(g_pJ8UIManager);
    if (!window->LoadFromFile(fileName))
        platform::ReportDamagedFile(fileName);
    return window;
}
