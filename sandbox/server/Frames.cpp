/*
 * Wraps bodies into frames and gets them out of the byte stream again. A frame is head, length,
 * body and tail, six bytes more than the body. The caller takes contents with TakeFrame, asks
 * IsEncrypted, and only then calls Decrypt, which skips the marker without looking at it.
 */
#include "sandbox/server/Frames.h"

#include <zlib.h>

namespace stand_in
{
namespace
{

constexpr uint16_t kHead = 0x55AA;
constexpr uint16_t kTail = 0xAA55;
constexpr size_t kLongestRequestFrame = 8192;
constexpr uint8_t kEncryptedMarker = 2;

// The defaults of docs/protocol.md.
constexpr KeyWords kClientWords{1234567890, 987654321};
constexpr uint32_t kKeystreamStart = 4111;
constexpr uint32_t kKeystreamMultiplier = 31421;
constexpr uint32_t kLengthFactor = 113;

Bytes Unscramble(ByteSpan scrambled, KeyWords key)
{
    const uint64_t eightKeyBytes =
        uint64_t{key.second ^ kClientWords.second} << 32 | (key.first ^ kClientWords.first);
    uint32_t keystream = kKeystreamStart;
    Bytes plain;
    for (const uint8_t byte : scrambled)
    {
        const uint64_t keyByte = eightKeyBytes >> (plain.size() % 8 * 8);
        // The key bytes repeat every eight, lowest first, so byte 4 meets the low byte of the
        // second word. The length is mixed into each byte alike: ten bytes give 1130, of which the
        // low byte, 106, counts.
        plain.push_back(
            static_cast<uint8_t>(byte ^ keyByte ^ keystream >> 8 ^ scrambled.size() * kLengthFactor));
        keystream *= kKeystreamMultiplier;
    }
    return plain;
}

}  // namespace

Body Frame(ByteSpan body)
{
    if (body.size() > INT16_MAX)
        throw std::length_error("a body is too long for a frame");
    return Body().U16(kHead).U16(static_cast<uint16_t>(body.size())).Append(body).U16(kTail);
}

std::optional<Bytes> TakeFrame(Bytes& stream)
{
    constexpr size_t kFraming = sizeof(kHead) + sizeof(uint16_t) + sizeof(kTail);
    if (stream.size() < kFraming)
        return std::nullopt;

    Fields in(stream);
    if (in.U16() != kHead)
        throw Fault("a frame has a wrong head");
    const size_t length = in.U16();
    // Checked before waiting for more, so that a length which can never be accepted is reported at
    // once. Contents may have up to 8186 bytes.
    if (length + kFraming > kLongestRequestFrame)
        throw Fault("a frame is too long");
    if (length + kFraming > stream.size())
        return std::nullopt;

    const ByteSpan middle = in.Take(length);
    if (in.U16() != kTail)
        throw Fault("a frame has a wrong tail");

    // Copied before the erase, since middle points into the stream. What in has not read belongs
    // to the next frame and stays.
    Bytes contents(middle.begin(), middle.end());
    stream.erase(stream.begin(), stream.end() - static_cast<ptrdiff_t>(in.Left()));
    return contents;
}

// No command has the marker's number.
bool IsEncrypted(ByteSpan contents)
{
    return !contents.empty() && contents[0] == kEncryptedMarker;
}

Bytes Decrypt(ByteSpan contents, KeyWords key)
{
    Fields in(contents.subspan(sizeof(kEncryptedMarker)));
    const size_t length = in.U16();
    if (length != in.Left() || length < sizeof(uint32_t))
        throw Fault("an encrypted frame has a wrong inner length");

    Bytes body = Unscramble(in.TakeRest(), key);
    const uint32_t crc = Fields(ByteSpan(body).last(sizeof(uint32_t))).U32();
    body.resize(length - sizeof(crc));
    // The frame carries the complement of zlib's CRC, taken over the plain body without its last
    // four bytes.
    if (~crc != static_cast<uint32_t>(crc32_z(0, body.data(), body.size())))
        throw Fault("an encrypted frame has a wrong CRC");
    return body;
}

}  // namespace stand_in
