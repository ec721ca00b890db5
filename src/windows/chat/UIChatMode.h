#pragma once

#include "ui/J8UIBase.h"
#include "world/overhead/ChatTypes.h"

#include <array>

class CJ8UIButton;

// The button that shows the chosen channel. A press unfolds the others above it.
class CUIChatMode : public CJ8UIBase
{
public:
    // Leaves it unfolded.
    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

    ChatMode GetMode() const { return m_mode; }
    // Only while it is unfolded. Whispering starts with the name last whispered to.
    void SelectMode(ChatMode channel);
    // Keeps the chosen channel, and what has been typed.
    void Fold();

private:
    void Open();
    void SetHeightInButtons(int count);

    std::array<CJ8UIButton*, kChatChannelCount> m_buttons{};
    ChatMode m_mode = ChatMode::Normal;
    bool m_unfolded = false;
};
