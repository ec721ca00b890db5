#pragma once

#include "base/ByteReader.h"

#include <cstdint>
#include <span>

// An open engine file: handed from an object's Load on to the loaders of the objects it contains.
class LoadContext : public ByteReader
{
public:
    explicit LoadContext(std::span<const uint8_t> bytes, uint32_t option = 0)
        : ByteReader(bytes), m_option(option)
    {}

    // Passed on to the resource managers for the files that this one names.
    uint32_t Option() const { return m_option; }

private:
    uint32_t m_option;
};
