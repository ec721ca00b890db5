/*
 * Hands each packet to the handler for its first byte, or queues it while the player it is about
 * is still to appear. PacketFamilies gathers the tables, which ProcessPacket turns into one lookup
 * array.
 */
#include "packets/PacketHandler.h"

#include "net/EntryWait.h"
#include "net/commands/ItemCommands.h"
#include "packets/PacketFamilies.h"
#include "settings/OptionMgr.h"
#include "ui/Attention.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/flight/ShotEffects.h"
#include "world/quests/MsInfoMgr.h"

CPacketHandler::CPacketHandler() : m_quests(std::make_unique<CMsInfoMgr>())
{
    g_pPacketHandler = this;
    SendCommand(Request(Command::OtherItems, OtherItemsSub::Permit).U8(g_pOptionMgr->itemView));
}

CPacketHandler::~CPacketHandler()
{
    g_pPacketHandler = nullptr;
}

void CPacketHandler::ProcessPacket(ByteReader& in)
{
    // Built once, on the first packet. It has 256 entries, one for each value of a byte, so the
    // lookup needs no range check. Commands without a row stay null and are ignored.
    static const auto kByCommand = [] {
        std::array<const PacketRow*, UINT8_MAX + 1> table{};
        for (const PacketRows family : PacketFamilies())
        {
            for (const PacketRow& row : family)
                table[static_cast<uint8_t>(row.command)] = &row;
        }
        return table;
    }();
    const PacketRow* row = kByCommand[in.U8()];
    if (!row)
        return;
    const OthersAct others;

    // The server may list the local player among those who appear, but it is there already.
    const int subject = row->subject ? row->subject(in) : kNoSid;
    // The subject function took the reader by value, so the handler still finds it right behind
    // the command byte.
    if (IsMyPlayerSid(subject) || !CLifeEntityMgr::IsQueued(subject))
        return row->receive(in);
    in.Seek(0);
    const ByteSpan body = in.Take(in.Remaining());
    CLifeEntityMgr::QueueNews(subject, {Bytes(body.begin(), body.end()), row->receive});
}

std::vector<PacketRows> PacketFamilies()
{
    // The order has no effect while no command stands in two tables; otherwise the later row would
    // win.
    return {
        AppearPackets(),      CombatPackets(),     CraftingPackets(),   DungeonPackets(), ExchangePackets(),
        FactionWarPackets(),  FriendsPackets(),    GamesPackets(),      GuildPackets(),   HitPackets(),
        HousePackets(),       InitiationPackets(), ItemActionPackets(), ItemPackets(),    MailPackets(),
        MyCharacterPackets(), NoticePackets(),     NpcServicePackets(), PartyPackets(),   PetPackets(),
        StallPackets(),       StatusPackets(),     SurveyPackets(),     SystemPackets(),  TechniquePackets(),
        TradePackets(),       ViewPackets(),       WarPackets(),        WindowPackets(),  WorldPackets(),
    };
}
