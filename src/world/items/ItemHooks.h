#pragma once

#include <functional>

// How the windows follow the local player's items. Each is called after the records have changed, and an
// empty one is skipped.
struct ItemHooks
{
    enum class Change
    {
        Record,  // the slot has been filled, emptied or given another record
        Count,   // pieces were used or counted anew, which may have emptied the slot
        State,   // only the item's state or its remaining time
    };

    std::function<void(int slot, Change change)> changed;
    std::function<void(int from, int to)> moved;  // or exchanged
    std::function<void(int slot)> storageChanged;
    std::function<void(int slot)> appraised;
};

inline ItemHooks g_ItemHooks;
