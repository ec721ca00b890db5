#pragma once

#include "base/Bytes.h"

#include <vector>

// The input of a target that plays a server: packet bodies, each after its u16 length.
using Bodies = std::vector<Bytes>;

// A length that reaches past the end takes what is there.
Bodies SplitBodies(ByteSpan input);
// Leaves out the bodies for which there is no room, and gives the number of bytes written.
size_t JoinBodies(const Bodies& bodies, std::span<uint8_t> room);
