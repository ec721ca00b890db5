#pragma once

#include "ui/J8UIBase.h"

// A window that asks something. Keys answer it as they do the message box: Enter presses its yes button,
// unless somebody types, and Escape closes it before any other window. What comes unasked takes no answer
// before it could have been read.
class QuestionWnd : public CJ8UIBase
{
public:
    // The frontmost one that is open and asks, or null.
    static QuestionWnd* GetOpen();
    // To be called before anybody else reads the keys.
    static void ReadKeys();

    bool ComesUnasked() const { return m_comesUnasked; }

    void SetVisible(bool visible) override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;

protected:
    using CJ8UIBase::CJ8UIBase;

    CJ8UIBase* m_yes = nullptr;   // none while it does not ask
    bool m_comesUnasked = false;  // another player or the server asks
};
