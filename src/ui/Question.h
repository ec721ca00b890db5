#pragma once

#include "data/BoxStyle.h"
#include "data/MessageArg.h"
#include "ui/Asker.h"

#include <functional>
#include <string>
#include <string_view>

// A question in the shared message box. Once it has been answered, these do nothing.
class Question
{
public:
    Question() = default;
    explicit Question(int number) : m_number(number) {}

    bool IsOpen() const;
    // Answers no in the player's place.
    void Decline() const;
    // Takes it back without an answer.
    void Withdraw() const;
    const Question& DeclineAfter(float seconds) const;
    const Question& WithButtons(std::string_view yes, std::string_view no) const;

private:
    int m_number = 0;
};

// Takes back all but what others ask.
void EndOwnQuestions();
// Takes back what the player's next question would take the place of.
void EndLastQuestion();

// Yes/no questions in the shared message box. The answer comes any time later, or never, so a closure
// carries what was asked about by value. Who asks comes first, and the question ends with that:
//
//     AskYesNo(*this, kMessageDiscard, {}, [this, slot] { Discard(slot); });
//     AskYesNo(Asker::Player, kMessageSell, name, [slot] { SendSell(slot); });
//
// Who awaits the answer gets one: a question with an onNo waits for its turn and keeps it. One without gives
// way to the next that the player brings about.

// Asks with a text of the message table.
Question AskYesNo(const Asker& asker, int32_t messageId, const MessageArg& arg, std::function<void()> onYes,
                  std::function<void()> onNo = {});
// The same with the caller's text in place of the row's.
Question AskYesNoWithText(const Asker& asker, int32_t messageId, const std::string& text,
                          std::function<void()> onYes);
// Asks with a text that has no row.
Question AskYesNo(const Asker& asker, const std::string& text, std::function<void()> onYes,
                  std::function<void()> onNo = {});
