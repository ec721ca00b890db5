#pragma once

#include "ui/J8UIBase.h"

class CJ8UITrackBar;

// A track bar between two buttons. It reports Scrolled when the user moves it.
// Without a track bar its range and position are 0.
class CJ8UIScrollBar : public CJ8UIBase
{
public:
    // The sub-roles of its buttons.
    static constexpr int kBackButton = 0;
    static constexpr int kForwardButton = 1;

    CJ8UIScrollBar() : CJ8UIBase(UIType::ScrollBar) {}

    void CopyTo(CJ8UIBase& target) const override;
    // The buttons stay at the ends, and the track bar fills the rest.
    void SetRegion(const Rect& region) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;

    CJ8UITrackBar* GetTrackBar() const;
    void SetRange(int minimum, int maximum);
    // False when the position stays as it was.
    bool SetCurrentPos(int64_t position);
    void SetPageStep(int step);
    int GetCurrentPos() const;
    int GetMaxPos() const;

    // How far a button moves the position.
    int GetStep() const { return m_step; }
    void SetStep(int step) { m_step = step; }
    // False when the position stays as it was.
    bool MoveBySteps(int steps);

private:
    int m_step = 1;
};
