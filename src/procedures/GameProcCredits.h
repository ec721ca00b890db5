#pragma once

#include "procedures/GameProc.h"

// Shows the credits, and ends the program on a click, on a key or after ten seconds.
class CGameProcCredits : public CGameProc
{
public:
    void Init() override;
    void Release() override;
    void Tick() override;
    void Render() override;

private:
    UIPtr<CJ8UIBase> m_window;

    static inline float s_fCreditsTime = 0.0f;  // seconds, over all visits
};
