#pragma once

// Starts, ticks and draws the effects of the effect table.
class CJ8FXManager
{
public:
    void Tick();
};
