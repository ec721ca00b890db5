#include "windows/community/UIPartyMenuSelf.h"

#include "data/TableMgr.h"
#include "engine/world/J8Terrain.h"
#include "engine/world/J8TileMap.h"
#include "net/EntryWait.h"
#include "net/commands/PartyCommands.h"
#include "ui/WindowId.h"
#include "windows/items/OwnItems.h"
#include "windows/items/UIPersonShop.h"
#include "windows/maps/UIBFOption.h"
#include "windows/shell/UIHandler.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int32_t kMessageNoRoomForStall = 10050;
constexpr uint16_t kAreaWithoutStalls = 2;

bool LeaveParty()
{
    SendCommand(Request(Command::Party, PartySub::Leave).I32(g_pMyPlayer->GetTID()));
    return true;
}

bool IsStallForbiddenHere()
{
    const Vector3& here = g_pMyPlayer->GetPosition();
    const CJ8TileMap* tiles = g_pTerrain ? g_pTerrain->GetTileMap() : nullptr;
    const Tile* tile = tiles ? tiles->GetTileAtWorldPos(here.x, here.z) : nullptr;
    return tile && tile->area == kAreaWithoutStalls;
}

bool OpenStall()
{
    if (!ZoneTable::Find(g_pMyPlayer->GetZoneId()))
        return false;
    if (!IsStallForbiddenHere() && !g_pMyPlayer->IsBusy())
        return CUIPersonShop::AskForStall();
    Refuse(kMessageNoRoomForStall);
    return true;
}

bool OpenBattleOptions()
{
    g_pUIHandler->GetUIBFOption()->SetVisible(true);
    return true;
}
}  // namespace

CUIPartyMenuSelf::CUIPartyMenuSelf()
    : CUIPartyMenu(WindowId::PartyMenuSelf, [] {
          static constexpr Item kItems[] = {{86, LeaveParty}, {87, OpenStall}, {185, OpenBattleOptions}};
          return std::span<const Item>(kItems);
      }())
{}
