#pragma once

#include "base/Color.h"
#include "base/TimePoint.h"
#include "ui/Pending.h"
#include "windows/quest/UIQuestionMg.h"

class CJ8UIEdit;

// Two numbers in changing colours, to prove that somebody sits at the keyboard: the answer is due in time,
// and may be wrong twice.
class CUIQuestion : public CJ8UIBase
{
public:
    enum class Family
    {
        Slow,
        Quick,
    };

    void Ask(Family family, uint32_t first, uint32_t second);
    void OnResult(Family family, bool wrong);
    // Anything but one of its numbers is an answer of 0.
    void SendAnswer(bool timedOut);
    void SetEditFocus(bool focus);

    void Release() override;
    bool Load(LoadContext& file) override;
    void Close() override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Tick() override;

private:
    bool HasAnswer() const;
    int ReadAnswer() const;
    float SecondsLeft() const;
    void ChoosePlace();

    CJ8UIBase* m_field = nullptr;
    CJ8UIEdit* m_answer = nullptr;
    std::array<CJ8UIString*, 2> m_numbers{};
    CJ8UIString* m_time = nullptr;
    CJ8UIBase* m_send = nullptr;
    UIPtr<CUIQuestionMg> m_note;

    Family m_family = Family::Slow;
    TimePoint m_askedAt;
    int m_wrongAnswers = 0;
    Pending m_sent;  // another press would send the emptied field
};
