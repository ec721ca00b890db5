#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"

class CJ8UIString;

// One line at the top of the screen, for a few seconds.
class CUIQuestionMg : public CJ8UIBase
{
public:
    // Of the message table.
    void ShowText(int32_t messageId);

    bool Load(LoadContext& file) override;
    void Tick() override;

private:
    CJ8UIString* m_message = nullptr;
    TimePoint m_shownAt;
};
