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

ByteWriter& ByteWriter::FixedText(std::string_view text, size_t size)
{
    const std::string_view kept = text.substr(0, size);
    return Text(kept).Zeros(size - kept.size());
}
