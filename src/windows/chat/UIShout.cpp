/*
 * Shows one shout at a time in a banner. Both public ways in end in Show, which fills the texts,
 * fits the background and notes the time; Tick then works out from the age alone whether the texts
 * are lit and when the banner goes. A new shout replaces the old one and starts its time again.
 */
#include "windows/chat/UIShout.h"

#include "base/Clock.h"
#include "ui/ChildBinder.h"
#include "windows/chat/ChatTags.h"

namespace
{
// In milliseconds.
constexpr int64_t kSteadyTime = 12'000;
constexpr int64_t kLifeTime = 20'000;
constexpr int64_t kBlinkPeriod = 1'400;
constexpr int64_t kBlinkDarkTime = 400;
}  // namespace

bool CUIShout::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIShout");
    // The layout has a second banner, which is never used.
    for (const std::string_view id : {"Text_String_1", "Text_String_2", "image_0", "image_1"})
        bind.Control(id).Hide();
    m_background = bind.Control("image_2").Hide();
    // Kept because Show resizes the background; growing from its current height would add up from
    // shout to shout.
    m_backgroundHeight = m_background->GetHeight();
    m_name = bind.Text("Text_String_3").Hide();
    m_text = bind.Text("Text_String_4").Hide();
    SetEnabled(false);
    SetVisible(false);
    return true;
}

void CUIShout::ShowShout(std::string_view text)
{
    const std::string_view name = chat_tags::GetBracketText(text);
    // The name has its own control, so its first occurrence is cut from the text.
    if (!name.empty())
        Show(name, std::string(text).erase(text.find(name), name.size()));
    else if (!text.empty())
    {
        // A banner that is up is emptied, and goes when its time is over.
        m_name->SetString("");
        m_text->SetString("");
    }
}

void CUIShout::ShowShoutFrom(std::string_view name, std::string_view text)
{
    if (!name.empty() && !text.empty())
        Show(name, text);
}

void CUIShout::Show(std::string_view name, std::string_view text)
{
    m_name->SetString(name);
    m_text->SetString(text);
    // Measured after the new text is set. A text 30 high in a control of 12 makes the background
    // 18 higher.
    const int furtherLines = std::max(m_text->GetTextSize().height - m_text->GetHeight(), 0);
    m_background->SetSize(m_background->GetWidth(), m_backgroundHeight + furtherLines);
    m_background->SetVisible(true);
    ShowTexts(true);
    m_shownAt = Clock::Milliseconds();
    SetVisible(true);
}

void CUIShout::ShowTexts(bool show)
{
    m_name->SetVisible(show);
    m_text->SetVisible(show);
}

void CUIShout::Tick()
{
    if (!IsVisible())
        return;

    const int64_t age = Clock::Milliseconds() - m_shownAt;
    if (age > kLifeTime)
        return SetVisible(false);
    // Each period begins dark: at 12,700 the remainder is 100 and the texts are hidden, at 13,000
    // it is 400 and they show.
    if (age > kSteadyTime)
        ShowTexts(age % kBlinkPeriod >= kBlinkDarkTime);
    CJ8UIBase::Tick();
}
