#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMunpa_Recommend : public CUIUnbuiltWindow
{};
