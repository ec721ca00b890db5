/*
 * Keeps the list of party members and grades how well a player fits in. An entry can be held by
 * the party itself (removable), by the master's group (ofGroup) or by both, and it is dropped only
 * when neither holds it any more. Placing, updating, renaming or removing an entry raises
 * revision, so a reader can tell a change by comparing numbers. A party leader's grade is worked
 * out from this list, and that of two players outside a party from the pair alone.
 */
#include "world/Party.h"

#include "world/WorldChannel.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr int kBeginnerLevel = 19;  // up to here nobody harmonises
constexpr size_t kGroups = 256;     // each promotion has its own

// On equal distance the higher level wins: with a mean of 50, 45 against 55 gives 55.
int NearerLevel(float mean, int current, int other)
{
    const float currentGap = std::abs(static_cast<float>(current) - mean);
    const float otherGap = std::abs(static_cast<float>(other) - mean);
    return otherGap < currentGap || (otherGap == currentGap && other > current) ? other : current;
}

// sameGroup enters twice, so it weighs by its square. At a level equal to the mean, 1 gives 32
// percent and grade 1, 2 gives 41 and grade 2, and 3 gives 55 and grade 4, since a value must
// exceed an end to pass it.
int GradeOf(int level, float mean, int sameGroup)
{
    const auto harmony = static_cast<float>(sameGroup);
    const int share = static_cast<int>(static_cast<float>(level) / mean * harmony * 100);
    const int percent = static_cast<int>(static_cast<float>(share) / 100 * harmony * 2.8F + 30);

    constexpr int kGradeEnds[] = {35, 45, 50, 55, 65, 75};
    return 1 + static_cast<int>(std::ranges::count_if(kGradeEnds, [&](int end) { return percent > end; }));
}

// Levels 40 (the local player), 50 (player) and 60 (a member in the first place) have a mean of
// 50, and 50 is the level nearest to it. If all three share a group, GradeOf(50, 50, 3) gives 4.
int GradeInParty(const CPlayer& player)
{
    std::array<int, kGroups> groups{};
    const auto count = [&](int group) {
        // m_iJob is an int, so a value outside the array must be dropped before it is used as an
        // index.
        if (group >= 0 && group < static_cast<int>(kGroups))
            ++groups[static_cast<size_t>(group)];
    };
    const auto counts = [&](const PartyMember& member) {
        // The player being graded is counted up front, so its own entry in the list is passed
        // over.
        return !member.name.empty() && member.level > kBeginnerLevel && member.name != player.GetName();
    };

    const int ownLevel = g_pMyPlayer->GetLevel();
    count(g_pMyPlayer->m_iJob);
    count(player.m_iJob);
    float sum = static_cast<float>(ownLevel) + static_cast<float>(player.GetLevel());
    int number = 2;
    for (const PartyMember& member : g_Party.members)
    {
        if (!counts(member))
            continue;
        count(member.group);
        sum += static_cast<float>(member.level);
        ++number;
    }

    const float mean = sum / static_cast<float>(number);
    int level =
        g_Party.members[0].level > kBeginnerLevel ? NearerLevel(mean, ownLevel, player.GetLevel()) : 0;
    for (const PartyMember& member : g_Party.members)
    {
        if (counts(member))
            level = NearerLevel(mean, level, static_cast<int>(member.level));
    }
    return GradeOf(level, mean, std::ranges::max(groups));
}

void SetInParty(CPlayer* player, bool inParty)
{
    if (!player)
        return;
    player->SetInParty(inParty);
    player->UpdateNameColor();
}
}  // namespace

bool IsSomebodyElse(const PartyMember& member)
{
    return !member.name.empty() && member.name != g_pMyPlayer->GetName();
}

// Free places carry kNobody as their id, so a search for it would hit one; it gives null instead.
// The pointer leads into the array, and after a Remove it may show another member.
PartyMember* Party::Find(int32_t id)
{
    const auto member = std::ranges::find(members, id, &PartyMember::id);
    return id == PartyMember::kNobody || member == members.end() ? nullptr : &*member;
}

// A known member is overwritten only when the news makes it removable, that is, when one listed
// for the master's group joins the party itself.
bool Party::Add(PartyMember member)
{
    if (member.id < 0 || member.name.empty())
        return false;
    PartyMember* known = Find(member.id);
    // Who has come by the master's group may join the party itself later, and the other way round.
    if (known)
        member.ofGroup = known->ofGroup |= member.ofGroup;
    if (known && (known->removable || !member.removable))
        return false;
    const auto place = known ? std::ranges::find(members, member.id, &PartyMember::id)
                             : std::ranges::find_if(members, &std::string::empty, &PartyMember::name);
    if (place == members.end())
        return false;

    ++revision;
    *place = std::move(member);
    // Looks at the stored entry, because member has been moved from.
    return IsSomebodyElse(*place);
}

// Changes only the roles in the list, not the party's own role field.
void Party::TakeLead()
{
    for (PartyMember& member : members)
        member.role = static_cast<uint8_t>(PartyRole::Member);
    ++revision;
}

void Party::Update(const PartyMember& news)
{
    PartyMember* member = Find(news.id);
    if (!member)
        return;

    ++revision;
    member->updated = true;
    member->hp = news.hp;
    member->maxHp = news.maxHp;
    member->ki = news.ki;
    member->maxKi = news.maxKi;
    member->level = news.level;
    member->channel = news.channel;
    // For a member on another channel, the zone, position and buffs stay as they were last known.
    if (news.channel != g_WorldChannel.channel)
        return;
    member->zone = news.zone;
    member->x = news.x;
    member->z = news.z;
    member->extra = news.extra;
    member->extraByte = news.extraByte;
    member->buffs = news.buffs;
}

void Party::Remove(int32_t id)
{
    if (PartyMember* member = Find(id))
    {
        ++revision;
        SetInParty(g_pLifeEntityMgr->FindPlayerByTID(id), false);
        // This alone ends the membership in the party; one who is also ofGroup keeps the place.
        member->removable = false;
        if (!member->ofGroup)
        {
            // Closes the gap: with places 0 to 3 taken, removing 1 moves 2 to 1 and 3 to 2. The
            // last place is then emptied, since a moved-from entry has no dependable content.
            std::move(member + 1, members.data() + members.size(), member);
            members.back() = {};
        }
    }
    // Who leads goes on leading whoever joins next.
    if (std::ranges::none_of(members, &PartyMember::removable))
    {
        harmony = {};
        SetInParty(g_pMyPlayer, false);
    }
}

void Party::Rename(int32_t id, const std::string& oldName, const std::string& newName)
{
    PartyMember* member = Find(id);
    // The old name must match, so a rename that has already been applied does nothing.
    if (!member || member->name != oldName)
        return;
    member->name = newName;
    ++revision;
}

void Party::Clear()
{
    // The counter goes on from its old value, so that a reader who remembers a revision still sees
    // a change.
    Party left = std::exchange(*this, {.revision = revision + 1});
    SetInParty(g_pMyPlayer, false);
    for (PartyMember& member : left.members)
    {
        if (member.id == PartyMember::kNobody)
            continue;
        SetInParty(g_pLifeEntityMgr->FindPlayerByTID(member.id), false);
        member.removable = false;
        // Add finds the entry no longer removable, so it comes back as one of the master's group
        // only.
        if (member.ofGroup)
            Add(std::move(member));
    }
}

void Party::RemoveOfGroup(int32_t id)
{
    PartyMember* member = Find(id);
    // The flag has to fall before Remove is called, which would otherwise keep the entry. One who
    // is still in the party loses just the flag.
    if (member && std::exchange(member->ofGroup, false) && !member->removable)
        Remove(id);
}

bool IsPartyMember(int serverId)
{
    if (!g_pMyPlayer)
        return false;
    if (serverId == g_pMyPlayer->GetSID())
        return true;
    const CLifeEntity* character = FindEntity(serverId);
    if (!character)
        return false;

    // A monster's or a pet's number is that of its kind, which may be some member's too.
    const int32_t characterId = character->IsPlayer() ? character->GetTID() : PartyMember::kNobody;
    const bool isCreature = IsCreatureSid(serverId);
    const int owner = isCreature ? OwnerOfCreature(serverId) : kNoSid;
    return (isCreature && owner == g_pMyPlayer->GetSID()) ||
           std::ranges::any_of(g_Party.members, [&](const PartyMember& member) {
               // Without this test, a monster, whose characterId is kNobody, would match every
               // free place.
               return member.id != PartyMember::kNobody &&
                      (member.id == characterId ||
                       (isCreature && owner == g_pLifeEntityMgr->FindSIDByTID(member.id)));
           });
}

// Gives 0 when either player is a beginner, when the local player is in a party without leading
// it, or when it is in the master's group outside a party.
int GetHarmonyGrade(const CLifeEntity& player)
{
    const CMyPlayer& me = *g_pMyPlayer;
    const CPlayer* other = player.AsPlayer();
    if (!other || other->GetLevel() <= kBeginnerLevel || me.GetLevel() <= kBeginnerLevel)
        return 0;
    if (me.IsInParty())
        return g_Party.role == PartyRole::Leader ? GradeInParty(*other) : 0;
    if (me.m_bInMasterGroup)
        return 0;

    const bool sameGroup = other != &me && other->m_iJob == me.m_iJob;
    const float mean = (static_cast<float>(me.GetLevel()) + static_cast<float>(other->GetLevel())) / 2;
    // Levels 60 and 40 with the same job have a mean of 50 and reach 43 percent, grade 2; with
    // different jobs it is 33 percent, grade 1.
    return GradeOf(std::max(me.GetLevel(), other->GetLevel()), mean, sameGroup ? 2 : 1);
}
