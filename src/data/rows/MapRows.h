#pragma once

#include "data/Columns.h"

// An area of the battle realms' map, which measures 1024 units a side. Ids run from 0 without gaps.
struct BattleRealmRow
{
    TABLE_ROW("tb_BattleRealm");
    COLUMN(int32_t, id);
    COLUMN(uint16_t, areaId);  // 0 is the safe area, 1 to 5 are realms
    COLUMN(uint8_t, zone);
    COLUMN(std::string, name);
    COLUMN(float, x1);
    COLUMN(float, z1);
    COLUMN(float, x2);
    COLUMN(float, z2);
};

// What monsters drop; by NpcTableRow::dropId.
struct DropItemRow
{
    TABLE_ROW("tb_DropItem");
    COLUMN(int32_t, id);
    COLUMNS(int32_t, entries, 20);  // item ids, and from 90000 to 99999 further drop ids; 0 ends the list
};

// A dungeon's mission.
struct DungeonRow
{
    TABLE_ROW("tb_Dungeon");
    COLUMN(int32_t, id);
    COLUMN(int32_t, targetNpcId);
    COLUMN(uint16_t, goalCount);
    COLUMN(int32_t, rewardItemId);
    COLUMN(float, experienceFactor);
};
