#pragma once

#include "ui/J8UIButton.h"

#include <span>

// Shows which of a row of tab buttons is the current one; an index outside the row selects none.
// A disabled tab stays disabled. The window keeps the index, since it decides whether a click counts:
//
//     m_tabs = bind.Buttons<kPageCount>("Button_Tab%d").OnClick([this](int page) { ShowPage(page); });
inline void SelectTab(std::span<CJ8UIButton* const> tabs, int index, UIState selected = UIState::Down)
{
    for (int i = 0; i < std::ssize(tabs); ++i)
        if (tabs[i]->GetState() != UIState::Disabled)
            tabs[i]->SetState(i == index ? selected : UIState::Normal);
}
