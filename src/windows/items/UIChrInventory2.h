#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIChrInventory2 : public CUIUnbuiltWindow
{};
