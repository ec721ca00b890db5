#pragma once

#include <functional>
#include <string>

class CJ8UIBase;

// How the controls reach the layers above them. An empty hook is skipped.
struct UIHooks
{
    std::function<void(const std::string& fileName)> playSoundFile;
    // Told of every SetVisible of a window that Escape closes.
    std::function<void(bool visible, CJ8UIBase& window)> windowVisible;
    // What the control has asked, otherwise than in the message box, is to end with it.
    std::function<void(const CJ8UIBase& control)> questionsEnd;
    // Whether a window gets what is typed, otherwise than through a field.
    std::function<bool()> isTypedInto;
    // Whether the screen shows windows, and neither a loading picture nor the bare world.
    std::function<bool()> areWindowsShown;
};

inline UIHooks g_UIHooks;
