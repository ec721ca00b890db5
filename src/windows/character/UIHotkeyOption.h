#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIHotkeyOption : public CUIUnbuiltWindow
{};
