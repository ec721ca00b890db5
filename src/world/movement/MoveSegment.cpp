/*
 * Turns a start, an end, a speed and a start time into a position at a given moment. The
 * constructor works out velocity, duration and end time once, and the position methods only read
 * them.
 */
#include "world/movement/MoveSegment.h"

#include <algorithm>

namespace
{
constexpr float kMinSpeedRatio = 0.7f;
constexpr float kMaxSpeedRatio = 1.3f;

// The top of a jump, as a share of its length.
constexpr float kArcRise = 0.1f;
constexpr float kRipplesPerUnit = 0.5f;

}  // namespace

CMoveSegment::CMoveSegment(const Vector3& start, const Vector3& end, float speed, TimePoint startTime)
    : m_start(speed == 0 ? end : start), m_end(end), m_distance(m_start.FlatDistance(end)),
      m_startTime(startTime), m_endTime(startTime)
{
    // Speed 0 ends up here too, since start then equals end. Returning now avoids dividing by zero
    // and leaves the end time at the start time.
    if (m_distance == 0)
        return;

    m_velocity = (end - start) / m_distance * speed;
    m_duration = m_distance / speed;
    m_endTime = startTime + m_duration;
}

CMoveSegment CMoveSegment::Scaled(const Vector3& start, const Vector3& end, float speed, TimePoint startTime,
                                  const Vector3& reference)
{
    const float referenceDistance = reference.FlatDistance(end);
    // If the reference is 10 units from the end and the start 12, speed 5 becomes 6 and both take
    // 2 seconds. From 20 units the ratio 2 is cut to 1.3, and the mover arrives later.
    const float ratio = referenceDistance > 0 ? start.FlatDistance(end) / referenceDistance : kMaxSpeedRatio;
    return {start, end, speed * std::clamp(ratio, kMinSpeedRatio, kMaxSpeedRatio), startTime};
}

Vector3 CMoveSegment::PositionAt(TimePoint time) const
{
    if (time >= m_endTime)
        return m_end;
    if (time <= m_startTime)
        return m_start;
    return m_start + m_velocity * (time - m_startTime);
}

Vector3 CMoveSegment::ArcPositionAt(TimePoint time) const
{
    if (!IsUnderWay(time))
        return PositionAt(time);

    const float share = (time - m_startTime) / m_duration;
    // The factor 4 brings the curve to 1 at half way, so a jump of 10 units rises 1 unit there.
    // Both this and the ripple are 0 at the ends.
    const float parabola = kArcRise * m_distance * 4 * share * (1 - share);
    const float ripple = std::min(share, 1 - share) * (1 + std::sin(m_distance * share * kRipplesPerUnit));
    return Lerp(m_start, m_end, share) + Vector3{0, parabola + ripple, 0};
}
