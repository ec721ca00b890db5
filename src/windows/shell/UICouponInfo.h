#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUICouponInfo : public CUIUnbuiltWindow
{};
