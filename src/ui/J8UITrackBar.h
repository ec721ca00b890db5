#pragma once

#include "ui/J8UIBase.h"

// A thumb on a track, vertical when taller than wide. It reports Scrolled when the user moves it,
// and not when code sets its position.
class CJ8UITrackBar : public CJ8UIBase
{
public:
    // The sub-roles of its images.
    static constexpr int kTrack = 0;
    static constexpr int kThumb = 1;

    CJ8UITrackBar() : CJ8UIBase(UIType::TrackBar) {}

    bool Load(LoadContext& file) override;
    void CopyTo(CJ8UIBase& target) const override;
    void SetRegion(const Rect& region) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

    // A maximum below the minimum counts as the minimum.
    void SetRange(int minimum, int maximum);
    // False when the position stays as it was.
    bool SetCurrentPos(int64_t position);
    // How far a press beside the thumb moves it.
    void SetPageStep(int step) { m_pageStep = step; }

    int GetMaxPos() const { return m_maximum; }
    int GetCurrentPos() const { return m_position; }

private:
    bool IsVertical() const { return GetHeight() > GetWidth(); }
    int Along(Point point) const { return IsVertical() ? point.y : point.x; }
    int Travel(const CJ8UIBase& thumb) const;
    void PlaceThumb();
    bool Press(const CJ8UIBase& thumb, Point point);
    bool DragThumb(const CJ8UIBase& thumb, Point point);

    int m_minimum = 0;
    int m_maximum = 0;
    int m_position = 0;
    int m_pageStep = 2;
    int m_grabOffset = 0;  // where on the thumb the mouse holds it
};
