/*
 * Checks move orders and hands them to one action per kind of move. SetAction validates an order
 * and leaves it pending; MoveTo makes the pending action current and starts it. Until then,
 * queries go on being answered by the current action.
 */
#include "world/movement/MoveController.h"

#include "world/movement/MoveArc.h"
#include "world/movement/MovePath.h"
#include "world/movement/MoveStraight.h"

namespace
{
// The check of the kind also guards the index into m_actions.
bool IsSensible(const MoveRecord& record)
{
    return record.kind >= MoveKind::Straight && record.kind <= MoveKind::Arc && record.start.IsFinite() &&
           record.end.IsFinite() && std::isfinite(record.speed);
}
}  // namespace

// m_current reads m_actions, so m_actions must stay declared before it in the class.
CMoveController::CMoveController(CPathGrid* grid)
    : m_actions{std::make_unique<CMoveStraight>(), std::make_unique<CMovePath>(),
                std::make_unique<CMoveArc>()},
      m_current(m_actions.front().get()), m_pending(m_current)
{
    SetGrid(grid);
}

// Defined here because CMoveAction is incomplete in the header, and unique_ptr needs the whole
// type to delete it.
CMoveController::~CMoveController() = default;

void CMoveController::SetGrid(CPathGrid* grid)
{
    for (const auto& action : m_actions)
        action->SetGrid(grid);
}

bool CMoveController::MoveTo(const MoveRecord& record, TimePoint time)
{
    // An order already accepted by SetAction is not checked again; its action is still pending.
    if (!IsSameTarget(record) && !SetAction(record, time))
        return false;

    if (!m_current->IsMoving(time))
        m_current->SetFinalPos(record.start);
    m_current = m_pending;

    if (record.IsStanding())
        m_current->Place(record.start, time);
    else
        m_current->StartFrom(m_current->PositionAt(time), time);
    return true;
}

Vector3 CMoveController::Resume(const MoveRecord& record, TimePoint time)
{
    // Standing first means that a refused move leaves the owner at the reported start.
    MoveTo(MoveRecord::StandAt(record.start), time);
    if (record.speed > 0)
        MoveTo(record, time);
    return GetPos(time);
}

bool CMoveController::SetAction(const MoveRecord& record, TimePoint time)
{
    if (!IsSensible(record))
        return false;

    CMoveAction& action = *m_actions[static_cast<size_t>(record.kind)];
    // The current action is not begun anew, as that would disturb the move under way.
    if (&action != m_current)
        action.Begin(record.start, time);
    if (!record.IsStanding() && !action.SetTarget(record))
        return false;

    m_record = record;
    m_pending = &action;
    return true;
}

bool CMoveController::IsSameTarget(const MoveRecord& record) const
{
    // The height of the end does not count, and the starts may differ by less than 4 on each axis.
    return IsSensible(record) && record.kind == m_record.kind && IsSameStart(record.start, m_record.start) &&
           record.end.Flat() == m_record.end.Flat() && record.speed == m_record.speed;
}

Vector3 CMoveController::GetPos(TimePoint time) const
{
    return m_current->PositionAt(time);
}

Vector3 CMoveController::GetSegmentAt(TimePoint time) const
{
    return m_current->WaypointAt(time);
}

bool CMoveController::IsMoving(TimePoint time) const
{
    return m_current->IsMoving(time);
}

Vector3 CMoveController::GetTarget() const
{
    return m_current->GetTarget();
}

float CMoveController::GetSpeed() const
{
    return m_current->GetSpeed();
}
