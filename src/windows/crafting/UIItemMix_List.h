#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIItemMix_List : public CUIUnbuiltWindow
{};
