#pragma once

#include "base/TimePoint.h"
#include "world/movement/MoveRecord.h"

class CPathGrid;

// Whether two starting points are close enough to count as one.
inline bool IsSameStart(const Vector3& a, const Vector3& b)
{
    constexpr float kTolerance = 4;
    return std::abs(a.x - b.x) < kTolerance && std::abs(a.z - b.z) < kTolerance;
}

// One way of getting somewhere; CMoveController has one for each MoveKind.
class CMoveAction
{
public:
    virtual ~CMoveAction() = default;

    void SetGrid(CPathGrid* grid) { m_grid = grid; }

    // Takes over from another action, standing at the position.
    virtual void Begin(const Vector3& position, TimePoint time) = 0;
    // Checks the way and remembers the order. What is under way is not disturbed.
    virtual bool SetTarget(const MoveRecord& order) = 0;
    virtual void StartFrom(const Vector3& position, TimePoint time) = 0;
    virtual void Place(const Vector3& position, TimePoint time) = 0;
    // Corrects where a finished move has left its owner.
    virtual void SetFinalPos(const Vector3&) {}

    virtual Vector3 PositionAt(TimePoint time) const = 0;
    virtual Vector3 WaypointAt(TimePoint) const { return GetTarget(); }
    virtual bool IsMoving(TimePoint time) const = 0;
    virtual Vector3 GetTarget() const { return m_end; }
    float GetSpeed() const { return m_speed; }

protected:
    void HeadFor(const Vector3& end, float speed)
    {
        m_end = end;
        m_speed = speed;
    }

    CPathGrid* m_grid = nullptr;
    Vector3 m_end;
    float m_speed = -1;
};
