#include "windows/character/UIInfoPanel.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/community/UIPost.h"
#include "windows/community/UIPostSub.h"
#include "windows/shell/UIHandler.h"

namespace
{
constexpr float kBlinkLit = 1.0f;
constexpr float kBlinkCycle = 1.5f;

// The mail windows follow the bag, and give way to every other window.
template <class Mail>
void AdjustMailWindow(InfoButton applied)
{
    Mail* window = g_pUIHandler->IfVisible<Mail>();
    if (window && applied == InfoButton::Inventory)
        window->UpdatePos();
    else if (window)
        window->SetVisible(false);
}
}  // namespace

CUIInfoPanel::CUIInfoPanel(std::string_view className, InfoButton first, int32_t firstLabel)
    : m_className(className), m_first(first), m_firstLabel(firstLabel)
{}

bool CUIInfoPanel::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    ChildBinder bind(*this, m_className);
    const auto buttons = bind.Controls<kButtonCount>("Button_%d").OnClick([this](int index) {
        SetInfo(static_cast<InfoButton>(static_cast<int>(m_first) + index), !m_entries[index].on);
    });
    const auto labels = bind.Texts<kButtonCount>("sz_%d");
    const auto alerts = bind.Within("Bg_Base").Controls<kButtonCount>("image_%d").Hide();
    for (size_t i = 0; i < kButtonCount; ++i)
    {
        m_entries[i] = {.button = buttons[i], .alertImage = alerts[i]};
        labels[i]->SetString(GetUIString(m_firstLabel + static_cast<int32_t>(i)));
    }
    return true;
}

bool CUIInfoPanel::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    if (!g_pUIHandler->IsAnyVisible<CUIBoardGame, CUIItemExchange>())
        CJ8UIBase::ReceiveMessage(sender, message);
    return true;
}

std::optional<size_t> CUIInfoPanel::IndexOf(InfoButton button) const
{
    const size_t index = static_cast<size_t>(button) - static_cast<size_t>(m_first);
    return index < kButtonCount ? std::optional(index) : std::nullopt;
}

void CUIInfoPanel::SetInfo(InfoButton button, bool on)
{
    if (!IndexOf(button))
        return;
    StoreToggle(button, on);
    ApplyButton(button);
}

void CUIInfoPanel::StoreToggle(InfoButton button, bool on)
{
    if (const std::optional<size_t> index = IndexOf(button))
        m_entries[*index].on = on;
}

bool CUIInfoPanel::IsOn(InfoButton button) const
{
    const std::optional<size_t> index = IndexOf(button);
    return index && m_entries[*index].on;
}

void CUIInfoPanel::ApplyButton(InfoButton button)
{
    if (const std::optional<size_t> index = IndexOf(button))
    {
        Entry& entry = m_entries[*index];
        ShowWindow(button, entry.on);
        entry.on = WindowOf(button).IsVisible();  // it may have refused
        AdjustMailWindow<CUIPost>(button);
        AdjustMailWindow<CUIPostSub>(button);
        entry.alert.Stop();
    }
    else if (button == InfoButton::All)
    {
        for (Entry& entry : m_entries)
            entry = {.button = entry.button, .alertImage = entry.alertImage};
    }
}

void CUIInfoPanel::StartAlert(InfoButton button)
{
    if (const std::optional<size_t> index = IndexOf(button))
        m_entries[*index].alert.Start();
}

Point CUIInfoPanel::GetButtonPos(InfoButton button) const
{
    const std::optional<size_t> index = IndexOf(button);
    return index ? m_entries[*index].button->GetPos() : Point{};
}

void CUIInfoPanel::SetButtonTooltip(InfoButton button, std::string_view text)
{
    if (const std::optional<size_t> index = IndexOf(button))
        m_entries[*index].button->SetTooltipText(text);
}

void CUIInfoPanel::Tick()
{
    if (!IsVisible())
        return;

    for (Entry& entry : m_entries)
    {
        entry.button->SetState(entry.on ? UIState::Down : UIState::Normal);
        entry.alertImage->SetVisible(entry.alert.IsRunning() && entry.alert.IsLit(kBlinkLit, kBlinkCycle));
    }
    CJ8UIBase::Tick();
}
