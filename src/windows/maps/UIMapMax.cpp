#include "windows/maps/UIMapMax.h"

#include <algorithm>

namespace
{
constexpr uint8_t kMiniMapOnlyKinds[] = {2, 3};  // of the NPC table

bool IsKeptOffLargeMaps(const MapMark& mark)
{
    return std::ranges::count(kMiniMapOnlyKinds, mark.kind) > 0;
}
}  // namespace

void CUIMapMax::SetVisible(bool visible)
{
    if (visible)
        UNBUILT();
    // NOLINTNEXTLINE(bugprone-parent-virtual-call): CUIMap's would report the mini-map as hidden
    CJ8UIBase::SetVisible(false);
}

void CUIMapMax::PlaceMarks()
{
    for (const MapMark& mark : m_marks)
    {
        PlaceIcon(*mark.icon, mark.position);
        mark.icon->SetTooltipText(mark.name);
        mark.icon->SetVisible(!IsBlinkedOut(mark) && !IsKeptOffLargeMaps(mark));
    }
    for (const HouseMark& house : m_houses)
    {
        PlaceIcon(*house.icon, house.position);
        house.icon->SetVisible(true);
    }
}

void CUIMapMax::RefreshMarks()
{
    PlaceMarks();
    ArrangeMarks();
}
