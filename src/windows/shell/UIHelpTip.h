#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIHelpTip : public CUIUnbuiltWindow
{};
