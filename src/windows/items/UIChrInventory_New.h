#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIChrInventory_New : public CUIUnbuiltWindow
{};
