#pragma once

#include "data/rows/Growth.h"

// A growing value of any width, so that tables of lines can mix them.
struct LevelValue
{
    template <class Base>
    LevelValue(const Growth<Base>& growth) : base(growth.base), perLevel(growth.perLevel)
    {}

    double At(int level) const { return level * perLevel + base; }

    double base;
    double perLevel;
};
