#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemUpgradeInv : public CUIUnbuiltWindow
{};
