#pragma once

#include "ui/J8UIBase.h"

#include <array>

class J8UIProgress;

// How well the player has rested, as a bar, with a mark while it is at home.
class CUIRest : public CJ8UIBase
{
public:
    void ShowHome(bool atHome) { m_home->SetVisible(atHome); }

    bool Load(LoadContext& file) override;
    void Tick() override;

private:
    J8UIProgress* m_bar = nullptr;
    CJ8UIBase* m_home = nullptr;
    std::array<int32_t, 2> m_shown{};
};
