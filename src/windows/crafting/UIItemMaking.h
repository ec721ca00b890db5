#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemMaking : public CUIUnbuiltWindow
{};
