#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemChangeDress : public CUIUnbuiltWindow
{};
