/*
 * Copies the local player's values into a sheet and judges items against it. The sheet does not
 * follow the player, so a change of level or equipment calls for a new one.
 */
#include "world/items/CharacterSheet.h"

#include "data/ClassCode.h"
#include "data/rows/ItemRows.h"
#include "world/characters/RankTexts.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/player/Bag.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr uint8_t kNotForLine4 = 1;
constexpr uint8_t kOnlyForLine4 = 2;
}  // namespace

CharacterSheet CharacterSheet::OfMyPlayer()
{
    if (!g_pMyPlayer)
        return {};

    const CMyPlayer& player = *g_pMyPlayer;
    return {.level = player.GetLevel(),
            .petLevel = player.GetPetItem().grade,
            .group = player.m_iJob,
            .classCode = player.m_iClass,
            .pkState = player.m_iPKState,
            .stats = player.m_info.attributes,
            .attackMin = player.m_status.attackMin,
            .attackMax = player.m_status.attackMax,
            .weaponKind = player.m_attackKind,
            .weaponSlot = GetWearingSlot(item_slot::kWeapon)};
}

bool CharacterSheet::SuitsClass(const ItemTableRow& item) const
{
    return CanClassUseItem(classCode, item.classReq) &&
           item.classLineRule != (IsClassLine4(classCode) ? kNotForLine4 : kOnlyForLine4);
}

int CharacterSheet::WearersLevel(const ItemTableRow& item) const
{
    return KindOf(item.kind).Is(item_trait::kPetGear) ? petLevel : level;
}

bool CharacterSheet::Meets(const ItemTableRow& item) const
{
    const int64_t ownLevel = level;
    // The minimum goes by the wearer, the maximum by the character, and 0 means no maximum. Pet
    // gear for levels 10 to 40 passes the minimum with a pet of 10, but fails the maximum at
    // character level 50.
    const bool qualifies =
        int64_t{WearersLevel(item)} >= item.levelReq && (item.levelMax == 0 || ownLevel <= item.levelMax) &&
        IsGroupAllowedForItem(group, item.groupReq) && SuitsClass(item) && GetPKRank(pkState) >= item.rankReq;
    // Items that give attributes skip this test; for others each attribute must reach its
    // requirement.
    return qualifies &&
           (KindOf(item.kind).Is(item_trait::kGivesAttributes) ||
            std::equal(item.statReq.begin(), item.statReq.end(), stats.begin(), std::less_equal<int>()));
}
