#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemMix : public CUIUnbuiltWindow
{};
