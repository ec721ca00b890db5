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
};

inline UIHooks g_UIHooks;
