#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemProduction : public CUIUnbuiltWindow
{};
