#pragma once

#include "base/Bytes.h"

#include <cstring>
#include <limits>
#include <string>
#include <type_traits>

// Reads little-endian fields from bytes that it does not own and does not trust. A read past the
// end gives zero and marks the reader failed, as does every read after that: read, check, then apply.
class ByteReader
{
public:
    static constexpr size_t kNoLimit = std::numeric_limits<size_t>::max();

    ByteReader() = default;
    explicit ByteReader(ByteSpan bytes) : m_bytes(bytes) {}
    explicit ByteReader(Bytes&&) = delete;

    uint8_t U8() { return Read<uint8_t>(); }
    uint16_t U16() { return Read<uint16_t>(); }
    uint32_t U32() { return Read<uint32_t>(); }
    int8_t I8() { return Read<int8_t>(); }
    int16_t I16() { return Read<int16_t>(); }
    int32_t I32() { return Read<int32_t>(); }
    int64_t I64() { return Read<int64_t>(); }
    float F32() { return Read<float>(); }
    double F64() { return Read<double>(); }
    bool Bool8() { return U8() != 0; }
    bool Bool32() { return U32() != 0; }

    // A float that must be a number: infinity and NaN fail the reader.
    float FiniteF32();

    // A record made only of floats (a vector, matrix or colour), each of which must be a number.
    template <class T>
    T Finite()
    {
        constexpr size_t kSize = sizeof(T);
        float values[kSize / sizeof(float)];
        for (float& value : values)
            value = FiniteF32();
        return std::bit_cast<T>(values);
    }

    // A record that lies in memory as it does in the bytes.
    template <class T>
    T Read()
    {
        static_assert(std::is_trivially_copyable_v<T> && !std::is_same_v<T, bool>);
        T value{};
        if (const ByteSpan bytes = Take(sizeof(T)); !bytes.empty())
            std::memcpy(&value, bytes.data(), sizeof(T));
        return value;
    }

    // `count` such records; nothing is allocated unless they are all there.
    template <class T>
    std::vector<T> Array(int64_t count)
    {
        static_assert(std::is_trivially_copyable_v<T>);
        std::vector<T> values(CheckCount(count, sizeof(T)));
        if (const ByteSpan bytes = Take(values.size() * sizeof(T)); !bytes.empty())
            std::memcpy(values.data(), bytes.data(), bytes.size());
        return values;
    }

    // `count` if it is not negative and that many items of at least `itemSize` bytes can still
    // follow; otherwise 0, and the reader fails.
    size_t CheckCount(int64_t count, size_t itemSize);
    size_t Count32(size_t itemSize) { return CheckCount(I32(), itemSize); }

    std::string Text(int64_t length);
    // A length byte and that many bytes, as nearly every text travels.
    std::string Text8() { return Text(U8()); }
    // An int32 length and that many bytes.
    std::string Text32(size_t maxLength = kNoLimit);
    // A field of `size` bytes whose text ends at the first zero byte.
    std::string FixedText(size_t size);

    ByteSpan Take(size_t size)
    {
        if (size > Remaining())
        {
            Fail();
            return {};
        }
        m_position += size;
        return m_bytes.subspan(m_position - size, size);
    }

    void Skip(size_t size) { Take(size); }
    // Skips `marker` if it comes next; otherwise reads nothing.
    bool SkipIf(std::string_view marker);
    void Seek(size_t position);

    ByteSpan Rest() const { return m_bytes.subspan(m_position); }
    size_t Position() const { return m_position; }
    size_t Size() const { return m_bytes.size(); }
    size_t Remaining() const { return m_bytes.size() - m_position; }
    bool AtEnd() const { return Remaining() == 0; }

    // Also for callers that find a value senseless.
    void Fail()
    {
        if (!m_failed)
            m_failedAt = m_position;
        m_failed = true;
        m_position = m_bytes.size();
    }
    bool Failed() const { return m_failed; }
    // Before the field that was missing or cut short, or behind a senseless one.
    size_t FailedAt() const { return m_failedAt; }

private:
    ByteSpan m_bytes;
    size_t m_position = 0;
    size_t m_failedAt = 0;
    bool m_failed = false;
};
