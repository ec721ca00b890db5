#pragma once

#include "data/Columns.h"

// A value that grows with a level.
template <class Base, class Step = float>
struct Growth
{
    COLUMN_GROUP();
    COLUMN(Base, base);
    COLUMN(Step, perLevel);
};
