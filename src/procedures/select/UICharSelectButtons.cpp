/*
 * Binds the buttons at the foot of character select and passes clicks to the active procedure.
 * Load ties each button's index to the Button enum, which OnClick switches on.
 */
#include "procedures/select/UICharSelectButtons.h"

#include "data/Texts.h"
#include "procedures/GameProcCharacterSelect.h"
#include "ui/ChildBinder.h"

namespace
{

// In the order of Button: Enter shows text 5, Delete 108, BackToLogin 3 and Create 4. A change to
// the enum has to be repeated here.
constexpr int32_t kCaptions[CUICharSelectButtons::Count] = {5, 108, 3, 4};

}  // namespace

bool CUICharSelectButtons::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind = ChildBinder(*this, "CUICharSelectButtons").Optional();
    m_pButtons = bind.Buttons<Count>("Button_%d").OnClick([this](int i) { OnClick(static_cast<Button>(i)); });
    for (size_t i = 0; i < m_pButtons.size(); ++i)
        m_pButtons[i]->SetText(GetUIString(kCaptions[i]));
    SetAllStates(UIState::Normal);
    return true;
}

void CUICharSelectButtons::SetAllStates(UIState state)
{
    for (CJ8UIButton* button : m_pButtons)
        button->SetState(state);
}

void CUICharSelectButtons::SetButtonState(Button button, UIState state)
{
    m_pButtons[button]->SetState(state);
}

void CUICharSelectButtons::OnClick(Button button)
{
    // Without an active procedure a click does nothing, not even for BackToLogin.
    CGameProcCharacterSelect* procedure = CGameProcCharacterSelect::Active();
    if (!procedure)
        return;

    switch (button)
    {
    case Enter: procedure->EnterWithSelected(); break;
    case Delete: procedure->AskToDelete(); break;
    case Create: procedure->StartCreation(); break;
    case BackToLogin:
        CGameProc::BackToLogin();
        // Disables the whole bar, so that no second choice follows while the login screen is on
        // its way.
        SetAllStates(UIState::Disabled);
        break;
    // Not a button; listed so that the switch covers the whole enum.
    case Count: break;
    }
}
