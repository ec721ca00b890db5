#pragma once

#include "windows/shell/UIUnbuiltWindow.h"

class CUICouponInfo : public CUIUnbuiltWindow
{
public:
    void ShowCoupon(int32_t /*itemId*/) { UNBUILT(); }
};
