#pragma once

#include "base/Bytes.h"

// Bytes that have arrived and are not yet cut into frames. It doubles rather than fill up.
class CRingBuffer
{
public:
    static constexpr size_t kInitialCapacity = 128 * 1024;

    size_t Size() const { return m_size; }
    size_t Capacity() const { return m_data.size(); }

    void Append(ByteSpan bytes);
    // `offset` counts from the first unread byte; what is asked for must be there.
    uint8_t At(size_t offset) const { return m_data[Index(offset)]; }
    void Peek(size_t offset, std::span<uint8_t> out) const;
    void Drop(size_t count);

private:
    size_t Index(size_t offset) const { return (m_read + offset) & (Capacity() - 1); }

    Bytes m_data = Bytes(kInitialCapacity);
    size_t m_read = 0;
    size_t m_size = 0;
};
