#pragma once

#include "base/TimePoint.h"
#include "world/creatures/NamedState.h"

// Runs a creature's named states. A requested state is never entered at once, but by the next Tick.
class CStateMachine
{
public:
    CStateMachine();
    CStateMachine(const CStateMachine&) = delete;
    CStateMachine& operator=(const CStateMachine&) = delete;
    virtual ~CStateMachine() = default;

    // Makes the pending transition, if any, and updates the current state.
    void Tick(TimePoint time);

    // The last request wins. Asking for the current state is refused and leaves a pending request alone.
    bool RequestState(const CNamedState& state);
    bool IsCurrent(const CNamedState& state) const { return m_pCurrent == &state; }
    std::string_view GetStateName() const { return m_pCurrent->name; }

    // Freezes the machine until the end of this tick, or of the next when none is running.
    void SetHold(bool hold) { m_bHold = hold; }

protected:
    virtual void OnTickBegin() {}
    virtual void OnTickEnd() {}

    // The steps of "Initial", the state that every machine starts in.
    virtual void OnInitialEnter() {}
    virtual void OnInitialUpdate() {}
    virtual void OnInitialLeave() {}

    // What the last Tick was given: the "now" of the states.
    TimePoint GetMachineTime() const { return m_fTime; }

private:
    CNamedState m_Initial;
    const CNamedState* m_pCurrent = &m_Initial;
    const CNamedState* m_pRequested = nullptr;
    TimePoint m_fTime;
    bool m_bHold = false;
};
