#pragma once

#include "base/ByteReader.h"

#include <cstdint>
#include <span>

// An open engine file: handed from an object's Load on to the loaders of the objects it contains.
class LoadContext : public ByteReader
{
public:
    static constexpr size_t kMaxFileNameLength = 511;

    explicit LoadContext(std::span<const uint8_t> bytes, uint32_t option = 0)
        : ByteReader(bytes), m_option(option)
    {}

    // Passed on to the resource managers for the files that this one names.
    uint32_t Option() const { return m_option; }

    // An int32 length and that many bytes, as engine files store names: a length below 1 means none.
    std::string ReadName(size_t maxLength = kMaxFileNameLength)
    {
        const int32_t length = I32();
        if (length > 0 && static_cast<size_t>(length) > maxLength)
            Fail();
        return length > 0 ? Text(length) : std::string();
    }

    // An int32 count of items of at least this size: one below 1 means none.
    size_t ReadCount(size_t itemSize)
    {
        const int32_t count = I32();
        return count > 0 ? CheckCount(count, itemSize) : 0;
    }

private:
    uint32_t m_option;
};
