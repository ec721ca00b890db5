#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"

#include <array>

class CJ8UIString;

// A line through which two copies of one text follow each other from right to left.
class AlarmTicker : public CJ8UIBase
{
public:
    bool Load(LoadContext& file) override;
    using CJ8UIBase::SetPos;
    void SetPos(int x, int y) override;
    void SetVisible(bool visible) override;

    // False when no message waits.
    virtual bool NextMessage() = 0;

protected:
    static constexpr size_t kCopyCount = 2;
    static constexpr int kGap = 50;
    // Messages can come much faster than they are shown; then the oldest gives way.
    static constexpr size_t kMostWaiting = 100;

    explicit AlarmTicker(std::string_view className) : m_className(className) {}

    // After a message has been queued.
    void WakeUp();
    // Puts the text just outside the right edge.
    void StartText(const std::string& message);
    bool IsScrolling() const { return IsVisible() && m_textWidth > 0; }
    float SecondsShown() const;
    // True for each step that is due by the clock.
    bool TakeStep();
    // A copy that has left the view comes round again if `mayWrap` says so.
    void Scroll(const std::function<bool(size_t copy)>& mayWrap);

    std::array<CJ8UIString*, kCopyCount> m_copies{};

private:
    Rect GetView() const;

    std::string_view m_className;
    CJ8UIBase* m_view = nullptr;
    int m_textWidth = 0;
    TimePoint m_lastStep;
    TimePoint m_shownAt;
    bool m_showing = false;
};
