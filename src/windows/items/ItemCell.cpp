/*
 * Makes an item's icon under the same parent as the cell, puts it at the cell's position and, for
 * the large look, centres it there afterwards.
 */
#include "windows/items/ItemCell.h"

#include "windows/items/UIItemIcon.h"

UIPtr<CUIItemIcon> ShowItemIn(const CJ8UIBase& cell, const ItemInstance& item, CellLook look)
{
    UIPtr<CUIItemIcon> icon = CUIItemIcon::Create(item, cell.GetParent());
    icon->SetSelected(look == CellLook::Large);
    icon->SetPos(cell.GetPos());
    if (look == CellLook::Large)
        icon->SetCenter(cell.GetRegion().Center().x, cell.GetRegion().Center().y);
    icon->SetVisible(true);
    return icon;
}
