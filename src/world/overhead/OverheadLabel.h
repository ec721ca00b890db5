#pragma once

#include "base/Geometry.h"
#include "base/Math.h"
#include "ui/UIPtr.h"

#include <optional>
#include <string_view>

class CUITextLabel;

// Where a point of the world is seen. Depth runs from 0, nearest, to 1.
struct ScreenSpot
{
    Point point;
    float depth = 0;
};

// Through the camera that was applied last. Nothing for a point before its near or beyond its far plane.
std::optional<ScreenSpot> ProjectToScreen(const Vector3& position);

// A line of text that stays over a head for a while.
class OverheadLabel
{
public:
    enum class Style
    {
        Note,
        SkillName,
        Result,
    };

    explicit OverheadLabel(Style style);
    ~OverheadLabel();

    void Show(std::string_view text, float seconds);
    bool IsRunning() const { return m_secondsLeft > 0; }
    void Tick();
    // Draws it on the spot, which moves up by its line. Does nothing unless it is running.
    void Place(ScreenSpot& spot);

private:
    Style m_style;
    float m_secondsLeft = 0;
    UIPtr<CUITextLabel> m_label;  // most of a crowd never need one
};
