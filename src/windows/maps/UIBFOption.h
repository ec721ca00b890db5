#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIButton;
class CJ8UIIcon;

// How a party on the battle field shares its experience and its loot: one choice of two, and one of four.
class CUIBFOption : public CJ8UIBase
{
public:
    CUIBFOption();

    // What the server says is in force now. The player is told of a change.
    void ApplyOptions(uint8_t flags);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static constexpr size_t kOptionCount = 6;

    void Select(size_t option);
    void SelectFlags(uint8_t flags);
    void SendOptions() const;

    std::array<CJ8UIIcon*, kOptionCount> m_areas{};
    std::array<CJ8UIBase*, 2> m_marks{};  // on the choice of each group
    CJ8UIButton* m_save = nullptr;
    uint8_t m_flags = 0;
    std::array<size_t, 2> m_choices{};
};
