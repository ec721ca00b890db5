/*
 * Lets the player choose the chat channel from a column of buttons that folds down to the chosen
 * one. Load leaves the column open; a press on a channel folds it and has the chat input readdress
 * its line, and a press on the remaining button opens it again. The bottom edge stays fixed
 * throughout.
 */
#include "windows/chat/UIChatMode.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/chat/ChatMgr.h"
#include "windows/chat/UIChatID.h"
#include "windows/chat/UIChatInput.h"

namespace
{
// From the second channel on; the first keeps the layout's.
constexpr Color kCaptionColours[] = {0xFF9BDC04, 0xFFDBCF63, 0xFF86B071,
                                     0xFFDDB59B, 0xFF336BA6, chat_colour::kWorld};
}  // namespace

bool CUIChatMode::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    m_buttons = ChildBinder(*this, "CUIChatMode").Buttons<kChatChannelCount>("Button_chat%d");
    for (size_t i = 0; i < kChatChannelCount; ++i)
    {
        m_buttons[i]->SetText(GetUIString(kChatChannelNames[i]));
        if (i > 0)
            m_buttons[i]->SetTextColor(kCaptionColours[i - 1]);
    }
    Open();
    return true;
}

void CUIChatMode::Open()
{
    m_unfolded = true;
    for (CJ8UIButton* button : m_buttons)
        button->SetVisible(true);
    SetHeightInButtons(kChatChannelCount);
}

void CUIChatMode::SetHeightInButtons(int count)
{
    Rect region = GetRegion();
    // With the bottom at 700 and buttons 20 high, one button puts the top at 680.
    region.top = region.bottom - count * m_buttons[0]->GetHeight();
    SetRegion(region);
}

void CUIChatMode::SelectMode(ChatMode channel)
{
    // A press between the buttons arrives as kChatChannelCount and is dropped here. A folded
    // column ignores the call, so Open has to come first.
    if (!m_unfolded || static_cast<size_t>(channel) >= kChatChannelCount)
        return;

    m_mode = channel;
    Fold();
    g_pChatMgr->GetChatInput()->FollowChannel();
}

void CUIChatMode::Fold()
{
    const auto chosen = static_cast<size_t>(m_mode);
    int nextSlot = 2;  // counted from the bottom, where the chosen one goes
    for (size_t i = 0; i < kChatChannelCount; ++i)
    {
        // With channel 2 chosen, it takes slot 1, channels 0 and 1 take slots 2 and 3, and channel
        // 3 takes slot 4. Hidden buttons are placed too, since Open only shows them.
        const int slot = i == chosen ? 1 : nextSlot++;
        m_buttons[i]->SetPos(GetPos().x, GetRegion().bottom - slot * m_buttons[0]->GetHeight());
        m_buttons[i]->SetVisible(i == chosen);
    }
    m_buttons[chosen]->SetState(UIState::Normal);
    m_unfolded = false;
    SetHeightInButtons(1);
}

MouseResult CUIChatMode::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if ((flags & mouse::kLeftPress) && m_unfolded && IsIn(point))
    {
        const auto pressed =
            std::ranges::find_if(m_buttons, [point](const auto* button) { return button->IsIn(point); });
        SelectMode(static_cast<ChatMode>(pressed - m_buttons.begin()));
        return kMouseTaken;
    }
    if ((flags & mouse::kLeftPress) && m_buttons[static_cast<size_t>(m_mode)]->IsIn(point))
    {
        g_pChatMgr->GetChatID()->SetVisible(false);  // it lies in the same place
        Open();
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}
