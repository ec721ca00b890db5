#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPKSystem : public CUIUnbuiltWindow
{};
