#pragma once

#include <bit>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

static_assert(std::endian::native == std::endian::little,
              "files and packets are copied as they lie in memory");

using Bytes = std::vector<uint8_t>;
using ByteSpan = std::span<const uint8_t>;

inline ByteSpan AsBytes(std::string_view text)
{
    return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

inline std::string_view AsText(ByteSpan bytes)
{
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}
