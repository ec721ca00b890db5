#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIShopLIstCash : public CUIUnbuiltWindow
{};
