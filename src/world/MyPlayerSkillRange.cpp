/*
 * Works out how far a skill reaches at a given level with the buffs that run.
 */
#include "data/BuffEntry.h"
#include "data/rows/BuffRows.h"
#include "data/rows/SkillRows.h"
#include "world/MyPlayer.h"

float CMyPlayer::SkillRange(const SkillTableRow* row, const std::vector<BuffEntry>& buffs, int level)
{
    if (!row)
        return 0;

    float range = row->range.perLevel * static_cast<float>(level) + row->range.base;
    float perMille = 0;
    for (const BuffEntry& buff : buffs)
    {
        const Growth<float>& bonus = buff.row->skillRange;
        range += bonus.base;
        perMille += bonus.perLevel * buff.level + bonus.base;
    }
    // The share applies to the sum, flat bonuses included: 20 with 50 per mille gives 21.
    return range + range * perMille / 1000;
}
