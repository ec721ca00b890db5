#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUIPersonShop : public CUIUnbuiltWindow
{};
