#pragma once

#include "base/TimePoint.h"
#include "data/BoxStyle.h"
#include "platform/Key.h"
#include "ui/Asker.h"
#include "ui/J8UIBase.h"

#include <deque>
#include <optional>

class CJ8UIButton;
class CJ8UIString;

// The shared message box. It shows one message at a time, and the next one when that has been answered:
//
// - what the player's own hand has brought up stands before what has come by itself;
// - a question whose answer somebody awaits is never lost, and comes in its turn;
// - a question that only the player has an interest in takes the place of the last such one, and so does a
// notice;
// - a notice that can be read, and nothing more, makes way for whatever comes;
// - a text of BoxStyle::Waiting lies in front until the program takes it down, or something else is said;
// - after one of BoxStyle::Last nothing else matters, whatever was or will be said.
class CUIMsgBox : public CJ8UIBase
{
public:
    // Loaded, hidden, and in the front layer of the UI manager.
    static UIPtr<CUIMsgBox> CreateShared();

    // Sets g_pMsgBox.
    CUIMsgBox();
    ~CUIMsgBox() override;

    bool Load(LoadContext& file) override;
    void Tick() override;

    // Gives the message's number, by which it can be found again.
    int Show(std::string_view text, BoxStyle style = BoxStyle::Ok, AnswerCallback onAnswer = {});
    // Answers the message that is shown. Its callback may show the next one.
    void Close(BoxAnswer answer);
    // Answers with Cancel. A box with a single button has only that one answer.
    void Close() override;

    // ---- A message by its number, shown or still waiting for its turn. Nothing happens for one that is
    // gone.

    bool Holds(int number) const;
    void Answer(int number, BoxAnswer answer);
    void Withdraw(int number);
    // Answers with Cancel when the player has not answered by then.
    void CancelAfter(int number, float seconds);
    void SetButtonTexts(int number, std::string_view yes, std::string_view no);
    void SetAsker(int number, const Asker& asker);
    static int LastNumber() { return s_lastNumber; }

    // Takes a text of BoxStyle::Waiting down.
    void EndWaiting();
    // Drops what has been asked, without an answer. Notices stay.
    void DropQuestions();
    // Only what the next question would take the place of, as nobody awaits the answer.
    void DropLastQuestion();
    // Who asks what is shown; null for what is no question.
    const Asker* WhoAsks() const;
    bool IsAskedByOthers() const;
    // Only what such a one asks. A villager gets a No.
    bool Holds(Asker::Who who) const;
    void DropQuestions(Asker::Who who);
    void DropQuestions(const CJ8UIBase& window);

    // Whether this key answers the box, and so is meant for nothing behind it.
    bool TakesKey(platform::Key key) const;
    void AnswerBy(platform::Key key);
    // Hiding the box drops all that it holds without an answer.
    void SetVisible(bool visible) override;

    const std::string& GetText() const;

private:
    struct Message
    {
        bool IsPlainNotice() const { return style == BoxStyle::Ok && !onAnswer; }
        bool IsQuestion() const { return style != BoxStyle::Ok && style != BoxStyle::Waiting; }
        bool TakesPlaceOf(const Message& other) const;

        int number = 0;
        std::string text;
        BoxStyle style = BoxStyle::Ok;
        AnswerCallback onAnswer;
        Asker asker = Asker::Player;
        std::string yes;
        std::string no;
        std::optional<TimePoint> cancelledAt;
        bool byItself = false;  // the player's hand has not brought it up
        bool isLast = false;
    };

    int ShowLast(std::string_view text, AnswerCallback onAnswer);
    std::deque<Message>::iterator Find(int number);
    void Drop(const auto& isMeant);
    // Brings the box in line with the first message, if that has changed.
    void ShowFirst();
    void FitToText();
    void ArrangeButtons();

    CJ8UIString* m_message = nullptr;
    CJ8UIButton* m_ok = nullptr;
    CJ8UIButton* m_centre = nullptr;
    CJ8UIButton* m_cancel = nullptr;

    std::deque<Message> m_messages;
    inline static int s_lastNumber = 0;  // a box that is made anew gives no number twice
    int m_shownNumber = 0;
    BoxStyle m_boxStyle = BoxStyle::Ok;
    int m_addedHeight = 0;  // beyond that of the layout
    int m_textDrop = 0;     // without buttons, the text moves down into the middle
};

inline CUIMsgBox* g_pMsgBox = nullptr;

// Whether the player has a message to read or to answer.
inline bool IsMessageShown()
{
    return g_pMsgBox && g_pMsgBox->IsVisible();
}

// Whether that comes before anything else. What others ask can wait.
inline bool IsMessageInTheWay()
{
    return IsMessageShown() && !g_pMsgBox->IsAskedByOthers();
}
