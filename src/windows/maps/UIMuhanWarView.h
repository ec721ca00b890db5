#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIMuhanWarView : public CUIUnbuiltWindow
{};
