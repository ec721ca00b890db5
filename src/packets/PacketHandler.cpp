#include "packets/PacketHandler.h"

#include "net/EntryWait.h"
#include "net/commands/ItemCommands.h"
#include "packets/PacketFamilies.h"
#include "settings/OptionMgr.h"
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
    static const auto kByCommand = [] {
        std::array<decltype(PacketRow::receive), UINT8_MAX + 1> table{};
        for (const PacketRows family : PacketFamilies())
        {
            for (const PacketRow& row : family)
                table[static_cast<uint8_t>(row.command)] = row.receive;
        }
        return table;
    }();
    if (const auto receive = kByCommand[in.U8()])
        receive(in);
}

std::vector<PacketRows> PacketFamilies()
{
    return {
        AppearPackets(),      CombatPackets(),     CraftingPackets(),   DungeonPackets(), ExchangePackets(),
        FactionWarPackets(),  FriendsPackets(),    GamesPackets(),      GuildPackets(),   HitPackets(),
        HousePackets(),       InitiationPackets(), ItemActionPackets(), ItemPackets(),    MailPackets(),
        MyCharacterPackets(), NoticePackets(),     NpcServicePackets(), PartyPackets(),   PetPackets(),
        StallPackets(),       StatusPackets(),     SurveyPackets(),     SystemPackets(),  TechniquePackets(),
        TradePackets(),       ViewPackets(),       WarPackets(),        WindowPackets(),  WorldPackets(),
    };
}
