#include "data/BuffEntry.h"

#include "data/TableMgr.h"

bool BuffEntry::Set(int32_t buffId, uint8_t newLevel, uint8_t newCount)
{
    const BuffTableRow* found = BuffTable::Find(buffId);
    if (!found)
        return false;

    *this = {.row = found, .level = newLevel, .count = newCount};
    return true;
}
