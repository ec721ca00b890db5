/*
 * Puts two coloured numbers before the player, counts the time down and sends what is typed to the
 * server. Ask resets the state, picks colours and a place and shows the window, and Tick then
 * works out the time left from m_askedAt. Enter in the field, Enter seen by Tick and the button
 * lead to SendAnswer, where m_sent holds back a second answer until OnResult ends the wait.
 * OnResult either leaves the window open for another try or closes it.
 */
#include "windows/quest/UIQuestion.h"

#include "base/Clock.h"
#include "base/Random.h"
#include "base/Text.h"
#include "data/Texts.h"
#include "input/LocalInput.h"
#include "net/PacketFields.h"
#include "net/commands/SystemCommands.h"
#include "ui/Attention.h"
#include "ui/ChildBinder.h"
#include "ui/SubWindow.h"
#include "windows/chat/ChatMgr.h"
#include "windows/shell/CommonTexts.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIQuickSlot.h"

namespace
{
constexpr int32_t kTextQuestion = 292;
constexpr int32_t kTextAnswer = 293;
constexpr int32_t kMessageWrong = 10064;
constexpr int32_t kMessageAsked = 10066;

constexpr int kAnswerLength = 3;
constexpr int kHighestAnswer = 999;
// The first and second wrong answers leave the window open, the third closes it.
constexpr int kMostWrongAnswers = 3;
constexpr float kSlowSeconds = 300;
constexpr float kQuickSeconds = 20;

constexpr float kNoteTop = 80;
constexpr int kRightMargin = 3;
constexpr int kBottomInWindow = 66;
constexpr float kBottomRowHeight = 64;
constexpr int kGapToBottomRow = 2;

constexpr int kColourRange = 255;
constexpr int kDark = 130;
constexpr int kBright = 150;
constexpr int kBrightRange = 100;

using Components = std::array<int, 3>;

Components RandomComponents()
{
    Components components{};
    for (int& component : components)
        component = Random::Below(kColourRange);
    return components;
}

// Never too dark to be read.
Color BrightColor(Components components)
{
    // Only a colour with all three components below 130 counts as dark: 10, 10, 140 stays as it
    // is. In 40, 90, 120 one component, picked at random, is replaced by a value from 150 up,
    // which may give 40, 200, 120.
    if (std::ranges::all_of(components, [](int component) { return component < kDark; }))
    {
        const int bright = Random::Below(kBrightRange) + kBright;
        components.at(static_cast<size_t>(Random::Below(std::ssize(components)))) = bright;
    }
    const auto [red, green, blue] = components;
    // The top byte makes the colour opaque, and the components follow as red, green and blue: 40,
    // 200, 120 becomes 0xFF28C878.
    return 0xFF000000 | static_cast<Color>(red << 16 | green << 8 | blue);
}
}  // namespace

void CUIQuestion::Release()
{
    // The note is owned through m_note, so it is let go here before the base class releases this
    // window.
    m_note.reset();
    CJ8UIBase::Release();
}

bool CUIQuestion::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIQuestion");
    m_field = bind.Control("Image_QS");
    // The chat takes the Enter key from Tick, but not from the field.
    m_answer = bind.Edit("Edit_Reply").On(UIMessage::EditEnter, [this] {
        if (HasAnswer())
            SendAnswer(false);
    });
    m_answer->SetMaxLength(kAnswerLength);
    m_numbers = {bind.Text("Text_Q1"), bind.Text("Text_Q2")};
    m_time = bind.Text("Text_Time");
    // Unlike Enter, the button does not ask HasAnswer first, so a click with an empty field sends
    // 0. The pointer is kept because MouseProc treats a click on the button differently.
    m_send = bind.Button("Button_Qs").Caption(GetUIString(kTextOk)).OnClick([this] { SendAnswer(false); });
    bind.Text("String_0").Caption(GetUIString(kTextQuestion));
    bind.Text("String_1").Caption(GetUIString(kTextAnswer));

    m_note = OpenSubWindow<CUIQuestionMg>("UI\\ui_questionmsg.uif", UIAnchor::CentreX);
    if (g_UIScreen.size.width == Options::kSmallWidth)
        m_note->Rescale(kUIScale, kUIScale);
    // Centring needs the final width, so this comes after the rescaling.
    m_note->SetPos((g_UIScreen.size.width - m_note->GetWidth()) / 2, ToInt(kNoteTop * g_UIScreen.ScaleY()));
    return true;
}

// ---- From the server

void CUIQuestion::Ask(Family family, uint32_t first, uint32_t second)
{
    m_note->ShowText(kMessageAsked);
    m_family = family;
    // An answer to an earlier question may still be waiting for its result, and would otherwise
    // block the answer to this one.
    m_sent.End();
    m_askedAt = GetElapsedTime();
    m_answer->SetString("");
    SetEditFocus(false);

    m_numbers[0]->SetNumber(first);
    m_numbers[1]->SetNumber(second);
    const Components ofFirst = RandomComponents();
    const Components ofSecond = RandomComponents();
    m_numbers[0]->SetColor(BrightColor(ofFirst));
    m_numbers[1]->SetColor(BrightColor(ofSecond));
    ChoosePlace();
    SetVisible(true);
    g_Attention.Renew(*this);
}

// So that no program finds it by its place.
void CUIQuestion::ChoosePlace()
{
    const Size screen = g_UIScreen.size;
    const Rect& quickSlots = g_pUIHandler->GetUIQuickSlot()->GetRegion();
    // With quick slots 600 wide that begin at 300, the two middle places are 300 and 700. The
    // multiplication has to come first, because 2 / 3 alone is 0 in whole numbers.
    const std::array places{g_pUIHandler->GetChatMgr()->GetFirstListPos().x, quickSlots.left,
                            quickSlots.left + quickSlots.Width() * 2 / 3,
                            screen.width - GetWidth() - kRightMargin};
    // On a screen 768 high both cases give 702 at a scale of 1. Only the full-screen one grows
    // with the scale: at 1.5 it keeps 96 + 2 free.
    const int bottom = g_UIScreen.windowed
                           ? screen.height - kBottomInWindow
                           : screen.height - ToInt(kBottomRowHeight * g_UIScreen.ScaleY()) - kGapToBottomRow;
    SetPos(places.at(static_cast<size_t>(Random::Below(std::ssize(places)))), bottom - GetHeight());
}

// The time is not started again after a wrong answer, so further tries share what is left of it. A
// result that arrives while the window is hidden is not counted and goes on to Close.
void CUIQuestion::OnResult(Family family, bool wrong)
{
    m_family = family;
    m_sent.End();
    if (wrong)
    {
        m_note->ShowText(kMessageWrong);
        // One about a question that has run out says nothing of the next.
        if (IsVisible() && ++m_wrongAnswers < kMostWrongAnswers)
            return;
    }
    Close();
}

void CUIQuestion::Close()
{
    // Ask does not reset this count, so each way of ending a question has to come through here.
    m_wrongAnswers = 0;
    SetEditFocus(false);
    SetVisible(false);
}

// ---- The answer

int CUIQuestion::ReadAnswer() const
{
    // The limit is checked in 64 bits, before the cast, so a number too long for an int becomes 0
    // and is not cut down to another one.
    const int64_t answer = TypedNumber(m_answer->GetString());
    return answer <= kHighestAnswer ? static_cast<int>(answer) : 0;
}

void CUIQuestion::SendAnswer(bool timedOut)
{
    // Running out of time is reported even while an answer awaits its result. A hidden window
    // sends nothing.
    if (!IsVisible() || (m_sent && !timedOut))
        return;

    const SystemSub sub =
        m_family == Family::Quick ? SystemSub::SecondQuestionResult : SystemSub::QuestionResult;
    // The field is read here and emptied only afterwards. With timedOut set, whatever was typed so
    // far goes along with the flag.
    m_sent = Send(Request(Command::System, sub).U8(timedOut).I32(ReadAnswer()));
    m_answer->SetString("");
}

bool CUIQuestion::HasAnswer() const
{
    return m_field->IsVisible() && ReadAnswer() != 0;
}

void CUIQuestion::SetEditFocus(bool focus)
{
    if (focus)
        m_answer->SetFocus();
    else
        m_answer->KillFocus();
}

float CUIQuestion::SecondsLeft() const
{
    // A quick question asked 12.5 seconds ago has 7.5 left. The result goes below 0 once the time
    // is over, which is what Tick looks for.
    return (m_family == Family::Quick ? kQuickSeconds : kSlowSeconds) - (GetElapsedTime() - m_askedAt);
}

void CUIQuestion::Tick()
{
    if (!IsVisible())
        return;

    CJ8UIBase::Tick();
    // Without an answer the key is meant for another window.
    if (HasAnswer() && g_pLocalInput->TakeNewEnter())
        SendAnswer(false);
    if (SecondsLeft() < 0)
    {
        // This has to come before Close, since SendAnswer does nothing once the window is hidden.
        SendAnswer(true);
        Close();
    }
    m_time->SetNumber(ToInt(SecondsLeft()));
}

MouseResult CUIQuestion::MouseProc(MouseFlags flags, Point point, Point previous)
{
    // A click outside the field takes the focus from it, and one inside gives it. The button is
    // left out, so that pressing it does not change the focus.
    if (TakesMouse() && (flags & mouse::kLeftRelease) && !m_send->IsIn(point))
        SetEditFocus(m_field->IsIn(point));
    return CJ8UIBase::MouseProc(flags, point, previous);
}
