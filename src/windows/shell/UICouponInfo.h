#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIString;

// The bonuses of a coupon, spread evenly down the window.
class CUICouponInfo : public CJ8UIBase
{
public:
    CUICouponInfo() : CJ8UIBase(Escape::Closes) {}

    // The caller shows the window.
    void ShowCoupon(int32_t itemId);
    void Clear();

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    static constexpr size_t kRowCount = 5;
    using Column = std::array<CJ8UIString*, kRowCount>;

    Column m_names{};
    Column m_suffixes{};
    Column m_values{};
};
