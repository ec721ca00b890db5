/*
 * Queues bytes in a circular array, where a read or write that passes the end is split into two
 * copies.
 */
#include "net/RingBuffer.h"

#include <algorithm>

void CRingBuffer::Append(ByteSpan bytes)
{
    if (m_size + bytes.size() >= Capacity())
    {
        // Index masks with the capacity minus one, so it must stay a power of two: 131000 bytes
        // held plus 72 new ones call for bit_ceil(131073), which is 262144.
        Bytes larger(std::bit_ceil(m_size + bytes.size() + 1));
        Peek(0, std::span(larger).first(m_size));
        m_data = std::move(larger);
        m_read = 0;
    }

    const size_t write = Index(m_size);
    const size_t beforeEnd = std::min(bytes.size(), Capacity() - write);
    std::copy_n(bytes.data(), beforeEnd, m_data.data() + write);
    std::copy_n(bytes.data() + beforeEnd, bytes.size() - beforeEnd, m_data.data());
    m_size += bytes.size();
}

void CRingBuffer::Peek(size_t offset, std::span<uint8_t> out) const
{
    const size_t read = Index(offset);
    const size_t beforeEnd = std::min(out.size(), Capacity() - read);
    std::copy_n(m_data.data() + read, beforeEnd, out.data());
    std::copy_n(m_data.data(), out.size() - beforeEnd, out.data() + beforeEnd);
}

// The count must not exceed Size(), or m_size wraps around.
void CRingBuffer::Drop(size_t count)
{
    m_read = Index(count);
    m_size -= count;
}
