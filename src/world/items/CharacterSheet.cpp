#include "world/items/CharacterSheet.h"

#include "data/rows/ItemRows.h"
#include "world/characters/RankTexts.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/player/MyPlayer.h"

CharacterSheet CharacterSheet::OfMyPlayer()
{
    if (!g_pMyPlayer)
        return {};

    const CMyPlayer& player = *g_pMyPlayer;
    return {.level = player.GetLevel(),
            .group = player.m_iJob,
            .classCode = player.m_iClass,
            .pkState = player.m_iPKState,
            .stats = player.m_info.attributes,
            .attackMin = player.m_status.attackMin,
            .attackMax = player.m_status.attackMax,
            .weaponKind = player.m_attackKind};
}

bool CharacterSheet::Meets(const ItemTableRow& item) const
{
    const int64_t ownLevel = level;
    const bool qualifies = ownLevel >= item.levelReq && (item.levelMax == 0 || ownLevel <= item.levelMax) &&
                           IsGroupAllowedForItem(group, item.groupReq) &&
                           CanClassUseItem(classCode, item.classReq) && GetPKRank(pkState) >= item.rankReq;
    return qualifies &&
           (KindOf(item.kind).Is(item_trait::kGivesAttributes) ||
            std::equal(item.statReq.begin(), item.statReq.end(), stats.begin(), std::less_equal<int>()));
}
