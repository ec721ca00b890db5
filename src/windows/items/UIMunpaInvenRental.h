#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMunpaInvenRental : public CUIUnbuiltWindow
{};
