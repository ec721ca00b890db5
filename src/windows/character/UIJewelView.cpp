/*
 * Shows the partner's five jewels for looking only. The icons come from the shared
 * CInitiateInventory and are attached to this window whenever it is shown. ReceiveMessage swallows
 * what they send, so clicking a jewel has no effect.
 */
#include "windows/character/UIJewelView.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/character/InitiateInventory.h"
#include "windows/items/UIItemIcon.h"
#include "world/items/ItemSlots.h"

namespace
{
constexpr int32_t kTextTitle = 717;
}  // namespace

bool CUIJewelView::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind = ChildBinder(*this, "CUIJewelView").Optional();
    m_areas = bind.Controls<5>("area_%d");
    bind.Text("title").Caption(GetUIString(kTextTitle));
    bind.Button("close").OnClick([this] { SetVisible(false); });
    return true;
}

void CUIJewelView::SetVisible(bool visible)
{
    CJ8UIBase::SetVisible(visible);
    if (visible)
        RefreshSlots();
}

void CUIJewelView::RefreshSlots()
{
    // Area 0 takes the first jewel slot, area 1 the next, and so on. A slot without a jewel leaves
    // its area empty.
    for (size_t i = 0; i < m_areas.size(); ++i)
        if (CUIItemIcon* icon = m_items.GetItem(item_slot::kJewels.first + static_cast<int>(i)))
        {
            icon->SetParent(this);
            // The icon may still carry a selection, so it is cleared before being shown.
            icon->SetSelected(false);
            icon->SetPos(m_areas[i]->GetPos());
            icon->SetVisible(true);
        }
}

bool CUIJewelView::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    return dynamic_cast<CUIItemIcon*>(sender) || CJ8UIBase::ReceiveMessage(sender, message);
}
