#pragma once

#include "base/Color.h"
#include "ui/UIScreen.h"
#include "windows/shell/AlarmTicker.h"

#include <deque>

struct AlramNoticeInfo
{
    UIRef<> link;
    std::string text;
    Color color = 0xFFFFFF00;
    int repeat = 0;  // how often it passes; 0 and 1 mean for half a minute
};

// The ticker for notices at the top of the screen.
class CUIAlramMsgNotice : public AlarmTicker
{
public:
    CUIAlramMsgNotice() : AlarmTicker("CUIAlramMsgNotice") {}

    void AddMessage(std::string text, Color color, int repeat, CJ8UIBase* link = nullptr);
    bool NextMessage() override;

    void Tick() override;
    void OnScreenResized() override;

private:
    bool MayWrap(size_t copy);
    bool IsOver() const { return m_done[0] && m_done[1]; }

    std::deque<AlramNoticeInfo> m_queue;
    std::optional<uint32_t> m_passesLeft;  // none while the notice runs by time
    std::array<bool, kCopyCount> m_done{};
    int m_screenWidth = g_UIScreen.size.width;
};
