// The local player's status effects. The server tells their times, and when each ends.

#include "base/Clock.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/rows/BuffRows.h"
#include "world/CurrentZone.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

#include <algorithm>

void CMyPlayer::UpdateBuff(const BuffEntry& buff)
{
    // Only its own packet ends a form, and its time is not told.
    const bool isForm = KindOf(buff) == BuffKind::Form;
    // A negative time means that the effect has ended. Forms are exempt, as their time says
    // nothing.
    if (buff.seconds < 0 && !isForm)
        return RemoveBuff(buff.row->id);

    if (!FindOwnBuff(buff.row->id))
        AddBuff(buff);
    // Looked up again because the entry may only just have been added. A form keeps the values it
    // was added with.
    if (BuffEntry* own = FindOwnBuff(buff.row->id); own && !isForm)
    {
        own->level = buff.level;
        own->count = buff.count;
        TimeBuff(*own, buff.seconds);
    }
    RefreshForm();
}

void CMyPlayer::RemoveBuff(int32_t buffId)
{
    if (const BuffEntry* own = FindOwnBuff(buffId))
    {
        // The copy is needed because own points into m_buffs, where erasing shifts the entries.
        // Erasing first also lets OnBuffRemoved see only the effects that remain.
        const BuffEntry ended = *own;
        m_buffs.erase(m_buffs.begin() + (own - m_buffs.data()));
        OnBuffRemoved(ended);
    }
    if (m_suspendedProtection && m_suspendedProtection->row->id == buffId)
        m_suspendedProtection.reset();
    RefreshForm();
}

void CMyPlayer::ShowStatusChange(int32_t buffId, int32_t seconds)
{
    // A suspended protection is no longer in m_buffs, so its remaining time is kept up to date
    // separately.
    if (m_suspendedProtection && m_suspendedProtection->row->id == buffId)
        m_suspendedProtection->seconds = seconds;
    BuffEntry* own = FindOwnBuff(buffId);
    if (own && m_byGMMode != GMMode::Invisible)
        TimeBuff(*own, seconds);
}

void CMyPlayer::SuspendOrResumeProtection()
{
    if (const BuffEntry* active = IsFightingZone() ? FindBuff(BuffKind::Protection) : nullptr)
    {
        // Copied before the removal, which invalidates active. The copy must be stored only after
        // RemoveBuff, since that clears a suspended protection with the same id.
        const BuffEntry suspended{.row = active->row,
                                  .level = active->level,
                                  .count = active->count,
                                  .seconds = active->SecondsLeft().value_or(0)};
        RemoveBuff(active->row->id);
        m_suspendedProtection = suspended;
    }
    else if (!IsFightingZone() && m_suspendedProtection)
    {
        BuffEntry resumed = *std::exchange(m_suspendedProtection, {});
        // A protection without a known time was stored with 0 and comes back untimed.
        if (resumed.seconds > 0)
            resumed.SetTime(resumed.seconds);
        AddBuff(resumed);
    }
}

BuffEntry* CMyPlayer::FindOwnBuff(int32_t buffId)
{
    const auto own = std::ranges::find(m_buffs, buffId, [](const BuffEntry& buff) { return buff.row->id; });
    return own == m_buffs.end() ? nullptr : &*own;
}

// For a stun the message's delay is set to the end of the effect: 3 seconds at clock 100 gives
// 103.
void CMyPlayer::TimeBuff(BuffEntry& buff, int32_t seconds)
{
    buff.SetTime(seconds);
    if (KindOf(buff) == BuffKind::Stunned)
        g_pMsgMgr->SetDelay(kMessageStunned, GetElapsedTime() + static_cast<float>(seconds));
}

void CMyPlayer::OnBuffAdded(const BuffEntry& buff)
{
    CPlayer::OnBuffAdded(buff);
    if (HasBuffFlag() && (IsBusy() || IsRunningUp()))
        GoIdle();

    const BuffKind kind = KindOf(buff);
    if (kind == BuffKind::Detection && g_pLifeEntityMgr)
        RefreshHidden();
    else if (kind == BuffKind::Stealth)
        SetAlpha(kStealthAlpha);
}

void CMyPlayer::OnBuffRemoved(const BuffEntry& buff)
{
    CPlayer::OnBuffRemoved(buff);
    const BuffKind kind = KindOf(buff);
    // While another effect of the same kind lasts, the look stays: ending one of two stealth
    // effects leaves the player faded.
    if (HasBuff(kind))
        return;
    if (kind == BuffKind::Stealth)
        SetAlpha(1);
    else if (kind == BuffKind::Detection)
        RefreshHidden();
}
