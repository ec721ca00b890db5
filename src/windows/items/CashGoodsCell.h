#pragma once

#include "ui/UIPtr.h"

class ChildBinder;
class CJ8UIBase;
struct CashGoods;
struct ItemTableRow;

// One of the goods in the cash shop's list. `parts` finds the children of its cell.

inline constexpr int kGoodsIconSize = 64;

void FillGoodsCell(const ChildBinder& parts, const CashGoods& goods, CJ8UIBase& cell);
// What is left of limited goods.
void ShowGoodsStock(const ChildBinder& parts, const CashGoods& goods);
void HighlightGoodsCell(const ChildBinder& parts, bool on);

// The item's large picture at the place of `area`. Null for an item without one.
UIPtr<CJ8UIBase> MakeGoodsIcon(const ItemTableRow& item, const CJ8UIBase& area, CJ8UIBase& parent);
