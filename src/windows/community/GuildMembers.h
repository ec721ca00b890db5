#pragma once

#include "ui/Asker.h"

#include <cstdint>
#include <functional>
#include <span>
#include <string>

class ByteWriter;
struct MunpaMember;

// What the windows of the guild have to say about its members.

// What the player may do in the guild. The leader is an official too.
bool IsGuildLeader();
bool IsGuildOfficial();

// Empty for a position that there is not.
const std::string& GetPositionTitle(uint8_t position);
// The zone of a member who is in the game, or else whatever is known.
std::string GetMemberPlace(const MunpaMember& member);
// The answer to a question of the guild's leader about a member. Meanwhile either may be none any more.
std::function<void()> IfStillLeaderOf(int32_t id, const ByteWriter& request);
// Sends the member away once the player has confirmed it.
void AskExpel(const Asker& asker, const MunpaMember& member);

enum class GuildColumn
{
    Position,
    Name,
    Level,
    Place,
};

struct GuildOrder
{
    GuildColumn column = GuildColumn::Position;
    // The highest position, the first name, the lowest level and whoever is in the game come first.
    bool forward = true;

    bool operator()(const MunpaMember& a, const MunpaMember& b) const;
    // Puts indices of the members into this order.
    void Sort(std::span<int> indices, std::span<const MunpaMember> members) const;
};
