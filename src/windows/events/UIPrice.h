#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPrice : public CUIUnbuiltWindow
{};
