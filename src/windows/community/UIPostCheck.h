#pragma once

#include "ui/Question.h"
#include "ui/QuestionWnd.h"
#include "ui/ScrolledPane.h"

// What the player is to know before a letter goes out. Whoever agrees is asked once more. Hiding it takes
// that question back too.
class CUIPostCheck : public QuestionWnd
{
public:
    explicit CUIPostCheck(std::function<void()> send) : m_send(std::move(send)) {}

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    std::function<void()> m_send;
    Question m_question;
    ScrolledPane m_notice;
};
