#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemExchange : public CUIUnbuiltWindow
{};
