#pragma once

#include "engine/core/Dissolve.h"
#include "procedures/GameProc.h"

#include <functional>

enum class Fade
{
    None,
    Out,  // the old procedure fades out first
};

enum class SwitchState
{
    Idle = 0,
    FadeInRequested = 1,
    FadeOutRequested = 2,
    FadingOut = 3,
    FadingIn = 4,
};

// Asks for a switch to one of the procedures that last the whole run. Null and the active one are
// ignored. The switch comes after the active procedure's Tick.
void RequestProcedure(CGameProc* next, Fade fade);

// The same for a procedure that is deleted when it is left; `forget` runs after that.
void RequestProcedure(std::unique_ptr<CGameProc> next, Fade fade, std::function<void()> forget);

// Makes a procedure for one visit. `slot` points to it for as long as it lives.
template <class Procedure>
void RequestNewProcedure(Procedure*& slot, Fade fade)
{
    auto owner = std::make_unique<Procedure>();
    Procedure* procedure = owner.get();
    RequestProcedure(std::move(owner), fade, [&slot, procedure] {
        if (slot == procedure)
            slot = nullptr;
    });
    slot = procedure;
}

// The two halves of a pass of the main loop.
void TickActiveProcedure();
void RenderActiveProcedure();

void UpdateProcedureSwitch();
// For shutdown: deletes the procedures of one visit and leaves none active.
void DropProcedures();

// The main game also drives the fade itself, for its camera.
SwitchState GetSwitchState();
void SetSwitchState(SwitchState state);
void StartFade(CDissolve::Direction direction, bool finished, float elapsed, float duration);
void TickFade();
void RenderFade();
