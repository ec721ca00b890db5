#pragma once

#include "windows/shell/AlarmTicker.h"

#include <deque>

class ByteReader;

struct AlramMsgInfo
{
    UIRef<> link;  // the window whose opening ends the message
    std::string text;
};

// The ticker above the chat. It shows each message for a minute.
class CUIAlramMsg : public AlarmTicker
{
public:
    CUIAlramMsg() : AlarmTicker("CUIAlramMsg") {}

    void AddMessage(std::string text, CJ8UIBase* link = nullptr);
    void OnAuctionAlarm(ByteReader& in);
    bool IsShowingFor(const CJ8UIBase* window) const { return m_current.link.Get() == window; }
    bool NextMessage() override;

    void SetVisible(bool visible) override;
    void Tick() override;
    // Wherever that reaches to by now.
    void PlaceAboveChat();

private:
    std::deque<AlramMsgInfo> m_queue;
    AlramMsgInfo m_current;
};
