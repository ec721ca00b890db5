#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMunpaInfo : public CUIUnbuiltWindow
{};
