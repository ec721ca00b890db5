#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemChange2 : public CUIUnbuiltWindow
{};
