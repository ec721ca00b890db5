#pragma once

#include "base/TimePoint.h"
#include "world/movement/MoveStraight.h"

// A jump: a straight move with a rise in the middle, whose ends lie on the heights of their tiles.
class CMoveArc : public CMoveStraight
{
public:
    CMoveArc() : CMoveStraight(tile_flag::kArcPassable) {}

    void StartFrom(const Vector3& position, TimePoint time) override;
    void SetFinalPos(const Vector3& position) override { m_segment.SetEnd(position); }

    Vector3 PositionAt(TimePoint time) const override { return m_segment.ArcPositionAt(time); }
    Vector3 GetTarget() const override { return m_end; }

private:
    float FloorHeightAt(const Vector3& position) const;
};
