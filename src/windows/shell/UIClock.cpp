/*
 * Writes the server's hour and minute into two texts each frame and blinks the separator between
 * them. All three texts change colour together once the server clock counts as stale.
 */
#include "windows/shell/UIClock.h"

#include "ui/ChildBinder.h"
#include "world/ServerClock.h"

#include <fmt/format.h>

#include <cmath>

namespace
{
constexpr float kBlinkSeconds = 0.5f;
constexpr Color kStaleColor = 0xFF808080;
constexpr uint8_t kBackgroundAlpha = 200;
}  // namespace

bool CUIClock::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIClock");
    m_hour = bind.Text("sz_hour");
    m_minute = bind.Text("sz_min");
    m_separator = bind.Text("sz_sec");
    bind.Image("bg_time")->SetAlpha(kBackgroundAlpha);
    return true;
}

void CUIClock::Tick()
{
    if (!IsVisible())
        return;
    if (m_separator->GetParent() != this)
        return SetVisible(false);

    // One blink takes a full second: 3.2 seconds after a report the remainder is 0.2 and the
    // separator shows, at 3.7 it is 0.7 and hidden.
    m_separator->SetVisible(std::fmod(g_ServerClock.SecondsSinceReport(), 2 * kBlinkSeconds) < kBlinkSeconds);
    // Until the clock is set, hour and minute keep their text.
    if (g_ServerClock.IsSet())
    {
        const ServerTime now = g_ServerClock.Now();
        m_hour->SetString(fmt::format("{:02}", now.hour));
        m_minute->SetString(fmt::format("{:02}", now.minute));
    }
    for (CJ8UIString* text : {m_hour, m_minute, m_separator})
        text->SetColor(g_ServerClock.IsStale() ? kStaleColor : kWhite);
    CJ8UIBase::Tick();
}
