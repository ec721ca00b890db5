#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPetStateButton : public CUIUnbuiltWindow
{};
