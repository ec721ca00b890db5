#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

enum class ExitKind : uint8_t
{
    LeaveGame = 0,
    ToLogin = 1,
    ToCharacterSelect = 2,
};

class CUISystemMenu : public CUIUnbuiltWindow
{
public:
    float m_fExitStart = 0;  // of the countdown; 0 while none runs
    ExitKind m_exitKind = ExitKind::LeaveGame;
};
