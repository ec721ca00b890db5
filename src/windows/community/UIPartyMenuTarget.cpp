/*
 * Hands the base menu eleven pairs of a number and a function for dealing with the selected
 * character. The selection is not stored here: the functions ask g_pLifeEntityMgr for it when they
 * run, so each has to cope with nobody being selected. After its checks a function sends a
 * request, opens a window or, for a report, asks a question first. The menu itself adds one rule,
 * in SetVisible, about when it may be shown.
 */
#include "windows/community/UIPartyMenuTarget.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "net/EntryWait.h"
#include "net/commands/CombatCommands.h"
#include "net/commands/DungeonCommands.h"
#include "net/commands/GuildCommands.h"
#include "net/commands/ItemCommands.h"
#include "net/commands/PartyCommands.h"
#include "net/commands/TradeCommands.h"
#include "settings/Account.h"
#include "ui/Question.h"
#include "windows/character/UIInitiate.h"
#include "windows/community/UIMasterInfo.h"
#include "windows/crafting/UIOtherItemView.h"
#include "windows/events/UIBoardGame.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/UIGameInfo.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/Dungeon.h"
#include "world/Trade.h"
#include "world/characters/CharacterRef.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/movement/Following.h"
#include "world/movement/MoveController.h"
#include "world/player/MyPlayer.h"
#include "world/player/MyPlayerRequests.h"

namespace
{
constexpr int32_t kMessageTooFarToFollow = 10057;
constexpr int32_t kMessageFollowingAlready = 10058;
constexpr int32_t kMessageOnlyPlayers = 10059;
constexpr int32_t kMessageNotInLightSteps = 10113;
constexpr int32_t kMessageAskReport = 53221;
constexpr int32_t kMessageReported = 53222;

// The limit itself still counts as near enough: 10.0 passes, 10.1 is refused.
constexpr float kFarthestToFollow = 10;

// Compared with the size of g_Dungeon.members before inviting: at 18 an invitation goes out, at 19
// nothing is sent.
constexpr size_t kMostInDungeon = 19;

constexpr uint8_t kReportPlayer = 1;

int TargetSid()
{
    return g_pLifeEntityMgr->GetTargetSID();
}

// A negative id stands for nobody, and the cast would turn -1 into 65535. Callers therefore check
// TargetSid() for being negative before they build a request with this.
uint16_t WireSid()
{
    return static_cast<uint16_t>(TargetSid());
}

// 0 when the player may.
int32_t WhyNotFollow(const CLifeEntity& target, float distance)
{
    // The first reason that applies is the one the player is told, so the order of the checks
    // decides the message. Distance comes after the kind: a far-off monster is refused for not
    // being a player.
    const CMyPlayer& me = *g_pMyPlayer;
    if (me.IsStallShown() || g_AtGameBoard)
        return kMessageFinishFirst;
    if (target.GetKind() != EntityKind::Player)
        return kMessageOnlyPlayers;
    if (distance > kFarthestToFollow)
        return kMessageTooFarToFollow;
    // Both must hold for a refusal: a run level is active and the move mode is something other
    // than walking.
    return me.m_runLevel != RunLevel::None && me.m_moveMode != MoveMode::Walk ? kMessageNotInLightSteps : 0;
}

// Walks to a point behind the target and notes whom to follow. All refusals are settled before
// anything changes, so a refused call leaves movement, meditation and m_iFollowSid as they were.
bool Follow()
{
    CMyPlayer& me = *g_pMyPlayer;
    const CLifeEntity* target = g_pLifeEntityMgr->GetTarget();
    if (!target)
        return true;
    const float distance = target->GetPosition().Distance(me.GetPosition());
    int32_t refusal = WhyNotFollow(*target, distance);
    const Vector3 behind = PointBehind(target->GetPosition(), me.GetPosition());
    // Nearer than kFollowDistance there is no path to take; then only m_iFollowSid is set at the
    // end.
    const bool walks = distance >= kFollowDistance;
    // Asked only when there is a way to go and no earlier refusal. It compares the path that would
    // be started with the one the mover already has, so a repeated click does not start it again.
    if (refusal == 0 && walks &&
        me.Mover().IsSameTarget({MoveKind::Path, me.GetPosition(), behind, me.GetModeSpeed()}))
        refusal = kMessageFollowingAlready;
    if (refusal != 0)
        return !Refuse(refusal);

    if (me.m_bMeditating)
        CUIGameInfo::RequestModeToggle();
    // With motion locked the approach is not called directly; SetOff gets the point instead.
    if (walks && me.IsMotionLocked())
        me.SetOff(behind);
    else if (walks)
        me.ApproachTarget(behind, target->GetPosition(), MovePurpose::Plain);
    me.m_iFollowSid = target->GetSID();
    return true;
}

// With nobody selected, or the player itself, no invitation is made, but the open windows are
// closed all the same.
bool Initiate()
{
    if (IsAnyOpen(while_open::kWithAnother))
        return !Refuse(kMessageFinishFirst);
    if (TargetSid() >= 0 && TargetSid() != g_pMyPlayer->GetSID())
        g_pUIHandler->GetUIInitiate()->Invite(TargetSid());
    g_pUIHandler->CloseOpenWindows();
    return true;
}

// The partner is noted only once the request has gone out. While partnerSid names somebody, no
// second invitation is sent.
bool AskTrade()
{
    if (TargetSid() < 0)
        Refuse(kMessageChooseCharacter);
    else if (g_pLifeEntityMgr->GetTarget() && TargetSid() != g_pMyPlayer->GetSID() &&
             g_Trade.partnerSid == Trade::kNobody &&
             g_Trade.opening.SendCommand(Request(Command::Trade, TradeSub::Invite).U16(WireSid())))
        g_Trade.partnerSid = TargetSid();
    return true;
}

// An id that belongs to no known player, such as a monster's, ends here without a message.
bool InviteToParty()
{
    if (TargetSid() < 0)
        Refuse(kMessageChooseCharacter);
    else if (g_pLifeEntityMgr->FindPlayer(TargetSid()))
        Send(Request(Command::Party, PartySub::Invite).U16(WireSid()));
    return true;
}

bool InviteAsDisciple()
{
    if (g_pMyPlayer->m_byFaction != faction::kNone)
        g_pUIHandler->GetUIMasterInfo()->InviteTarget(TargetSid());
    return true;
}

bool Challenge()
{
    if (TargetSid() >= 0)
        SendCommand(Request(Command::Duel, DuelSub::Challenge).U16(WireSid()));
    return true;
}

bool PlayBoardGame()
{
    g_pUIHandler->GetUIBoardGame()->Challenge();
    return true;
}

bool InviteToGuild()
{
    if (TargetSid() < 0)
        Refuse(kMessageChooseCharacter);
    else
        Send(Request(Command::Guild, GuildSub::Invite).U16(WireSid()));
    return true;
}

// The invitation carries the name, unlike the party and guild ones, which carry the id.
bool InviteToDungeon()
{
    const CLifeEntity* target = g_pLifeEntityMgr->GetTarget();
    if (target && g_Dungeon.members.size() < kMostInDungeon)
        SendCommand(Request(Command::Dungeon, DungeonSub::Invite).Text8(target->GetName()));
    return true;
}

bool ViewItems()
{
    const CLifeEntity* target = g_pLifeEntityMgr->GetTarget();
    if (!target || g_pUIHandler->IsAnyVisible<CUIOtherItemView>())
        return true;
    // The name is set before the request goes out, and the answer is expected only if it really
    // was sent.
    CUIOtherItemView& view = *g_pUIHandler->GetUIOtherItemView();
    view.SetOwnerName(target->GetName());
    if (SendCommand(Request(Command::OtherItems, OtherItemsSub::View).U16(target->GetSID())))
        view.awaited.OnAsked();
    return true;
}

// As one whom a program plays.
bool Report()
{
    // The question can stay open while the target leaves or another is selected. The reference
    // taken here is looked up again on a yes, so the report concerns the character that was asked
    // about; if it cannot be found, nothing is sent and no message appears.
    if (const CLifeEntity* target = g_pLifeEntityMgr->GetTarget())
        AskYesNo(Asker::Player, kMessageAskReport, target->GetName(), [asked = CharacterRef(*target)] {
            const CLifeEntity* character = asked.Find();
            if (!character)
                return;
            Send(Request(Command::AutoPassword, kReportPlayer).U16(character->GetSID()));
            g_pMsgMgr->ShowMessage(kMessageReported);
        });
    return true;
}
}  // namespace

CUIPartyMenuTarget::CUIPartyMenuTarget()
    : CUIPartyMenu([] {
          static constexpr Item kItems[] = {
              {188, Follow},           {361, Initiate},  {189, AskTrade},      {190, InviteToParty},
              {191, InviteAsDisciple}, {192, Challenge}, {193, PlayBoardGame}, {194, InviteToGuild},
              {447, InviteToDungeon},  {638, ViewItems}, {1102, Report},
          };
          return std::span<const Item>(kItems);
      }())
{}

// Showing is ignored while the player is dying or dead. Hiding goes through in any state, so an
// open menu can still be closed.
void CUIPartyMenuTarget::SetVisible(bool visible)
{
    if (!visible || !g_pMyPlayer->IsDyingOrDead())
        CUIPartyMenu::SetVisible(visible);
}
