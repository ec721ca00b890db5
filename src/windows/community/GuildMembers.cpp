/*
 * Answers what guild windows ask about members: rank, title, place and order. Places come from the
 * zone table when the zone can be named and from the member's own text otherwise. GuildOrder
 * compares two members by the chosen column, and its Sort arranges indices so that the member list
 * itself stays as it is. Requests about a member are checked again when the question is answered.
 */
#include "windows/community/GuildMembers.h"

#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/GuildCommands.h"
#include "ui/Question.h"
#include "world/OwnGuild.h"
#include "world/player/MyPlayer.h"

#include <algorithm>

namespace
{
constexpr int32_t kTextPositions[] = {260, 477, 476, 475, 258};
constexpr int32_t kTableTextAskExpel = 305;
constexpr int32_t kTableTextNowhere = 328;
constexpr int32_t kLastPublicChannel = 10;

// By their first bytes, as signed numbers: Korean letters come first.
int CompareNames(std::string_view a, std::string_view b)
{
    constexpr size_t kCompared = 30;
    for (size_t i = 0; i < kCompared; ++i)
    {
        // A name that has ended counts as 0, so "Kim" comes before "Kim2" but after "Kim" with a
        // Korean letter behind it, whose first byte is negative.
        const int first = i < a.size() ? static_cast<signed char>(a[i]) : 0;
        const int second = i < b.size() ? static_cast<signed char>(b[i]) : 0;
        if (first != second)
            return first - second;
    }
    return 0;
}

const std::string& ZoneName(const MunpaMember& member)
{
    static const std::string kUnknown;
    const ZoneTableRow* zone = ZoneTable::Find(member.zoneId);
    return zone ? zone->name : kUnknown;
}

// Those in the game go by their zone and the others by their text; the two groups stay apart.
int ComparePlaces(const MunpaMember& a, const MunpaMember& b)
{
    const bool firstIsHere = a.online == MunpaMember::kOnline;
    const bool secondIsHere = b.online == MunpaMember::kOnline;
    if (firstIsHere != secondIsHere)
        return firstIsHere ? -1 : 1;
    // A zone that is not in the table has an empty name and so comes first among those in the
    // game.
    return firstIsHere ? ZoneName(a).compare(ZoneName(b)) : a.location.compare(b.location);
}
}  // namespace

bool IsGuildLeader()
{
    return g_pMyPlayer->m_iGuildPosition == guild_position::kLeader;
}

bool IsGuildOfficial()
{
    return g_pMyPlayer->m_iGuildPosition >= guild_position::kOfficial;
}

const std::string& GetPositionTitle(uint8_t position)
{
    static const std::string kNone;
    // Positions count from 1: position 1 takes string 260 and position 5 takes 258.
    return position >= 1 && position <= std::size(kTextPositions) ? GetUIString(kTextPositions[position - 1])
                                                                  : kNone;
}

std::string GetMemberPlace(const MunpaMember& member)
{
    const bool isZoneKnown =
        member.online != 0 && member.channel <= kLastPublicChannel && ZoneTable::Find(member.zoneId);
    // A member on a channel above 10 does not get here, even if the zone is in the table, and is
    // described by the location text.
    if (isZoneKnown)
        return ZoneName(member);
    return member.location.empty() ? GetTableString(kTableTextNowhere) : member.location;
}

std::function<void()> IfStillLeaderOf(int32_t id, const ByteWriter& request)
{
    // The id and the request are copied, as the answer may come long after the caller's own have
    // gone.
    return [id, request] {
        if (IsGuildLeader() && g_OwnGuild.FindMember(id))
            Send(request);
    };
}

void AskExpel(const Asker& asker, const MunpaMember& member)
{
    AskYesNo(asker, member.name + GetTableString(kTableTextAskExpel),
             IfStillLeaderOf(member.id, Request(Command::Guild, GuildSub::Expel).I32(member.id)));
}

bool GuildOrder::operator()(const MunpaMember& a, const MunpaMember& b) const
{
    // Equal members must give false in both directions. Negating the forward result would put each
    // before the other, which std::ranges::sort does not allow.
    const auto inOrder = [this](int compared) { return forward ? compared < 0 : compared > 0; };
    switch (column)
    {
    case GuildColumn::Name: return inOrder(CompareNames(a.name, b.name));
    case GuildColumn::Place: return inOrder(ComparePlaces(a, b));
    case GuildColumn::Position:
        // Forward puts position 5 before 3. Equal positions go on to the names, which run upwards
        // in either direction.
        if (a.position != b.position)
            return (a.position > b.position) == forward;
        break;
    case GuildColumn::Level:
        if (a.level != b.level)
            return (a.level < b.level) == forward;
        break;
    }
    return CompareNames(a.name, b.name) < 0;
}

void GuildOrder::Sort(std::span<int> indices, std::span<const MunpaMember> members) const
{
    const auto member = [members](int index) -> const MunpaMember& {
        return members[static_cast<size_t>(index)];
    };
    // The projection looks up the member for each index, so each index must lie within members.
    std::ranges::sort(indices, *this, member);
}
