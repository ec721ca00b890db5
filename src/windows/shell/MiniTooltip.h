#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CMiniTooltip : public CUIUnbuiltWindow
{};
