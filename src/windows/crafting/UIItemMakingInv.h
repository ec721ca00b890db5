#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemMakingInv : public CUIUnbuiltWindow
{};
