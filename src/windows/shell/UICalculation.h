#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUICalculation : public CUIUnbuiltWindow
{};
