#pragma once

#include <functional>
#include <string>

enum class WindowId;
class CJ8UIBase;

// How the controls reach the layers above them. An empty hook is skipped.
struct UIHooks
{
    std::function<void(const std::string& fileName)> playSoundFile;
    std::function<void(WindowId id, bool visible, CJ8UIBase& window)> windowVisible;
    // What the control has asked, otherwise than in the message box, is to end with it.
    std::function<void(const CJ8UIBase& control)> questionsEnd;
};

inline UIHooks g_UIHooks;
