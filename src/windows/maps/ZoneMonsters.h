#pragma once

#include "base/Geometry.h"

#include <cstdint>
#include <string>
#include <vector>

struct ItemTableRow;

// What lives in a zone, and what it leaves behind, as the tables have it.

struct MonsterKind
{
    static constexpr size_t kMostAreas = 10;

    int32_t npcId = 0;
    std::string name{};
    int32_t level = 0;
    int32_t dropId = 0;
    int total = 0;
    // In world units: left and right are x, top and bottom are z.
    std::vector<Rect> areas{};
};

std::vector<MonsterKind> ListMonsters(int32_t zoneId);

// The best first. Other drops, and what has no grade of its own, are left out.
std::vector<const ItemTableRow*> ListDrops(std::vector<int32_t> dropIds);
