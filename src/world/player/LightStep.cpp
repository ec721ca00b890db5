/*
 * Answers how far, to where and at what mana cost the local player may take a light step. Each
 * answer starts from the table row of the movement art in g_SkillBook. Without a row, range and
 * mana are refused, while a move record is left as it came.
 */
#include "world/player/LightStep.h"

#include "data/TableMgr.h"
#include "world/movement/MoveRecord.h"
#include "world/movement/PathGrid.h"
#include "world/movement/WorldHeight.h"
#include "world/player/MyPlayer.h"
#include "world/player/SkillBook.h"

namespace
{
constexpr int kTopArtLevel = 12;
constexpr int kTopArtCostLevel = 15;

const ShinkungTableRow* MovementArtRow()
{
    const LearnedSkill* art = g_SkillBook.MovementArt();
    return art ? ShinkungTable::Find(art->id) : nullptr;
}

const Tile* TileAt(const Vector3& point)
{
    return g_pPathGrid ? g_pPathGrid->GetTileAt(point) : nullptr;
}
}  // namespace

void ClampTechniqueMove(MoveRecord& record)
{
    const ShinkungTableRow* art = MovementArtRow();
    if (!art)
        return;

    const Vector3 way = (record.end - g_pMyPlayer->GetPosition()).Flat();
    const float length = way.Magnitude();
    const auto pointAt = [&](float distance) {
        return g_pMyPlayer->GetPosition() + way.Normalized() * distance;
    };
    // Probes the way tile by tile, and ends the move at the last probe that passed. With a reach
    // of 2.5 tiles and a goal 5 away, 1 and 2 pass, 3 fails, and the step ends at 2. If the first
    // probe fails, the player stays in place.
    for (float open = 0; open < length; open += kTileSize)
    {
        const float next = std::min(open + kTileSize, length);
        const Tile* tile = TileAt(pointAt(next));
        if (next > art->moveDistance || !tile || !tile->Has(tile_flag::kWalkable))
        {
            record.end = OnGround(pointAt(open));
            return;
        }
    }
}

bool IsWithinTechniqueRange(const Vector3& point)
{
    const ShinkungTableRow* art = MovementArtRow();
    return art && g_pMyPlayer->GetPosition().Distance(point) <= art->jumpRange;
}

bool HasTechniqueMana(bool doubled)
{
    const ShinkungTableRow* art = MovementArtRow();
    if (!art)
        return false;

    const int cost = GetStepManaCost(*art, g_SkillBook.GetMovementLevel());
    return g_pMyPlayer->GetMP() >= (doubled ? 2 * cost : cost);
}

int GetStepManaCost(const ShinkungTableRow& art, int level)
{
    // With a base of 10 and 2 per level, level 3 costs 14, but level 12 counts as 15 and costs 38.
    // The mask keeps the result within 0 to 32767.
    const int costLevel = level == kTopArtLevel ? kTopArtCostLevel : std::max(level, 1);
    return ToInt(static_cast<float>(costLevel - 1) * art.manaCost.perLevel + art.manaCost.base) & 0x7FFF;
}
