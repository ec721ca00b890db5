/*
 * A menu of three buttons for the selected group, which hides itself on a click and leaves the
 * work to the messenger.
 */
#include "windows/messenger/UIMSNGroupMenu.h"

#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/messenger/UIMessanger.h"

bool CUIMSNGroupMenu::Load(LoadContext& file)
{
    constexpr int32_t kTextButtons[] = {160, 161, 162};

    if (!CJ8UIBase::Load(file))
        return false;
    const auto buttons =
        ChildBinder(*this, "CUIMSNGroupMenu").Buttons<3>("Button_%d").OnClick([this](int i) { OnButton(i); });
    for (size_t i = 0; i < buttons.size(); ++i)
        buttons[i]->SetText(GetUIString(kTextButtons[i]));
    return true;
}

void CUIMSNGroupMenu::OnButton(int index)
{
    SetVisible(false);
    // Button 0 deletes the group. Buttons 1 and 2 both open the name window, with true for 1 and
    // false for 2.
    if (index == 0)
        m_messenger.DeleteSelectedGroup();
    else
        m_messenger.OpenGroupName(index == 1);
}

void CUIMSNGroupMenu::Tick()
{
    if (IsVisible())
        CJ8UIBase::Tick();
}
