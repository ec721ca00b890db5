// What the buttons of the guild's window do, and the menu of a member.

#include "base/CodePage.h"
#include "base/Log.h"
#include "data/ClassCode.h"
#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/GuildCommands.h"
#include "ui/J8UIButton.h"
#include "ui/Question.h"
#include "windows/character/UIBattleRealm.h"
#include "windows/chat/ChatMgr.h"
#include "windows/community/GuildMembers.h"
#include "windows/community/UIDonation.h"
#include "windows/community/UIFileList.h"
#include "windows/community/UIMunpaBoard.h"
#include "windows/community/UIMunpaSimple_ex.h"
#include "windows/community/UIMunpa_MemberOfficial.h"
#include "windows/community/UIPostSub.h"
#include "windows/items/OwnItems.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/OwnGuild.h"
#include "world/WordFilter.h"
#include "world/player/MyPlayer.h"
#include "world/quests/MsInfo.h"
#include "world/quests/MsInfoMgr.h"

namespace
{

constexpr int32_t kMessageNotInYourCamp = 878;
constexpr int32_t kMessageOffline = 10119;
constexpr int32_t kMessageAskDissolve = 19010;
constexpr int32_t kMessageAskLeave = 19011;
constexpr int32_t kMessageFromLevel50 = 53038;
constexpr int32_t kMessageNotToYourself = 53174;
constexpr int32_t kMessageFinishYourTrial = 53238;

// Both ends of these ranges are refused: level 49 is turned away and 50 passes, and camps 1000 to
// 1999 are closed, 1999 included.
constexpr int kLastLevelOutside = 49;
constexpr int kFirstClosedCamp = 1000;
constexpr int kLastClosedCamp = 1999;
constexpr int32_t kTrialQuest = 713;
constexpr size_t kMemoSize = 50;

bool IsOnTrial()
{
    // A missing manager or an unknown quest counts as no trial, so it doesn't bar the player.
    const MsInfo* trial = g_pMsInfoMgr ? g_pMsInfoMgr->Find(kTrialQuest) : nullptr;
    return IsClassLine4(g_pMyPlayer->m_iClass) && trial && trial->kind != QuestKind::Finished;
}

// Beside the guild's window, or away again.
void Toggle(CJ8UIBase& window, CJ8UIBase& guild, uint32_t sides)
{
    // The window itself is spared here. Were it hidden with the others, IsVisible would be false
    // on the next line and a second click would open it again instead of closing it.
    HideWindows(while_open::kBesideGuild, &window);
    const bool show = !window.IsVisible();
    if (show)
        window.PlaceNextTo(guild, sides);
    window.SetVisible(show);
}
}  // namespace

// ---- Buttons

void CUIMunpaSimple_ex::OnButton(Button button)
{
    switch (button)
    {
    case kEmblem: return ToggleEmblemChooser();
    case kOfficials: return ToggleOfficials();
    // The windows beside the guild's are hidden even if OpenBattleRealm then refuses.
    case kBattleRealm: HideWindows(while_open::kBesideGuild); return OpenBattleRealm();
    case kBoard: return ToggleBoard();
    case kDonation: return OpenDonation();
    case kLeave: return AskLeave();
    default: return Close();
    }
}

void CUIMunpaSimple_ex::ToggleEmblemChooser()
{
    // The rank is tested again at the click, as it may have changed since ShowButtons last set the
    // button's visibility.
    if (IsGuildOfficial())
        return Toggle(*g_pUIHandler->GetUIFileList(), *this, ui_side::kLeft | ui_side::kTop);
    HideWindows(while_open::kBesideGuild);
    Refuse(kMessageOfficialsOnly);
}

void CUIMunpaSimple_ex::ToggleOfficials()
{
    Toggle(*g_pUIHandler->GetUIMunpa_MemberOfficial(), *this, ui_side::kLeft | ui_side::kTop);
}

void CUIMunpaSimple_ex::ToggleBoard()
{
    Toggle(*g_pUIHandler->GetUIMunpaBoard(), *this, ui_side::kCentreX | ui_side::kCentreY);
}

// It takes this window's place.
void CUIMunpaSimple_ex::OpenDonation()
{
    // Fetched before this window closes, because SetVisible(false) moves an existing donation
    // window to this one's position.
    CUIDonation& donation = *g_pUIHandler->GetUIDonation();
    SetVisible(false);
    donation.SetVisible(true);
}

void CUIMunpaSimple_ex::OpenBattleRealm()
{
    // The first condition that applies decides the message, so a player of level 30 in a closed
    // camp is told only about the level. The information is requested only when none applies.
    if (g_pMyPlayer->GetLevel() <= kLastLevelOutside)
        Refuse(kMessageFromLevel50);
    else if (g_pMyPlayer->m_iCamp >= kFirstClosedCamp && g_pMyPlayer->m_iCamp <= kLastClosedCamp)
        Refuse(kMessageNotInYourCamp);
    else if (IsOnTrial())
        Refuse(kMessageFinishYourTrial);
    else
        g_pUIHandler->GetUIBattleRealm()->RequestInfo();
}

void CUIMunpaSimple_ex::AskLeave()
{
    // The same request leaves the guild or dissolves it, by what the player is when it arrives.
    const bool asLeader = IsGuildLeader();
    // The guild and the rank are remembered with the question, since both may change before the
    // answer. If the guild is another by then, a yes does nothing. If a member was asked about
    // leaving and has become leader meanwhile, the same yes would dissolve the guild, so he is
    // asked again with the other text.
    AskYesNo(*this, asLeader ? kMessageAskDissolve : kMessageAskLeave, g_OwnGuild.name,
             [this, asLeader, id = g_OwnGuild.id] {
                 if (id != g_OwnGuild.id)
                     return;
                 if (asLeader == IsGuildLeader())
                     Send(Request(Command::Guild, GuildSub::Leave));
                 else
                     AskLeave();
             });
}

// ---- The menu

void CUIMunpaSimple_ex::OpenMenu(const MunpaMember& member, Point point)
{
    const bool isMe = member.name == g_pMyPlayer->GetName();
    m_menuButtons[kMemo]->SetVisible(IsGuildOfficial() || isMe);
    m_menuButtons[kExpel]->SetVisible(IsGuildLeader() && !isMe);
    // Kept after the menu closes: OnMenu finds the member by it, and SendMemo addresses the memo
    // to it.
    m_menuMember = member.id;
    m_menu->SetPos(point);
    m_menu->SetVisible(true);
}

void CUIMunpaSimple_ex::OnMenu(MenuButton button)
{
    m_menu->SetVisible(false);
    // Looked up anew by id, as the member may have left while the menu stood open; the choice is
    // then dropped.
    const MunpaMember* member = g_OwnGuild.FindMember(m_menuMember);
    if (!member)
        return;

    switch (button)
    {
    case kWhisper:
        if (member->name == g_pMyPlayer->GetName())
            Refuse(kMessageNotToYourself);
        else if (member->online == 0)
            Refuse(kMessageOffline);
        else
        {
            g_pUIHandler->GetChatMgr()->SetInputActive(true);
            g_pUIHandler->GetChatMgr()->SetWhisperTarget(member->name);
        }
        break;
    case kMail: WriteMail(member->name); break;
    case kMemo: BeginMemo(*member); break;
    default:
        // Expelling is the remaining entry. The rank is tested again, since the button's
        // visibility dates from when the menu opened.
        if (IsGuildLeader())
            AskExpel(*this, *member);
    }
}

void CUIMunpaSimple_ex::WriteMail(const std::string& name)
{
    CUIPostSub& letter = *g_pUIHandler->GetUIPostSub();
    letter.OpenWrite(name);
    letter.PlaceNextTo(*this, ui_side::kLeft | ui_side::kCentreY);
}

void CUIMunpaSimple_ex::BeginMemo(const MunpaMember& member)
{
    m_memoField->PlaceNextTo(*this, ui_side::kCentreX | ui_side::kCentreY);
    // Typing starts from the present memo, so it can be amended. The finished text comes back
    // through the callback bound in Load, which calls SendMemo.
    m_memo.Begin(member.memo);
}

void CUIMunpaSimple_ex::SendMemo(std::string text) const
{
    // A backslash or either kind of quote is refused with the same message as a banned word, and
    // nothing is sent.
    if (text.find_first_of("\\'\"") != std::string::npos || g_pWordFilter->Check(text))
        return g_pMsgMgr->ShowString(DisplayKind::Box, GetTableString(kTextBannedWord));
    // A text of spaces alone is sent as an empty memo; FillRow shows no icon for an empty one.
    if (text.find_first_not_of(' ') == std::string::npos)
        text.clear();

    const int32_t myId = g_pMyPlayer->GetTID();
    // The player may have lost his office while typing. Only his own memo can then still be sent;
    // another's is dropped without a message.
    if (m_menuMember != myId && !IsGuildOfficial())
        return;
    Send(Request(Command::Guild, GuildSub::Memo)
             .I32(myId)
             .I32(m_menuMember)
             .I32(g_pMyPlayer->m_iMunpaId)
             .Text8(cp949::Cut(text, kMemoSize)));
}
