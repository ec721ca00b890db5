#pragma once

#include "base/ByteReader.h"
#include "net/Command.h"
#include "world/characters/ServerId.h"

#include <span>
#include <vector>

// The handler of one command. It reads the body behind the command's byte.
struct PacketRow
{
    Command command;
    void (*receive)(ByteReader& in);
    // For a packet that tells what a player does or how it looks: whose news it is, or kNoSid. While that
    // player is still to appear, its news waits.
    int (*subject)(ByteReader in) = nullptr;
};
using PacketRows = std::span<const PacketRow>;

// Such a packet has the player's id behind that many bytes; if sub-commands are named, only under them. A
// pet, which takes after its owner, comes with that one.
template <size_t kBytesBefore, auto... kSubs>
int SubjectAt(ByteReader in)
{
    if constexpr (sizeof...(kSubs) > 0)
    {
        const uint8_t sub = ByteReader(in).U8();
        if (((sub != static_cast<uint8_t>(kSubs)) && ...))
            return kNoSid;
    }
    in.Skip(kBytesBefore);
    const int sid = in.U16();
    if (in.Failed())
        return kNoSid;
    return IsCreatureSid(sid) ? OwnerOfCreature(sid) : sid;
}

// Each family of commands has a file of its own, with a plain function for each command and the table of them
// at its end. No command stands in two tables.
std::vector<PacketRows> PacketFamilies();

PacketRows AppearPackets();
PacketRows CombatPackets();
PacketRows CraftingPackets();
PacketRows DungeonPackets();
PacketRows ExchangePackets();
PacketRows FactionWarPackets();
PacketRows FriendsPackets();
PacketRows GamesPackets();
PacketRows GuildPackets();
PacketRows HitPackets();
PacketRows HousePackets();
PacketRows InitiationPackets();
PacketRows ItemActionPackets();
PacketRows ItemPackets();
PacketRows MailPackets();
PacketRows MyCharacterPackets();
PacketRows NoticePackets();
PacketRows NpcServicePackets();
PacketRows PartyPackets();
PacketRows StallPackets();
PacketRows PetPackets();
PacketRows StatusPackets();
PacketRows SurveyPackets();
PacketRows SystemPackets();
PacketRows TechniquePackets();
PacketRows TradePackets();
PacketRows ViewPackets();
PacketRows WarPackets();
PacketRows WindowPackets();
PacketRows WorldPackets();
