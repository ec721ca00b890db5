/*
 * Shows messages one at a time from the queue m_messages, whose front is the one on the screen.
 * Show puts a message in; Answer, Withdraw and the Drop functions take messages out; all of them
 * end in ShowFirst, which brings the controls in line with the new front. Callers refer to a
 * message by its number, which is not used again, so a number whose message has gone is simply not
 * found. Only Answer runs a message's callback; messages removed in other ways go silently.
 */
#include "ui/UIMsgBox.h"

#include "base/Clock.h"
#include "data/Texts.h"
#include "input/LocalInput.h"
#include "platform/Desktop.h"
#include "ui/Attention.h"
#include "ui/ChildBinder.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIManager.h"
#include "ui/UIScreen.h"

namespace
{

constexpr std::string_view kLayoutFile = "UI\\ui_MsgBox.uif";

constexpr int32_t kUIStringOk = 1;
constexpr int32_t kUIStringCancel = 2;
constexpr int kButtonGap = 8;

constexpr auto IsWaitingText = [](const auto& message) { return message.style == BoxStyle::Waiting; };

// Makes room at the height `y`: what lies below it moves down, and what spans it grows.
void InsertRows(CJ8UIBase& control, int y, int rows)
{
    // With y at 100 and 30 rows, a control from 20 to 100 grows to 130, one that starts at 100
    // moves to 130, and one that ends at 90 stays. Negative rows take the room away again.
    const Rect region = control.GetRegion();
    if (region.top >= y)
        control.MoveOffset(0, rows);
    else if (region.bottom >= y)
    {
        for (CJ8UIBase* child : control.GetChildren())
            InsertRows(*child, y, rows);
        // The qualified call passes by any SetRegion of a derived control. The children have been
        // dealt with above.
        control.CJ8UIBase::SetRegion({region.left, region.top, region.right, region.bottom + rows});
    }
}

}  // namespace

UIPtr<CUIMsgBox> CUIMsgBox::CreateShared()
{
    UIPtr<CUIMsgBox> box = MakeUI<CUIMsgBox>();
    box->Init(g_pJ8UIManager);
    if (!box->LoadFromFile(kLayoutFile))
        platform::ReportDamagedFile(kLayoutFile);
    box->SetLayer(kFrontLayer);
    box->SetAnchor(UIAnchor::Middle);
    // Goes through the override below, which finds the queue empty and hides the box.
    box->SetVisible(false);
    return box;
}

CUIMsgBox::CUIMsgBox()
{
    g_pMsgBox = this;
}

CUIMsgBox::~CUIMsgBox()
{
    // If a newer box has taken over the pointer, it is left alone.
    if (g_pMsgBox == this)
        g_pMsgBox = nullptr;
}

bool CUIMsgBox::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    ChildBinder bind(*this, "CUIMsgBox");
    m_message = bind.Text("Text_Message");
    m_ok = bind.Button("Button_OK").OnClick([this] { Close(BoxAnswer::Ok); });
    m_cancel = bind.Button("Button_Cancel").OnClick([this] { Close(BoxAnswer::Cancel); });
    // The style is read at the time of the click, so one handler serves both the lone OK button
    // and the third button.
    m_centre = bind.Button("Button_Center").OnClick([this] {
        Close(m_boxStyle == BoxStyle::ThreeButtons ? BoxAnswer::Third : BoxAnswer::Ok);
    });
    // A freshly loaded layout has no added rows. Old values would make FitToText take away height
    // that is not there.
    m_addedHeight = m_textDrop = 0;
    return true;
}

void CUIMsgBox::Tick()
{
    // An answer may change the queue.
    const TimePoint now = GetElapsedTime();
    const auto isOver = [now](const Message& message) {
        return message.cancelledAt && now > *message.cancelledAt;
    };
    // Searches from the start after each answer, because the callback may add or remove messages
    // and so invalidate the iterator. Messages behind the front run out too, without having been
    // seen.
    for (auto over = std::ranges::find_if(m_messages, isOver); over != m_messages.end();
         over = std::ranges::find_if(m_messages, isOver))
        Answer(over->number, BoxAnswer::Cancel);
    CJ8UIBase::Tick();
}

// Waiting texts and messages with three buttons never replace another one this way.
bool CUIMsgBox::Message::TakesPlaceOf(const Message& other) const
{
    return style == other.style && (style == BoxStyle::Ok || style == BoxStyle::OkCancel) &&
           IsPlainNotice() == other.IsPlainNotice();
}

int CUIMsgBox::Show(std::string_view text, BoxStyle style, AnswerCallback onAnswer)
{
    // While a last message is up, nothing else gets in. The caller still receives a number, but it
    // belongs to no message, and the callback is never called.
    if (!m_messages.empty() && m_messages.front().isLast)
        return ++s_lastNumber;
    if (style == BoxStyle::Last)
        return ShowLast(text, std::move(onAnswer));

    // Any new message ends the waiting texts and a plain notice at the front. This comes before
    // the iterators below are taken, since erasing would invalidate them.
    std::erase_if(m_messages, IsWaitingText);
    if (!m_messages.empty() && m_messages.front().IsPlainNotice())
        m_messages.pop_front();

    Message message{.number = ++s_lastNumber,
                    .text = std::string(text),
                    .style = style,
                    .onAnswer = std::move(onAnswer),
                    .yes = GetUIString(kUIStringOk),
                    .no = GetUIString(kUIStringCancel),
                    .byItself = OthersAct::Now()};
    // A message that is replaced loses its callback uncalled. The new one has its own number, so
    // ShowFirst sees a change even if it lands in the same place.
    auto old =
        std::ranges::find_if(m_messages, [&](const Message& other) { return message.TakesPlaceOf(other); });
    // What the player's own hand has brought up stands before what has come by itself. Unseen, it would take
    // a key or a click later on.
    const auto place = style == BoxStyle::Waiting ? m_messages.begin()
                       : message.byItself         ? m_messages.end()
                                                  : std::ranges::find(m_messages, true, &Message::byItself);
    if (old == m_messages.end())
        m_messages.insert(place, std::move(message));
    else
    {
        if (old > place)
        {
            // Moves the replaced entry forward and the ones between back by one: A, B, old becomes
            // old, A, B. An entry already before the place stays where it is.
            std::rotate(place, old, std::next(old));
            old = place;
        }
        *old = std::move(message);
    }
    ShowFirst();
    return s_lastNumber;
}

int CUIMsgBox::ShowLast(std::string_view text, AnswerCallback onAnswer)
{
    // Lives to the end of the function, so ShowFirst runs under it as well.
    const OthersAct others;
    CJ8UIEdit::ReleaseAllFocus();
    // Whatever was waiting is discarded unanswered.
    m_messages.clear();
    m_messages.push_back({.number = ++s_lastNumber,
                          .text = std::string(text),
                          .onAnswer = std::move(onAnswer),
                          .isLast = true});
    ShowFirst();
    return s_lastNumber;
}

void CUIMsgBox::ShowFirst()
{
    if (m_messages.empty())
    {
        m_shownNumber = 0;
        // Has to be the base version: the box's own SetVisible(false) calls ShowFirst, and the two
        // would call each other without end.
        return CJ8UIBase::SetVisible(false);
    }
    const Message& first = m_messages.front();
    // If the front is still the message on display, nothing is laid out again, so changes further
    // back do not disturb it.
    const int before = std::exchange(m_shownNumber, first.number);
    if (before == first.number)
        return;
    // Answer hides the box but leaves the shown number, so a number with a hidden box means that
    // this message comes right after an answer. Withdraw and Drop leave the box visible.
    const bool followsAnswer = before != 0 && !IsVisible();

    m_boxStyle = first.style;
    m_message->SetString(first.text);
    m_ok->SetVisible(first.IsQuestion());
    m_cancel->SetVisible(first.IsQuestion());
    m_centre->SetVisible(first.style == BoxStyle::Ok || first.style == BoxStyle::ThreeButtons);
    m_centre->SetText(GetUIString(kUIStringOk));
    m_ok->SetText(first.yes);
    m_cancel->SetText(first.no);
    // The order matters: fitting moves the centre button, the other two are placed by it, and the
    // box can be centred only once its height is final.
    FitToText();
    ArrangeButtons();
    CJ8UIBase::SetVisible(true);
    SetCenter(g_UIScreen.size.width / 2, g_UIScreen.size.height / 2);
    g_Attention.Renew(*this, first.byItself, first.byItself || followsAnswer || OthersAct::Now());
    if (IsAskedByOthers())
        g_Attention.TakeCare(*this);
}

void CUIMsgBox::Close(BoxAnswer answer)
{
    if (!m_messages.empty())
        Answer(m_messages.front().number, answer);
}

void CUIMsgBox::Close()
{
    // A message with only an OK button has no other answer to give; every other style counts as
    // cancelled.
    Close(m_boxStyle == BoxStyle::Ok ? BoxAnswer::Ok : BoxAnswer::Cancel);
}

// ---- Messages by their number

std::deque<CUIMsgBox::Message>::iterator CUIMsgBox::Find(int number)
{
    return std::ranges::find(m_messages, number, &Message::number);
}

bool CUIMsgBox::Holds(int number) const
{
    return std::ranges::count(m_messages, number, &Message::number) > 0;
}

void CUIMsgBox::Answer(int number, BoxAnswer answer)
{
    const auto message = Find(number);
    if (message == m_messages.end())
        return;

    // The callback is moved out and the message erased before the call, since the callback may
    // change the queue and leave the iterator invalid.
    const AnswerCallback onAnswer = std::move(message->onAnswer);
    const bool wasShown = number == m_shownNumber;
    m_messages.erase(message);
    // Hidden before the callback runs, so that a message shown from within it counts as following
    // an answer.
    if (wasShown)
        CJ8UIBase::SetVisible(false);
    if (onAnswer)
        onAnswer(answer);
    // If the callback has already brought up a new front message, its number is the shown one and
    // this does nothing.
    ShowFirst();
}

// Takes the message back without an answer: its callback is not run.
void CUIMsgBox::Withdraw(int number)
{
    if (const auto message = Find(number); message != m_messages.end())
        m_messages.erase(message);
    ShowFirst();
}

// The time runs from this call, even while the message waits behind others. A later call replaces
// the earlier limit, and Tick gives the answer Cancel once it has passed.
void CUIMsgBox::CancelAfter(int number, float seconds)
{
    if (const auto message = Find(number); message != m_messages.end())
        message->cancelledAt = GetElapsedTime() + seconds;
}

void CUIMsgBox::SetButtonTexts(int number, std::string_view yes, std::string_view no)
{
    const auto message = Find(number);
    if (message == m_messages.end())
        return;
    message->yes = yes;
    message->no = no;
    // ShowFirst skips a message that is already on display, so its buttons are changed here
    // directly.
    if (number == m_shownNumber)
    {
        m_ok->SetText(yes);
        m_cancel->SetText(no);
    }
}

void CUIMsgBox::SetAsker(int number, const Asker& asker)
{
    if (const auto message = Find(number); message != m_messages.end())
        message->asker = asker;
    // Show brings a message up before its asker is known, so the check made in ShowFirst is
    // repeated here.
    if (number == m_shownNumber && IsAskedByOthers())
        g_Attention.TakeCare(*this);
}

void CUIMsgBox::Drop(const auto& isMeant)
{
    // The box itself hides while an answer is being given.
    if (std::erase_if(m_messages, isMeant) > 0)
        ShowFirst();
}

void CUIMsgBox::EndWaiting()
{
    Drop(IsWaitingText);
}

void CUIMsgBox::DropQuestions()
{
    Drop([](const Message& message) { return message.IsQuestion(); });
}

void CUIMsgBox::DropLastQuestion()
{
    // Goes by style alone and takes out every such message in the queue, not just one.
    Drop([](const Message& message) { return message.style == BoxStyle::OkCancel; });
}

const Asker* CUIMsgBox::WhoAsks() const
{
    // Only the front message counts. The pointer leads into the queue and is good only while that
    // message stays there.
    return !m_messages.empty() && m_messages.front().IsQuestion() ? &m_messages.front().asker : nullptr;
}

bool CUIMsgBox::IsAskedByOthers() const
{
    const Asker* asker = WhoAsks();
    return asker && asker->Is(Asker::Others);
}

bool CUIMsgBox::Holds(Asker::Who who) const
{
    return std::ranges::any_of(m_messages, [who](const Message& message) { return message.asker.Is(who); });
}

void CUIMsgBox::DropQuestions(Asker::Who who)
{
    const auto isMeant = [who](const Message& message) {
        return message.IsQuestion() && message.asker.Is(who);
    };
    // Other askers' questions vanish without an answer, while those of an Npc are answered with
    // Cancel, so that their callbacks run. The loop goes over a copy because each answer changes
    // the queue; one that has gone meanwhile is not found by its number and is passed over.
    if (who != Asker::Npc)
        return Drop(isMeant);
    // Whoever walks away has refused, and the server may still wait for that.
    for (const Message& message : std::deque(m_messages))
        if (isMeant(message))
            Answer(message.number, BoxAnswer::Cancel);
}

void CUIMsgBox::DropQuestions(const CJ8UIBase& window)
{
    // Goes by the asker alone, whether or not the message is a question.
    Drop([&](const Message& message) { return message.asker.IsWithin(window); });
}

// ---- Keys

bool CUIMsgBox::TakesKey(Key key) const
{
    using Saying = Attention::Saying;
    const Asker* asker = WhoAsks();
    // Without a question at the front, the message counts as a notice. A waiting text takes no key
    // at all.
    const Saying what = !asker ? Saying::Notice : asker->Is(Asker::Npc) ? Saying::Price : Saying::Question;
    return IsVisible() && m_boxStyle != BoxStyle::Waiting && g_Attention.IsFor(*this, key, what);
}

// To be called only while a message is up, as after TakesKey has said yes, since it reads the
// front of the queue.
void CUIMsgBox::AnswerBy(Key key)
{
    // A mere notice that has come by itself goes, and the key still does what it was meant for, unless that
    // was the notice: the player has just sent what stands in the field.
    if (g_pFocusedEdit || !(m_messages.front().IsPlainNotice() && m_messages.front().byItself))
        g_pLocalInput->ClearKey(key);
    // Whoever agrees to what a window asks has sent what stands in its fields.
    if (const Asker* asker = WhoAsks();
        asker && key != Key::Escape && g_pFocusedEdit && asker->IsWithin(g_pFocusedEdit->GetWindow()))
        g_Attention.EndWriting(*g_pFocusedEdit);
    // Escape goes through the plain Close, so it cancels a question but confirms a message with
    // only an OK button. The other keys mean OK.
    if (g_Attention.CouldRead(*this, key))
        key == Key::Escape ? Close() : Close(BoxAnswer::Ok);
}

void CUIMsgBox::SetVisible(bool visible)
{
    // Visibility follows the queue. Hiding discards all messages without running their callbacks,
    // and showing has an effect only if one is queued.
    if (!visible)
        m_messages.clear();
    ShowFirst();
}

const std::string& CUIMsgBox::GetText() const
{
    return m_message->GetString();
}

// The buttons stay on the screen however long the text is.
void CUIMsgBox::FitToText()
{
    if (m_message->GetParent() != this)
        return;

    // Takes back the shift of the last waiting text first, so that the measuring starts from the
    // layout's own position.
    m_message->MoveOffset(0, -std::exchange(m_textDrop, 0));
    const int lacking = m_message->GetTextSize().height - m_message->GetHeight();
    // Grows at most to the height of the screen and shrinks at most by what was added before. A
    // text of 90 in a control of 60 adds 30 rows; a following text of 20 lacks -70, but only those
    // 30 are taken away.
    const int rows = std::max(std::min(lacking, g_UIScreen.size.height - GetHeight()), -m_addedHeight);
    // The bottom of the text is the height at which room is made, so the text itself grows and the
    // buttons below it move down.
    InsertRows(*this, m_message->GetRegion().bottom, rows);
    m_addedHeight += rows;
    m_message->SetClipRect(m_message->GetRegion());

    // Lowers a waiting text by half the way to the bottom of the unused centre button: a text
    // ending at 100 above a button ending at 140 drops by 20. For other styles the shift is still
    // 0 from above.
    if (m_boxStyle == BoxStyle::Waiting)
        m_textDrop = (m_centre->GetRegion().bottom - m_message->GetRegion().bottom) / 2;
    m_message->MoveOffset(0, m_textDrop);
}

void CUIMsgBox::ArrangeButtons()
{
    const Rect middle = m_centre->GetRegion();
    const bool three = m_boxStyle == BoxStyle::ThreeButtons;
    // Half the distance between the outer buttons. With a centre button 80 wide it is 48, which
    // leaves 8 on each side of that button; without one it is 4, so the two stand 8 apart.
    const int apart = three ? middle.Width() / 2 + kButtonGap : kButtonGap / 2;
    m_ok->SetPos(middle.Center().x - apart - m_ok->GetWidth(), middle.top);
    m_cancel->SetPos(middle.Center().x + apart, middle.top);
}
