#pragma once

#include <cstdint>

class ByteReader;
enum class GuildSub : uint8_t;

// Those of the guild's replies that are about its storehouse. False, with nothing read, for any other.
bool RecvGuildStorage(GuildSub sub, ByteReader& in);
