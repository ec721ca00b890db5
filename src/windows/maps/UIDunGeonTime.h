#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"

class CJ8UIString;

// The time that is left for a dungeon, as minutes and seconds. Hiding it ends the count.
class CUIDunGeonTime : public CJ8UIBase
{
public:
    // 0 ends the count.
    void SetTime(uint32_t seconds);
    void Clear();
    // Empty while nothing is counted.
    const std::string& GetText() const;
    int GetTextWidth() const;

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;

private:
    CJ8UIString* m_text = nullptr;
    uint32_t m_total = 0;  // seconds
    TimePoint m_started;
};
