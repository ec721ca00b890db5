// SendCommand, the send restriction, and the builders that are too small for a file of their own.

#include "packets/PacketHandler.h"

#include "base/Clock.h"
#include "net/PacketFields.h"
#include "packets/RequestsCommunity.h"
#include "packets/RequestsEvents.h"
#include "procedures/GameProcMain.h"
#include "settings/Account.h"
#include "settings/OptionMgr.h"
#include "windows/crafting/UIItemChange.h"
#include "windows/crafting/UIItemChange2.h"
#include "windows/crafting/UIItemDelete.h"
#include "windows/crafting/UIItemRags.h"
#include "windows/crafting/UIOtherItemView.h"
#include "windows/items/UIPremiumItemDraw.h"
#include "windows/quest/UIItemServerMove.h"
#include "windows/quest/UIQuestIllustration.h"
#include "windows/quest/UIQuestText.h"
#include "windows/quest/UIQuestWindow.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIWarpMenu.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

namespace
{
// The order of the fields is the order on the wire: account, the text "0", then the player's TID.
RequestBody BuildZoneEntry()
{
    return Request(Command::ZoneEntry, ZoneEntrySub::Enter)
        .Text8(g_strAccount)
        .Text8("0")
        .U32(g_pMyPlayer->GetTID());
}

// EnterWorld and Teleport share this layout and differ only in the command.
RequestBody BuildEntry(Command command)
{
    return Request(command).U32(g_LauncherServer.id).U16(g_bAutoLoginFlag).Text8(g_strSessionKey);
}

RequestBody BuildKillerSearch(KillerSearchSub sub, ByteSpan extra)
{
    // Only Locate and Remove name an entry, so extra bytes given with any other sub code are left
    // out.
    const bool hasId = sub == KillerSearchSub::Locate || sub == KillerSearchSub::Remove;
    return Request(Command::KillerSearch, sub).Append(hasId ? extra : ByteSpan{});
}

RequestBody BuildNpcService(NpcServiceSub sub)
{
    // The request starts with the sub code, and each case adds its own fields. An empty
    // RequestBody means that there is nothing to send, and SendRequest then returns false.
    ByteWriter request = Request(Command::NpcService, sub);
    switch (sub)
    {
    case NpcServiceSub::Talk:
    {
        if (g_pMyPlayer->IsDyingOrDead())
            return std::nullopt;
        // Both quest windows learn the NPC before the request leaves, so whichever of them shows
        // the reply knows who is speaking. A dead player has returned before this and leaves them
        // unchanged.
        const int npc = g_pLifeEntityMgr->GetTargetSID();
        g_pUIHandler->GetUIQuestText()->SetNpc(npc);
        g_pUIHandler->GetUIQuestIllustration()->SetNpc(npc);
        return request.U16(npc).U32(0);
    }
    case NpcServiceSub::WarpAnswer:
    {
        const CUIWarpMenu* menu = g_pUIHandler->GetUIWarpMenu();
        // Zero stands for no answer yet, and nothing is sent for it.
        if (menu->GetAnswer() == 0)
            return std::nullopt;
        return request.U8(menu->GetLastWarpKind()).U8(menu->GetAnswer());
    }
    case NpcServiceSub::Answer:
    {
        // While the illustration window is visible its choice counts; otherwise the reply comes
        // from the text window.
        const CUIQuestIllustration* speech = g_pUIHandler->IfVisible<CUIQuestIllustration>();
        return request.U32(speech ? speech->chosenReply : g_pUIHandler->GetUIQuestText()->chosenReply);
    }
    case NpcServiceSub::DeleteItems:
        // The window writes its items into the request itself and tells whether it should go out.
        // On false, whatever was written is thrown away.
        return g_pUIHandler->GetUIItemDelete()->WriteDeleteRequest(request) ? request : RequestBody();
    case NpcServiceSub::Rags:
        return g_pUIHandler->GetUIItemRags()->WriteRagsRequest(request) ? request : RequestBody();
    case NpcServiceSub::Quest:
    {
        // Existing does not insist on the window: without one no quest is selected, and nothing is
        // sent.
        const CUIQuestWindow* quests = g_pUIHandler->Existing<CUIQuestWindow>();
        return quests ? request.I32(quests->selectedQuest) : RequestBody();
    }
    default: return request;
    }
}

RequestBody BuildOtherItems(OtherItemsSub sub)
{
    // Permit needs no target, so it is dealt with before the target is looked up.
    if (sub == OtherItemsSub::Permit)
        return Request(Command::OtherItems, sub).U8(g_pOptionMgr->itemView);

    const CLifeEntity* target = g_pLifeEntityMgr->GetTarget();
    if (sub != OtherItemsSub::View || !target)
        return std::nullopt;
    // The name is stored while the target is at hand, since the request carries only its SID.
    g_pUIHandler->GetUIOtherItemView()->SetOwnerName(target->GetName());
    return Request(Command::OtherItems, sub).U16(target->GetSID());
}

RequestBody BuildSystem(SystemSub sub)
{
    if (sub == SystemSub::Channel)
        return Request(Command::System, sub).U8(1);
    if (sub == SystemSub::SightDistance)
        return Request(Command::System, sub).F32(static_cast<float>(g_pOptionMgr->CharacterSightDistance()));
    // Any other sub code is left out, and the bare command is sent.
    return Request(Command::System);
}

RequestBody BuildPremiumDraw(PremiumDrawSub sub)
{
    // The kind waits in the window. Zero means that none is pending, so a Switch is sent only
    // after a kind has been set.
    const int kind = g_pUIHandler->GetUIPremiumItemDraw()->m_iPendingKind;
    if (sub != PremiumDrawSub::Switch || kind == 0)
        return std::nullopt;
    return Request(Command::PremiumDraw, sub).U8(kind);
}

RequestBody BuildServerMove(ServerMoveSub sub, ByteSpan extra)
{
    if (sub == ServerMoveSub::Choose)
        return Request(Command::ServerMove, sub).U8(g_pUIHandler->GetUIItemServerMove()->chosenServer);
    // Open remembers the item's slot, taken from the first two bytes of extra, but sends only the
    // sub code. Confirm is the one sub code that passes extra on to the server.
    if (sub == ServerMoveSub::Open)
        g_pUIHandler->GetUIItemServerMove()->SetItemSlot(ByteReader(extra).U16());
    return Request(Command::ServerMove, sub).Append(sub == ServerMoveSub::Confirm ? extra : ByteSpan{});
}

}  // namespace

bool CPacketHandler::SendRequest(Command command, int argument, ByteSpan extra)
{
    // False has three causes: the command is held back, its builder has nothing to send, or Send
    // reports failure. Build comes after the first test because some builders also change windows,
    // which a held back request must not do.
    if (IsHeldBack(command))
        return false;
    const RequestBody body = Build(command, argument, extra);
    if (!body)
        return false;

    const bool sent = Send(*body);
    AfterSending(command);
    return sent;
}

bool CPacketHandler::IsHeldBack(Command command) const
{
    switch (command)
    {
    // ZoneEntry has to pass during the wait that EnterWorld begins, but only once: the first goes
    // out and sets g_bZoneRequestSent, and a second is held while both flags are true.
    case Command::ZoneEntry: return m_bWaitReply && g_bZoneRequestSent;
    // These four pass even during a wait; all commands not named here are stopped by it.
    case Command::KeepAlive:
    case Command::Respawn:
    case Command::Teleport:
    case Command::Ping: return false;
    default: return m_bWaitReply;
    }
}

RequestBody CPacketHandler::Build(Command command, int argument, ByteSpan extra)
{
    // What argument means depends on the command. For most it is a sub code, for Rest it becomes a
    // yes or no, and some builders take it as a plain number or do not use it at all.
    switch (command)
    {
    case Command::ZoneEntry: return BuildZoneEntry();
    case Command::EnterWorld:
    case Command::Teleport: return BuildEntry(command);

    case Command::MyPosition: return BuildMove(argument);
    case Command::RunMove: return BuildRunMove();
    case Command::RegionCell: return BuildRegionCell();
    case Command::Duel: return BuildDuel(static_cast<DuelSub>(argument));
    case Command::Skill: return BuildSkill();
    case Command::MultiAttack: return BuildMultiAttack();
    case Command::Rest: return Request(command, argument != 0);

    case Command::Trade: return BuildTrade(static_cast<TradeSub>(argument));
    case Command::ItemCraft: return BuildItemCraft(static_cast<ItemCraftSub>(argument));
    case Command::PersonShop: return BuildPersonShop(static_cast<PersonShopSub>(argument));
    case Command::NpcShop: return BuildNpcShop(static_cast<NpcShopSub>(argument));
    case Command::ItemAction: return BuildItemAction(static_cast<ItemSub>(argument), extra);
    case Command::CashShop: return BuildCashShop(static_cast<CashShopSub>(argument));
    case Command::Guild: return BuildGuild(static_cast<GuildSub>(argument));
    case Command::PremiumDraw: return BuildPremiumDraw(static_cast<PremiumDrawSub>(argument));
    case Command::ItemChange:
        // The slot is read from the window at the moment of sending, so it must still hold the
        // item that the player chose.
        return Request(command, argument).U16(g_pUIHandler->GetUIItemChange()->itemSlot);
    case Command::ItemChange2:
        return Request(command, argument).U16(g_pUIHandler->GetUIItemChange2()->targetSlot);
    case Command::Money: return Request(command, argument).I64(KeypadAmount());
    // Dice takes its item from m_PendingItem, which the caller has to fill in before it calls
    // SendRequest.
    case Command::Dice: return Request(command, argument).I32(m_PendingItem.itemId).U16(m_PendingItem.slot);

    case Command::KillerSearch: return BuildKillerSearch(static_cast<KillerSearchSub>(argument), extra);
    case Command::Party: return BuildParty(static_cast<PartySub>(argument));
    case Command::NpcService: return BuildNpcService(static_cast<NpcServiceSub>(argument));
    case Command::OtherItems: return BuildOtherItems(static_cast<OtherItemsSub>(argument));
    case Command::System: return BuildSystem(static_cast<SystemSub>(argument));
    case Command::MasterGroup: return BuildMasterGroup(static_cast<MasterSub>(argument));
    case Command::ServerMove: return BuildServerMove(static_cast<ServerMoveSub>(argument), extra);
    case Command::WebAnswer:
        // The name travels in m_strPendingName because argument only has room for the sub code, so
        // it must be set first.
        return BuildMessengerName(static_cast<MessengerNameSub>(argument), m_strPendingName);
    case Command::Mail: return BuildMail(static_cast<MailSub>(argument));
    case Command::MailNotice: return BuildEventMail(argument);
    case Command::Friends: return BuildFriends(static_cast<FriendSub>(argument));
    case Command::PK: return BuildPK();
    case Command::Chamhap: return BuildChamhap(argument);
    case Command::BoardGame: return BuildBoardGame(static_cast<BoardGameSub>(argument));
    case Command::Memorial: return BuildMemorial(static_cast<MemorialSub>(argument));
    case Command::SurveyState: return BuildSurvey(static_cast<SurveySub>(argument));
    case Command::Dungeon: return BuildDungeon(static_cast<DungeonSub>(argument));

    // Here the payload is the whole point of the request: without extra bytes nothing is sent.
    // Report below has no such rule and goes out even when extra is empty.
    case Command::Technique:
    case Command::TechniqueEquip:
        return extra.empty() ? RequestBody() : Request(command, argument).Append(extra);
    case Command::Report: return Request(command).Append(extra);
    // Only Ask is ever sent; other Refresh codes give an empty body.
    case Command::Refresh:
        return static_cast<RefreshSub>(argument) == RefreshSub::Ask ? RequestBody(Request(command, argument))
                                                                    : RequestBody();
    // Never sent: SendRequest returns false for it.
    case Command::Silent: return std::nullopt;

    // These go out as the bare command, and argument is ignored.
    case Command::Respawn:
    case Command::PremiumState:
    case Command::WarNotice:
    case Command::Ping: return Request(command);

    // A command without a builder is still sent, with argument as its sub code. A new command
    // therefore needs a case above only if it carries more than that.
    default: return Request(command, argument);
    }
}

void CPacketHandler::AfterSending(Command command)
{
    // Together with m_bWaitReply this is what makes IsHeldBack stop a second ZoneEntry.
    if (command == Command::ZoneEntry)
        g_bZoneRequestSent = true;
    if (command != Command::EnterWorld)
        return;

    // From here on IsHeldBack stops ordinary requests. Setting it before EnterWorld was sent would
    // have no use, as there would be no reply to wait for.
    m_bWaitReply = true;
    g_pUIHandler->GetUIAlramButton()->SetAlarm(AlarmKind::PlayStatistics, true);
    g_pUIHandler->GetUIAlramButton()->SetAlarm(AlarmKind::Events, true);
    g_pUIHandler->GetUIEventProgress();
}

void CPacketHandler::RequestPortal(uint32_t portal)
{
    // This path does not go through SendRequest, so it has to test the wait itself. A second
    // portal request during a wait is dropped without a message.
    if (m_bWaitReply)
        return;
    Send(Request(Command::Portal).U32(portal));
    m_bWaitReply = true;
    // The main procedure is given the present time along with the wait, so it knows when the
    // waiting began.
    CGameProc::s_pProcMain->SetReplyWait(GetElapsedTime());
}

void CPacketHandler::SendBattleRealm(BattleRealmSub subCommand, uint16_t value)
{
    // Sent directly, so unlike commands that go through SendRequest it is not held back by a
    // pending reply.
    Send(Request(Command::BattleRealm, subCommand).U16(value));
}
