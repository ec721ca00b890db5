#pragma once

#include "ui/QuestionWnd.h"
#include "ui/ScrolledPane.h"

// What the player is to know before a letter goes out. Whoever agrees is asked once more.
class CUIPostCheck : public QuestionWnd
{
public:
    explicit CUIPostCheck(std::function<void()> onOk) : m_onOk(std::move(onOk)) {}

    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    std::function<void()> m_onOk;
    ScrolledPane m_notice;
};
