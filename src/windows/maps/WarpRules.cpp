/*
 * Decides whether the player may travel to a zone and what it costs. FindObstacle checks the
 * target, the faction, the level, the class and the money in this order and gives the message of
 * the first check that fails. MayWarpTo shows that message, so the player learns of one obstacle
 * at a time.
 */
#include "windows/maps/WarpRules.h"

#include "data/ClassCode.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "settings/Account.h"
#include "world/CurrentZone.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kMessageClosedToSecondSide = 50074;
constexpr int32_t kMessageClosedToFirstSide = 50075;
constexpr int32_t kMessageNotStrongEnough = 50076;
constexpr int32_t kMessageNoWay = 50077;

constexpr int32_t kZoneOfFirstSide = 22;
constexpr int32_t kZoneOfSecondSide = 23;
constexpr int kLevelsBelowZone = 30;
constexpr int32_t kAllowed = 0;

// The values of ZoneTableRow::warpRule. 0 is no target at all.
enum class WarpRule : uint8_t
{
    Nobody = 0,
    Everybody = 1,
    Unpromoted = 2,
    Promoted = 3,
    SecondTier = 4,
    FirstTier = 5,
};

int32_t CheckClass(WarpRule rule, int tier)
{
    switch (rule)
    {
    case WarpRule::Everybody: return kAllowed;
    case WarpRule::Unpromoted: return tier == 0 ? kAllowed : kMessageNoWay;
    case WarpRule::Promoted: return tier > 0 ? kAllowed : kMessageNotStrongEnough;
    case WarpRule::SecondTier: return tier == 2 ? kAllowed : kMessageNotStrongEnough;
    case WarpRule::FirstTier: return tier == 1 ? kAllowed : kMessageNoWay;
    // Values that WarpRule does not name are refused too, since the table's number is cast without
    // a check.
    default: return kMessageNotStrongEnough;
    }
}

int32_t FindObstacle(const ZoneTableRow& zone)
{
    const CMyPlayer& me = *g_pMyPlayer;
    const auto rule = static_cast<WarpRule>(zone.warpRule);
    if (rule == WarpRule::Nobody || zone.id == g_iEnterZoneID)
        return kMessageNoWay;
    if (zone.id == kZoneOfFirstSide && me.m_byFaction == faction::kEvil)
        return kMessageClosedToSecondSide;
    if (zone.id == kZoneOfSecondSide && me.m_byFaction == faction::kJustice)
        return kMessageClosedToFirstSide;
    // A zone of level 80 opens at level 50: 80 - 30 is greater than 49 but not than 50.
    if (zone.level - kLevelsBelowZone > me.GetLevel())
        return kMessageNotStrongEnough;
    if (const int32_t message = CheckClass(rule, GetClassTier(me.m_iClass)); message != kAllowed)
        return message;
    return me.m_llMoney < GetWarpCost(zone) ? kMessageNoMoney : kAllowed;
}
}  // namespace

int64_t GetWarpCost(const ZoneTableRow& zone)
{
    // At level 50, a zone of level 40 costs (50 + 200) * 20 = 5000. The 64-bit 5 widens the whole
    // calculation, so it cannot overflow an int.
    return (g_pMyPlayer->GetLevel() + int64_t{5} * zone.level) * 20;
}

bool MayWarpTo(const ZoneTableRow& zone)
{
    const int32_t obstacle = FindObstacle(zone);
    if (obstacle != kAllowed)
        g_pMsgMgr->ShowWarning(obstacle);
    return obstacle == kAllowed;
}
