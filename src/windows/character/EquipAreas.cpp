/*
 * Ties item slots to the areas of a character window, so that a point finds its slot and an icon
 * or a frame finds its place; Bind must come first, as SlotAt uses the areas unchecked.
 */
#include "windows/character/EquipAreas.h"

#include "ui/ChildBinder.h"
#include "windows/items/UIItemIcon.h"

#include <algorithm>

namespace
{
// The position in this list is the index of the area: slot 312 belongs to m_areas[11]. The slots
// are not in ascending order, so AreaOf searches from the front.
constexpr std::array<int, EquipAreas::kCount> kSlots{
    0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 312, 313, 314, 315, 307, 308, 309, 311, 310, 317, 318, 319};
}  // namespace

std::span<const int, EquipAreas::kCount> EquipAreas::Slots()
{
    return kSlots;
}

CJ8UIBase* EquipAreas::AreaOf(int slot) const
{
    const auto found = std::ranges::find(kSlots, slot);
    return found == kSlots.end() ? nullptr : m_areas[static_cast<size_t>(found - kSlots.begin())];
}

void EquipAreas::Bind(const ChildBinder& bind)
{
    m_areas = bind.Optional().Controls<kCount>("Area_%d");
}

std::optional<int> EquipAreas::SlotAt(Point point) const
{
    for (size_t i = 0; i < kCount; ++i)
        if (m_areas[i]->IsIn(point))
            return kSlots[i];
    return std::nullopt;
}

void EquipAreas::Place(CUIItemIcon* icon, int slot) const
{
    // Without an area the icon keeps its old position and visibility.
    const CJ8UIBase* area = AreaOf(slot);
    if (!icon || !area)
        return;
    icon->SetSelected(false);
    icon->SetPos(area->GetPos());
    icon->SetDisabled(icon->IsDisabled());  // a window may have changed its alpha
    icon->SetEnabled(!icon->IsDisabled());
    icon->SetVisible(true);
}

void EquipAreas::Frame(CJ8UIBase& frame, int slot) const
{
    constexpr Point kMargin{2, 2};
    if (const CJ8UIBase* area = AreaOf(slot))
        frame.SetPos(area->GetPos() - kMargin);
    frame.SetVisible(AreaOf(slot) != nullptr);
}
