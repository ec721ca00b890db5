#pragma once

#include "base/Bytes.h"

#include <iterator>
#include <type_traits>

// Appends little-endian fields to a growing buffer. Calls chain: out.U8(1).U16(slot).
class ByteWriter
{
public:
    ByteWriter& U8(uint8_t value) { return Write(value); }
    ByteWriter& U16(uint16_t value) { return Write(value); }
    ByteWriter& U32(uint32_t value) { return Write(value); }
    ByteWriter& I8(int8_t value) { return Write(value); }
    ByteWriter& I16(int16_t value) { return Write(value); }
    ByteWriter& I32(int32_t value) { return Write(value); }
    ByteWriter& I64(int64_t value) { return Write(value); }
    ByteWriter& F32(float value) { return Write(value); }
    ByteWriter& F64(double value) { return Write(value); }

    template <class Enum>
    requires std::is_enum_v<Enum> ByteWriter& U8(Enum value) { return U8(static_cast<uint8_t>(value)); }

    // A record that lies in the bytes as it does in memory.
    template <class T>
    ByteWriter& Write(const T& value)
    {
        static_assert(std::is_trivially_copyable_v<T>);
        return Append({reinterpret_cast<const uint8_t*>(&value), sizeof(T)});
    }

    // The records of a vector, array or span, without a count.
    template <class Range>
    ByteWriter& Array(const Range& values)
    {
        static_assert(std::is_trivially_copyable_v<std::remove_cvref_t<decltype(*std::data(values))>>);
        const size_t size = std::size(values) * sizeof(*std::data(values));
        return Append({reinterpret_cast<const uint8_t*>(std::data(values)), size});
    }

    ByteWriter& Append(ByteSpan bytes);
    ByteWriter& Zeros(size_t count);
    ByteWriter& Text(std::string_view text) { return Append(AsBytes(text)); }
    // A length of so many bits, and the bytes. A text too long for its length field fails the writer.
    ByteWriter& Text8(std::string_view text);
    ByteWriter& Text16(std::string_view text);
    ByteWriter& Text32(std::string_view text) { return I32(static_cast<int32_t>(text.size())).Text(text); }
    // Exactly `size` bytes: the text, cut or filled up with zeros.
    ByteWriter& FixedText(std::string_view text, size_t size);

    const Bytes& Data() const { return m_bytes; }
    size_t Size() const { return m_bytes.size(); }

    // For a value that does not fit its field; whoever sends or saves the bytes must refuse them.
    void Fail() { m_failed = true; }
    bool Failed() const { return m_failed; }

private:
    Bytes m_bytes;
    bool m_failed = false;
};
