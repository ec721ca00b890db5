/*
 * Turns fuzz input into a list of packet bodies and back, copying the bytes both ways.
 */
#include "fuzz/support/Bodies.h"

#include "base/ByteReader.h"
#include "base/ByteWriter.h"

#include <algorithm>

Bodies SplitBodies(ByteSpan input)
{
    Bodies bodies;
    for (ByteReader in(input); !in.AtEnd();)
    {
        const size_t length = in.U16();
        const ByteSpan body = in.Take(std::min(length, in.Remaining()));
        bodies.emplace_back(body.begin(), body.end());
    }
    return bodies;
}

size_t JoinBodies(const Bodies& bodies, std::span<uint8_t> room)
{
    ByteWriter out;
    for (const Bytes& body : bodies)
    {
        // A later, shorter body may still fit: with room for 10, bodies of 4, 6 and 2 bytes leave
        // the first and last.
        if (out.Size() + sizeof(uint16_t) + body.size() <= room.size())
            out.U16(static_cast<uint16_t>(body.size())).Append(body);
    }
    std::ranges::copy(out.Data(), room.begin());
    return out.Size();
}
