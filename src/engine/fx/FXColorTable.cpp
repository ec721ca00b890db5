/*
 * Stores a switchable table of colours and picks one by how much of a life has passed.
 */
#include "engine/fx/FXColorTable.h"

#include "base/ByteReader.h"
#include "base/ByteWriter.h"
#include "base/Math.h"

#include <algorithm>

void FXColorTable::Read(ByteReader& in)
{
    m_enabled = in.Bool8();
    if (!m_enabled)
        return;

    const std::vector<Color> stored = in.Array<Color>(in.I32());
    std::copy_n(stored.begin(), std::min(stored.size(), kSize), m_colors.begin());
}

void FXColorTable::Write(ByteWriter& out) const
{
    out.U8(m_enabled);
    if (m_enabled)
        out.I32(kSize).Array(m_colors);
}

Color FXColorTable::At(float age, float life) const
{
    // At age 0.5 in a life of 2, this is 0.5 * 100 / 2, entry 25. Without a life the index is cut
    // back to the last entry.
    const size_t index = life > 0 ? ToInt<size_t>(age * kSize / life) : kSize;
    return m_colors[std::min(index, kSize - 1)];
}
