#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUISingong : public CUIUnbuiltWindow
{};
