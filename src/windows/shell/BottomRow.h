#pragma once

#include "ui/J8UIBase.h"
#include "ui/UIScreen.h"

// Pushes a window that is being dragged off the strip in which the quick slots lie.
inline void KeepOffBottomRow(CJ8UIBase& window, float scale)
{
    constexpr float kRowHeight = 64;
    const auto limit = static_cast<int>(static_cast<float>(g_UIScreen.size.height - window.GetHeight()) -
                                        kRowHeight * scale);
    if (window.GetState() == UIState::Dragged && window.GetPos().y > limit)
        window.SetPos(window.GetPos().x, limit);
}
