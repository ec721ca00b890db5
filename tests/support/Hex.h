#pragma once

#include "base/Bytes.h"
#include "base/Math.h"

#include <string>

// Bytes written out by hand: Hex("AA55 0300 'abc' 55AA"). Blanks mean nothing; quotes hold text.
Bytes Hex(std::string_view text);
// Upper-case digits without blanks.
std::string ToHex(ByteSpan bytes);
// A point as packets hold it.
std::string HexOf(const Vector3& point);
// These end with a blank.
std::string HexFloat(float value);
std::string HexZeros(size_t bytes);
