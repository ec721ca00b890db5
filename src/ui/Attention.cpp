#include "ui/Attention.h"

#include "base/Clock.h"
#include "input/LocalInput.h"
#include "ui/J8UIEdit.h"
#include "ui/QuestionWnd.h"
#include "ui/UIHooks.h"
#include "ui/UIMsgBox.h"

namespace
{
constexpr float kReadingSeconds = 0.5f;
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
}  // namespace

Attention::Attention() : m_presses([this](const platform::Event& event) { OnEvent(event); }) {}

void Attention::Reset()
{
    m_news.clear();
    m_typingUntil = m_typingLostUntil = m_secondEnterUntil = {};
}

void Attention::OnEvent(const platform::Event& event)
{
    const auto* key = std::get_if<platform::KeyEvent>(&event);
    const auto* button = std::get_if<platform::MouseButtonEvent>(&event);
    if (!(key && key->down) && !(button && button->down))
        return;
    const TimePoint now = GetElapsedTime();
    // An Enter or a click ends what is being typed, or leads to something to type into.
    const bool goesOn = (key && !IsAnswerKey(key->key)) || !IsTyping();
    m_typingUntil = goesOn ? now + kTypingPause : TimePoint{};
    m_secondEnterUntil = key && IsEnter(key->key) ? now + kReadingSeconds : TimePoint{};
    if (button)
        m_typingLostUntil = {};
    // Who types on beside a question has turned away from it.
    if (key && !IsAnswerKey(key->key) && IsTyping())
        for (News& news : m_news)
            news.byItself = true;
}

bool Attention::IsTyping()
{
    return g_pFocusedEdit || (g_UIHooks.isTypedInto && g_UIHooks.isTypedInto());
}

void Attention::Renew(CJ8UIBase& window)
{
    Renew(window, OthersAct::Now(), OthersAct::Now());
}

void Attention::Renew(CJ8UIBase& window, bool byItself, bool mustBeRead)
{
    const TimePoint readAt = GetElapsedTime() + (mustBeRead ? kReadingSeconds : 0);
    std::erase_if(m_news, [&](const News& news) { return !news.window || news.window == &window; });
    m_news.push_back({&window, byItself, readAt, std::max(readAt, m_secondEnterUntil)});
}

const Attention::News* Attention::Find(const CJ8UIBase& window) const
{
    const auto news = std::ranges::find(m_news, &window, [](const News& each) { return each.window.Get(); });
    return news == m_news.end() ? nullptr : &*news;
}

bool Attention::CouldRead(const CJ8UIBase& window, Key key) const
{
    const News* news = Find(window);
    return !news || GetElapsedTime() >= (IsEnter(key) ? news->enterReadAt : news->readAt);
}

bool Attention::IsFor(const CJ8UIBase& window, Key key, bool isAskedByOthers) const
{
    const News* news = Find(window);
    const bool isOwn = !news || !news->byItself;
    return isOwn ? IsAnswerKey(key) : IsEnter(key) && !isAskedByOthers && !IsTyping() && CouldRead(window);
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

OthersAct::OthersAct() : m_before(std::exchange(s_now, true)), m_wasTyping(Attention::IsTyping()) {}

OthersAct::~OthersAct()
{
    s_now = m_before;
    if (m_wasTyping && !Attention::IsTyping())
        g_Attention.LoseTyping();
}

bool IsAnswer(Key key)
{
    return (g_pMsgBox && g_pMsgBox->TakesKey(key)) || QuestionWnd::GetOpen(key);
}

void ReadAnswers()
{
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
