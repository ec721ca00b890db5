#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIGraphicOption : public CUIUnbuiltWindow
{};
