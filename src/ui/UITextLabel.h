#pragma once

#include "base/Math.h"
#include "ui/J8UIString.h"

// A line of text in the world, which nearer things hide. It needs no parent: its owner places it and calls
// Render, which draws it whatever its visible flag says.
class CUITextLabel : public CJ8UIString
{
public:
    CUITextLabel();

    // The middle of the text's bottom edge goes to the point. Depth runs from 0, nearest, to 1.
    void PlaceOnScreen(Point point, float depth);
    // The same through the device's present view and projection. Nothing is drawn for a point out of view.
    void PlaceInWorld(const Vector3& position);

    void Render() override;

private:
    Point m_foot;
    float m_depth = 0;
    bool m_inView = false;  // until it is placed
};
