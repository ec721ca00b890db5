#pragma once

#include "base/Math.h"
#include "base/TimePoint.h"

// A straight piece of movement between two times. Only the distance on the ground plane takes time.
class CMoveSegment
{
public:
    CMoveSegment() = default;
    // At speed 0 the whole segment is its end point.
    CMoveSegment(const Vector3& start, const Vector3& end, float speed, TimePoint startTime);

    // Arrives when one who set out from `reference` would, as far as a modest change of speed allows.
    static CMoveSegment Scaled(const Vector3& start, const Vector3& end, float speed, TimePoint startTime,
                               const Vector3& reference);
    static CMoveSegment StandingAt(const Vector3& place, TimePoint time) { return {place, place, 0, time}; }

    Vector3 PositionAt(TimePoint time) const;
    // The same, lifted onto the arc of a jump.
    Vector3 ArcPositionAt(TimePoint time) const;
    // Strictly between its two times.
    bool IsUnderWay(TimePoint time) const { return time > m_startTime && time < m_endTime; }

    TimePoint GetStartTime() const { return m_startTime; }
    TimePoint GetEndTime() const { return m_endTime; }
    const Vector3& GetStart() const { return m_start; }
    const Vector3& GetEnd() const { return m_end; }
    void SetEnd(const Vector3& end) { m_end = end; }

private:
    Vector3 m_start;
    Vector3 m_end;
    Vector3 m_velocity;
    float m_distance = 0;
    float m_duration = 0;
    TimePoint m_startTime;
    TimePoint m_endTime;
};
