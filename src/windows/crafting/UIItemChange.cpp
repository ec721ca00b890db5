/*
 * Fills the window's lines with consecutive texts from 411 on, takes items that are not locked or
 * are exempt, and sends the change on OK.
 */
#include "windows/crafting/UIItemChange.h"

#include "data/Texts.h"
#include "net/Command.h"
#include "ui/ChildBinder.h"

namespace
{
constexpr int32_t kTextFirstLine = 411;
}

bool CUIItemChange::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    BindControls(ChildBinder(*this, "CUIItemChange"), PlacedItem::Hold::Listed);
    for (int32_t textId = kTextFirstLine; CJ8UIString * text : m_texts)
        text->SetString(GetUIString(textId++));
    return true;
}

bool CUIItemChange::CanAccept(const ItemInstance& item, const ItemTableRow& row)
{
    return item.state != ItemState::Locked || IsExempt(row);
}

void CUIItemChange::OnOK()
{
    SendChange(Command::ItemChange);
}
