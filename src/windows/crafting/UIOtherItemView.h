#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIOtherItemView : public CUIUnbuiltWindow
{};
