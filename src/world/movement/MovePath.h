#pragma once

#include "base/TimePoint.h"
#include "world/movement/MoveAction.h"
#include "world/movement/MoveSegment.h"
#include "world/movement/PathRoute.h"

#include <vector>

// A move along a searched route, from one cell's centre to the next.
class CMovePath : public CMoveAction
{
public:
    void Begin(const Vector3& position, TimePoint time) override;
    bool SetTarget(const MoveRecord& order) override;
    // Uses the route up: without a new SetTarget, a second call does nothing.
    void StartFrom(const Vector3& position, TimePoint time) override;
    void Place(const Vector3& position, TimePoint time) override;

    Vector3 PositionAt(TimePoint time) const override;
    Vector3 WaypointAt(TimePoint time) const override;
    bool IsMoving(TimePoint time) const override;

private:
    Vector3 PlaceOf(const RouteNode& node) const;

    MoveRecord m_order;
    PathRoute m_route;  // found for m_order, and not started yet
    std::vector<CMoveSegment> m_segments;
};
