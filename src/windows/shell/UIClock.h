#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIClock : public CUIUnbuiltWindow
{};
