#pragma once

#include "base/ByteReader.h"
#include "net/Command.h"

#include <span>
#include <vector>

// The handler of one command. It reads the body behind the command's byte.
struct PacketRow
{
    Command command;
    void (*receive)(ByteReader& in);
};
using PacketRows = std::span<const PacketRow>;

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
