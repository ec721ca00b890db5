/*
 * Declares the button bar of character select, whose enum doubles as index into its button array.
 */
#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIButton;

// The bar at the foot of character select.
class CUICharSelectButtons : public CJ8UIBase
{
public:
    // Values run from 0 without gaps, and Count stays last because it sizes the array.
    enum Button
    {
        Enter,
        Delete,
        BackToLogin,
        Create,
        Count,
    };

    bool Load(LoadContext& file) override;

    void SetAllStates(UIState state);
    void SetButtonState(Button button, UIState state);

private:
    void OnClick(Button button);

    std::array<CJ8UIButton*, Count> m_pButtons{};
};
