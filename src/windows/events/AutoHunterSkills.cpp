// The skills that the hunter uses in turn, and when it gives one up.

#include "base/Clock.h"
#include "data/TableMgr.h"
#include "windows/events/AutoHunter.h"
#include "world/AutoHunt.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/characters/SkillArea.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"
#include "world/player/SkillBook.h"

#include <algorithm>

namespace
{
constexpr int kMostReachFailures = 5;
constexpr int kMostActFailures = 15;
// How long a skill that the server does not take gives way to others, and one for friends that could be
// used again at once gives way to the fight.
constexpr float kRestSeconds = 15;

bool IsAttack(const SkillTableRow& skill)
{
    return static_cast<TargetType>(skill.targetType) == TargetType::Enemy;
}

// Around whom a skill for the ground belongs: the enemy, or the player with its friends.
const CLifeEntity* CentreOf(const SkillTableRow& skill)
{
    return IsAttack(skill) ? FindCombatant(g_pLifeEntityMgr->GetTargetSID()) : g_pMyPlayer;
}

// The player walks up to a target by itself, but not to a spot.
bool IsSpotTooFar(int32_t skillId)
{
    const CMyPlayer& me = *g_pMyPlayer;
    const SkillTableRow* skill = SkillTable::Find(skillId);
    const CLifeEntity* target = skill && IsAimedAtGround(*skill) ? CentreOf(*skill) : nullptr;
    if (!target)
        return false;
    const float range = CMyPlayer::SkillRange(skill, me.m_buffs, g_SkillBook.GetSkillLevel(skillId));
    return target->GetPosition().FlatDistance(me.GetPosition()) > range;
}

// The hunter points where the player would click on the ground.
SkillResult UseSkill(int32_t id)
{
    const SkillTableRow* skill = SkillTable::Find(id);
    if (!skill || !IsAimedAtGround(*skill))
        return g_pMyPlayer->UseSkill(id);
    const CLifeEntity* target = CentreOf(*skill);
    return target ? g_pMyPlayer->ExecuteSkill(id, &target->GetPosition(), kNoSid, true)
                  : SkillResult::Refused;
}
}  // namespace

void CAutoHunter::ListSkills()
{
    m_skills.clear();
    m_cursor = 0;
    m_blockedSkills.clear();
    m_lastSkill.reset();
    m_reachFailures = m_actFailures = 0;
    m_furySentAt.reset();

    const auto& chosen = g_AutoHunt.options.skills.skills;
    for (size_t choice = 0; choice < chosen.size(); ++choice)
    {
        const int32_t id = chosen[choice].itemId;
        if (const LearnedSkill* learned = id != 0 ? g_SkillBook.FindSkill(id) : nullptr)
            m_skills.push_back({id, choice, GetElapsedTime() + learned->coolDown.Remaining()});
    }
}

bool CAutoHunter::AutoSkillStep()
{
    CMyPlayer& me = *g_pMyPlayer;
    if (me.HasBuff(BuffKind::Confused))
        return false;
    // One that waits for the body to be free may not wait for ever.
    if (const int waiting = me.IsAiming() ? me.m_skillInHand.aimedId : me.m_click.skillId; waiting != 0)
        if (const LearnedSkill* learned = g_SkillBook.FindSkill(waiting);
            learned && !learned->coolDown.IsRunning())
            return OnAutoFailure(SkillResult::NotNow);
    if (UseFuryAutoSkill())
        return true;

    if (!g_AutoHunt.options.skills.inOrder)
        m_cursor = 0;
    for (size_t tries = m_skills.size(); tries > 0; --tries, ++m_cursor)
    {
        if (m_cursor >= m_skills.size())
            m_cursor = 0;
        const AutoSkill& next = m_skills[m_cursor];
        if (IsAutoSkillBlocked(m_cursor) || next.readyTime >= GetElapsedTime() || IsSpotTooFar(next.id))
            continue;
        if (const std::optional<bool> used = TrySkill(m_cursor))
            return *used;
    }
    return false;
}

// Nothing when the next skill should have a try.
std::optional<bool> CAutoHunter::TrySkill(size_t index)
{
    CMyPlayer& me = *g_pMyPlayer;
    const SkillResult result = UseSkill(m_skills[index].id);
    if (result == SkillResult::Refused && !me.m_skillInHand.needsOtherWeapon)
        return std::nullopt;

    m_lastSkill = index;
    switch (result)
    {
    case SkillResult::Waiting: return true;
    case SkillResult::Sent: return OnAutoFailure(result);
    case SkillResult::Unreachable:
        me.SetClickCommand(ClickCommand::None);
        g_pLifeEntityMgr->SelectTarget(kNoSid);
        me.WalkToward(me.GetPosition(), AutoHunt::kWanderSpread);
        return false;
    default:
        if (!me.HasBuff(BuffKind::Stunned))
            OnAutoFailure(result);
        return false;
    }
}

// While it cannot be used, or the server does not take it, the fight goes on without it.
bool CAutoHunter::UseFuryAutoSkill()
{
    const AutoHuntOptions::Technique& technique = g_AutoHunt.options.technique;
    const TimePoint now = GetElapsedTime();
    if (!technique.use || technique.item.itemId == 0 || !g_pMyPlayer->m_fury.IsReady() ||
        (m_furySentAt && now - *m_furySentAt < kRestSeconds))
        return false;

    const SkillResult result = UseSkill(technique.item.itemId);
    if (result == SkillResult::Sent)
        m_furySentAt = now;
    return result > SkillResult::NotNow;
}

int CAutoHunter::GetNextAutoSkill() const
{
    return m_skills.empty() ? 0 : m_skills[(m_cursor + 1) % m_skills.size()].id;
}

bool CAutoHunter::AdvanceAutoSkill()
{
    const bool advances = !m_skills.empty() && g_AutoHunt.options.skills.inOrder;
    if (advances)
        ++m_cursor;
    return advances;
}

void CAutoHunter::OnSkillUsed(int32_t skillId)
{
    const SkillTableRow* row = SkillTable::Find(skillId);
    const LearnedSkill* learned = row ? g_SkillBook.FindSkill(skillId) : nullptr;
    for (AutoSkill& skill : m_skills)
    {
        if (skill.id != skillId || !learned)
            continue;
        const auto interval = static_cast<float>(g_AutoHunt.options.skills.intervals[skill.choice]);
        const float delay = std::max(interval, learned->GetReuseDelay(*row));
        skill.readyTime = GetElapsedTime() + (delay > 0 || IsAttack(*row) ? delay : kRestSeconds);
    }
    AdvanceAutoSkill();
}

// ---- Giving up

void CAutoHunter::ResetAutoFailures(bool keepClick)
{
    m_reachFailures = m_actFailures = 0;
    m_lastSkill.reset();
    if (!keepClick)
        g_pMyPlayer->SetClickCommand(ClickCommand::None);
}

bool CAutoHunter::IsAutoSkillBlocked(size_t index) const
{
    const bool hasFailed = m_reachFailures >= kMostReachFailures || m_actFailures >= kMostActFailures;
    return std::ranges::count(m_blockedSkills, index) > 0 || (hasFailed && m_lastSkill == index);
}

void CAutoHunter::BlockLastAutoSkill()
{
    if (m_lastSkill && std::ranges::count(m_blockedSkills, *m_lastSkill) == 0)
        m_blockedSkills.push_back(*m_lastSkill);
    ResetAutoFailures(false);
}

bool CAutoHunter::OnAutoFailure(SkillResult result)
{
    // A request that was sent counts until the server answers it.
    if (result == SkillResult::Sent ? ++m_reachFailures < kMostReachFailures
                                    : g_pMyPlayer->m_casting.running || ++m_actFailures < kMostActFailures)
        return true;

    if (result == SkillResult::Refused)
    {
        if (m_lastSkill == m_cursor)
            g_pMyPlayer->SetClickCommand(ClickCommand::None);
        else
            ResetAutoFailures(false);
        return false;
    }
    if (m_lastSkill)
        m_skills[*m_lastSkill].readyTime = GetElapsedTime() + kRestSeconds;
    StartOver();
    WalkOn();
    return false;
}
