#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIGameOption : public CUIUnbuiltWindow
{};
