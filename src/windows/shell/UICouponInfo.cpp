/*
 * Lists the bonuses of one coupon in five fixed rows of name, value and suffix. Load fills in the
 * names and suffixes once, and ShowCoupon then moves, shows or hides whole rows to suit the item.
 * Hiding the window resets the values.
 */
#include "windows/shell/UICouponInfo.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/shell/BottomRow.h"

#include <fmt/format.h>

namespace
{
constexpr int kRowsTop = 50;
constexpr int kRowsHeight = 250;

constexpr int32_t kTableTextFirstName = 413;
constexpr int32_t kTableTextLastSuffix = 418;
constexpr int32_t kTableTextTitle = 419;
constexpr int32_t kTableTextSuffix = 496;
}  // namespace

bool CUICouponInfo::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUICouponInfo");
    bind.Text("String_Title").Caption(GetTableString(kTableTextTitle));
    m_names = bind.Texts<kRowCount>("String_CouponAdd_%d");
    // All three columns share one name pattern, and the offset alone tells them apart.
    m_suffixes = bind.Texts<kRowCount>("String_CouponAdd_%d", kRowCount);
    m_values = bind.Texts<kRowCount>("String_CouponAdd_%d", 2 * kRowCount);
    bind.Button("Button_Close").OnClick([this] { SetVisible(false); });
    SetDragRect(GetDragRect().Intersection(bind.Control("Area_MoveArea")->GetRegion()));

    for (size_t row = 0; row < kRowCount; ++row)
    {
        m_names[row]->SetString(GetTableString(kTableTextFirstName + static_cast<int32_t>(row)));
        // The last row has a suffix of its own; the four before it share one.
        m_suffixes[row]->SetString(
            GetTableString(row + 1 < kRowCount ? kTableTextSuffix : kTableTextLastSuffix));
        m_values[row]->SetString("");
    }
    return true;
}

void CUICouponInfo::ShowCoupon(int32_t itemId)
{
    // An unknown item leaves the rows as they were.
    const ItemTableRow* coupon = ItemTable::Find(itemId);
    if (!coupon)
        return;

    const auto shown = std::ranges::count_if(coupon->couponBonus, [](uint8_t bonus) { return bonus > 0; });
    // The extra one leaves a gap below the last row and avoids a division by zero when there is no
    // bonus. Three bonuses give 250 / 4 = 62, so the rows stand 62, 124 and 186 below the top.
    const int step = kRowsHeight / (1 + static_cast<int>(shown));
    int y = GetPos().y + kRowsTop;
    for (size_t row = 0; row < kRowCount; ++row)
    {
        const int bonus = coupon->couponBonus[row];
        // Only a row with a bonus moves y on, so hidden rows leave no gap.
        if (bonus > 0)
            y += step;
        for (CJ8UIString* text : {m_names[row], m_suffixes[row], m_values[row]})
        {
            text->SetPos(text->GetPos().x, y);
            text->SetVisible(bonus > 0);
        }
        m_values[row]->SetString(fmt::format("{}%", bonus));
    }
}

void CUICouponInfo::Clear()
{
    for (CJ8UIString* value : m_values)
        value->SetString("0%");
}

void CUICouponInfo::SetVisible(bool visible)
{
    CJ8UIBase::SetVisible(visible);
    if (!visible)
        Clear();
}

MouseResult CUICouponInfo::MouseProc(MouseFlags flags, Point point, Point previous)
{
    const MouseResult result = CJ8UIBase::MouseProc(flags, point, previous);
    // Comes after the base class has handled the mouse, so that it corrects the position a drag
    // has just led to.
    KeepOffBottomRow(*this, g_UIScreen.ScaleY());
    return result;
}
