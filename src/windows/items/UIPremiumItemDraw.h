#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UITooltip;

// The charm that protects the player, and the bonus of the place that it plays from. A click on the charm
// folds out the others that the player owns, and one of those takes its place when the server agrees.
class CUIPremiumItemDraw : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

    void ShowIfLoaded();
    // While the player has one that runs.
    void ShowWithCoupon();
    // The player's status has a new one.
    void SetActiveKind();
    void SetGoldPcState(uint16_t code, const std::string& text);
    // Also before the player gets or loses a charm.
    void FoldIn();

private:
    static constexpr int kKindCount = 24;

    CJ8UIBase* IconOf(int kind) const;
    void ArrangeSlots();
    // The icons that fold out: all owned ones but the active.
    std::vector<CJ8UIBase*> GetFoldedIcons() const;
    void FoldOut();
    void ShowTooltip(CJ8UITooltip& tooltip, int kind) const;

    std::array<CJ8UIBase*, kKindCount> m_icons{};  // null for a kind without one
    std::string m_placeText;
    int m_placeKind = 0;
    int m_activeKind = 0;
    bool m_foldedOut = false;
};
