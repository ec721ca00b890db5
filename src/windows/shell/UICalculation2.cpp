#include "windows/shell/UICalculation2.h"

#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "input/LocalInput.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/Money.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int kMaxCount = 100;
constexpr std::array<int32_t, 4> kLabelTexts = {79, 80, 343, 344};
}  // namespace

bool CUICalculation2::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUICalculation2");
    BindButtons(bind);
    bind.Button("Button_Add").OnEachClick([this] { SetCount(m_count + 1); });
    bind.Button("Button_Sub").OnEachClick([this] { SetCount(m_count - 1); });
    m_countText = bind.Text("Text_Count");
    m_priceText = bind.Text("Text_Price");
    m_totalText = bind.Text("Text_TotalPrice");
    m_accountText = bind.Text("Text_Account").Caption("0");

    const auto labels = bind.Optional().Texts<kLabelTexts.size()>("string_%d");
    for (size_t i = 0; i < labels.size(); ++i)
        labels[i]->SetString(GetUIString(kLabelTexts[i]));
    return true;
}

void CUICalculation2::Reset()
{
    SetCount(1);
    m_price = 0;
    m_priceText->SetString("");
    m_totalText->SetString("");
    SetMoneyColor(m_priceText, 0);
}

void CUICalculation2::SetCount(int count)
{
    m_count = std::clamp(count, 1, kMaxCount);
    m_countText->SetNumber(m_count);
}

void CUICalculation2::ShowPrice()
{
    m_priceText->SetString(FormatMoney(m_price));
    SetMoneyColor(m_priceText, m_price);
}

void CUICalculation2::TypeDigit(int digit)
{
    if (Append(m_price, digit))
        ShowPrice();
}

void CUICalculation2::Backspace()
{
    m_price /= 10;
    ShowPrice();
}

void CUICalculation2::AfterKeys()
{
    if (g_pLocalInput->IsKeyDown(Key::Minus))
        SetCount(m_count - 1);
    else if (g_pLocalInput->IsKeyDown(Key::Equals))
        SetCount(m_count + 1);

    m_totalText->SetString(FormatMoney(m_count * m_price));
    if (g_pMyPlayer && g_pMyPlayer->m_llMoney != m_moneyShown)
    {
        m_moneyShown = g_pMyPlayer->m_llMoney;
        m_accountText->SetString(FormatMoney(m_moneyShown));
    }
}

void CUICalculation2::Confirm()
{
    if (m_price == 0)
        Refuse(kMessageNoAmount);
    else
        SetVisible(false);
}

void CUICalculation2::Cancel()
{
    Reset();
    SetVisible(false);
}
