#include "ui/J8UIIcon.h"

#include "ui/UIEventScope.h"

namespace
{
UIMessage MessageFor(MouseFlags flags)
{
    if (flags & mouse::kLeftPress)
        return UIMessage::IconLeftPress;
    if (flags & mouse::kRightPress)
        return UIMessage::IconRightPress;
    return flags & mouse::kMiddlePress ? UIMessage::IconMiddlePress : UIMessage::IconHover;
}
}  // namespace

MouseResult CJ8UIIcon::MouseProc(MouseFlags flags, Point point, Point previous)
{
    const UIEventScope event(*this);
    const MouseResult result = CJ8UIBase::MouseProc(flags, point, previous);
    if (result != kMouseInside || !event.IsAlive() || !IsHit(point))
        return result;

    // Hovering is left unhandled, so that the area under an icon hears of it too.
    Notify(MessageFor(flags));
    return flags & mouse::kAnyPress ? kMouseTaken : kMouseInside;
}
