#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMasterInfo : public CUIUnbuiltWindow
{};
