#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIBoardGame : public CUIUnbuiltWindow
{};
