/*
 * Passes a held mouse button on to the character select procedure as a turn of the preview. Load
 * finds the two buttons, and MouseProc tests them on each call.
 */
#include "procedures/select/UICharSelectRotate.h"

#include "procedures/GameProcCharacterSelect.h"
#include "ui/ChildBinder.h"

bool CUICharSelectRotate::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    m_pTurnButtons = ChildBinder(*this, "CUICharSelectRotate").Optional().Buttons<2>("Button_%d");
    return true;
}

MouseResult CUICharSelectRotate::MouseProc(MouseFlags flags, Point point, Point previous)
{
    CGameProcCharacterSelect* procedure = CGameProcCharacterSelect::Active();
    // An exact match, so a held left button combined with another flag does not turn anything.
    if (procedure && flags == mouse::kLeftHeld)
    {
        if (m_pTurnButtons[0]->IsIn(point))
            procedure->RotatePreview(true);
        else if (m_pTurnButtons[1]->IsIn(point))
            procedure->RotatePreview(false);
    }
    return CJ8UIBase::MouseProc(flags, point, previous);
}
