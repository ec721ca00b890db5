#pragma once

#include "data/TableMgr.h"

// False at the log-in and in the character select.
inline bool g_bInMainGame = false;

// The zone that the local player is in, or is about to enter; -1 for none.
inline int32_t g_iEnterZoneID = -1;
// 0 while the server forbids fights there, whatever the zone table says.
inline uint8_t g_byZoneFight = 0;

// Null when there is no zone, or the table lacks it.
inline const ZoneTableRow* GetCurrentZone()
{
    return ZoneTable::Find(g_iEnterZoneID);
}

inline bool IsCurrentZoneOfType(ZoneType type)
{
    const ZoneTableRow* zone = GetCurrentZone();
    return zone && zone->zoneType == type;
}

// Where players fight each other.
inline bool IsFightingZone()
{
    return IsCurrentZoneOfType(ZoneType::Contested) || IsCurrentZoneOfType(ZoneType::Battle);
}
