#include "ui/Attention.h"

#include "base/Clock.h"
#include "input/HotkeyMgr.h"
#include "input/LocalInput.h"
#include "ui/J8UIEdit.h"
#include "ui/QuestionWnd.h"
#include "ui/UIHooks.h"
#include "ui/UIMsgBox.h"

namespace
{
constexpr float kReadingSeconds = 0.5f;
constexpr float kLongestReading = 2;
// For a click that another player waits for, or that lasts.
constexpr float kCarefulReading = 1;
constexpr float kLongestCare = 4;
constexpr float kTypingPause = 1;

constexpr Key kAnswerKeys[] = {Key::Enter, Key::KeypadEnter, Key::Escape};

bool IsEnter(Key key)
{
    return key == Key::Enter || key == Key::KeypadEnter;
}

bool IsAnswerKey(Key key)
{
    return std::ranges::count(kAnswerKeys, key) > 0;
}

bool AreInOneWindow(const CJ8UIEdit& one, const CJ8UIEdit& other)
{
    return &one.GetWindow() == &other.GetWindow();
}

bool AreWindowsShown()
{
    return !g_UIHooks.areWindowsShown || g_UIHooks.areWindowsShown();
}
}  // namespace

Attention::Attention() : m_presses([this](const platform::Event& event) { OnEvent(event); }) {}

void Attention::Reset()
{
    m_news.clear();
    m_written.clear();
    m_writtenAt = m_typingUntil = m_typingLostUntil = m_secondEnterUntil = {};
    m_writesOn = m_isSecondEnter = false;
}

void Attention::OnEvent(const platform::Event& event)
{
    const auto* key = std::get_if<platform::KeyEvent>(&event);
    const auto* button = std::get_if<platform::MouseButtonEvent>(&event);
    if (!(key && key->down) && !(button && button->down))
        return;
    // Alone it writes nothing, though it repeats itself for as long as it is held.
    if (key && g_HotkeyMgr.IsModifier(ToKeyCode(key->key)))
        return;
    const TimePoint now = GetElapsedTime();
    m_writesOn = key != nullptr;
    // An Enter or a click ends what is being typed, or leads to something to type into.
    const bool goesOn = (key && !IsAnswerKey(key->key)) || !IsTyping();
    m_typingUntil = goesOn ? now + kTypingPause : TimePoint{};
    const bool isEnter = key && IsEnter(key->key);
    if (isEnter && !key->repeat)
        m_isSecondEnter = now < m_secondEnterUntil;
    // Whoever presses it again and again gets through all the same.
    if (!isEnter || !m_isSecondEnter)
        m_secondEnterUntil = isEnter ? now + kReadingSeconds : TimePoint{};
    if (button)
        m_typingLostUntil = {};
}

bool Attention::IsTyping()
{
    return g_pFocusedEdit || (g_UIHooks.isTypedInto && g_UIHooks.isTypedInto());
}

bool Attention::IsWriting() const
{
    return IsTyping() && (m_writesOn || !g_pFocusedEdit);
}

void Attention::NoteWriting(CJ8UIEdit& field)
{
    m_writtenAt = GetElapsedTime();
    EndWriting(field);
    m_written.emplace_back(&field);
}

void Attention::EndWriting(const CJ8UIEdit& field)
{
    std::erase_if(m_written,
                  [&](const CJ8UIEdit* written) { return !written || AreInOneWindow(*written, field); });
}

bool Attention::IsWritten(const CJ8UIEdit& field) const
{
    return std::ranges::any_of(
        m_written, [&](const CJ8UIEdit* written) { return written && AreInOneWindow(*written, field); });
}

void Attention::Renew(CJ8UIBase& window)
{
    Renew(window, OthersAct::Now(), OthersAct::Now());
}

void Attention::Renew(CJ8UIBase& window, bool byItself, bool mustBeRead)
{
    const TimePoint now = GetElapsedTime();
    const TimePoint readAt = now + (mustBeRead ? kReadingSeconds : 0);
    std::erase_if(m_news, [&](const News& news) { return !news.window || news.window == &window; });
    m_news.push_back(
        {&window, byItself, mustBeRead, false, IsSeen(window), now, readAt, now + kCarefulReading, readAt});
}

void Attention::TakeCare(const CJ8UIBase& window)
{
    for (News& news : m_news)
        news.needsCare |= news.window == &window;
}

bool Attention::IsSeen(const CJ8UIBase& window)
{
    return window.IsShown() && AreWindowsShown();
}

void Attention::Tick()
{
    for (News& news : m_news)
    {
        const bool wasSeen = std::exchange(news.isSeen, news.window && IsSeen(*news.window));
        if (!news.isSeen || wasSeen)
            continue;
        news.seenAt = GetElapsedTime();
        news.readAt = news.seenAt + kReadingSeconds;
        news.readWithCareAt = news.seenAt + kCarefulReading;
    }
}

const Attention::News* Attention::Find(const CJ8UIBase& window) const
{
    const auto news = std::ranges::find(m_news, &window, [](const News& each) { return each.window.Get(); });
    return news == m_news.end() ? nullptr : &*news;
}

bool Attention::CouldRead(const CJ8UIBase& window, Key key) const
{
    if (IsEnter(key) && m_isSecondEnter)
        return false;
    const News* news = Find(window);
    if (!news || !news->mustBeRead)
        return true;
    const bool isCareful = news->needsCare && key == Key::None;
    return news->isSeen && GetElapsedTime() >= (isCareful ? news->readWithCareAt : news->readAt);
}

void Attention::ReadLater(const CJ8UIBase& window)
{
    const TimePoint now = GetElapsedTime();
    for (News& news : m_news)
    {
        if (news.window != &window)
            continue;
        news.readWithCareAt = std::min(now + kCarefulReading, news.seenAt + kLongestCare);
        // A key waits no longer for that.
        if (now < news.readAt)
            news.readAt = std::min(now + kReadingSeconds, news.seenAt + kLongestReading);
    }
}

bool Attention::IsFor(const CJ8UIBase& window, Key key, Saying what) const
{
    const News* news = Find(window);
    if (!news || !news->byItself)
        // Who has gone on writing since then means the text.
        return IsAnswerKey(key) && !(news && g_pFocusedEdit && m_writtenAt > news->writtenOnAfter);

    // Where a field has nothing new to send, a notice may be what its last text has led to.
    const bool isFree =
        !IsTyping() || (what == Saying::Notice && g_pFocusedEdit && !IsWritten(*g_pFocusedEdit));
    return IsEnter(key) && what != Saying::Question && isFree && CouldRead(window, key);
}

void Attention::LoseTyping()
{
    const TimePoint now = GetElapsedTime();
    if (now < m_typingUntil)
        m_typingLostUntil = now + kTypingPause;
}

void Attention::DropLostTyping()
{
    const TimePoint now = GetElapsedTime();
    if (now >= m_typingLostUntil || IsTyping() || g_pLocalInput->NoKeyPressed())
        return;
    const bool isEnd = std::ranges::any_of(g_pLocalInput->PressedKeys(), IsAnswerKey);
    m_typingLostUntil = isEnd ? TimePoint{} : std::max(m_typingLostUntil, now + kTypingPause / 2);
    for (const Key key : g_pLocalInput->PressedKeys())
        g_pLocalInput->ClearKey(key);
}

void OthersAct::Begin()
{
    s_now = true;
    s_wasTyping = Attention::IsTyping();
}

void OthersAct::End()
{
    s_now = false;
    if (s_wasTyping && !Attention::IsTyping())
        g_Attention.LoseTyping();
}

bool IsAnswer(Key key)
{
    return (g_pMsgBox && g_pMsgBox->TakesKey(key)) || QuestionWnd::GetOpen(key);
}

void ReadAnswers()
{
    g_Attention.Tick();
    // Nobody agrees to what is hidden.
    if (!AreWindowsShown())
        return;
    g_Attention.DropLostTyping();
    for (const Key key : kAnswerKeys)
    {
        if (!g_pLocalInput->WasKeyPressed(key))
            continue;
        if (g_pMsgBox && g_pMsgBox->TakesKey(key))
            g_pMsgBox->AnswerBy(key);
        // What the box has taken is gone.
        QuestionWnd* question = QuestionWnd::GetOpen(key);
        if (question && g_pLocalInput->WasKeyPressed(key))
            question->AnswerBy(key);
    }
}
