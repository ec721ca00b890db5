#pragma once

#include "base/TimePoint.h"
#include "ui/J8UIBase.h"

class CJ8UIEdit;
class CJ8UIString;

// The server wants to know whether somebody sits at the keyboard: a number to type before the time is up.
// Only the server judges the answer.
class CUIAutoPassword : public CJ8UIBase
{
public:
    // Asks anew if a question is open already.
    void ShowChallenge(int32_t number, uint8_t attempt, uint8_t attempts, int32_t seconds);

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    void Tick() override;

private:
    void SetTimeText(int seconds);
    void Submit();

    CJ8UIString* m_time = nullptr;
    CJ8UIString* m_count = nullptr;
    CJ8UIString* m_number = nullptr;
    CJ8UIEdit* m_edit = nullptr;
    TimePoint m_askedAt;
    int m_seconds = 0;  // 0 once the time is up
    bool m_wasAnswered = false;
};
