#pragma once

#include "base/Geometry.h"
#include "settings/Options.h"

// The screen as the controls see it. CJ8UIManager::SetScreen changes it.
struct UIScreen
{
    // The size that layouts are drawn for.
    static constexpr Size kReference{Options::kBaseWidth, Options::kBaseHeight};

    Size size = kReference;
    bool windowed = true;

    float ScaleX() const { return static_cast<float>(size.width) / kReference.width; }
    float ScaleY() const { return static_cast<float>(size.height) / kReference.height; }
};

inline UIScreen g_UIScreen;

// Cleared while the player hides the interface.
inline bool g_bShowUI = true;
