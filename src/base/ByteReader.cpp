/*
 * Holds the reads that must judge a value as well as fetch it. A bad float, count, length or
 * position calls Fail, which moves to the end, so later reads come out zero or empty.
 */
#include "base/ByteReader.h"

#include <cmath>

float ByteReader::FiniteF32()
{
    const float value = F32();
    if (std::isfinite(value))
        return value;
    Fail();
    return 0;
}

size_t ByteReader::CheckCount(int64_t count, size_t itemSize)
{
    // Dividing what remains avoids the overflow of count * itemSize: with 10 bytes left and items
    // of 4, a count of 3 exceeds 2 and fails.
    if (count >= 0 && static_cast<uint64_t>(count) <= Remaining() / (itemSize ? itemSize : 1))
        return static_cast<size_t>(count);
    Fail();
    return 0;
}

std::string ByteReader::Text(int64_t length)
{
    return std::string(AsText(Take(CheckCount(length, 1))));
}

std::string ByteReader::Text32(size_t maxLength)
{
    const size_t length = Count32(1);
    if (length > maxLength)
        Fail();
    // After Fail nothing remains, so this takes no bytes.
    return std::string(AsText(Take(length)));
}

std::string ByteReader::FixedText(size_t size)
{
    const std::string_view field = AsText(Take(size));
    return std::string(field.substr(0, field.find('\0')));
}

bool ByteReader::SkipIf(std::string_view marker)
{
    if (!AsText(Rest()).starts_with(marker))
        return false;
    Skip(marker.size());
    return true;
}

void ByteReader::Seek(size_t position)
{
    // A failed reader stays failed; seeking cannot revive it.
    if (m_failed || position > m_bytes.size())
        Fail();
    else
        m_position = position;
}
