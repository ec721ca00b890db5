/*
 * Runs the leave, enter and update steps of states that it holds by pointer, so a requested state
 * must outlive its use here.
 */
#include "world/creatures/StateMachine.h"

#include <utility>

namespace
{
void Run(const CNamedState::Step& step)
{
    if (step)
        step();
}
}  // namespace

CStateMachine::CStateMachine()
    : m_Initial{.name = "Initial",
                .enter = [this] { OnInitialEnter(); },
                .update = [this] { OnInitialUpdate(); },
                .leave = [this] { OnInitialLeave(); }}
{}

void CStateMachine::Tick(TimePoint time)
{
    m_fTime = time;
    OnTickBegin();

    if (m_pRequested && !m_bHold)
    {
        // The request is read only after leaving, which may have replaced it.
        Run(m_pCurrent->leave);
        // The request is cleared before entering, so one made by the enter step survives until the
        // next Tick.
        m_pCurrent = std::exchange(m_pRequested, nullptr);
        Run(m_pCurrent->enter);
    }
    // Tested again because the leave or enter step may have set the hold.
    if (!m_bHold)
        Run(m_pCurrent->update);

    m_bHold = false;
    OnTickEnd();
}

bool CStateMachine::RequestState(const CNamedState& state)
{
    if (IsCurrent(state))
        return false;

    m_pRequested = &state;
    return true;
}
