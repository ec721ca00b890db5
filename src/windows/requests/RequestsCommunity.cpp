#include "windows/requests/RequestsCommunity.h"

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "windows/community/UIFriendList.h"
#include "windows/community/UIMasterInfo.h"
#include "windows/community/UIParty.h"
#include "windows/community/UIPost.h"
#include "windows/community/UIPostSub.h"
#include "windows/shell/UIHandler.h"
#include "world/AutoHunt.h"
#include "world/Dungeon.h"
#include "world/Party.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

namespace
{
// Tells the player why not.
bool MayUseMail()
{
    if (g_AutoHunt.running)
        g_pMsgMgr->ShowMessage(kMessageNotWhileAutoHunting);
    return !g_AutoHunt.running;
}

std::string WithDoubleQuotes(std::string text)
{
    std::ranges::replace(text, '\'', '"');
    return text;
}

ByteWriter& PutLetter(ByteWriter& out, const CUIPostSub& letter)
{
    return out.Text16(WithDoubleQuotes(letter.GetTitle()))
        .Text16(WithDoubleQuotes(letter.GetText()))
        .I64(letter.money)
        .Text16(WithDoubleQuotes(letter.GetRecipient()));
}
}  // namespace

RequestBody BuildParty(PartySub sub)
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
    case PartySub::Remove:
        g_pUIHandler->GetUIParty()->MarkRequestSent();
        return request.U32(g_pUIHandler->GetUIParty()->m_dwRemoveTargetID);
    default: return request;
    }
}

RequestBody BuildDungeon(DungeonSub sub)
{
    ByteWriter request = Request(Command::Dungeon, sub);
    const DungeonRoom& room = g_Dungeon.room;
    const CLifeEntity* target = g_pLifeEntityMgr->GetTarget();
    switch (sub)
    {
    case DungeonSub::Invite: return target ? request.Text8(target->GetName()) : RequestBody();
    case DungeonSub::Enter:
        if (room.leader != DungeonRoom::Leader::Me)
            return std::nullopt;
        return request.I32(room.value).U8(room.level).U8(room.rule);
    default: return request;
    }
}

RequestBody BuildMasterGroup(MasterSub sub)
{
    ByteWriter request = Request(Command::MasterGroup, sub);
    CUIMasterInfo& window = *g_pUIHandler->GetUIMasterInfo();
    switch (sub)
    {
    case MasterSub::Invite: return request.U16(g_pLifeEntityMgr->GetTargetSID());
    case MasterSub::AnswerInvitation:
        return request.U32(g_MasterGroup.inviterId).U8(g_MasterGroup.invitationAccepted);
    case MasterSub::AnswerApplication:
        return request.U8(g_MasterGroup.invitationAccepted).U32(g_MasterGroup.inviterId);

    // Of the others, one at a time may be out.
    case MasterSub::Expel: request.U32(window.GetSelectedDiscipleId()); break;
    case MasterSub::Seek: request.U8(g_pMyPlayer->m_bMasterEffect); break;
    case MasterSub::Found:
    case MasterSub::Leave:
    case MasterSub::Dissolve:
    case MasterSub::Refresh: break;
    default: return std::nullopt;
    }
    if (window.IsPending())
        return std::nullopt;
    window.SetPending(true);
    return request;
}

RequestBody BuildFriends(FriendSub sub)
{
    ByteWriter request = Request(Command::Friends, sub);
    const CUIFriendList& list = *g_pUIHandler->GetUIFriendList();
    switch (sub)
    {
    case FriendSub::Add: return request.Text8(list.GetPendingName()).U8(list.tab);
    case FriendSub::Remove: return request.I32(list.selectedId);
    case FriendSub::Memo: return request.I32(list.selectedId).Text8(list.GetPendingName());
    default: return request;
    }
}

RequestBody BuildMessengerName(MessengerNameSub sub, std::string& name)
{
    if (name.empty())
        return std::nullopt;
    const bool known = sub == MessengerNameSub::AddFriend || sub == MessengerNameSub::Find;
    ByteWriter request = known ? Request(Command::WebAnswer, sub) : Request(Command::WebAnswer);
    return request.Text8(std::exchange(name, {}));
}

RequestBody BuildMail(MailSub sub)
{
    if (!MayUseMail())
        return std::nullopt;

    ByteWriter request = Request(Command::Mail, sub);
    const CUIPost& box = *g_pUIHandler->GetUIPost();
    const CUIPostSub& letter = *g_pUIHandler->GetUIPostSub();
    switch (sub)
    {
    case MailSub::Read:
    case MailSub::Return: return request.I32(box.selectedMail);
    case MailSub::Send: return PutLetter(request, letter);
    case MailSub::Change:
        return request.I32(box.selectedMail).U32(letter.changedValues[0]).U32(letter.changedValues[1]);
    case MailSub::Attach:
    case MailSub::Detach: return request.U16(letter.stagedSlot).I32(letter.stagedItemId);
    case MailSub::TakeMoney: return request.I64(static_cast<uint32_t>(box.selectedMail));
    case MailSub::Delete:
        request.U8(box.markedMails.size());
        for (const int32_t mail : box.markedMails)
            request.I32(mail);
        return request;
    case MailSub::TakeAttachments:
        request.I32(box.selectedMail).U8(letter.attachments.size());
        for (const CUIPostSub::Attachment& attachment : letter.attachments)
            request.I32(attachment.key).I32(attachment.itemId);
        return request;
    default: return request;
    }
}

RequestBody BuildEventMail(int sub)
{
    if (!MayUseMail())
        return std::nullopt;
    return Request(Command::MailNotice, sub).I32(g_pUIHandler->GetUIPost()->selectedMail);
}
