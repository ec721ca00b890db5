/*
 * Shows the first tab of the partner's bag for looking only. The icons belong to
 * CInitiateInventory; each time the window is shown, RefreshSlots takes them over as children and
 * lets the grid place them. Load reuses the layout of the player's own bag, so it disables or
 * hides the controls that would act on items.
 */
#include "windows/character/UIInventoryView_New.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/character/InitiateInventory.h"
#include "windows/items/UIChrInventory_New.h"

namespace
{
constexpr std::array<int32_t, 4> kCaptions{62, 636, 711, 710};
constexpr std::array<int32_t, 5> kButtonCaptions{148, 707, 687, 562, 552};  // from the second button on
}  // namespace

CUIInventoryView_New::CUIInventoryView_New(const CInitiateInventory& items)
    : m_items(items), m_grid(CUIChrInventory_New::kTabShape, item_slot::kFirstTab.first)
{}

bool CUIInventoryView_New::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIInventoryView_New");
    m_grid.Bind(*bind.Control("Area_Base_0"));
    const auto texts = bind.Texts<5>("String_%d");
    // Four captions for five texts: the last text is left as the layout has it.
    for (size_t i = 0; i < kCaptions.size(); ++i)
        texts[i]->SetString(GetUIString(kCaptions[i]));
    bind.Button("Button_0").OnClick([this] { SetVisible(false); });
    const auto buttons = bind.Buttons<kButtonCaptions.size()>("Button_%d", 1);
    for (size_t i = 0; i < buttons.size(); ++i)
    {
        buttons[i]->SetText(GetUIString(kButtonCaptions[i]));
        // These buttons keep their captions but can't be pressed here.
        buttons[i]->SetUsable(false);
    }
    // The player's own bag also has a waste basket and a lock.
    bind.Optional().Buttons<3>("Button_%d", 6).Hide();
    bind.Optional().Image("Image_Inven_1").Hide();  // the mark of an open second tab
    return true;
}

void CUIInventoryView_New::SetVisible(bool visible)
{
    CJ8UIBase::SetVisible(visible);
    if (visible)
        RefreshSlots();
}

void CUIInventoryView_New::RefreshSlots()
{
    // Empty slots have no icon and are passed over.
    for (const int slot : m_grid.ShownSlots())
        if (CUIItemIcon* icon = m_items.GetItem(slot))
        {
            icon->SetParent(this);
            m_grid.Place(icon, slot);
        }
}

bool CUIInventoryView_New::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    // Messages from icons end here as handled, so clicking an item does nothing.
    return dynamic_cast<CUIItemIcon*>(sender) || CJ8UIBase::ReceiveMessage(sender, message);
}
