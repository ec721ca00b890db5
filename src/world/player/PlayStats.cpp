/*
 * Tallies the local player's fights and gains in memory. Kills and damage that is not negative go
 * to the set of all fights, to the auto-hunting set while recording is on, and to the set of basic
 * attacks or of skills, as the skill value decides; damage also goes to a table by skill for each
 * side. Tick turns the start seconds into elapsed texts, and ResetDay begins a group anew. The
 * newest object makes itself known through g_pPlayStats.
 */
#include "world/player/PlayStats.h"

#include "base/Clock.h"
#include "data/Texts.h"
#include "data/TimeUnits.h"

#include <fmt/format.h>

#include <algorithm>

namespace
{
using Group = CPlayStats::Group;

// The ids are the server's, and need not be those of real skills.
constexpr size_t kMostSkills = 4096;

constexpr std::array kFightGroups = {Group::AllFights, Group::BasicAttacks, Group::Skills};

// Not by the calendar, which may be set anew while the game runs.
int64_t CurrentSecond()
{
    return Clock::Milliseconds() / 1000;
}

// Adds the entry, in its place by id, when there is none.
template <class Entry>
Entry& EntryOf(std::vector<Entry>& entries, int32_t id)
{
    // Inserting at the lower bound keeps the list sorted, on which the binary search in AddDamage
    // relies: with ids 3 and 7, a new 5 goes before the 7. The reference holds only until the next
    // insertion.
    const auto place = std::ranges::lower_bound(entries, id, {}, &Entry::id);
    return place != entries.end() && place->id == id ? *place : *entries.insert(place, Entry{.id = id});
}

void CountAttack(CPlayStats::Attacks& attacks, int damage, bool critical)
{
    // Zero damage is a miss, even when it is marked critical.
    if (damage == 0)
    {
        ++attacks.misses;
        return;
    }

    CPlayStats::Hits& hits = critical ? attacks.critical : attacks.normal;
    // The first hit sets the minimum, or the initial 0 would stay the lowest for good. The maximum
    // can start from 0, since damage is positive here.
    hits.minimum = hits.count == 0 ? damage : std::min(hits.minimum, damage);
    hits.maximum = std::max(hits.maximum, damage);
    hits.damage += damage;
    ++hits.count;
}

// The amount comes from the server, so the sum stops at the top.
void AddGain(int64_t& total, int64_t amount)
{
    // The totals start at 0 and only grow, so the upper bound is never negative. With 5 left to
    // the top, a gain of 10 adds 5.
    total += std::clamp<int64_t>(amount, 0, INT64_MAX - total);
}
}  // namespace

float CPlayStats::Attacks::Share(const Hits& hits) const
{
    // The hits must be one of this object's own two, so that a count above 0 also means a divisor
    // above 0. 3 critical hits of 12 give 25.
    return hits.count ? static_cast<float>(hits.count) * (100.0f / static_cast<float>(HitCount())) : 0;
}

CPlayStats::CPlayStats()
{
    ResetDay(Group::AllFights);
    ResetDay(Group::Items);
    g_pPlayStats = this;
}

CPlayStats::~CPlayStats()
{
    // An object created later may have taken the pointer over, and keeps it.
    if (g_pPlayStats == this)
        g_pPlayStats = nullptr;
}

template <class Update>
void CPlayStats::UpdateRunningSets(const Update& update)
{
    update(Set(Group::AllFights));
    if (m_recording)
        update(Set(Group::AutoHunting));
}

template <class Update>
void CPlayStats::UpdateSetsOfSkill(int skill, const Update& update)
{
    UpdateRunningSets(update);
    // Damage over time counts as a skill; 0 and values below kOverTime reach the running sets
    // alone.
    if (skill == kBasicAttack)
        update(Set(Group::BasicAttacks));
    else if (skill == kOverTime || skill > 0)
        update(Set(Group::Skills));
}

void CPlayStats::AddDamage(bool own, int skill, int damage, bool critical)
{
    // Negative damage is healing, which only the skill tables count.
    const size_t side = own ? kOwnSide : kOtherSide;
    if (damage >= 0)
        UpdateSetsOfSkill(skill, [&](RecordSet& set) { CountAttack(set.sides[side], damage, critical); });

    std::vector<SkillEntry>& table = m_skillTables[side];
    // A full table takes no new ids but goes on counting those it has. The sets above have counted
    // the hit by then.
    if (table.size() >= kMostSkills && !std::ranges::binary_search(table, skill, {}, &SkillEntry::id))
        return;

    SkillEntry& entry = EntryOf(table, skill);
    ++(damage == 0 ? entry.zeroHits : entry.damagingHits);
    entry.damage += damage;
}

void CPlayStats::AddKill(bool own, int skill, int count)
{
    UpdateSetsOfSkill(skill, [&](RecordSet& set) { (own ? set.kills : set.deaths) += count; });
}

void CPlayStats::AddMoney(int64_t amount)
{
    UpdateRunningSets([&](RecordSet& set) { AddGain(set.money, amount); });
    // Kept twice because the item totals are reset apart from the fights.
    AddGain(m_itemTotals.money, amount);
}

void CPlayStats::AddExp(int64_t amount)
{
    UpdateRunningSets([&](RecordSet& set) { AddGain(set.experience, amount); });
}

void CPlayStats::AddUse(int count)
{
    UpdateRunningSets([&](RecordSet& set) { AddGain(set.itemUses, count); });
}

void CPlayStats::AddItem(int itemId, int count)
{
    EntryOf(m_itemGains, itemId).count += count;
    m_itemTotals.count += count;
}

void CPlayStats::SetRecording(bool on)
{
    // Only switching on clears the set, so a finished run can still be read.
    if (on)
        ResetDay(Group::AutoHunting);
    m_recording = on;
}

void CPlayStats::Tick()
{
    const int64_t now = CurrentSecond();
    // The texts are rebuilt at most once in a second, however often this is called.
    if (std::exchange(m_lastTickSecond, now) == now)
        return;

    const auto refresh = [now](auto& timed) { timed.elapsedText = FormatDuration(now - timed.startSecond); };
    for (const Group group : kFightGroups)
        refresh(Set(group));
    if (m_recording)
        refresh(Set(Group::AutoHunting));
    refresh(m_itemTotals);
}

const CPlayStats::RecordSet& CPlayStats::GetRecord(Group group) const
{
    // Static, because a reference to it is returned; Items and SkillTables end up here.
    static const RecordSet kCleared;
    const auto index = static_cast<size_t>(group);
    return index < m_sets.size() ? m_sets[index] : kCleared;
}

CPlayStats::ItemGain CPlayStats::GetItemAt(size_t index) const
{
    return index < GetItemCount() ? m_itemGains[index] : ItemGain{};
}

size_t CPlayStats::GetSkillStatCount(size_t side) const
{
    return side < m_skillTables.size() ? m_skillTables[side].size() : 0;
}

CPlayStats::SkillEntry CPlayStats::GetSkillStatAt(size_t side, size_t index) const
{
    return index < GetSkillStatCount(side) ? m_skillTables[side][index] : SkillEntry{};
}

void CPlayStats::ResetDay(Group group)
{
    // Taken once, so that the three sets of fights share the same start.
    const RecordSet fresh{.start = Clock::Now(), .startSecond = CurrentSecond()};
    switch (group)
    {
    case Group::AllFights:
    case Group::BasicAttacks:
    case Group::Skills:
        for (const Group fights : kFightGroups)
            Set(fights) = fresh;
        break;
    case Group::AutoHunting: Set(group) = fresh; break;
    case Group::Items:
        m_itemTotals = {.startSecond = fresh.startSecond};
        m_itemGains.clear();
        break;
    case Group::SkillTables: m_skillTables = {}; break;
    }
}

std::string CPlayStats::FormatDuration(int64_t seconds)
{
    // Parts that are 0 are left out: 3725 seconds give 1 hour, 2 minutes and 5 seconds, 3605 give
    // hours and seconds only, and 0 gives an empty text.
    const auto part = [](int64_t amount, int unitText, std::string_view gap) {
        return amount > 0 ? fmt::format("{}{}{}", amount, GetTableString(unitText), gap) : std::string();
    };
    return part(seconds / 3600, time_unit::kHours, " ") +
           part(seconds % 3600 / 60, time_unit::kMinutes, " ") + part(seconds % 60, time_unit::kSeconds, "");
}
