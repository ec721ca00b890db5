#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMunpaSimple_ex : public CUIUnbuiltWindow
{};
