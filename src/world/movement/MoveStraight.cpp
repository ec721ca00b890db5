/*
 * Accepts an order only if its whole line is passable, then covers it as a single timed segment.
 * SetTarget leaves the segment alone, so the present movement goes on until StartFrom builds a new
 * one.
 */
#include "world/movement/MoveStraight.h"

#include "world/movement/PathGrid.h"

void CMoveStraight::Begin(const Vector3& position, TimePoint time)
{
    HeadFor(position, 0);
    m_segment = CMoveSegment::StandingAt(position, time);
}

bool CMoveStraight::SetTarget(const MoveRecord& order)
{
    // Refused before HeadFor is called, so a rejected order leaves the earlier target in place.
    if (!m_grid || !m_grid->IsLineClear(order.start, order.end, m_passableFlag))
        return false;

    HeadFor(order.end, order.speed);
    return true;
}

void CMoveStraight::StartFrom(const Vector3& position, TimePoint time)
{
    m_segment = {position, m_end, m_speed, time};
}

void CMoveStraight::Place(const Vector3& position, TimePoint time)
{
    HeadFor(position, 0);
    StartFrom(position, time);
}
