/*
 * Keeps a short list of whispered names and shows them on buttons. Load binds the buttons, which
 * AddID writes to, so it must come first. A click selects the name and has the chat manager start
 * a whisper.
 */
#include "windows/chat/UIChatID.h"

#include "ui/ChildBinder.h"
#include "windows/chat/ChatMgr.h"

bool CUIChatID::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    m_buttons =
        ChildBinder(*this, "CUIChatID").Buttons<kMaxNames>("Button_ChatID%d").OnClick([this](int index) {
            // Buttons without a name yet ignore the click.
            if (index >= std::ssize(m_names))
                return;
            m_selected = m_names[static_cast<size_t>(index)];
            g_pChatMgr->WhisperToSelectedID();
        });
    for (CJ8UIButton* button : m_buttons)
        button->SetText("");
    return true;
}

bool CUIChatID::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    SetVisible(false);
    return CJ8UIBase::ReceiveMessage(sender, message);
}

void CUIChatID::AddID(std::string_view name)
{
    // A known name is selected but keeps its place, so it can still be the next to go.
    if (SelectID(name))
        return;

    if (m_names.size() == kMaxNames)
        m_names.erase(m_names.begin());
    m_selected = m_names.emplace_back(name);
    // Dropping the oldest moves the others up, so every label is written again.
    for (size_t i = 0; i < m_names.size(); ++i)
        m_buttons[i]->SetText(m_names[i]);
}

bool CUIChatID::SelectID(std::string_view name)
{
    const bool remembered = std::ranges::find(m_names, name) != m_names.end();
    if (remembered)
        m_selected = name;
    return remembered;
}
