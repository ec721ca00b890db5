/*
 * Shows one of two pictures, depending on a state, and draws the cool-down over it.
 */
#include "windows/shell/UIMenuSlot.h"

#include "ui/ChildBinder.h"

bool CUIMenuSlot::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    ChildBinder bind(*this, "CUIMenuSlot");
    m_pImageOff = &*bind.Control("Image_Off");
    m_pImageOn = &*bind.Control("Image_On");
    return true;
}

void CUIMenuSlot::SetOn(bool on)
{
    // Callers may come before Load. Testing one picture is enough, as Load sets both.
    if (!m_pImageOn)
        return;
    m_pImageOn->SetVisible(on);
    m_pImageOff->SetVisible(!on);
}

void CUIMenuSlot::SetImagePos(Point position)
{
    if (!m_pImageOn)
        return;
    m_pImageOn->SetPos(position);
    m_pImageOff->SetPos(position);
}

void CUIMenuSlot::Tick()
{
    if (!IsVisible())
        return;
    m_delayTimer.Tick();
    CJ8UIBase::Tick();
}

void CUIMenuSlot::Render()
{
    if (!IsVisible())
        return;
    CJ8UIBase::Render();
    // Drawn after the pictures, so that it lies on top of them.
    m_delayTimer.Render();
}
