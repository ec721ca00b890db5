#pragma once

#include "ui/J8UIBase.h"

#include <array>

class CJ8UIButton;

// Opens the game's bulletin board or its web site in the system's browser.
class CUIGameInfo : public CJ8UIBase
{
public:
    CUIGameInfo() : CJ8UIBase(Escape::Closes) {}

    // These two need no window.

    // Begins to meditate, or stops.
    static void RequestModeToggle();
    // For the friend list and the messenger, whenever they are shown or hidden.
    static void OnFriendWindowShown(bool shown);

    bool Load(LoadContext& file) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    void OnPageButton(int index);
    void ResetButtons();

    std::array<CJ8UIButton*, 2> m_pageButtons{};
};
