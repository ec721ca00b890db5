#include "windows/shell/UIAlramMsgNotice.h"

#include "ui/J8UIString.h"

namespace
{
constexpr float kTimedSeconds = 30;
constexpr int kNarrowing = 20;  // on a screen of the reference width
constexpr int kTop = 10;
}  // namespace

void CUIAlramMsgNotice::AddMessage(std::string text, Color color, int repeat, CJ8UIBase* link)
{
    if (text.empty())
        return;
    if (m_queue.size() == kMostWaiting)
        m_queue.pop_front();
    m_queue.push_back({link, std::move(text), color, repeat});
    WakeUp();
}

bool CUIAlramMsgNotice::NextMessage()
{
    if (m_queue.empty())
    {
        if (IsOver())
            SetVisible(false);
        return false;
    }

    const AlramNoticeInfo notice = std::move(m_queue.front());
    m_queue.pop_front();
    for (CJ8UIString* copy : m_copies)
        copy->SetColor(notice.color);
    // Each copy's first run is a pass too.
    const auto passes = static_cast<uint32_t>(notice.repeat);
    m_passesLeft.reset();
    if (passes >= kCopyCount)
        m_passesLeft = passes - static_cast<uint32_t>(kCopyCount);
    m_done = {};
    StartText(notice.text);
    return true;
}

bool CUIAlramMsgNotice::MayWrap(size_t copy)
{
    const bool wraps = m_passesLeft ? *m_passesLeft > 0 : SecondsShown() < kTimedSeconds;
    if (wraps && m_passesLeft)
        --*m_passesLeft;
    m_done[copy] = !wraps;
    return wraps;
}

void CUIAlramMsgNotice::Tick()
{
    while (TakeStep())
    {
        Scroll([this](size_t copy) { return MayWrap(copy); });
        if (IsOver() && NextMessage())
            for (CJ8UIString* copy : m_copies)
                copy->MoveOffset(kGap, 0, true);
    }
}

void CUIAlramMsgNotice::OnScreenResized()
{
    const int width = g_UIScreen.size.width;
    const int before = std::exchange(m_screenWidth, width);
    if (before == width)
        return;

    if (before == UIScreen::kReference.width)
        SetSize(GetWidth() + kNarrowing, GetHeight());
    else if (width == UIScreen::kReference.width)
        SetSize(GetWidth() - kNarrowing, GetHeight());
    SetPos(width / 2 - GetWidth() / 2, kTop);
}
