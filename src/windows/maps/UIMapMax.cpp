#include "windows/maps/UIMapMax.h"

namespace
{
bool IsKeptOffLargeMaps(const MapMark& mark)
{
    return mark.kind == 2 || mark.kind == 3;
}
}  // namespace

void CUIMapMax::SetVisible(bool visible)
{
    if (visible)
        UNBUILT();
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
