/*
 * Shows a number that the player has to type back, with a countdown and the count of attempts.
 * ShowChallenge starts the clock and empties the field, Tick works out the time left, and Submit
 * sends what was typed and hides the window. m_wasAnswered carries over from one challenge to the
 * next, where it decides whether the field takes the keyboard at once.
 */
#include "windows/character/UIAutoPassword.h"

#include "base/Clock.h"
#include "base/Text.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "ui/Attention.h"
#include "ui/ChildBinder.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kTextAccept = 159;
constexpr int32_t kTextTitle = 1103;
constexpr int32_t kTableTextTime = 3144;
constexpr int32_t kTableTextCount = 3145;
constexpr int32_t kTableTextExplain = 3146;

constexpr uint8_t kAnswer = 2;
}  // namespace

bool CUIAutoPassword::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind = ChildBinder(*this, "CUIAutoPassword").Optional();
    m_time = bind.Text("text_time").Caption(GetTableString(kTableTextTime));
    m_count = bind.Text("text_count").Caption(GetTableString(kTableTextCount));
    m_number = bind.Text("text_password");
    m_edit = bind.Edit("edit_password").On(UIMessage::EditEnter, [this] { Submit(); });
    bind.Button("button_accept").Caption(GetUIString(kTextAccept)).OnClick([this] { Submit(); });
    bind.Text("text_title").Caption(GetUIString(kTextTitle));
    bind.Text("text_explain").Caption(GetTableString(kTableTextExplain));
    return true;
}

void CUIAutoPassword::ShowChallenge(int32_t number, uint8_t attempt, uint8_t attempts, int32_t seconds)
{
    m_askedAt = GetElapsedTime();
    m_seconds = std::max(seconds, 0);
    SetTimeText(m_seconds);
    m_count->SetString(fmt::format("{} / {}", attempt, attempts));
    m_number->SetNumber(number);
    SetVisible(true);
    g_Attention.Renew(*this);
    // The rest of the number before is no answer to this one.
    m_edit->KillFocus();
    m_edit->SetString("");
    // Whoever has typed a wrong number types the next one at once, and not into the quick slots.
    if (std::exchange(m_wasAnswered, false) && !Attention::IsTyping())
        m_edit->SetFocus();
}

void CUIAutoPassword::SetTimeText(int seconds)
{
    m_time->SetString(fmt::format("{:2} : {:2}", seconds / 60, seconds % 60));
}

void CUIAutoPassword::Tick()
{
    if (!IsVisible())
        return;

    if (m_seconds > 0)
    {
        // Reckoned from the moment of asking, so the frame rate does not matter: 65 seconds given
        // and 5 gone leave 60. At zero the countdown stops, but the window stays open and Submit
        // still sends.
        const int left = std::max(m_seconds - static_cast<int>(GetElapsedTime() - m_askedAt), 0);
        SetTimeText(left);
        if (left == 0)
            m_seconds = 0;
    }
    CJ8UIBase::Tick();
}

void CUIAutoPassword::Submit()
{
    const int64_t typed = TypedNumber(m_edit->GetString());
    // Clamped because a plain cast would wrap: 4294967297 would turn into 1.
    const auto number = static_cast<int32_t>(std::clamp<int64_t>(typed, INT32_MIN, INT32_MAX));
    if (number == 0)
        return;
    Send(Request(Command::AutoPassword, kAnswer).I32(number));
    SetVisible(false);
    // Has to come after hiding, since SetVisible(false) clears the flag. A window closed without
    // an answer thus leaves it false.
    m_wasAnswered = true;
}

void CUIAutoPassword::SetVisible(bool visible)
{
    CJ8UIBase::SetVisible(visible);
    if (visible)
        return;
    m_edit->KillFocus();
    m_wasAnswered = false;
}
