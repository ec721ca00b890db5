#pragma once

#include "sandbox/server/Fields.h"

#include <optional>

namespace stand_in
{

// The two words that a game server hands to the client.
struct KeyWords
{
    uint32_t first = 0;
    uint32_t second = 0;
};

Body Frame(ByteSpan body);

// Takes the first frame off the stream and gives what stood between its head and its tail. Nothing while
// the frame is not whole; a Fault when it is damaged.
std::optional<Bytes> TakeFrame(Bytes& stream);

bool IsEncrypted(ByteSpan contents);
// The body inside an encrypted frame. A wrong length or CRC is a Fault.
Bytes Decrypt(ByteSpan contents, KeyWords key);

}  // namespace stand_in
