#include "packets/PacketHandler.h"

#include "base/CodeSet.h"
#include "net/EntryWait.h"
#include "net/commands/ChatCommands.h"
#include "net/commands/CombatCommands.h"
#include "net/commands/HouseCommands.h"
#include "net/commands/ItemCommands.h"
#include "net/commands/SessionCommands.h"
#include "net/commands/TechniqueCommands.h"
#include "packets/PacketFamilies.h"
#include "settings/OptionMgr.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/flight/ShotEffects.h"
#include "world/quests/MsInfoMgr.h"

namespace
{
// The player of whom a packet tells what it does or how it looks; kNoSid for any other packet. A pet, which
// takes after its owner, comes with that one.
int SubjectOf(Command command, ByteReader in)
{
    const auto after = [&in](size_t bytes) {
        in.Skip(bytes);
        const uint16_t sid = in.U16();
        if (in.Failed())
            return kNoSid;
        return IsCreatureSid(sid) ? OwnerOfCreature(sid) : int{sid};
    };
    switch (command)
    {
    case Command::AutoHunting:
    case Command::HitResult:
    case Command::LevelUp:
    case Command::Move:
    case Command::MoveEx:
    case Command::MyPosition:
    case Command::Rest:
    case Command::RunMove:
    case Command::Stealth: return after(0);
    case Command::Attack:
    case Command::Casting:
    case Command::Entity:
    case Command::MultiAttack:
    case Command::RangedAttack: return after(1);
    case Command::Skill: return after(2);
    case Command::ZoneEntry: return in.Read<ZoneEntrySub>() == ZoneEntrySub::Camp ? after(2) : kNoSid;
    case Command::ItemAction:
        return IsOneOf(in.Read<ItemSub>(), ItemSub::SwitchWeapon, ItemSub::Effect) ? after(2) : kNoSid;
    case Command::Chat: return in.Read<ChatSub>() == ChatSub::Emote ? after(0) : kNoSid;
    case Command::TechniqueEquip:
        return in.Read<TechniqueEquipSub>() == TechniqueEquipSub::Stance ? after(0) : kNoSid;
    // The result and the furniture come first.
    case Command::House: return in.Read<HouseSub>() == HouseSub::Motion ? after(2 + 4) : kNoSid;
    case Command::KillerSearch:
        return IsOneOf(in.Read<KillerSearchSub>(), KillerSearchSub::PKState, KillerSearchSub::Standing,
                       KillerSearchSub::Rank)
                   ? after(0)
                   : kNoSid;
    default: return kNoSid;
    }
}
}  // namespace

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
    const uint8_t command = in.U8();
    const auto receive = kByCommand[command];
    if (!receive)
        return;

    // The server may list the local player among those who appear, but it is there already.
    const int subject = SubjectOf(Command{command}, in);
    if (IsMyPlayerSid(subject) || !CLifeEntityMgr::IsQueued(subject))
        return receive(in);
    const ByteSpan body = in.Take(in.Remaining());
    CLifeEntityMgr::QueueNews(subject, {Bytes(body.begin(), body.end()), receive});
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
