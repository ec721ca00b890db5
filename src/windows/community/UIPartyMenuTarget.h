#pragma once

#include "windows/community/UIPartyMenu.h"

// What can be done with the selected player.
class CUIPartyMenuTarget : public CUIPartyMenu
{
public:
    CUIPartyMenuTarget();

    void SetVisible(bool visible) override;
};
