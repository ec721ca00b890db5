/*
 * Shows an initiation partner's gear, values and figure, to be looked at but not changed. Load
 * binds the layout and fills in what stays the same: the frames, the values and the view for the
 * figure. Whenever the window is shown, SetVisible places the icons from m_items and builds the
 * figure again, so Load has to come first. The jewels have a window of their own, which is hidden
 * together with this one.
 */
#include "windows/character/UICharacterView_New.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "ui/SubWindow.h"
#include "windows/character/InitiateInventory.h"
#include "windows/character/UICharacterInfo.h"
#include "windows/character/UIChr_View.h"
#include "windows/character/UIJewelView.h"
#include "windows/items/UIItemIcon.h"
#include "world/items/ItemSlots.h"

namespace
{
constexpr int kClose = 0;
constexpr int kJewels = 6;
constexpr int kPetSlot = 309;

// By button. The fourth is in the string table.
constexpr std::array<int32_t, 7> kTips{18, 417, 221, 340, 704, 703, 717};
constexpr size_t kLooks = 3;
}  // namespace

CUICharacterView_New::CUICharacterView_New(const InitiationPartner& partner, const CInitiateInventory& items)
    : m_partner(partner), m_items(items)
{}

CUICharacterView_New::~CUICharacterView_New() = default;

bool CUICharacterView_New::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind = ChildBinder(*this, "CUICharacterView_New").Optional();
    const auto buttons = bind.Buttons<kTips.size()>("Button_%d");
    for (size_t i = 0; i < kTips.size(); ++i)
    {
        // The other buttons keep their tooltips but cannot be used, as they would act on the
        // player's own things.
        buttons[i]->SetUsable(i == kClose || i == kJewels);
        buttons[i]->SetTooltipText(i == kLooks ? GetTableString(kTips[i]) : GetUIString(kTips[i]));
    }
    Listen(*buttons[kClose], UIMessage::Click, [this] { SetVisible(false); });
    Listen(*buttons[kJewels], UIMessage::Click, [this] { ToggleJewels(); });
    CUICharacterInfo::HideLookToggles(bind);
    bind.Text("String_4").Caption("");

    m_areas.Bind(bind);
    // The frames are placed by the areas, so Bind comes first. They are set once, for the weapon
    // slot the partner has at loading.
    m_areas.Frame(*bind.Image("Image_1"), m_partner.weaponSlot);
    m_areas.Frame(*bind.Image("Image_2"), kPetSlot);
    m_groups.Attach(*this, bind);
    m_groups.ShowPointButtons(false);
    const CharacterTitles titles{bind.Text("String_0"), bind.Text("String_1"), bind.Text("String_2"),
                                 bind.Text("String_3")};
    // Writes into the titles and groups, which must be bound by now.
    ShowValues(m_partner.values, titles, m_groups);

    m_view = &CUIChr_View::CreateIn(*bind.Image("Image_0"), bind.Control("Area_Chr_View")->GetRegion(),
                                    "CUICharacterView_New()");
    m_view->SetBackgroundFill(true, 0);
    return true;
}

void CUICharacterView_New::SetVisible(bool visible)
{
    CJ8UIBase::SetVisible(visible);
    if (visible)
    {
        PlaceIcons();
        ShowFigure();
    }
    else if (m_jewels)
        m_jewels->SetVisible(false);
}

void CUICharacterView_New::PlaceIcons()
{
    // The icons come from m_items and are made children of this window before they are placed. A
    // slot without an icon is passed over.
    for (const int slot : EquipAreas::Slots())
        if (CUIItemIcon* icon = m_items.GetItem(slot))
        {
            icon->SetParent(this);
            m_areas.Place(icon, slot);
        }
}

void CUICharacterView_New::ShowFigure()
{
    m_view->SetPage(CharacterPage::Character);
    m_view->ShowCharacter(static_cast<uint8_t>(m_partner.values.classCode),
                          static_cast<uint8_t>(m_partner.values.job), m_partner.lookItems);
    // The gear goes on top of the figure that ShowCharacter has set up, so the order matters.
    // There may be an icon in several weapon slots, but the figure gets just the one in
    // m_partner.weaponSlot.
    for (const int slot : item_slot::kGear)
    {
        const CUIItemIcon* icon = m_items.GetItem(slot);
        if (icon && (!item_slot::kWeapons.Holds(slot) || slot == m_partner.weaponSlot))
            m_view->PreviewEquip(icon->item);
    }
    m_view->SetVisible(true);
}

void CUICharacterView_New::ToggleJewels()
{
    // Made at the first click and kept, so later clicks just show or hide it.
    if (!m_jewels)
        m_jewels = OpenSubWindow<CUIJewelView>(CUIJewelView::kLayoutFile, UIAnchor::None, m_items);
    m_jewels->SetVisible(!m_jewels->IsVisible());
    // Without pushing this window over the one that it was opened from.
    m_jewels->PlaceNextTo(*this, ui_side::kLeft | ui_side::kTop, false);
}

// The partner's things can only be looked at.
bool CUICharacterView_New::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    // A message from an icon counts as handled and does not reach the base class. Other senders,
    // such as the buttons, go on to it.
    return dynamic_cast<CUIItemIcon*>(sender) || CJ8UIBase::ReceiveMessage(sender, message);
}

MouseResult CUICharacterView_New::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // The groups see the point first, and the base class still gets the event afterwards.
    if (TakesMouse())
        m_groups.TakeWheel(point);
    return CJ8UIBase::MouseProc(flags, point, previous);
}
