#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace stand_in
{

using Bytes = std::vector<uint8_t>;
using ByteSpan = std::span<const uint8_t>;

// The client did something that the protocol does not allow. The server notes it and goes on.
struct Fault : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

// The request is in order, but is not granted. The reason is an id of the client's message table.
struct Refusal : std::exception
{
    explicit Refusal(uint16_t message) : reason(message) {}
    const char* what() const noexcept override { return "a request was refused"; }

    uint16_t reason;
};

// Reads a request field by field. Reading past its end is a Fault.
class Fields
{
public:
    explicit Fields(ByteSpan bytes) : m_all(bytes), m_rest(bytes) {}

    // "request 87/2 of 6 bytes": only the command and sub-command, since the rest may be a secret.
    std::string Name() const
    {
        return fmt::format("request {} of {} bytes",
                           fmt::join(m_all.first(std::min<size_t>(m_all.size(), 2)), "/"), m_all.size());
    }

    // The first two bytes, read or not; 0 for one that is missing.
    uint8_t Command() const { return m_all.empty() ? uint8_t{0} : m_all[0]; }
    uint8_t Sub() const { return m_all.size() < 2 ? uint8_t{0} : m_all[1]; }

    uint8_t U8() { return Read<uint8_t>(); }
    uint16_t U16() { return Read<uint16_t>(); }
    uint32_t U32() { return Read<uint32_t>(); }
    int8_t I8() { return Read<int8_t>(); }
    int16_t I16() { return Read<int16_t>(); }
    int32_t I32() { return Read<int32_t>(); }
    int64_t I64() { return Read<int64_t>(); }
    float F32() { return Read<float>(); }

    // A length byte and that many bytes.
    std::string Text()
    {
        const ByteSpan text = Take(U8());
        return {text.begin(), text.end()};
    }

    // The same, with two bytes for the length.
    std::string LongText()
    {
        const ByteSpan text = Take(U16());
        return {text.begin(), text.end()};
    }

    ByteSpan Take(size_t count)
    {
        if (count > m_rest.size())
            throw Fault("it ends inside a field");
        const ByteSpan taken = m_rest.first(count);
        m_rest = m_rest.subspan(count);
        return taken;
    }

    ByteSpan TakeRest() { return Take(m_rest.size()); }
    size_t Left() const { return m_rest.size(); }

private:
    template <class Number>
    Number Read()
    {
        Number value;
        std::memcpy(&value, Take(sizeof(Number)).data(), sizeof(Number));
        return value;
    }

    ByteSpan m_all;
    ByteSpan m_rest;
};

// Writes a reply: Body(kLogin).U8(kNotice).Text("Welcome")
class Body
{
public:
    Body() = default;
    explicit Body(uint8_t command) { U8(command); }

    Body& U8(uint8_t value) { return Write(value); }
    Body& U16(uint16_t value) { return Write(value); }
    Body& U32(uint32_t value) { return Write(value); }
    Body& I8(int8_t value) { return Write(value); }
    Body& I16(int16_t value) { return Write(value); }
    Body& I32(int32_t value) { return Write(value); }
    Body& I64(int64_t value) { return Write(value); }
    Body& F32(float value) { return Write(value); }
    // Bytes whose meaning nobody knows.
    Body& Unknown(size_t count) { return Append(Bytes(count)); }
    // A packed struct, whose members are the next fields.
    template <class Record>
    Body& Put(const Record& record)
    {
        static_assert(alignof(Record) == 1 && std::is_trivially_copyable_v<Record>);
        return Append({reinterpret_cast<const uint8_t*>(&record), sizeof(Record)});
    }
    // Filled up with zeros, or cut.
    Body& FixedText(std::string_view text, size_t size)
    {
        Bytes field(text.begin(), text.end());
        field.resize(size);
        return Append(field);
    }

    // A length byte and that many bytes.
    Body& Text(std::string_view text)
    {
        if (text.size() > UINT8_MAX)
            throw std::length_error("a text is too long for its length byte");
        return U8(static_cast<uint8_t>(text.size())).Append(Bytes(text.begin(), text.end()));
    }

    // The same, with two bytes for the length.
    Body& LongText(std::string_view text)
    {
        return U16(static_cast<uint16_t>(text.size())).Append(Bytes(text.begin(), text.end()));
    }

    Body& Append(ByteSpan bytes)
    {
        m_bytes.insert(m_bytes.end(), bytes.begin(), bytes.end());
        return *this;
    }

    operator ByteSpan() const { return m_bytes; }

private:
    template <class Number>
    Body& Write(Number value)
    {
        m_bytes.resize(m_bytes.size() + sizeof(Number));
        std::memcpy(&m_bytes[m_bytes.size() - sizeof(Number)], &value, sizeof(Number));
        return *this;
    }

    Bytes m_bytes;
};

}  // namespace stand_in
