#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMunpaBoard : public CUIUnbuiltWindow
{};
