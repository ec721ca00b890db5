#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIBoom : public CUIUnbuiltWindow
{};
