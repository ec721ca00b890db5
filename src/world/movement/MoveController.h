#pragma once

#include "world/movement/MoveRecord.h"

#include <array>
#include <memory>

class CMoveAction;
class CPathGrid;

// Turns move orders into timed segments, from which its owner reads where it is at any time.
// Times are seconds of the program clock.
class CMoveController
{
public:
    // Without a grid, only orders to stand are accepted.
    explicit CMoveController(CPathGrid* grid = nullptr);
    ~CMoveController();

    void SetGrid(CPathGrid* grid);

    // Starts the move. False when there is no way; the previous move then goes on.
    bool MoveTo(const MoveRecord& record, float time);
    // Takes up a move that the server has reported, and gives the place. Where there is no way, or no
    // speed, it stands at the start.
    Vector3 Resume(const MoveRecord& record, float time);
    // Checks and remembers an order without starting it.
    bool SetAction(const MoveRecord& record, float time);
    // Whether the order repeats the last accepted one, from about the same place.
    bool IsSameTarget(const MoveRecord& record) const;

    Vector3 GetPos(float time) const;
    // The point that the owner heads for at that time.
    Vector3 GetSegmentAt(float time) const;
    bool IsMoving(float time) const;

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
