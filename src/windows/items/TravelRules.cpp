#include "windows/items/TravelRules.h"

#include "windows/items/OwnItems.h"
#include "windows/shell/UIHandler.h"
#include "world/CurrentZone.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

bool RequireShopsClosed()
{
    constexpr int32_t kMessageCannotTravel = 4009;
    return !g_pUIHandler->IsAnyVisible<CUIShopLIstCash, CUIItemShop, CUIPersonShop>() ||
           Refuse(kMessageCannotTravel);
}

bool IsOnTravelGround()
{
    const ZoneTableRow* zone = GetCurrentZone();
    return zone && (zone->zoneType == ZoneType::Ordinary || IsInSafeZone(g_pMyPlayer->GetPosition()));
}
