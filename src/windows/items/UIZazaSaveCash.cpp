/*
 * Shows a web page inside a window for as long as the window is visible. Showing the window
 * creates the page and navigates it, and hiding destroys it, so each opening starts with a fresh
 * page. The tick serves the page before the base class.
 */
#include "windows/items/UIZazaSaveCash.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/items/CashPurchase.h"
#include "windows/shell/WebAddress.h"

namespace
{
constexpr int32_t kTextLoading = 178;
constexpr int kPageTop = 51;
constexpr Size kPageSize{700, 420};
}  // namespace

CUIZazaSaveCash::CUIZazaSaveCash() : CJ8UIBase(Escape::Closes)
{
    TakePurchases(m_page);
}

std::string CUIZazaSaveCash::ChargeAddress()
{
    return MakeWebAddress(web_setting::kPayment, "/home/gamepay");
}

bool CUIZazaSaveCash::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIZazaSaveCash");
    bind.Text("Loading").Caption(GetUIString(kTextLoading));
    for (const std::string_view id : {"Button_Close", "Button_Cancel"})
        bind.Button(id).OnClick([this] { SetVisible(false); });
    return true;
}

void CUIZazaSaveCash::SetVisible(bool visible)
{
    if (visible)
        OpenChargePage();
    else
        m_page.Destroy();
    CJ8UIBase::SetVisible(visible);
}

void CUIZazaSaveCash::OpenChargePage()
{
    // The page is placed from the window's position at this moment: with the window at (100, 80)
    // it starts at (100, 131).
    m_page.Create(Rect::At(GetPos() + Point{0, kPageTop}, kPageSize));
    m_page.Navigate(ChargeAddress() + "*");
}

void CUIZazaSaveCash::Tick()
{
    m_page.Tick();
    m_page.ShowIn(*this);
    CJ8UIBase::Tick();
}
