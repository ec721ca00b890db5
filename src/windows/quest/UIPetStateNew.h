#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPetStateNew : public CUIUnbuiltWindow
{};
