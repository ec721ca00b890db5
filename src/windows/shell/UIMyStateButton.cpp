/*
 * Mirrors the player's state lights in a row of pictures and turns presses on the icons into
 * toggles. Load binds the icons, and LoadMenuSlots, which needs their positions, comes after it.
 * Tick then compares the lights with m_shown and switches the pictures when they differ.
 */
#include "windows/shell/UIMyStateButton.h"

#include "base/Changed.h"
#include "data/CommonMessages.h"
#include "data/Texts.h"
#include "ui/ChildBinder.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIMenuSlot.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kPictureRows[] = {39, 40, 43, 47};
constexpr int32_t kTextRunTip = 706;
}  // namespace

CUIMyStateButton::CUIMyStateButton()
{
    // The slots exist from the start, so Tick can reach them before their pictures are loaded;
    // SetOn does nothing until then.
    for (UIPtr<CUIMenuSlot>& slot : m_pMenuSlot)
        slot = MakeUI<CUIMenuSlot>();
}

bool CUIMyStateButton::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    m_pIcon = ChildBinder(*this, "CUIMyStateButton").Controls<StateLights::kCount>("icon_%d");
    SetTooltip(StateButton::Run, GetUIString(kTextRunTip));
    return true;
}

void CUIMyStateButton::LoadMenuSlots()
{
    for (size_t i = 0; i < StateLights::kCount; ++i)
    {
        const BottomMenuRow* row = BottomMenuTable::Find(kPictureRows[i]);
        // A button without a picture keeps an unloaded slot. It can still be clicked, since the
        // mouse is tested against the icon.
        if (!row || row->text == "null")
            continue;

        CUIMenuSlot& slot = *m_pMenuSlot[i];
        slot.Init(this);
        slot.LoadFromFile(row->text);
        slot.SetEnabled(false);  // the button under it shows the tooltip
        // Tick may have taken the lights over before the pictures existed, and it would not report
        // them again, so the current state is set here.
        slot.SetOn(m_shown.IsOn(static_cast<StateButton>(i)));
        slot.SetImagePos(m_pIcon[i]->GetPos());
    }
}

void CUIMyStateButton::Tick()
{
    if (g_pMyPlayer && Changed(m_shown, g_pMyPlayer->m_stateLights))
    {
        for (size_t i = 0; i < StateLights::kCount; ++i)
            m_pMenuSlot[i]->SetOn(m_shown.IsOn(static_cast<StateButton>(i)));
    }
    CJ8UIBase::Tick();
}

void CUIMyStateButton::SetTooltip(StateButton button, std::string_view text)
{
    m_pIcon[static_cast<size_t>(button)]->SetTooltipText(text);
}

MouseResult CUIMyStateButton::MouseProc(MouseFlags flags, Point point, Point previous)
{
    for (size_t i = 0; i < StateLights::kCount; ++i)
    {
        // Tested before the base class sees the mouse, and a hit ends the method, so one press
        // toggles one state at most.
        if (TakesMouse() && (flags & mouse::kLeftPress) && m_pIcon[i]->IsIn(point))
        {
            OnStateClick(static_cast<StateButton>(i));
            return kMouseTaken;
        }
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}

void CUIMyStateButton::OnStateClick(StateButton button)
{
    // An open personal shop blocks every state button. Otherwise a button other than the three
    // below does nothing.
    if (g_pUIHandler->IsAnyVisible<CUIPersonShop>())
        Refuse(kMessageFinishFirst);
    else if (button == StateButton::Run)
        g_pMyPlayer->ToggleRun(false);
    else if (button == StateButton::LightStep)
        g_pMyPlayer->ToggleLightStep(false);
    else if (button == StateButton::AttackRepeat)
        g_pMyPlayer->ToggleAttackRepeat();
}
