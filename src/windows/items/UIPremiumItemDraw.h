#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPremiumItemDraw : public CUIUnbuiltWindow
{};
