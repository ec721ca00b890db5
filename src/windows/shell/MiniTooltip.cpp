/*
 * Draws a small text box and hides it once its time is up. SetVisible(true) notes the time, and
 * Tick compares it with the clock; SetText alone doesn't prolong the showing.
 */
#include "windows/shell/MiniTooltip.h"

#include "base/Clock.h"
#include "engine/core/ScreenDraw.h"
#include "ui/ChildBinder.h"

namespace
{
constexpr float kShownSeconds = 3;
constexpr Color kBackground = 0xB3000000;
constexpr Color kOutline = 0xFF808080;
}  // namespace

bool CMiniTooltip::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    m_pTextDesc = ChildBinder(*this, "CMiniTooltip").Text("Text_Desc");
    return true;
}

void CMiniTooltip::SetText(std::string_view text)
{
    m_pTextDesc->SetString(text);
}

void CMiniTooltip::SetVisible(bool visible)
{
    if (visible)
        m_fShownTime = GetElapsedTime();
    CJ8UIBase::SetVisible(visible);
}

void CMiniTooltip::Tick()
{
    if (!IsVisible())
        return;

    if (GetElapsedTime() - m_fShownTime > kShownSeconds)
        SetVisible(false);
    CJ8UIBase::Tick();
}

void CMiniTooltip::Render()
{
    if (!IsVisible())
        return;

    // Background and outline come first, so that what the base draws lies over them.
    DrawFilledRect(GetRegion(), kBackground);
    DrawRectOutline(GetRegion(), kOutline);
    CJ8UIBase::Render();
}
