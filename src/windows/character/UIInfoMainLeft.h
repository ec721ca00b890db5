#pragma once

#include "windows/character/UIInfoPanel.h"

// Auto-hunting, guild, master, bag and character.
class CUIInfoMainLeft : public CUIInfoPanel
{
public:
    CUIInfoMainLeft();

    void SetInfo(InfoButton button, bool on) override;
    bool IsOn(InfoButton button) const override;
    void ResetGuildButton() { SetInfo(InfoButton::Guild, false); }

private:
    void ShowWindow(InfoButton button, bool on) override;
};
