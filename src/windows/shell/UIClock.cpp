#include "windows/shell/UIClock.h"

#include "base/Clock.h"
#include "ui/ChildBinder.h"

#include <fmt/format.h>

#include <chrono>

namespace
{
constexpr int kSecondsPerMinute = 60;
constexpr int kMinutesPerHour = 60;
constexpr int kHoursPerDay = 24;

constexpr float kBlinkSeconds = 0.5f;
constexpr float kStaleSeconds = 660;
constexpr Color kStaleColor = 0xFF808080;
constexpr uint8_t kBackgroundAlpha = 200;

void GoToNextDay(ServerTime& time)
{
    using namespace std::chrono;
    const year_month_day date{year{time.year}, month{static_cast<unsigned>(time.month)},
                              day{static_cast<unsigned>(time.day)}};
    if (!date.ok())
        return;
    const year_month_day next{sys_days{date} + days{1}};
    time.year = static_cast<int>(next.year());
    time.month = static_cast<int>(static_cast<unsigned>(next.month()));
    time.day = static_cast<int>(static_cast<unsigned>(next.day()));
}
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
    m_separatorBlink.Start();
    return true;
}

void CUIClock::SetTime(const ServerTime& time)
{
    m_time = time;
    Carry();
    m_setAt = GetElapsedTime();
    m_separatorBlink.Start();
    m_separator->SetVisible(true);
    ShowTime();
    SetTextColor(kWhite);
}

void CUIClock::Carry()
{
    if (m_time.second >= kSecondsPerMinute)
    {
        m_time.second = 0;
        ++m_time.minute;
    }
    if (m_time.minute >= kMinutesPerHour)
    {
        m_time.minute = 0;
        ++m_time.hour;
    }
    if (m_time.hour >= kHoursPerDay)
    {
        m_time.hour = 0;
        GoToNextDay(m_time);
    }
}

void CUIClock::ShowTime()
{
    m_hour->SetString(fmt::format("{:02}", m_time.hour));
    m_minute->SetString(fmt::format("{:02}", m_time.minute));
}

void CUIClock::SetTextColor(Color color)
{
    for (CJ8UIString* text : {m_hour, m_minute, m_separator})
        text->SetColor(color);
}

void CUIClock::Tick()
{
    if (!IsVisible())
        return;
    // The separator counts the seconds.
    if (m_separator->GetParent() != this)
        return SetVisible(false);

    const bool isLit = m_separatorBlink.IsLit(kBlinkSeconds, 2 * kBlinkSeconds);
    if (isLit && !m_separator->IsVisible())
        ++m_time.second;
    m_separator->SetVisible(isLit);
    if (m_time.second >= kSecondsPerMinute)
    {
        Carry();
        if (m_setAt && GetElapsedTime() - *m_setAt >= kStaleSeconds)
        {
            m_setAt.reset();
            SetTextColor(kStaleColor);
        }
        ShowTime();
    }
    CJ8UIBase::Tick();
}
