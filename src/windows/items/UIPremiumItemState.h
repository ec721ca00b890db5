#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPremiumItemState : public CUIUnbuiltWindow
{};
