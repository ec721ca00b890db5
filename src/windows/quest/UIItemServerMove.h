#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemServerMove : public CUIUnbuiltWindow
{};
