#pragma once

#include "platform/Key.h"
#include "ui/J8UIBase.h"

// A window that asks something. Keys answer it as they do the message box: Enter presses its yes button, and
// Escape closes it before any other window.
class QuestionWnd : public CJ8UIBase
{
public:
    // The frontmost one that is open and asks, and takes the key if one is given. Null for none.
    static QuestionWnd* GetOpen(platform::Key key = platform::Key::None);

    // Another player, or the server.
    virtual bool IsAskedByOthers() const { return false; }
    // It only wants to be read.
    virtual bool IsNotice() const { return false; }
    bool TakesKey(platform::Key key) const;
    void AnswerBy(platform::Key key);

    void SetVisible(bool visible) override;

protected:
    using CJ8UIBase::CJ8UIBase;

    CJ8UIBase* m_yes = nullptr;  // none while it does not ask
};
