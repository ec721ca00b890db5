/*
 * Keeps the delays on the bar's icons in step with the cool-downs of skills and items. The global
 * delay is stored as a start and a length, so that an icon placed later can still join it. A delay
 * of one skill goes to the skill book as well as to its icons, and SyncSkillDelays brings the
 * book's cool-downs back onto the bar.
 */
#include "windows/shell/UIQuickSlot.h"

#include "base/Clock.h"
#include "data/TableMgr.h"
#include "windows/character/UISkillItem.h"
#include "world/items/ItemKinds.h"

namespace
{
void StartDelay(CUIItemIcon& icon, float seconds)
{
    icon.delay.Start(seconds, 0, true, CDelayTimer::kDefaultFlashLength);
}

bool IsSkill(const UIPtr<CUIItemIcon>& icon)
{
    return icon && icon->GetIconKind() == IconKind::Skill;
}
}  // namespace

void CUIQuickSlot::StartGlobalDelay(uint32_t seconds)
{
    m_globalDelayStart = GetElapsedTime();
    m_globalDelayLength = static_cast<float>(seconds);
    g_SkillBook.StartSharedCoolDown(m_globalDelayLength);
    for (const UIPtr<CUIItemIcon>& icon : m_pSlot)
    {
        // A length of zero wipes the delay of every skill on the bar, its own cool-down included.
        if (IsSkill(icon) && seconds == 0)
            icon->delay.Reset();
        else if (IsSkill(icon))
            ApplyGlobalDelay(*icon);
    }
    RefreshPage();
}

// A longer delay of the skill's own runs on.
void CUIQuickSlot::ApplyGlobalDelay(CUIItemIcon& icon) const
{
    // Started at 100 with a length of 3, the delay has 1 second left at 102. An icon with 0.5 left
    // is set to that, while one with 5 left keeps its own.
    const float remaining = m_globalDelayStart + m_globalDelayLength - GetElapsedTime();
    if (icon.delay.GetRemaining() < remaining)
        icon.delay.Start(m_globalDelayLength, remaining, false, CDelayTimer::kDefaultFlashLength);
}

void CUIQuickSlot::StartSkillDelay(int32_t skillId, float seconds)
{
    LearnedSkill* skill = g_SkillBook.FindSkill(skillId);
    if (!SkillTable::Find(skillId) || !skill)
        return;

    // Zero means the skill book decides the length, and a skill for which it has none leaves the
    // icons as they are. Any other value replaces the book's cool-down.
    if (seconds == 0)
        seconds = g_SkillBook.StartCoolDown(skillId).value_or(0);
    else
        skill->coolDown = {GetElapsedTime(), seconds};
    if (seconds <= 0)
        return;
    for (CUIItemIcon* icon : IconsOf(IconKind::Skill, skillId))
        StartDelay(*icon, seconds);
    RefreshPage();
}

void CUIQuickSlot::StartSharedDelay(float seconds)
{
    for (const UIPtr<CUIItemIcon>& icon : m_pSlot)
        if (icon && KindOf(icon->GetItemKind()).Is(item_trait::kSharesDelay))
            StartDelay(*icon, seconds);
    RefreshPage();
}

void CUIQuickSlot::SyncSkillDelays()
{
    for (const UIPtr<CUIItemIcon>& icon : m_pSlot)
    {
        if (!IsSkill(icon))
            continue;
        if (const LearnedSkill* learned = g_SkillBook.FindSkill(icon->item.itemId))
            icon->delay.SetState(OverlayOf(learned->coolDown));
    }
    RefreshPage();
}
