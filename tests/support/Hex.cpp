/*
 * Turns hex text into bytes and bytes into hex text, so that tests can write and compare packets
 * by eye. Numbers go through ByteWriter first, which gives them the same byte order as in a
 * packet.
 */
#include "tests/support/Hex.h"

#include "base/ByteWriter.h"

#include <fmt/format.h>

#include <charconv>
#include <stdexcept>

Bytes Hex(std::string_view text)
{
    Bytes bytes;
    bool quoted = false;
    for (size_t i = 0; i < text.size(); ++i)
    {
        // A quote switches between digits and text and is never stored itself, so a quote within
        // the bytes has to be written as 27.
        if (text[i] == '\'')
            quoted = !quoted;
        else if (quoted)
            bytes.push_back(static_cast<uint8_t>(text[i]));
        else if (text[i] != ' ' && text[i] != '\n')
        {
            // Takes two digits and moves i to the second, which the loop then steps past. A blank
            // inside a pair, a lone last digit or a character that is no hex digit makes
            // from_chars stop early, and that throws.
            const std::string_view pair = text.substr(i++, 2);
            if (std::from_chars(pair.begin(), pair.end(), bytes.emplace_back(), 16).ptr != pair.begin() + 2)
                throw std::invalid_argument(fmt::format("not a byte: \"{}\" in \"{}\"", pair, text));
        }
    }
    return bytes;
}

std::string ToHex(ByteSpan bytes)
{
    return fmt::format("{:02X}", fmt::join(bytes, ""));
}

std::string HexOf(const Vector3& point)
{
    return ToHex(ByteWriter().F32(point.x).F32(point.z).F32(point.y).Data());
}

std::string HexFloat(float value)
{
    return ToHex(ByteWriter().F32(value).Data()) + " ";
}

std::string HexZeros(size_t bytes)
{
    // Two digits make a byte, so 3 gives "000000 ".
    return std::string(2 * bytes, '0') + " ";
}
