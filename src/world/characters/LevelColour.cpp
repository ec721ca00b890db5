/*
 * Rates a level against the local player's as an index into kLevelColours, and picks the NPC rows
 * that use such colours.
 */
#include "world/characters/LevelColour.h"

#include "data/TableMgr.h"
#include "world/player/MyPlayer.h"

int LevelColourIndex(int level)
{
    constexpr float kHandicap = 4;
    constexpr int kEven = 3;

    // The handicap softens low levels: 3 beside 1 gives 7 / 5 = 1.4, index 1.
    const float mine = static_cast<float>(g_pMyPlayer->GetLevel()) + kHandicap;
    if (mine == 0)
        return kEven;

    const float ratio = (static_cast<float>(level) + kHandicap) / mine;
    if (ratio > 1)
        return ratio > 1.5f ? 0 : ratio > 1.2f ? 1 : 2;
    return ratio >= 0.9f ? kEven : ratio >= 0.7f ? 4 : ratio >= 0.4f ? 5 : 6;
}

const NpcTableRow* LevelColouredRow(const CLifeEntity& character)
{
    const NpcTableRow* row = character.IsNpc() ? character.GetNpcRow() : nullptr;
    return row && row->levelColour >= 1 && row->levelColour <= 3 ? row : nullptr;
}
