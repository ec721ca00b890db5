#pragma once

#include "windows/community/UIPartyMenu.h"

// What the player can do by itself: leave its party, keep a stall, choose how it fights.
class CUIPartyMenuSelf : public CUIPartyMenu
{
public:
    CUIPartyMenuSelf();
};
