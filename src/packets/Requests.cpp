// SendCommand, the send restriction, and the builders that are too small for a file of their own.

#include "packets/PacketHandler.h"

#include "base/Clock.h"
#include "base/Unbuilt.h"
#include "net/PacketFields.h"
#include "procedures/GameProcMain.h"
#include "settings/Account.h"
#include "settings/OptionMgr.h"
#include "windows/crafting/UIOtherItemView.h"
#include "windows/quest/UIItemServerMove.h"
#include "windows/quest/UIQuestIllustration.h"
#include "windows/quest/UIQuestText.h"
#include "windows/shell/UIAlramButton.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIWarpMenu.h"
#include "world/LifeEntityMgr.h"
#include "world/MyPlayer.h"

namespace
{
using Body = std::optional<ByteWriter>;

// For a request whose fields come from a window that is not there yet.
Body BuildFromUnbuiltWindow()
{
    UNBUILT();
    return std::nullopt;
}

Body BuildZoneEntry()
{
    return Request(Command::ZoneEntry, ZoneEntrySub::Enter)
        .Text8(g_strAccount)
        .Text8("0")
        .U32(g_pMyPlayer->GetTID());
}

Body BuildEntry(Command command)
{
    return Request(command).U32(g_LauncherServer.id).U16(g_bAutoLoginFlag).Text8(g_strSessionKey);
}

Body BuildKillerSearch(int sub, ByteSpan extra)
{
    constexpr int kFirstWithId = 243;
    const bool hasId = sub == kFirstWithId || sub == kFirstWithId + 1;
    return Request(Command::KillerSearch, sub).Append(hasId ? extra : ByteSpan{});
}

Body BuildParty(PartySub sub)
{
    ByteWriter request = Request(Command::Party, sub);
    const CLifeEntity* target = g_pLifeEntityMgr->GetTarget();
    switch (sub)
    {
    case PartySub::Invite:
        if (!target || target->GetKind() != EntityKind::Player)
            return std::nullopt;
        return request.U16(target->GetSID());
    case PartySub::Leave: return request.U32(g_pMyPlayer->GetTID());
    case PartySub::Remove: return BuildFromUnbuiltWindow();
    default: return request;
    }
}

Body BuildNpcService(NpcServiceSub sub)
{
    ByteWriter request = Request(Command::NpcService, sub);
    switch (sub)
    {
    case NpcServiceSub::Talk:
    {
        if (g_pMyPlayer->IsDyingOrDead())
            return std::nullopt;
        const int npc = g_pLifeEntityMgr->GetTargetSID();
        g_pUIHandler->GetUIQuestText()->SetNpc(npc);
        g_pUIHandler->GetUIQuestIllustration()->SetNpc(npc);
        return request.U16(npc).U32(0);
    }
    case NpcServiceSub::WarpAnswer:
    {
        const CUIWarpMenu* menu = g_pUIHandler->GetUIWarpMenu();
        if (menu->GetAnswer() == 0)
            return std::nullopt;
        return request.U8(menu->GetLastWarpKind()).U8(menu->GetAnswer());
    }
    case NpcServiceSub::Answer:
    case NpcServiceSub::DeleteItems:
    case NpcServiceSub::Rags:
    case NpcServiceSub::Quest: return BuildFromUnbuiltWindow();
    default: return request;
    }
}

Body BuildOtherItems(OtherItemsSub sub)
{
    if (sub == OtherItemsSub::Permit)
        return Request(Command::OtherItems, sub).U8(g_pOptionMgr->itemView);

    const CLifeEntity* target = g_pLifeEntityMgr->GetTarget();
    if (sub != OtherItemsSub::View || !target)
        return std::nullopt;
    g_pUIHandler->GetUIOtherItemView()->SetOwnerName(target->GetName());
    return Request(Command::OtherItems, sub).U16(target->GetSID());
}

Body BuildSystem(SystemSub sub)
{
    if (sub == SystemSub::Channel)
        return Request(Command::System, sub).U8(1);
    if (sub == SystemSub::SightDistance)
        return Request(Command::System, sub).F32(static_cast<float>(g_pOptionMgr->CharacterSightDistance()));
    return Request(Command::System);
}

Body BuildMasterGroup(int sub)
{
    constexpr int kInvite = 2;
    if (sub == kInvite)
        return Request(Command::MasterGroup, sub).U16(g_pLifeEntityMgr->GetTargetSID());
    return BuildFromUnbuiltWindow();
}

Body BuildServerMove(ServerMoveSub sub, ByteSpan extra)
{
    if (sub == ServerMoveSub::Choose)
        return BuildFromUnbuiltWindow();
    if (sub == ServerMoveSub::Open)
        g_pUIHandler->GetUIItemServerMove()->SetItemSlot(ByteReader(extra).U16());
    return Request(Command::ServerMove, sub).Append(sub == ServerMoveSub::Confirm ? extra : ByteSpan{});
}

Body BuildMessengerName(int sub, std::string& name)
{
    if (name.empty())
        return std::nullopt;
    ByteWriter request =
        sub == 1 || sub == 2 ? Request(Command::WebAnswer, sub) : Request(Command::WebAnswer);
    return request.Text8(std::exchange(name, {}));
}

Body BuildDungeon(DungeonSub sub)
{
    if (sub == DungeonSub::Remove || sub == DungeonSub::Enter)
        return BuildFromUnbuiltWindow();
    if (sub != DungeonSub::Invite)
        return Request(Command::Dungeon, sub);

    const CPlayer* target = g_pLifeEntityMgr->FindPlayer(g_pLifeEntityMgr->GetTargetSID());
    if (!target)
        return std::nullopt;
    return Request(Command::Dungeon, sub).U8(target->m_byGuildGrade).Text8(target->GetName());
}
}  // namespace

bool CPacketHandler::SendRequest(Command command, int argument, ByteSpan extra)
{
    if (IsHeldBack(command))
        return false;
    const Body body = Build(command, argument, extra);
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
    case Command::ZoneEntry: return m_bWaitReply && g_bZoneRequestSent;
    case Command::KeepAlive:
    case Command::Respawn:
    case Command::Teleport:
    case Command::Ping: return false;
    default: return m_bWaitReply;
    }
}

CPacketHandler::Body CPacketHandler::Build(Command command, int argument, ByteSpan extra)
{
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
    case Command::Money: return Request(command, argument).I64(KeypadAmount());
    case Command::Dice: return Request(command, argument).I32(m_PendingItem.itemId).U16(m_PendingItem.slot);

    case Command::KillerSearch: return BuildKillerSearch(argument, extra);
    case Command::Party: return BuildParty(static_cast<PartySub>(argument));
    case Command::NpcService: return BuildNpcService(static_cast<NpcServiceSub>(argument));
    case Command::OtherItems: return BuildOtherItems(static_cast<OtherItemsSub>(argument));
    case Command::System: return BuildSystem(static_cast<SystemSub>(argument));
    case Command::MasterGroup: return BuildMasterGroup(argument);
    case Command::ServerMove: return BuildServerMove(static_cast<ServerMoveSub>(argument), extra);
    case Command::WebAnswer: return BuildMessengerName(argument, m_strPendingName);
    case Command::Dungeon: return BuildDungeon(static_cast<DungeonSub>(argument));

    case Command::Technique:
    case Command::TechniqueEquip: return extra.empty() ? Body() : Request(command, argument).Append(extra);
    case Command::Report: return Request(command).Append(extra);
    case Command::Refresh: return argument == 1 ? Body(Request(command, argument)) : Body();
    case Command::Silent: return std::nullopt;

    case Command::Respawn:
    case Command::PremiumState:
    case Command::WarNotice:
    case Command::Ping: return Request(command);

    case Command::PremiumDraw:
    case Command::ItemChange:
    case Command::ItemChange2:
    case Command::PK:
    case Command::Mail:
    case Command::MailNotice:
    case Command::Chamhap:
    case Command::BoardGame:
    case Command::Memorial:
    case Command::Friends:
    case Command::SurveyState: return BuildFromUnbuiltWindow();

    default: return Request(command, argument);
    }
}

void CPacketHandler::AfterSending(Command command)
{
    if (command == Command::ZoneEntry)
        g_bZoneRequestSent = true;
    if (command != Command::EnterWorld)
        return;

    m_bWaitReply = true;
    g_pUIHandler->GetUIAlramButton()->SetAlarm(AlarmKind::PlayStatistics, true);
    g_pUIHandler->GetUIAlramButton()->SetAlarm(AlarmKind::Events, true);
    g_pUIHandler->GetUIEventProgress();
}

void CPacketHandler::RequestPortal(uint32_t portal)
{
    if (m_bWaitReply)
        return;
    Send(Request(Command::Portal).U32(portal));
    m_bWaitReply = true;
    CGameProc::s_pProcMain->SetReplyWait(GetElapsedTime());
}

void CPacketHandler::SendBattleRealm(uint8_t subCommand, uint16_t value)
{
    Send(Request(Command::BattleRealm, subCommand).U16(value));
}
