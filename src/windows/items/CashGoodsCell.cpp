/*
 * Fills one cell of the cash shop from a goods entry. The cell holds two sets of parts, one for
 * goods with a limited stock and one for ordinary goods, and FillGoodsCell shows one set and hides
 * the other. ShowGoodsStock writes only what depends on the stock, and HighlightGoodsCell only
 * recolours. MakeGoodsIcon builds the picture, which the cell then adopts.
 */
#include "windows/items/CashGoodsCell.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/items/CashGoods.h"
#include "windows/shell/Money.h"

#include <span>

namespace
{
constexpr int32_t kTextCurrency = 149;
constexpr Color kHighlightColor = 0xFFFFFF00;
constexpr uint8_t kNewGoods = 1;

constexpr std::string_view kLimitedParts[] = {"szown_0",     "szown_1",        "sz_sell_0",
                                              "sz_sell_1",   "szdiscount",     "szname",
                                              "itemname_bg", "image_sellbg_0", "image_sellbg_1"};
constexpr std::string_view kOrdinaryParts[] = {"szown_2", "sz_sell_2", "szname_1", "itemname_bg_1",
                                               "image_sellbg_2"};
constexpr std::string_view kStockParts[] = {"szown_1", "sz_sell_1", "szdiscount"};
constexpr std::string_view kHighlightedParts[] = {"szname", "sz_sell_0", "sz_sell_1", "szname_1",
                                                  "sz_sell_2"};

void ShowAll(const ChildBinder& parts, std::span<const std::string_view> ids, bool show)
{
    for (const std::string_view id : ids)
        parts.Control(id)->SetVisible(show);
}
}  // namespace

void FillGoodsCell(const ChildBinder& parts, const CashGoods& goods, CJ8UIBase& cell)
{
    ShowAll(parts, kLimitedParts, goods.IsLimited());
    ShowAll(parts, kOrdinaryParts, !goods.IsLimited());
    for (const std::string_view id : {"szown_0", "szown_2"})
        parts.Text(id).Caption(GetUIString(kTextCurrency));
    parts.Text("szown_1").Caption(GetUIString(kTextPieces));
    for (const std::string_view id : {"sz_sell_0", "sz_sell_2"})
        parts.Text(id)->SetNumber(goods.item->barterCount);
    for (const std::string_view id : {"szname", "szname_1"})
        parts.Text(id).Caption(goods.item->name);
    // Must follow the two ShowAll calls, which would otherwise show the stock parts again for
    // goods that have run out.
    if (goods.IsLimited())
        ShowGoodsStock(parts, goods);

    if (UIPtr<CJ8UIBase> icon = MakeGoodsIcon(*goods.item, *parts.Control("item_area"), cell))
        cell.Adopt(std::move(icon));
    const auto newMark = parts.Control("image_new");
    newMark->SetParent(&cell);  // in front of the icon
    newMark->SetVisible(goods.row->tab0Key == kNewGoods);
}

void ShowGoodsStock(const ChildBinder& parts, const CashGoods& goods)
{
    parts.Text("sz_sell_1")->SetNumber(goods.stock);
    // At 0 the count and its unit vanish along with szdiscount, while the name and price stay.
    ShowAll(parts, kStockParts, goods.stock > 0);
}

void HighlightGoodsCell(const ChildBinder& parts, bool on)
{
    // Parts of both sets are coloured, so the caller need not know which set is shown. Off sets
    // white, whatever colour they had before.
    for (const std::string_view id : kHighlightedParts)
        parts.Text(id)->SetColor(on ? kHighlightColor : kWhite);
}

UIPtr<CJ8UIBase> MakeGoodsIcon(const ItemTableRow& item, const CJ8UIBase& area, CJ8UIBase& parent)
{
    // Either an empty text or the word null stands for no picture; FillGoodsCell then adds no
    // icon.
    if (item.iconFile.empty() || item.iconFile == "null")
        return nullptr;

    UIPtr<CJ8UIBase> icon = MakeUI<CJ8UIBase>();
    icon->Init(&parent);
    icon->LoadFromFile(item.iconFile);
    // Hidden before the search below, which takes the first visible image and so passes over this
    // one.
    if (CJ8UIBase* small = icon->GetChildByID("image_icon"))
        small->SetVisible(false);
    // One short side is enough for the image to be set to the full square.
    if (icon->GetWidth() < kGoodsIconSize || icon->GetHeight() < kGoodsIconSize)
    {
        const auto& children = icon->GetChildren();
        const auto image = std::ranges::find_if(children, [](const CJ8UIBase* part) {
            return part->GetType() == UIType::Image && part->IsVisible();
        });
        if (image != children.end())
            (*image)->SetRegion({0, 0, kGoodsIconSize, kGoodsIconSize});
    }
    icon->SetPos(area.GetPos());
    icon->SetVisible(true);
    return icon;
}
