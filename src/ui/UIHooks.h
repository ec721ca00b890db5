#pragma once

#include "ui/WindowId.h"

#include <functional>
#include <string>

class CJ8UIBase;

// How the controls reach the layers above them. An empty hook is skipped.
struct UIHooks
{
    std::function<void(int soundId)> playSound;
    std::function<void(const std::string& fileName)> playSoundFile;
    std::function<void(WindowId id, bool visible, CJ8UIBase& window)> windowVisible;
};

inline UIHooks g_UIHooks;

inline void PlayClickSound()
{
    constexpr int kClickSound = 9000;
    if (g_UIHooks.playSound)
        g_UIHooks.playSound(kClickSound);
}
