/*
 * Keeps a character's buffs and answers questions from the list. SetBuffs empties it and passes
 * each entry to AddBuff, which turns away those without a row, so the queries can read the row
 * untested.
 */
#include "data/ClassCode.h"
#include "world/CurrentZone.h"
#include "world/characters/LifeEntity.h"
#include "world/player/MyPlayer.h"

#include <algorithm>

namespace
{
// The kind that includes this one; the kind itself when there is none.
BuffKind CombinedKindOf(BuffKind kind)
{
    switch (kind)
    {
    case BuffKind::Rooted:
    case BuffKind::Silenced: return BuffKind::RootedAndSilenced;
    case BuffKind::Confused:
    case BuffKind::Blinded: return BuffKind::ConfusedAndBlinded;
    default: return kind;
    }
}
}  // namespace

BuffKind KindOf(const BuffEntry& buff)
{
    return static_cast<BuffKind>(buff.row->kind);
}

void CLifeEntity::AddBuff(const BuffEntry& buff)
{
    if (!buff.row)
        return;

    // The argument may be the very entry that goes: a new form takes the place of the old one.
    const BuffEntry added = buff;
    // The end, unless a form is replaced: the new one then takes the old one's index. A form named
    // NULL only removes the old one.
    auto place = m_buffs.end();
    if (KindOf(added) == BuffKind::Form)
        place = std::ranges::find(m_buffs, BuffKind::Form, KindOf);
    if (place != m_buffs.end())
        place = m_buffs.erase(place);
    if (added.row->name == "NULL" || added.row->name == "null")
        return;
    if (IsMyPlayer() && KindOf(added) == BuffKind::Protection && IsFightingZone())
    {
        // Set aside instead of listed, so HasBuff does not find it and OnBuffAdded is not called.
        g_pMyPlayer->m_suspendedProtection = added;
        return;
    }

    m_buffs.insert(place, added);
    OnBuffAdded(added);
}

void CLifeEntity::SetBuffs(std::span<const BuffEntry> buffs)
{
    // Copied first, since the span may view m_buffs itself, which is cleared next.
    const std::vector<BuffEntry> added(buffs.begin(), buffs.end());
    m_buffs.clear();
    for (const BuffEntry& buff : added)
        AddBuff(buff);
}

bool CLifeEntity::HasBuff(BuffKind kind) const
{
    // Rooted is also met by RootedAndSilenced, but asking for the combined kind is not met by
    // Rooted alone.
    return !m_buffs.empty() && (FindBuff(kind) || FindBuff(CombinedKindOf(kind)));
}

const BuffEntry* CLifeEntity::FindBuff(BuffKind kind) const
{
    const auto found = std::ranges::find(m_buffs, kind, KindOf);
    // Points into the vector, so it must not be kept across a change of the buffs.
    return found == m_buffs.end() ? nullptr : &*found;
}

float CLifeEntity::GetBuffBonus(int which) const
{
    int thousandths = 0;
    for (const BuffEntry& buff : m_buffs)
    {
        // The cast makes a negative index huge, so it adds nothing. Bonuses of 150 and 50 return
        // 0.2.
        if (static_cast<size_t>(which) < buff.row->bonus.size())
            thousandths += buff.row->bonus[static_cast<size_t>(which)];
    }
    return static_cast<float>(thousandths) * 0.001f;
}

uint8_t CLifeEntity::FormOf(std::span<const BuffEntry> buffs, int classCode)
{
    const auto form = std::ranges::find(buffs, BuffKind::Form, KindOf);
    return form != buffs.end() && IsClassLine4(classCode) ? form->row->classCode : 0;
}
