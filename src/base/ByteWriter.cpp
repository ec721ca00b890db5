/*
 * Appends bytes, zeros and sized texts to the buffer, each call returning the writer for the next.
 */
#include "base/ByteWriter.h"

ByteWriter& ByteWriter::Append(ByteSpan bytes)
{
    m_bytes.insert(m_bytes.end(), bytes.begin(), bytes.end());
    return *this;
}

ByteWriter& ByteWriter::Zeros(size_t count)
{
    m_bytes.resize(m_bytes.size() + count);
    return *this;
}

ByteWriter& ByteWriter::Text8(std::string_view text)
{
    // The length is cut to its field, 300 becoming 44, while all the bytes still follow, so only
    // the flag reveals the mismatch.
    m_failed |= text.size() > UINT8_MAX;
    return U8(static_cast<uint8_t>(text.size())).Text(text);
}

ByteWriter& ByteWriter::Text16(std::string_view text)
{
    m_failed |= text.size() > UINT16_MAX;
    return U16(static_cast<uint16_t>(text.size())).Text(text);
}

ByteWriter& ByteWriter::FixedText(std::string_view text, size_t size)
{
    const std::string_view kept = text.substr(0, size);
    return Text(kept).Zeros(size - kept.size());
}
