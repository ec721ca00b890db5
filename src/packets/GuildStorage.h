#pragma once

#include <cstdint>

class ByteReader;

// Those of the guild's replies that are about its storehouse. False, with nothing read, for any other.
bool RecvGuildStorage(uint8_t sub, ByteReader& in);
