/*
 * Runs a row of five info buttons that mirror the state of their windows. Load binds the buttons,
 * labels and alert images by index, and IndexOf and ButtonAt translate between such an index and
 * an InfoButton, counting from m_first. A click goes to the UI handler, and Tick reads the
 * resulting state back from it. Load must have succeeded before the buttons are used, since the
 * entries hold null pointers until then.
 */
#include "windows/character/UIInfoPanel.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"

namespace
{
constexpr float kBlinkLit = 1.0f;
constexpr float kBlinkCycle = 1.5f;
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
        g_pUIHandler->ToggleInfo(ButtonAt(static_cast<size_t>(index)));
    });
    const auto labels = bind.Texts<kButtonCount>("sz_%d");
    const auto alerts = bind.Within("Bg_Base").Controls<kButtonCount>("image_%d").Hide();
    for (size_t i = 0; i < kButtonCount; ++i)
    {
        m_entries[i] = {.button = buttons[i], .alertImage = alerts[i]};
        // The labels are consecutive strings: with a first label of 773, the fifth button gets
        // 777.
        labels[i]->SetString(GetUIString(m_firstLabel + static_cast<int32_t>(i)));
    }
    return true;
}

bool CUIInfoPanel::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    // While one of these windows is open the message is dropped, yet still reported as handled.
    if (!IsAnyOpen(while_open::kHoldsButtons))
        CJ8UIBase::ReceiveMessage(sender, message);
    return true;
}

std::optional<size_t> CUIInfoPanel::IndexOf(InfoButton button) const
{
    // Unsigned on purpose: a button before m_first wraps round to a huge index, so the one
    // comparison below rejects both sides. With m_first at 5, button 7 gives 2, while 4 and 10
    // give nothing.
    const size_t index = static_cast<size_t>(button) - static_cast<size_t>(m_first);
    return index < kButtonCount ? std::optional(index) : std::nullopt;
}

void CUIInfoPanel::StartAlert(InfoButton button)
{
    if (const std::optional<size_t> index = IndexOf(button))
        m_entries[*index].alert.Start();
}

void CUIInfoPanel::StopAlert(InfoButton button)
{
    if (const std::optional<size_t> index = IndexOf(button))
        m_entries[*index].alert.Stop();
}

void CUIInfoPanel::StopAlerts()
{
    for (Entry& entry : m_entries)
        entry.alert.Stop();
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

    for (size_t i = 0; i < kButtonCount; ++i)
    {
        Entry& entry = m_entries[i];
        // Set anew on each tick, so a click needs no state change of its own.
        entry.button->SetState(g_pUIHandler->IsInfoOn(ButtonAt(i)) ? UIState::Down : UIState::Normal);
        entry.alertImage->SetVisible(entry.alert.IsRunning() && entry.alert.IsLit(kBlinkLit, kBlinkCycle));
    }
    CJ8UIBase::Tick();
}
