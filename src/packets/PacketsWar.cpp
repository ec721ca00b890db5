// The battle realms, and the marks of a map.

#include "base/Unbuilt.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/commands/WarCommands.h"
#include "packets/PacketFamilies.h"
#include "windows/character/UIBattleRealm.h"
#include "windows/shell/UIHandler.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kMessageNotThere = 10062;
constexpr int32_t kMessageWait = 50062;
constexpr int32_t kTableTextSeconds = 48;
constexpr int32_t kTableTextMinutes = 321;

void RecvMapMarks(ByteReader&)
{
    UNBUILT();
}

// ---- The battle realms

std::string FormatWait(uint32_t seconds)
{
    const std::string rest = fmt::format("{}{}", seconds % 60, GetTableString(kTableTextSeconds));
    return seconds < 60 ? rest
                        : fmt::format("{}{} {}", seconds / 60, GetTableString(kTableTextMinutes), rest);
}

void RecvTravelAnswer(ByteReader& in)
{
    enum class Answer : uint16_t
    {
        Refused = 0,
        Wait = 1,
    };

    const auto answer = in.Read<Answer>();
    const uint32_t seconds = answer == Answer::Wait ? in.U32() : 0;
    if (in.Failed())
        return;

    if (answer == Answer::Refused)
        return g_pMsgMgr->ShowWarning(kMessageNotThere);
    if (answer == Answer::Wait)
        return g_pMsgMgr->ShowWarning(kMessageWait, FormatWait(seconds));
    g_pUIHandler->HideExisting<CUIBattleRealm>();
    g_pUIHandler->SetInfo(InfoButton::Guild, false);
}

void RecvRealmOwners(ByteReader& in)
{
    std::vector<CUIBattleRealm::Owner> owners;
    for (int count = in.U8(); count > 0 && !in.Failed(); --count)
    {
        const int areaId = in.U8();
        if (areaId == 0)
            continue;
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
    const NpcPositionRow* lord = g_pTableMgr->npcPositions.Find(in.I32());
    CUIBattleRealm::Time time{};
    for (uint32_t* field : {&time.year, &time.month, &time.day, &time.hour, &time.minute})
        *field = in.U32();
    if (lord && !in.Failed())
        g_pUIHandler->GetUIBattleRealm()->SetRegenTime(lord->realm - 1, time);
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
