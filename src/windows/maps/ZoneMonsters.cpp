/*
 * Gathers from the game's tables which monsters spawn in a zone and where, and which items a set
 * of drop groups can yield. ListMonsters folds the zone's spawn rows into one entry per npcId,
 * with a dropId that names a group of the kind ListDrops starts from. ListDrops follows groups
 * into further groups, then filters and sorts the items found. Nothing is kept between calls.
 */
#include "windows/maps/ZoneMonsters.h"

#include "data/TableMgr.h"
#include "world/items/ItemInstance.h"

#include <algorithm>
#include <set>

namespace
{
constexpr uint8_t kMonsterSpawn = 2;
constexpr int kPointSide = 10;

constexpr int32_t kFirstSharedDrop = 90000;
constexpr int32_t kLastSharedDrop = 99999;

Rect AreaOf(const NpcPositionRow& row)
{
    Rect area{ToInt(row.x0), ToInt(row.z0), ToInt(row.x1), ToInt(row.z1)};
    // A spawn point has both corners equal and would be an empty rectangle, so it grows to ten
    // units a side: 50,70,50,70 becomes 50,70,60,80. A row that is flat along one axis only stays
    // as it is.
    if (area.left == area.right && area.top == area.bottom)
    {
        area.right += kPointSide;
        area.bottom += kPointSide;
    }
    return area;
}

bool IsListed(const ItemTableRow& item)
{
    return item.nameGrade >= item_grade::kNoSockets && item.nameGrade <= item_grade::kRare;
}

// The two best grades count as one.
int RankOf(const ItemTableRow& item)
{
    return std::min(item.nameGrade, item_grade::kSuperior);
}
}  // namespace

std::vector<MonsterKind> ListMonsters(int32_t zoneId)
{
    std::vector<MonsterKind> monsters;
    for (const NpcPositionRow& row : g_pTableMgr->npcPositions)
    {
        const NpcTableRow* npc = NpcTable::Find(row.npcId);
        if (row.zoneId != zoneId || row.kind != kMonsterSpawn || !npc)
            continue;

        // Several rows may place the same NPC. They share one entry, which stands where the first
        // of them was met.
        auto monster = std::ranges::find(monsters, row.npcId, &MonsterKind::npcId);
        if (monster == monsters.end())
            monster = monsters.insert(
                monster, {.npcId = row.npcId, .name = npc->name, .level = npc->level, .dropId = npc->dropId});
        monster->total += row.count;
        // Rows beyond the tenth still add to the total, but their rectangles are dropped.
        if (monster->areas.size() < MonsterKind::kMostAreas)
            monster->areas.push_back(AreaOf(row));
    }
    return monsters;
}

std::vector<const ItemTableRow*> ListDrops(std::vector<int32_t> dropIds)
{
    std::set<int32_t> itemIds;
    std::set<int32_t> seen;  // groups may lead back to each other
    while (!dropIds.empty())
    {
        const int32_t dropId = dropIds.back();
        dropIds.pop_back();
        const DropItemRow* drop = g_pTableMgr->drops.Find(dropId);
        // A group is expanded once; the failed insert on a second visit is what ends a cycle.
        if (!drop || !seen.insert(dropId).second)
            continue;

        for (const int32_t entry : drop->entries)
        {
            // The first zero ends the row's entries, so anything behind it is ignored.
            if (entry == 0)
                break;
            // Numbers from 90000 to 99999 name further groups and wait for a later round; others
            // are item ids, and the set keeps one of each.
            if (entry >= kFirstSharedDrop && entry <= kLastSharedDrop)
                dropIds.push_back(entry);
            else
                itemIds.insert(entry);
        }
    }

    std::vector<const ItemTableRow*> items;
    for (const int32_t id : itemIds)
        if (const ItemTableRow* item = ItemTable::Find(id); item && IsListed(*item))
            items.push_back(item);
    std::ranges::stable_sort(items, [](const ItemTableRow* a, const ItemTableRow* b) {
        return RankOf(*a) != RankOf(*b) ? RankOf(*a) > RankOf(*b) : a->name < b->name;
    });
    return items;
}
