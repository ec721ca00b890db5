#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIWasteBasket : public CUIUnbuiltWindow
{};
