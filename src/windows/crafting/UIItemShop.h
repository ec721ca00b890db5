#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemShop : public CUIUnbuiltWindow
{};
