#include "ui/J8UIStatic.h"

#include "ui/UIEventScope.h"

MouseResult CJ8UIStatic::MouseProc(MouseFlags flags, Point point, Point previous)
{
    const UIEventScope event(*this);
    const MouseResult result = CJ8UIBase::MouseProc(flags, point, previous);
    if (result != kMouseInside || !event.IsAlive())
        return result;

    if (!TrackClick(flags, point))
        return flags & mouse::kLeftPress ? kMouseTaken : result;
    NotifyClick(flags);
    return kMouseTaken;
}
