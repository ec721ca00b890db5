/*
 * Answers position, movement and target from one segment, which Begin, StartFrom and Place
 * replace. Subclasses can reach the segment and choose the tile flag that counts as passable.
 */
#pragma once

#include "base/TimePoint.h"
#include "engine/world/Tile.h"
#include "world/movement/MoveAction.h"
#include "world/movement/MoveSegment.h"

// A move along one straight line, every point of which must lie on a passable tile.
class CMoveStraight : public CMoveAction
{
public:
    explicit CMoveStraight(uint8_t passableFlag = tile_flag::kWalkable) : m_passableFlag(passableFlag) {}

    void Begin(const Vector3& position, TimePoint time) override;
    bool SetTarget(const MoveRecord& order) override;
    void StartFrom(const Vector3& position, TimePoint time) override;
    void Place(const Vector3& position, TimePoint time) override;

    Vector3 PositionAt(TimePoint time) const override { return m_segment.PositionAt(time); }
    // Also true before the segment's start time, unlike IsUnderWay.
    bool IsMoving(TimePoint time) const override { return time < m_segment.GetEndTime(); }
    // The end of the segment now in use; an accepted order shows here only after StartFrom.
    Vector3 GetTarget() const override { return m_segment.GetEnd(); }

protected:
    CMoveSegment m_segment;

private:
    uint8_t m_passableFlag;
};
