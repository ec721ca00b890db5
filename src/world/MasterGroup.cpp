/*
 * Answers who belongs to the group of master and disciples, and keeps the marks of characters in
 * view in step with it. Marks are set and cleared through SetInGroup, which also refreshes the
 * name's colour and the state effects. Rename, Remove and Clear raise revision, by which a change
 * can be noticed. g_pMyPlayer must exist before ShowMarks, Remove or Clear is called.
 */
#include "world/MasterGroup.h"

#include "world/Party.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <algorithm>

namespace
{
// Whether somebody whom the group knows is in view, and as whom.
CPlayer* FindInView(uint32_t id)
{
    const auto characterId = static_cast<int>(id);
    return characterId == g_pMyPlayer->GetTID() ? g_pMyPlayer
                                                : g_pLifeEntityMgr->FindPlayerByTID(characterId);
}

void SetInGroup(uint32_t id, bool inGroup)
{
    CPlayer* player = FindInView(id);
    // Members out of view are passed over; ShowMarks reaches them if it is called again once they
    // are there.
    if (!player)
        return;
    player->m_bInMasterGroup = inGroup;
    player->UpdateNameColor();
    player->RefreshStateFX();
}

void TakeOut(uint32_t id)
{
    SetInGroup(id, false);
    g_Party.RemoveOfGroup(static_cast<int32_t>(id));
}
}  // namespace

bool MasterGroup::Holds(int characterId) const
{
    const auto id = static_cast<uint32_t>(characterId);
    return (master && master->id == id) || std::ranges::any_of(disciples, [id](const auto& disciple) {
               return disciple && disciple->id == id;
           });
}

int MasterGroup::CountPlaces() const
{
    constexpr uint32_t kLevelsPassed[] = {100, 120, 140, 160, 180, 200, 210, 220, 230};
    // The limits are exclusive: level 100 gives no place, 101 gives two, 150 passes three limits
    // and gives four, and 231 gives ten. With the extra place that fills the eleven entries of
    // disciples.
    if (!master || master->level <= kLevelsPassed[0])
        return 0;
    return 1 + static_cast<int>(std::ranges::count_if(
                   kLevelsPassed, [this](uint32_t level) { return master->level > level; }));
}

int MasterGroup::CountDisciples() const
{
    return static_cast<int>(
        std::ranges::count_if(disciples, [](const auto& disciple) { return disciple.has_value(); }));
}

bool MasterGroup::Marks(int characterId) const
{
    if (!master || !master->online)
        return false;

    const auto id = static_cast<uint32_t>(characterId);
    // To a local player who is not the master, the master is marked as soon as there is one
    // disciple, online or not.
    if (master->id == id && ownPlace != kMaster)
        return CountDisciples() > 0;
    return std::ranges::any_of(disciples, [&](const std::optional<Disciple>& disciple) {
        // A disciple needs to be online itself. When the master is asked about, the second test
        // holds for each disciple, so one of them online is enough.
        return disciple && disciple->online && (disciple->id == id || master->id == id);
    });
}

void MasterGroup::ShowMarks() const
{
    if (!master)
        return;

    SetInGroup(master->id, true);
    for (const std::optional<Disciple>& disciple : disciples)
        if (disciple)
            SetInGroup(disciple->id, true);
}

void MasterGroup::Rename(int characterId, const std::string& newName)
{
    if (!Holds(characterId))
        return;
    const auto id = static_cast<uint32_t>(characterId);
    if (master && master->id == id)
        master->name = newName;
    for (std::optional<Disciple>& disciple : disciples)
        if (disciple && disciple->id == id)
            disciple->name = newName;
    ++revision;
}

std::optional<std::string> MasterGroup::Remove(uint32_t id)
{
    const auto place = std::ranges::find_if(
        disciples, [id](const auto& disciple) { return disciple && disciple->id == id; });
    if (place == disciples.end())
        return std::nullopt;

    // Copied before the reset destroys it.
    std::string name = (*place)->name;
    place->reset();
    ++revision;
    TakeOut(id);
    // Counted after the reset, or the last disciple would still be found and the master would keep
    // its mark.
    if (ownPlace == kMaster && CountDisciples() == 0)
        SetInGroup(static_cast<uint32_t>(g_pMyPlayer->GetTID()), false);
    else
        ShowMarks();
    return name;
}

void MasterGroup::Clear()
{
    // The members move to a local copy, so the group is already empty while their marks come off.
    // The revision carries on from the old one, since a return to 0 could pass for no change.
    const MasterGroup left = std::exchange(*this, {.revision = revision + 1});
    SetInGroup(static_cast<uint32_t>(g_pMyPlayer->GetTID()), false);
    if (left.master)
        TakeOut(left.master->id);
    for (const std::optional<Disciple>& disciple : left.disciples)
        if (disciple)
            TakeOut(disciple->id);
}
