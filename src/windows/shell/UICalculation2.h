#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUICalculation2 : public CUIUnbuiltWindow
{};
