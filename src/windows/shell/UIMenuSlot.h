#pragma once

#include "engine/core/DelayTimer.h"
#include "ui/J8UIBase.h"

// The picture on a state button: one for on and one for off, under a cool-down overlay.
class CUIMenuSlot : public CJ8UIBase
{
public:
    void SetOn(bool on);
    // Moves the pictures; the slot itself stays.
    void SetImagePos(Point position);

    bool Load(LoadContext& file) override;
    void Tick() override;
    void Render() override;

private:
    CDelayTimer m_delayTimer;
    UIRef<> m_pImageOn;  // both null until it is loaded
    UIRef<> m_pImageOff;
};
