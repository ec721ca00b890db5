#include "windows/shell/UIAlramMsg.h"

#include "base/ByteReader.h"
#include "data/Texts.h"
#include "windows/chat/ChatMgr.h"
#include "windows/items/UIAuctionHouse.h"
#include "windows/shell/UIHandler.h"

namespace
{
constexpr float kMessageSeconds = 60;
constexpr int kGapAboveChat = 10;
constexpr uint8_t kAuctionSold = 0;
constexpr int32_t kTextAuctionSold = 919;
}  // namespace

void CUIAlramMsg::AddMessage(std::string text, CJ8UIBase* link)
{
    if (text.empty())
        return;
    if (m_queue.size() == kMostWaiting)
        m_queue.pop_front();
    m_queue.push_back({link, std::move(text)});
    WakeUp();
}

void CUIAlramMsg::OnAuctionAlarm(ByteReader& in)
{
    if (in.U8() != kAuctionSold || in.Failed())
        return;
    if (CUIAuctionHouse* auctions = g_pUIHandler->GetUIAuctionHouse(); !auctions->IsVisible())
        AddMessage(GetUIString(kTextAuctionSold), auctions);
}

bool CUIAlramMsg::NextMessage()
{
    if (m_queue.empty())
    {
        SetVisible(false);
        return false;
    }
    m_current = std::move(m_queue.front());
    m_queue.pop_front();
    StartText(m_current.text);
    return true;
}

void CUIAlramMsg::SetVisible(bool visible)
{
    if (visible)
        PlaceAboveChat();
    AlarmTicker::SetVisible(visible);
}

void CUIAlramMsg::PlaceAboveChat()
{
    const Point chat = g_pUIHandler->GetChatMgr()->GetFirstListPos();
    SetPos(chat.x, chat.y - GetHeight() - kGapAboveChat);
}

void CUIAlramMsg::Tick()
{
    if (!IsScrolling())
        return;
    if (SecondsShown() > kMessageSeconds)
        NextMessage();
    while (TakeStep())
        Scroll([](size_t) { return true; });
}
