#pragma once

#include "base/Color.h"

#include <array>
#include <cstddef>

class ByteReader;
class ByteWriter;

// The colours that a part or a particle goes through in its life, when it does not simply fade.
class FXColorTable
{
public:
    static constexpr size_t kSize = 100;

    FXColorTable() { m_colors.fill(kWhite); }

    // The switch byte and, when it is set, a count and the colours. Those past kSize are dropped.
    void Read(ByteReader& in);
    void Write(ByteWriter& out) const;

    bool IsEnabled() const { return m_enabled; }
    // The first entry before the life begins and the last once it is over.
    Color At(float age, float life) const;

private:
    std::array<Color, kSize> m_colors;
    bool m_enabled = false;
};
