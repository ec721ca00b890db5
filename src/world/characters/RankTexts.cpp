/*
 * Turns levels and PK states into the texts and colours that players see.
 */
#include "world/characters/RankTexts.h"

#include "data/ClassCode.h"
#include "data/Texts.h"

#include <fmt/format.h>

#include <algorithm>

namespace
{
constexpr int32_t kUnitsText = 266;
constexpr int32_t kTensText = 267;
constexpr int32_t kAboveHundredText = 384;
constexpr int32_t kAboveTwoHundredText = 677;
constexpr int32_t kNoTitleText = 544;
constexpr int32_t kFirstTitleTextOfTier[] = {687, 693, 699};

// From the worst to the best. Only those after the neutral one carry a title.
constexpr int kRanks[] = {-1, -2, -3, -10, -30, -54, 10000, 50, 30, 14, 4, 2, 1};
// The index of 10000 in kRanks; the two must change together.
constexpr int kNeutralRank = 6;
}  // namespace

std::string FormatLevelText(int level)
{
    // The bounds are exclusive: 100 has no prefix and gives 10 tens and 0 units, while 125 gives
    // the first prefix, 2 tens and 5 units.
    const int hundreds = level > 200 ? 2 : level > 100 ? 1 : 0;
    const int tens = (level - 100 * hundreds) / 10;

    std::string text;
    if (hundreds > 0)
        text = GetTableString(hundreds == 2 ? kAboveTwoHundredText : kAboveHundredText);
    if (tens != 0)
        text += fmt::format(" {}{}", tens, GetTableString(kTensText));
    return text + fmt::format(" {}{}", level % 10, GetTableString(kUnitsText));
}

// A state that is not in the list counts as neutral. State 50 gives 7 and state 1 gives 12.
int GetPKRank(int pkState)
{
    const int* found = std::ranges::find(kRanks, pkState);
    return found == std::end(kRanks) ? kNeutralRank : static_cast<int>(found - kRanks);
}

std::string GetPKRankText(int pkState, int classCode)
{
    const int rank = GetPKRank(pkState);
    // Six titles per tier: in tier 0, state 50 has rank 7 and text 687, state 1 has rank 12 and
    // text 692. Lower ranks would reach into another tier's texts, hence the check of the rank
    // below.
    const int32_t title = kFirstTitleTextOfTier[GetClassTier(classCode)] + rank - (kNeutralRank + 1);
    return GetTableString(rank > kNeutralRank && g_StringTable.Find(title) ? title : kNoTitleText);
}

Color GetTitleColour(int pkState)
{
    switch (pkState)
    {
    case kHighestRank: return 0xFF0080FF;
    case 2:
    case 4:
    case 14: return 0xFF3E9EFF;
    case 30:
    case 50: return 0xFF84C1FF;
    default: return kWhite;
    }
}
