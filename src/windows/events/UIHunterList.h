#pragma once

#include "ui/J8UIBase.h"
#include "world/House.h"

#include <array>

class CJ8UIString;

// The twelve treasure hunters. Their numbers start at 1.
class CUIHunterList : public CJ8UIBase
{
public:
    CUIHunterList();

    // What the house knows of that one now.
    void ShowHunter(uint32_t number);
    // The portrait of a hunter at home is only there while the window beside shows him.
    void HidePortrait(uint32_t number);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;

private:
    static constexpr size_t kHunterCount = OwnHouse::kHunterCount;

    void SelectHunter(size_t index);

    std::array<CJ8UIBase*, kHunterCount> m_portraits{};
    std::array<CJ8UIBase*, kHunterCount> m_textBacks{};
    std::array<CJ8UIString*, kHunterCount> m_texts{};
};
