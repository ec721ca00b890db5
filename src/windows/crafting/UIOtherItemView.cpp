/*
 * Shows the items that someone wears in a window with two pages. ShowItems discards the old icons,
 * has PlaceOf turn each item's slot into one of 19 places and creates an icon there, then opens
 * the window or, if it is open already, applies the current page again. ApplyPage decides which
 * icons and page images are visible, so it has to run after the icons are added. Hiding the window
 * drops the icons and returns to the first page.
 */
#include "windows/crafting/UIOtherItemView.h"

#include "base/CodeSet.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/items/ItemCell.h"
#include "windows/items/UIItemIcon.h"
#include "world/items/ItemSlots.h"

namespace
{
constexpr int32_t kTextTitle = 638;

// The places from here on are those of the costume, the charms and whatever else is not the plain equipment.
constexpr int kFirstExtraPlace = 10;
constexpr SlotRange kExtraSlots{307, 315};

// Those without an area of their own lie where the equipment that they cover does.
constexpr std::pair<int, int> kSharedAreas[] = {{10, 0}, {11, 1}, {13, 9}};

// These places get the small cell look, all others the large one.
constexpr CodeSet kJewelleryAndCharms{{5, 8}, {15, 18}};
// Indexed by page. Places that share an area must not be on the same page, or their icons would
// overlap: 0, 1 and 9 are only on the first, 10, 11 and 13 only on the second. Places 5 to 8 and
// 15 to 18 are on both.
constexpr CodeSet kOnPages[] = {{{0, 9}, {15, 18}}, {{5, 8}, {10, 18}}};

std::optional<size_t> PlaceOf(int slot)
{
    if (item_slot::kEquipment.Holds(slot))
        return slot;
    // Slot 307 becomes 307 - 307 + 10 = 10, and slot 315 becomes 18, the last index of m_places
    // and m_icons.
    if (kExtraSlots.Holds(slot))
        return slot - kExtraSlots.first + kFirstExtraPlace;
    return std::nullopt;
}
}  // namespace

CUIOtherItemView::CUIOtherItemView() : CJ8UIBase(Escape::Closes) {}

bool CUIOtherItemView::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIOtherItemView");
    m_gearImages = bind.Controls<3>("image_inven_%d");
    m_costumeImages = bind.Controls<2>("image_cospre_%d");
    m_pageSwitches = bind.Controls<2>("image_onoff_%d");
    const auto sharedWith = [](int place) {
        const auto shared = std::ranges::find(kSharedAreas, place, &std::pair<int, int>::first);
        return shared == std::end(kSharedAreas) ? place : shared->second;
    };
    // Place 13 is bound to "area_item_9", for example, while place 12 is not in the list and gets
    // "area_item_12".
    for (int place = 0; place < std::ssize(m_places); ++place)
        m_places[place] = bind.Control(ChildBinder::NumberedID("area_item_%d", sharedWith(place)));
    m_title = bind.Text("text_title").Caption(GetUIString(kTextTitle));
    m_close = bind.Control("button_close");
    return true;
}

void CUIOtherItemView::SetOwnerName(std::string_view name)
{
    m_title->SetString(name);
}

void CUIOtherItemView::ShowItems(std::span<const ItemInstance> items)
{
    for (UIPtr<CUIItemIcon>& icon : m_icons)
        icon.reset();
    for (const ItemInstance& item : items)
        AddItem(item);
    // SetVisible(true) returns at once when the window is open, so the new icons need ApplyPage
    // directly. This also keeps the page that the player is on.
    if (IsVisible())
        ApplyPage(m_page);
    else
        SetVisible(true);
}

void CUIOtherItemView::AddItem(const ItemInstance& item)
{
    const std::optional<size_t> place = PlaceOf(item.slot);
    // Items with id 0 and those in slots outside both ranges are left out.
    if (item.itemId == 0 || !place)
        return;
    m_icons[*place] = ShowItemIn(*m_places[*place], item,
                                 kJewelleryAndCharms.Holds(*place) ? CellLook::Small : CellLook::Large);
}

void CUIOtherItemView::SetVisible(bool visible)
{
    if (visible && IsVisible())
        return;
    CJ8UIBase::SetVisible(visible);
    if (!visible)
    {
        // The next opening starts on the first page. The icons go only on hiding, since ShowItems
        // fills them before it shows the window.
        m_page = 0;
        for (UIPtr<CUIItemIcon>& icon : m_icons)
            icon.reset();
    }
    else
        ApplyPage(m_page);
}

void CUIOtherItemView::ApplyPage(int page)
{
    m_page = page;
    for (CJ8UIBase* image : m_gearImages)
        image->SetVisible(page == 0);
    for (CJ8UIBase* image : m_costumeImages)
        image->SetVisible(page == 1);
    for (int i = 0; i < std::ssize(m_pageSwitches); ++i)
        m_pageSwitches[i]->SetVisible(page == i);
    for (int place = 0; place < std::ssize(m_icons); ++place)
        if (m_icons[place])
            m_icons[place]->SetVisible(kOnPages[page].Holds(place));
}

MouseResult CUIOtherItemView::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (TakesMouse() && (flags & mouse::kLeftPress))
    {
        // Only the switch of the current page is visible, so only that one is tested. 1 - m_page
        // turns 0 into 1 and 1 into 0.
        if (m_pageSwitches[m_page]->IsIn(point))
        {
            ApplyPage(1 - m_page);
            return kMouseTaken;
        }
        if (m_close->IsIn(point))
        {
            SetVisible(false);
            return kMouseTaken;
        }
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}
