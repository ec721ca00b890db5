#pragma once

#include "ui/J8UIBase.h"
#include "ui/ScrolledPane.h"

// What the player is to know before a letter goes out. Whoever agrees is asked once more.
class CUIPostCheck : public CJ8UIBase
{
public:
    explicit CUIPostCheck(std::function<void()> send) : m_send(std::move(send)) {}

    bool Load(LoadContext& file) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;

private:
    std::function<void()> m_send;
    ScrolledPane m_notice;
};
