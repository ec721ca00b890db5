/*
 * Follows one character and shows its MP as the place of a marker on a bar. Tick looks the
 * character up by g_occupationSid, shows or hides the window to match, and lets MoveMarker do the
 * rest.
 */
#include "windows/maps/UIOccupation.h"

#include "ui/ChildBinder.h"
#include "world/Occupation.h"
#include "world/characters/LifeEntity.h"
#include "world/characters/LifeEntityMgr.h"

#include <algorithm>

bool CUIOccupation::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const ChildBinder bind(*this, "CUIOccupation");
    bind.Control("jung");
    bind.Control("sa");
    m_winMarks = {bind.Control("jung_win").Hide(), bind.Control("sa_win").Hide()};
    m_marker = bind.Control("pos");
    m_bar = bind.Control("back_bar");
    return true;
}

void CUIOccupation::SetVisible(bool visible)
{
    if (!visible)
        for (CJ8UIBase* mark : m_winMarks)
            mark->SetVisible(false);
    CJ8UIBase::SetVisible(visible);
}

void CUIOccupation::Tick()
{
    const CLifeEntity* character = g_pLifeEntityMgr ? g_pLifeEntityMgr->Find(g_occupationSid) : nullptr;
    if (IsVisible() != (character != nullptr))
        SetVisible(character);
    if (character)
        MoveMarker(*character);
    CJ8UIBase::Tick();
}

void CUIOccupation::MoveMarker(const CLifeEntity& character)
{
    const int travel = m_bar->GetWidth() - m_marker->GetWidth();
    // At least 1, because it is divided by below.
    const int maximum = std::max(character.GetMaxMP(), 1);
    const int64_t percent = int64_t{std::clamp(character.GetMP(), 0, maximum)} * 100 / maximum;
    // With a bar of 200, a marker of 20 and 30 of 120 MP, the travel is 180 and 25 percent of it
    // gives 45.
    const int offset = static_cast<int>(travel * percent / 100);
    m_marker->SetPos(m_bar->GetPos().x + offset, m_marker->GetPos().y);

    const int before = std::exchange(m_offset, offset);
    // An offset of 0 counts as not yet placed, so the first move marks no winner.
    if (before == 0 || before == offset)
        return;
    m_winMarks[0]->SetVisible(offset < before);
    m_winMarks[1]->SetVisible(offset > before);
}
