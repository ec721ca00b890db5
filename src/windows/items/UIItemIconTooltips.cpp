// When and where an item icon shows its tooltips.
#include "windows/items/UIItemIcon.h"

#include "data/rows/ItemRows.h"
#include "input/LocalInput.h"
#include "ui/J8UITooltip.h"
#include "ui/UIEventScope.h"
#include "windows/character/UIChr_View.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIItemWndBase.h"
#include "windows/shell/UIHandler.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

namespace
{
// The one for comparing and pinning; null outside the main game.
CJ8UITooltip* SecondTooltip()
{
    return g_pUIHandler ? g_pUIHandler->Existing<CJ8UITooltip>() : nullptr;
}

void Dismiss(CJ8UITooltip& tooltip)
{
    tooltip.SetVisible(false);
    tooltip.Clear();
}

bool IsShiftPressFree()
{
    return g_pLocalInput && g_pLocalInput->IsShiftDown() && !CUIItemWndBase::IsItemPicked();
}

bool ShowsOnCharacter(int position)
{
    using namespace item_slot;
    return (kGear.Holds(position) && !kJewellery.Holds(position)) || kCostume.Holds(position);
}

// Goods and what others wear have slots with the same numbers.
bool IsWornByMe(const ItemInstance& item)
{
    const ItemInstance* own = item_slot::IsWorn(item.slot) ? g_pMyPlayer->GetInvenItem(item.slot) : nullptr;
    return own && own->itemId == item.itemId && own->options == item.options;
}

bool ShowsOnPet(int position)
{
    return position == item_slot::kPet || item_slot::kPetEquipment.Holds(position);
}
}  // namespace

MouseResult CUIItemIcon::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (TakesMouse() && IsHit(point))
    {
        if ((flags & mouse::kLeftPress) && m_pItemRow && !IsSpecialEquipPos() && IsShiftPressFree())
        {
            const UIEventScope event(*this);
            ReceiveMessage(this, UIMessage::IconLeftPress);
            return kMouseTaken;
        }
        if (g_pUITooltip && !(IsIn(previous) && g_pUITooltip->IsVisible()))
        {
            ShowTooltip();
            UpdateComparison();
        }
    }
    return CJ8UIIcon::MouseProc(flags, point, previous);
}

bool CUIItemIcon::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    if (message == UIMessage::AnimationEnded)
        m_pendingDelete.emplace_back(sender);
    else if (message == UIMessage::IconLeftPress && sender && m_pItemRow && IsShiftPressFree())
        OnShiftPress();
    else
        return CJ8UIIcon::ReceiveMessage(sender, message);
    return true;
}

void CUIItemIcon::OnShiftPress()
{
    if (item.state == ItemState::QuickLocked)
        Refuse(item_message::kQuickLocked);
    else if (g_pUIHandler && g_pUIHandler->IsChatInputActive())
        WriteChatLink();
    else
        PinTooltip();
}

void CUIItemIcon::ShowTooltip()
{
    g_pUITooltip->Clear();
    g_pUITooltip->SetOwner(this);
    m_pTooltip = g_pUITooltip;
    BuildTooltip();
}

void CUIItemIcon::UpdateComparison()
{
    CJ8UITooltip* const second = SecondTooltip();
    const int position = GetEquipPos();
    if (!second || second->IsPinned() || !item_slot::IsWorn(position) || item_slot::kJewels.Holds(position))
        return;

    CUIItemIcon* const worn = g_pMyPlayer ? OwnIconAt(GetWearingSlot(position)) : nullptr;
    if (!worn || IsWornByMe(item))
        return second->SetVisible(false);

    second->Clear();
    worn->ShowCompareTooltip();
    // It lasts as long as the pointer stays on this icon.
    second->SetOwner(this);
}

void CUIItemIcon::ShowCompareTooltip()
{
    m_pTooltip = g_pUIHandler->GetJ8UITooltip();
    m_isComparison = true;
    BuildTooltip();
    m_isComparison = false;
}

bool CUIItemIcon::PinTooltip()
{
    if (!SecondTooltip() || !(ShowsOnCharacter(GetEquipPos()) || ShowsOnPet(GetEquipPos())))
        return false;
    ShowPinnedTooltip();
    return true;
}

// A tooltip that is up already stays where it is.
void CUIItemIcon::ShowPinnedTooltip()
{
    m_pTooltip = SecondTooltip();
    m_pTooltip->Clear();
    m_pTooltip->SetPinned(true);
    ShowTryOn();
    BuildTooltip();
    // It has grown from a fixed corner, perhaps over the screen's edge; placing it brings it back.
    m_pTooltip->SetPos(m_pTooltip->GetPos());
}

void CUIItemIcon::ShowTryOn()
{
    CUIChr_View& preview = *g_pUIHandler->GetUIChr_View();
    m_pPreview = &preview;

    const int position = GetEquipPos();
    if (ShowsOnCharacter(position) && CanClassUseItem(g_pMyPlayer->m_iClass, m_pItemRow->classReq))
    {
        preview.SetPage(CharacterPage::Character);
        preview.ShowMyCharacter();
        preview.TryOnItem(item.itemId, GetOptionCount(item, *m_pItemRow), item.appearanceId);
    }
    else if (ShowsOnPet(position))
    {
        const bool isPet = position == item_slot::kPet;
        preview.SetPage(CharacterPage::Pet);
        preview.SetPet(isPet ? item.itemId : g_pMyPlayer->GetPetItem().itemId);
        if (!preview.GetPet())
            return preview.SetVisible(false);
        if (!isPet)
            preview.TryOnPetItem(item.itemId, item.grade, item.appearanceId);
    }
    else
        return preview.SetVisible(false);

    preview.SetPos(m_pTooltip->GetPos());
    preview.SetVisible(true);
}

bool CUIItemIcon::IsShownIn(const CJ8UITooltip* tooltip) const
{
    return tooltip && tooltip->IsVisible() && tooltip->GetOwner() == this;
}

bool CUIItemIcon::TooltipNeedsRefresh(bool changed, bool runsOut)
{
    if (!changed || !IsVisible() || !IsShownIn(g_pUITooltip))
        return false;

    if (runsOut)
    {
        Dismiss(*g_pUITooltip);
        return false;
    }
    g_pUITooltip->Clear();
    m_pTooltip = g_pUITooltip;
    return true;
}

void CUIItemIcon::CloseTooltips(bool evenPinned)
{
    if (IsShownIn(g_pUITooltip))
        Dismiss(*g_pUITooltip);

    CJ8UITooltip* const second = SecondTooltip();
    if (IsShownIn(second) && (evenPinned || !second->IsPinned()))
    {
        Dismiss(*second);
        if (m_pPreview)
            m_pPreview->SetVisible(false);
    }
}
