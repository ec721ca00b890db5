#pragma once

#include "windows/character/UIInfoPanel.h"

// Auto-hunting, guild, master, bag and character.
class CUIInfoMainLeft : public CUIInfoPanel
{
public:
    CUIInfoMainLeft();
};
