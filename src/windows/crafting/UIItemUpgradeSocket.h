#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemUpgradeSocket : public CUIUnbuiltWindow
{};
