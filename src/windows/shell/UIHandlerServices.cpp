// The maps, the cash shop, renaming and conversations: what touches several windows at once.

#include "windows/messenger/MSNEventHandler.h"
#include "windows/shell/UIHandler.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "engine/world/J8Terrain.h"
#include "net/EntryWait.h"
#include "net/commands/TradeCommands.h"
#include "ui/Attention.h"
#include "windows/character/UIBattleRealm.h"
#include "windows/character/UIInfoMainRight.h"
#include "windows/community/UIMunpaBoard.h"
#include "windows/community/UIMunpaSimple_ex.h"
#include "windows/community/UIMunpa_MemberOfficial.h"
#include "windows/community/UIParty.h"
#include "windows/community/UIPartyInfo.h"
#include "windows/crafting/UIItemShop.h"
#include "windows/events/UIPrice.h"
#include "windows/items/CashPurchase.h"
#include "windows/items/UIChrInventory_New.h"
#include "windows/items/UIWebPage.h"
#include "windows/items/UIZazaCashNew.h"
#include "windows/maps/UIMap.h"
#include "windows/maps/UIMapMax.h"
#include "windows/maps/UIWorldMap.h"
#include "windows/messenger/UIMessanger.h"
#include "windows/quest/UINPC_HP.h"
#include "world/Friends.h"
#include "world/MasterGroup.h"
#include "world/MunpaDataMgr.h"
#include "world/OwnGuild.h"
#include "world/Party.h"
#include "world/ZoneIds.h"
#include "world/characters/HouseEntity.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/creatures/CompanionMgr.h"
#include "world/creatures/PetMgr.h"
#include "world/player/MyPlayer.h"

namespace
{

float ZoneExtent()
{
    // Without a terrain the extent is 0, and the maps get a world of 0 by 0.
    return g_pTerrain ? g_pTerrain->GetExtent() : 0;
}

// What stands on the ground or walks beside somebody bears the owner's name.
void RenameOwner(const CPlayer* owner, const std::string& oldName, const std::string& newName)
{
    // Houses are matched by the owner's name, so they are renamed even if the owner is not found.
    // Creatures need the owner's SID and are skipped without it.
    for (const auto& [sid, character] : g_pLifeEntityMgr->All())
        if (auto* house = dynamic_cast<CHouseEntity*>(character); house && house->m_strOwnerName == oldName)
            house->SetOwnerName(newName);
    for (const CCreatureMgr* creatures : std::initializer_list<CCreatureMgr*>{g_pPetMgr, g_pCompanionMgr})
        if (owner && creatures)
            creatures->RenameOwner(owner->GetSID(), oldName, newName);
}
}  // namespace

void CUIHandler::UpdateMapPosition(const Vector3& position, float direction)
{
    GetUIMap()->SetMyPos(position, direction);
}

void CUIHandler::SetMapWorldSize()
{
    // One extent serves for both sides: the zone is treated as a square.
    GetUIMapMax()->SetWorldSize(ZoneExtent(), ZoneExtent());
    GetUIMap()->SetWorldSize(ZoneExtent(), ZoneExtent());
}

std::array<ZoneMapWnd*, 2> CUIHandler::ZoneMaps()
{
    return {GetUIMap(), GetUIMapMax()};
}

void CUIHandler::ShowWorldMap()
{
    // ToggleMap switches warp mode off again. The toggle state is not touched here, so after None
    // the next toggle shows the zone map and hides this one.
    GetUIWorldMap()->SetWarpMode(true);
    GetUIWorldMap()->SetVisible(true);
}

void CUIHandler::ToggleMap()
{
    if (IsAnyVisible<CUISystemMenu>())
        return;

    // The battle realm has a window of its own in place of the large zone map.
    const bool inRealm = g_pMyPlayer->GetZoneId() == zone_id::kBattleRealm;
    CJ8UIBase& zoneMap = Control(inRealm ? KeyOf<CUIBattleRealm>() : KeyOf<CUIMapMax>());
    CUIWorldMap& worldMap = *GetUIWorldMap();
    worldMap.SetWarpMode(false);

    // Each call goes one step on: zone map, world map, nothing. The state counts only while its
    // window is visible. If Escape has closed the zone map, the state still says Zone, but the
    // last branch runs and opens the zone map again instead of the world map.
    if (m_iMapToggleState == MapShown::Zone && zoneMap.IsVisible())
    {
        zoneMap.SetVisible(false);
        worldMap.SetVisible(true);
        m_iMapToggleState = MapShown::World;
    }
    else if (m_iMapToggleState == MapShown::World && worldMap.IsVisible())
    {
        zoneMap.SetVisible(false);
        worldMap.SetVisible(false);
        m_iMapToggleState = MapShown::None;
    }
    else
    {
        // In the realm only the information is asked for, and nothing is shown here. The state is
        // set at once all the same, and takes effect when the window is visible.
        if (inRealm)
            GetUIBattleRealm()->RequestInfo();
        else
        {
            zoneMap.SetVisible(true);
            worldMap.SetVisible(false);
        }
        m_iMapToggleState = MapShown::Zone;
    }
}

void CUIHandler::RequestCashShop()
{
    m_cashShopRequest.SendCommand(Request(Command::CashShop, CashShopSub::Open));
}

void CUIHandler::OnZazaCashCommand(CashShopSub command, bool failed, int first, int second)
{
    // The meaning of first and second depends on the command: tab and goods when opening, two
    // balances for Balance, and for a failed Balance first goes to ShowBalanceMessage.
    if (command == CashShopSub::Open && !failed)
    {
        CreateUIZazaCashNew();
        SendCashRequest();
        GetUIZazaCashNew()->SetVisible(true);
        // Without a tab above 0 the shop keeps its own selection.
        if (first > 0)
            GetUIZazaCashNew()->SelectTabAndGoods(first, second);
        return;
    }
    // Open gets here only if it has failed, so it is cleaned up like a close: the request ends,
    // the window goes and the confirmation is reset.
    if (command == CashShopSub::Open || command == CashShopSub::Close)
    {
        m_cashShopRequest.End();
        HideExisting<CUIZazaCashNew>();
        GetUIInfoMainRight()->ResetCashShopConfirm(true);
        return;
    }

    // The remaining answers concern a shop that exists; without one they are dropped.
    CUIZazaCashNew* shop = GetUIZazaCashNew();
    if (!shop)
        return;
    if (command == CashShopSub::Balance && failed)
        shop->ShowBalanceMessage(first);
    else if (command == CashShopSub::Balance)
        shop->SetBalances(first, second);
    else if (command == CashShopSub::Stock)
        shop->OnStockCount(first, second);
    else if (command == CashShopSub::BuyOnPage)
    {
        // The request is repeated after a failed purchase too; only the message is kept for
        // success.
        SendCashRequest();
        if (failed)
            return;
        // Has to live until the message has been shown, so it is declared before that call in the
        // same block.
        const PlayerActs answer;  // to what the player has just done
        g_pMsgMgr->ShowMessage(kMessagePurchased);
    }
}

void CUIHandler::OnCharacterRenamed(int32_t characterId, const std::string& oldName,
                                    const std::string& newName)
{
    // The lists know those who are out of sight too.
    g_Party.Rename(characterId, oldName, newName);
    g_OwnGuild.RenameMember(oldName, newName);
    g_MasterGroup.Rename(characterId, newName);
    g_Friends.Rename(oldName, newName);
    if (CUIPrice* prices = Existing<CUIPrice>())
        prices->RenameWinner(oldName, newName);

    // Everything above works without the player being in sight. From here on the character itself
    // is needed, so this lookup may end the method, but must not come before the lists.
    CPlayer* player = g_pLifeEntityMgr->FindPlayerByTID(characterId);
    // Called before the null check, because houses can be renamed without their owner.
    RenameOwner(player, oldName, newName);
    if (!player)
        return;
    player->SetName(newName);
    if (CUINPC_HP* plate = Existing<CUINPC_HP>())
        plate->RenameShown(oldName, newName);
    if (player->IsMyPlayer())
        g_pIrc->OnOwnRename();
}

void CUIHandler::OnGuildRenamed(int32_t guildId, const std::string& newName)
{
    // If the data manager is absent or renames nothing, the own guild is left as it is too. For
    // another guild its entry is all there is to change.
    if (!g_pMunpaDataMgr || !g_pMunpaDataMgr->Rename(guildId, newName))
        return;
    if (guildId != g_OwnGuild.id)
        return;
    g_OwnGuild.name = newName;
    ++g_OwnGuild.changes;
}

void CUIHandler::RestoreWebViews()
{
    // The web page goes before the board: if both are visible, only the page is restored.
    if (IsAnyVisible<CUIWebPage>())
        GetUIWebPage()->ShowBrowserAgain();
    else if (IsAnyVisible<CUIMunpaBoard>())
        GetUIMunpaBoard()->ShowPages(true);
}

void CUIHandler::ShowItemShop(bool show)
{
    GetUIItemShop()->SetVisible(show);
    // Docking happens only on showing, and only if the inventory is open already; it is not opened
    // for this.
    if (show && GetInventory()->IsVisible())
        GetInventory()->Dock(*GetUIItemShop());
}
