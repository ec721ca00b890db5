/*
 * Keeps the item, price and period that the player has chosen for a sale, and shows them on the
 * panel. Put places the item, SetPrice and ChoosePeriod add the rest, and ShowPrice derives the
 * fee from the price. OnRegistered empties the panel but leaves the price in memory, so that
 * putting the same item and count again brings it back. Clear forgets the price too.
 */
#include "windows/items/auction/AuctionSale.h"

#include "base/Changed.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "ui/Tabs.h"
#include "windows/items/OwnIcons.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/auction/AuctionEntry.h"
#include "windows/shell/Money.h"

namespace
{
constexpr int32_t kTextFirstLabel = 854;
constexpr int32_t kTextPriceLabel = 1137;
constexpr int kTallIcon = 64;  // pixels
}  // namespace

void AuctionSale::Bind(const ChildBinder& panel)
{
    m_place = panel.Control("area_item");
    m_panel = m_place->GetParent();
    m_tallFrame = panel.Image("image_big");
    m_frame = panel.Image("image_small");
    m_priceText = panel.Text("sz_sale");
    m_feeText = panel.Text("sz_commision");
    m_periods = panel.Buttons<3>("btn_%d").Hide().OnClick([this](int code) { ChoosePeriod(code); });

    const auto labels = panel.Texts<6>("sz_fix_%d");
    for (int i = 0; i < std::ssize(labels); ++i)
        labels[static_cast<size_t>(i)]->SetString(GetUIString(kTextFirstLabel + i));
    for (const size_t unused : {0, 3, 4})
        labels[unused]->SetVisible(false);
    panel.Text("sz_fix_sale").Caption(GetUIString(kTextPriceLabel));

    // The keypad has taken the place of this field.
    panel.Edit("edit").Hide();
    panel.Text("sz_edit").Caption("");
    panel.Image("image_Edit").Hide();
}

void AuctionSale::SetVisible(bool visible)
{
    m_panel->SetVisible(visible);
}

bool AuctionSale::Is(const CJ8UIBase* control) const
{
    // The icon is null while the panel is empty, so without the first test a null control would
    // match it.
    return control && (control == m_place || control == m_placedItem.Icon());
}

void AuctionSale::Put(const ItemInstance& item)
{
    // The previous item goes back first, even if the new one is then refused.
    m_placedItem.GiveBack();
    if (!m_placedItem.Put(*m_place, item, PlacedItem::Hold::Whole, CellLook::Large))
        return;

    UpdateAppraisalMark(*m_placedItem.Icon());
    const bool tall = m_placedItem.Icon()->GetHeight() > kTallIcon;
    m_tallFrame->SetVisible(tall);
    m_frame->SetVisible(!tall);
    // The count matters as well: a price set for 3 pieces is dropped when 5 of the same item are
    // put.
    if (Changed(m_priced, std::pair(item.itemId, item.count)))
        m_salePrice = kNone;
    ShowPrice();
}

void AuctionSale::SetPrice(int64_t price)
{
    m_salePrice = price;
    ShowPrice();
}

void AuctionSale::ChoosePeriod(int code)
{
    m_period = static_cast<uint8_t>(code);
    SelectTab(m_periods, code);
}

void AuctionSale::ShowPrice()
{
    // Without a price the fee is -1, which leaves its text empty.
    const int64_t fee = AuctionFee(m_salePrice);
    m_priceText->SetString(m_salePrice == kNone ? "" : FormatMoney(m_salePrice));
    m_feeText->SetString(fee > 0 ? FormatMoney(fee) : "");
    for (CJ8UIString* text : {m_priceText, m_feeText})
        SetMoneyColor(text, m_salePrice);
}

void AuctionSale::Clear()
{
    // This does not touch the remembered price, so the two lines below have to.
    OnRegistered();
    m_priced = {};
    m_salePrice = kNone;
}

void AuctionSale::OnRegistered()
{
    m_placedItem.GiveBack();
    m_priceText->SetString("");
    m_feeText->SetString("");
    m_tallFrame->SetVisible(true);
    m_frame->SetVisible(false);
    ChoosePeriod(0);
}
