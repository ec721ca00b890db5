#pragma once

#include "base/TimePoint.h"
#include "world/movement/MoveRecord.h"

#include <array>
#include <memory>

class CMoveAction;
class CPathGrid;

// Turns move orders into timed segments, from which its owner reads where it is at any time.
class CMoveController
{
public:
    // Without a grid, only orders to stand are accepted.
    explicit CMoveController(CPathGrid* grid = nullptr);
    ~CMoveController();

    void SetGrid(CPathGrid* grid);

    // Starts the move. False when there is no way; the previous move then goes on.
    bool MoveTo(const MoveRecord& record, TimePoint time);
    // Takes up a move that the server has reported, and gives the place. Where there is no way, or no
    // speed, it stands at the start.
    Vector3 Resume(const MoveRecord& record, TimePoint time);
    // Checks and remembers an order without starting it.
    bool SetAction(const MoveRecord& record, TimePoint time);
    // Whether the order repeats the last accepted one, from about the same place.
    bool IsSameTarget(const MoveRecord& record) const;

    Vector3 GetPos(TimePoint time) const;
    // The point that the owner heads for at that time.
    Vector3 GetSegmentAt(TimePoint time) const;
    bool IsMoving(TimePoint time) const;

    // Of the move that was started last.
    Vector3 GetTarget() const;
    float GetSpeed() const;
    // The last accepted order.
    const MoveRecord& GetRecord() const { return m_record; }

private:
    std::array<std::unique_ptr<CMoveAction>, 3> m_actions;  // by MoveKind
    CMoveAction* m_current;
    CMoveAction* m_pending;
    MoveRecord m_record = {MoveKind::None, {}, {}, 0};
};
