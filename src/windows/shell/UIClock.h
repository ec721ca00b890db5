#pragma once

#include "base/Color.h"
#include "base/TimePoint.h"
#include "ui/Blink.h"
#include "ui/J8UIBase.h"

class CJ8UIString;

struct ServerTime
{
    int year = 0;
    int month = 0;
    int day = 0;
    int hour = 0;
    int minute = 0;
    int second = 0;
};

// The server's time of day. It runs on between two settings, and turns grey when they stop coming.
class CUIClock : public CJ8UIBase
{
public:
    void SetTime(const ServerTime& time);
    const ServerTime& GetTime() const { return m_time; }

    bool Load(LoadContext& file) override;
    void Tick() override;

private:
    void Carry();
    void ShowTime();
    void SetTextColor(Color color);

    CJ8UIString* m_hour = nullptr;
    CJ8UIString* m_minute = nullptr;
    CJ8UIString* m_separator = nullptr;
    ServerTime m_time;
    std::optional<TimePoint> m_setAt;  // none once it has grown stale
    Blink m_separatorBlink;
};
