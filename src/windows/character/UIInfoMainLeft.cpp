/*
 * Sets up the info panel whose buttons start at AutoHunting, with labels from UI string 768 on.
 */
#include "windows/character/UIInfoMainLeft.h"

namespace
{
constexpr int32_t kTextFirstLabel = 768;
}

CUIInfoMainLeft::CUIInfoMainLeft() : CUIInfoPanel("CUIInfoMainLeft", InfoButton::AutoHunting, kTextFirstLabel)
{}
