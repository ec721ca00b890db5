#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

enum class StateButton
{
    Run = 0,
    LightStep = 1,
    AttackRepeat = 2,
    Meditation = 3,
};

class CUIMyStateButton : public CUIUnbuiltWindow
{
public:
    void OnButton0(bool /*forced*/) { UNBUILT(); }
    void SetButtonState(StateButton, bool /*on*/) { UNBUILT(); }
    void SetUp() { UNBUILT(); }
    void OnButton2() { UNBUILT(); }
    void RequestStateToggle() { UNBUILT(); }
    void ToggleMoveMode(bool /*forced*/) { UNBUILT(); }
};
