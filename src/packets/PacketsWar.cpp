// The battle realms, and the marks of a map.

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "data/TimeUnits.h"
#include "net/commands/WarCommands.h"
#include "packets/PacketFamilies.h"
#include "windows/character/UIBattleRealm.h"
#include "windows/maps/UIMapMax.h"
#include "windows/shell/UIHandler.h"

#include <fmt/format.h>

namespace
{
// Feeds the large map with the users and monster spots the server reports, and the battle realm
// window with travel answers, owners and the times at which lords return. Entry handlers choose by
// sub-code or look up a table row, then read the remaining fields. A window is touched only once
// the reader is known not to have failed. Unknown sub-codes are ignored.
constexpr int32_t kMessageWait = 50062;

// ---- What a game master sees on the large map

MapUser ReadMapUser(ByteReader& in)
{
    constexpr size_t kMaxNameLength = 20;
    MapUser user;
    if (const size_t length = in.U8(); length <= kMaxNameLength)
        user.name = in.Text(length);
    user.side = in.U8();
    user.level = in.U32();
    user.place.x = in.FiniteF32();
    user.place.y = in.FiniteF32();
    user.id = in.I32();
    user.weaponClass = in.U8();
    user.job = in.U8();

    const uint32_t leastDamage = in.U16();
    // The middle of the least and the greatest value, rounded down: 10 and 15 give 12.
    user.damage = (leastDamage + in.U16()) / 2;
    // The mean of three values: 10, 20 and 33 give 63 / 3 = 21. The two reads in one sum may run
    // in either order, which does not matter to the total.
    const uint32_t defence = in.U32() + in.U32();
    user.defence = (defence + in.U32()) / 3;
    const uint32_t leastSkillDamage = in.U32();
    user.skillDamage = (leastSkillDamage + in.U32()) / 2;
    user.skillDefence = in.I32();
    return user;
}

void RecvMapMarks(ByteReader& in)
{
    enum class Sub : uint8_t
    {
        User = 37,
        Monster = 38,
    };

    const auto sub = in.Read<Sub>();
    if (sub == Sub::User)
    {
        // The record is read in the initialiser, so the test after it covers every field of the
        // record.
        if (const MapUser user = ReadMapUser(in); !in.Failed())
            g_pUIHandler->GetUIMapMax()->AddUser(user);
    }
    else if (sub == Sub::Monster)
    {
        in.Skip(4);  // its kind, which is the chosen one
        const float x = in.FiniteF32();
        const float z = in.FiniteF32();
        if (!in.Failed())
            g_pUIHandler->GetUIMapMax()->AddMonsterSpot({x, z});
    }
}

// ---- The battle realms

std::string FormatWait(uint32_t seconds)
{
    // 59 gives seconds only, 60 gives 1 minute and 0 seconds, and 125 gives 2 minutes and 5
    // seconds. Hours are not split off: 3600 gives 60 minutes.
    const std::string rest = fmt::format("{}{}", seconds % 60, GetTableString(time_unit::kSeconds));
    return seconds < 60 ? rest
                        : fmt::format("{}{}{}", seconds / 60, GetTableString(time_unit::kMinutes), rest);
}

void RecvTravelAnswer(ByteReader& in)
{
    enum class Answer : uint16_t
    {
        Refused = 0,
        Wait = 1,
    };

    const auto answer = in.Read<Answer>();
    // Only the answer Wait is followed by a time. Reading one for the others could fail the
    // reader, and the answer would then be dropped.
    const uint32_t seconds = answer == Answer::Wait ? in.U32() : 0;
    if (in.Failed())
        return;

    if (answer == Answer::Refused)
        return g_pMsgMgr->ShowWarning(kMessageNoWayThere);
    if (answer == Answer::Wait)
        return g_pMsgMgr->ShowWarning(kMessageWait, FormatWait(seconds));
    // Reached by any answer other than 0 and 1, all of which count as consent: the realm window
    // closes and the mark on the guild button is taken away.
    g_pUIHandler->HideExisting<CUIBattleRealm>();
    g_pUIHandler->SetInfo(InfoButton::Guild, false);
}

void RecvRealmOwners(ByteReader& in)
{
    std::vector<CUIBattleRealm::Owner> owners;
    // The test for failure ends the loop early when the count promises more entries than the
    // packet holds.
    for (int count = in.U8(); count > 0 && !in.Failed(); --count)
    {
        const int areaId = in.U8();
        // An entry with area 0 consists of that byte alone. Reading a number and a name for it
        // would eat into the next entry.
        if (areaId == 0)
            continue;
        // Read only to get to the name behind it.
        in.U32();
        owners.push_back({areaId, in.Text8()});
    }
    if (in.Failed())
        return;

    CUIBattleRealm& map = *g_pUIHandler->GetUIBattleRealm();
    map.ShowOwners(owners);
    map.SetVisible(true);
}

void RecvBattleRealm(ByteReader& in)
{
    const auto sub = in.Read<BattleRealmSub>();
    if (sub == BattleRealmSub::Travel)
        RecvTravelAnswer(in);
    else if (sub == BattleRealmSub::Owners)
        RecvRealmOwners(in);
}

// When the lord of a realm returns.
void RecvBattleRealmTime(ByteReader& in)
{
    // An id that is not in the table gives null. The time is still read then, but not shown.
    const NpcPositionRow* lord = g_pTableMgr->npcPositions.Find(in.I32());
    CUIBattleRealm::Time time{};
    // The list gives the order in which the five values travel, so it must not be rearranged.
    for (uint32_t* field : {&time.year, &time.month, &time.day, &time.hour, &time.minute})
        *field = in.U32();
    if (lord && !in.Failed())
        g_pUIHandler->GetUIBattleRealm()->SetRegenTime(lord->realm, time);
}
}  // namespace

PacketRows WarPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::MapMarks, RecvMapMarks},
        {Command::BattleRealm, RecvBattleRealm},
        {Command::BattleRealmTime, RecvBattleRealmTime},
    };
    return kRows;
}
