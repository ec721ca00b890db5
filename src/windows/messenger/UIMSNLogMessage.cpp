/*
 * Shows a short notice that goes away by itself. Show sets the text and notes the time, and Tick
 * hides the window once five seconds have passed.
 */
#include "windows/messenger/UIMSNLogMessage.h"

#include "base/Clock.h"
#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/messenger/MessengerText.h"

namespace
{
constexpr float kSecondsShown = 5;

constexpr int32_t kMessageLoggedIn = 50014;
}  // namespace

bool CUIMSNLogMessage::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;
    m_message = ChildBinder(*this, "CUIMSNLogMessage").Text("Text_Message");
    SetEnabled(false);  // clicks go to what lies behind it
    return true;
}

void CUIMSNLogMessage::Show(Kind kind, std::string_view name)
{
    const std::string& isOnline = GetMessageText(kMessageIsOnline);
    switch (kind)
    {
    case Kind::LoggedIn: m_message->SetString(GetMessageText(kMessageLoggedIn)); break;
    case Kind::FriendOnline:
        // A name of more than 9 bytes is cut to 6 and "...", so it still takes no more than 9.
        // Without the message text the name stands alone and uncut.
        m_message->SetString(isOnline.empty() ? std::string(name) : ShortenName(name, 9, 6) + isOnline);
        break;
    case Kind::NotConnected: m_message->SetString(GetMessageText(kMessageNotConnected)); break;
    }
    // A new notice replaces one still on show and starts the five seconds afresh.
    m_shownSince = GetElapsedTime();
    SetVisible(true);
}

void CUIMSNLogMessage::Tick()
{
    if (IsVisible() && m_shownSince && GetElapsedTime() - *m_shownSince > kSecondsShown)
    {
        m_shownSince.reset();
        SetVisible(false);
    }
    CJ8UIBase::Tick();
}
