/*
 * Checks, before a teleport, that no shop window is visible and that the player's place allows it,
 * and shows a warning if not.
 */
#include "windows/items/TravelRules.h"

#include "data/CommonMessages.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/UIHandler.h"
#include "world/CurrentZone.h"
#include "world/player/MyPlayer.h"
#include "world/player/Relations.h"

bool RequireShopsClosed()
{
    return !g_pUIHandler->IsAnyVisible<CUIShopLIstCash, CUIItemShop, CUIPersonShop>() ||
           Refuse(kMessageNoTravelYet);
}

bool RequireTravelGround()
{
    const ZoneTableRow* zone = GetCurrentZone();
    // An unknown zone refuses travel. In a zone that is not ordinary, the position must lie in a
    // safe zone.
    const bool allows =
        zone && (zone->zoneType == ZoneType::Ordinary || IsInSafeZone(g_pMyPlayer->GetPosition()));
    return allows || Refuse(item_message::kNoTravelHere);
}
