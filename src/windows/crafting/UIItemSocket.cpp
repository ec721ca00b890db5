/*
 * Puts a rune beside a piece of gear and asks the server to add the rune's option. SetBaseItem
 * lays the gear down for display, FindCell and Put take the rune, and Ask sends the two slots once
 * both items are there. Closing the window gives both back, so that the next opening starts
 * without them.
 */
#include "windows/crafting/UIItemSocket.h"

#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/CraftingCommands.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/CommonTexts.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"

namespace
{
constexpr int32_t kTextTitle = 516;
}  // namespace

CUIItemSocket::CUIItemSocket() : ItemPlacingWnd(1) {}

bool CUIItemSocket::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIItemSocket");
    m_gearArea = bind.Control("area_original");
    m_runeArea = bind.Control("area_addoption");
    bind.Text("text_title").Caption(GetUIString(kTextTitle));
    bind.Button("button_ok").Caption(GetUIString(kTextOk)).OnClick([this] { Ask(); });
    bind.Button("button_cancel").Caption(GetUIString(kTextCancel)).OnClick([this] { SetVisible(false); });
    bind.Button("button_close").OnClick([this] { SetVisible(false); });
    return true;
}

void CUIItemSocket::SetBaseItem(CUIItemIcon* icon)
{
    // This comes before GiveBack, so a refusal leaves the gear shown so far where it is.
    if (IsOneOf(GetItemJudgeState(icon->item), JudgeState::Unappraised, JudgeState::Appraised))
    {
        Refuse(kMessageNotForAppraised);
        return;
    }
    m_gear.GiveBack();
    m_gear.Put(*m_gearArea, icon->item, PlacedItem::Hold::Listed, CellLook::Large);
}

void CUIItemSocket::SetVisible(bool visible)
{
    if (!visible && IsVisible())
    {
        RemoveAddOption();
        m_gear.GiveBack();
    }
    if (visible != IsVisible())
        ItemPlacingWnd::SetVisible(visible);
}

// ---- The rune

int CUIItemSocket::FindCell(const CUIItemIcon& icon, const CJ8UIBase* area)
{
    // A rune may be dropped on its area or on the rune already lying there. Without an area this
    // test is passed over and the kind alone decides.
    if (area && area != m_runeArea && area != Cell(kRune).Icon())
        return kKeepPicked;
    if (icon.GetItemKind() == item_kind::kAddOption)
        return RequireUnlocked(icon.item) ? kRune : kNoCell;
    Refuse(kMessageDoNotGoTogether);
    return kNoCell;
}

bool CUIItemSocket::Put(const CUIItemIcon& icon, int cell)
{
    m_request.End();
    // The old rune has to leave the cell first; in this way a second rune takes the place of the
    // first.
    Cell(cell).GiveBack();
    const bool isPut = Cell(cell).Put(*m_runeArea, icon.item, PlacedItem::Hold::Whole);
    if (isPut)
        PlayOwnItemSound(icon.item.itemId);
    return isPut;
}

void CUIItemSocket::RemoveAddOption()
{
    CancelPickedItem();
    Cell(kRune).GiveBack();
}

bool CUIItemSocket::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    if (!IsOneOf(message, UIMessage::IconLeftPress, UIMessage::IconRightPress) || IsItemPicked())
        return ItemPlacingWnd::ReceiveMessage(sender, message);
    // A press on the rune takes it out again. One on the gear is swallowed, since the gear is
    // merely shown.
    if (sender != m_gear.Icon())
        RemoveAddOption();
    return true;
}

void CUIItemSocket::Ask()
{
    if (const ItemInstance* gear = m_gear.Item(); gear && ItemIn(kRune))
        m_request.Send(
            Request(Command::ItemCraft, ItemCraftSub::AddOption).U16(gear->slot).U16(SlotIn(kRune)));
}
