#pragma once

#include "base/Geometry.h"

// The screen as the controls see it. CJ8UIManager::SetScreen changes it.
struct UIScreen
{
    // The size that layouts are drawn for.
    static constexpr Size kReference{1024, 768};

    Size size = kReference;
    bool windowed = true;

    float ScaleX() const { return static_cast<float>(size.width) / kReference.width; }
    float ScaleY() const { return static_cast<float>(size.height) / kReference.height; }
};

inline UIScreen g_UIScreen;
