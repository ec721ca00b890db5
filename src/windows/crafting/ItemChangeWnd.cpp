/*
 * Takes one item into a single cell and sends its slot to the server under the command that the
 * derived window names. FindCell asks CanAccept whether the item may go in, and Put then places it
 * with the hold given to BindControls. SendChange reads the cell without a check, so it may be
 * called only while that is filled, as it is when the OK button calls OnOK.
 */
#include "windows/crafting/ItemChangeWnd.h"

#include "data/Texts.h"
#include "data/rows/ItemRows.h"
#include "net/EntryWait.h"
#include "net/PacketFields.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/CommonTexts.h"
#include "world/items/ItemKinds.h"

namespace
{
constexpr int32_t kMessageCannotChange = 30077;
constexpr uint8_t kChange = 1;
}  // namespace

void ItemChangeWnd::BindControls(const ChildBinder& bind, PlacedItem::Hold hold)
{
    m_hold = hold;
    m_area = bind.Control("Area_item");
    m_texts = bind.Texts<kTextCount>("String_%d");
    for (CJ8UIString* text : m_texts)
        text->SetString("");
    bind.Button("Btn_0").Caption(GetUIString(kTextOk)).OnClick([this] {
        if (Target())
            OnOK();
    });
    bind.Button("Btn_1").Caption(GetUIString(kTextCancel)).OnClick([this] { SetVisible(false); });
    bind.Button("Btn_2").OnClick([this] { SetVisible(false); });
}

bool ItemChangeWnd::IsExempt(const ItemTableRow& row)
{
    return row.exemption != 0 || KindOf(row.kind).Is(item_trait::kClothing);
}

int ItemChangeWnd::FindCell(const CUIItemIcon& icon, const CJ8UIBase* area)
{
    // A filled cell or a point off the area brings no message; only an item that is turned down
    // does.
    if (Target() || area != m_area)
        return kKeepPicked;
    if (icon.GetRow() && CanAccept(icon.item, *icon.GetRow()))
        return 0;
    Refuse(kMessageCannotChange);
    return kNoCell;
}

bool ItemChangeWnd::Put(const CUIItemIcon& icon, int cell)
{
    // Another item makes a new request, so the wait for an earlier one ends.
    m_request.End();
    return Cell(cell).Put(*m_area, icon.item, m_hold);
}

void ItemChangeWnd::SendChange(Command command)
{
    m_request.SendCommand(Request(command, kChange).U16(Target()->slot));
}
