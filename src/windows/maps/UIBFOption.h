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

    // Marks what is in force for the local player, who is told of it when it is news.
    void ApplyOptions(bool isNews);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    static constexpr size_t kOptionCount = 6;

    void Select(size_t option);
    void SendOptions() const;

    std::array<CJ8UIIcon*, kOptionCount> m_areas{};
    std::array<CJ8UIBase*, 2> m_marks{};  // on the choice of each group
    CJ8UIButton* m_save = nullptr;
    std::array<size_t, 2> m_choices{0, 2};  // as marked, which need not be in force
};
