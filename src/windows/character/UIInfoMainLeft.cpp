#include "windows/character/UIInfoMainLeft.h"

CUIInfoMainLeft::CUIInfoMainLeft() : CUIInfoPanel("CUIInfoMainLeft", InfoButton::AutoHunting, 768) {}
