// The party, and the group of a master and the disciples.

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/PartyCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/WireRecords.h"
#include "ui/Invitations.h"
#include "windows/community/UIMasterInfo.h"
#include "windows/community/UIParty.h"
#include "windows/community/UIPartyInfo.h"
#include "windows/community/UIPartyInvite.h"
#include "windows/quest/UINPC_HP.h"
#include "windows/shell/UIHandler.h"
#include "world/MasterGroup.h"
#include "world/Party.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

namespace
{
// The messages about another member take that member's name as their argument. kMessageExpelled
// and kMessageDissolved are shown bare, and kMessageTakenOut gets one of the table texts below.
constexpr int32_t kMessageExpelled = 868;
constexpr int32_t kMessageMemberExpelled = 870;
constexpr int32_t kMessageMemberJoined = 10046;
constexpr int32_t kMessageMemberLeft = 10047;
constexpr int32_t kMessageTakenOut = 32013;
constexpr int32_t kMessageMemberTakenOut = 32016;
constexpr int32_t kMessageMemberMoved = 32017;
constexpr int32_t kMessageDissolved = 32022;
// Indexed by the `moved` flag in OnMemberLeft: the first text if the player was only taken out,
// the second if moved as well.
constexpr int32_t kTableTextsTakenOut[] = {346, 347};

constexpr int32_t kMessageAskToBecomeDisciple = 8049;
constexpr int32_t kMessageDiscipleSentAway = 8055;
constexpr int32_t kMessageGroupFounded = 8056;
constexpr int32_t kMessageDiscipleJoined = 8058;
constexpr int32_t kMessageInvitationRefused = 8059;
constexpr int32_t kMessageApplicationRefused = 8064;
constexpr int32_t kMessageGroupDissolved = 8066;
constexpr int32_t kMessageDiscipleLeft = 8072;
constexpr int32_t kMessageAskToTakeDisciple = 8074;
constexpr int32_t kMessageSentAway = 8076;
constexpr int32_t kMessageInGroupAlready = 8101;
constexpr int32_t kMessageOutgrown = 8102;
constexpr int32_t kMessageDiscipleOutgrown = 8103;

// ---- The party

enum class PartyReply : uint8_t
{
    // Read from the head of each party packet. A value without a name here, such as 9 or 10, ends
    // in the default case of RecvParty and is dropped.
    Invited = 1,
    Answered = 2,
    MemberLeft = 3,
    MemberJoined = 4,
    Dissolved = 5,
    MemberExpelled = 6,
    Update = 7,
    ItemObtained = 8,
    OwnRole = 11,
    Position = 12,
};

// Reads the block that a full member record and a later update have in common, so a change of
// order here affects ReadMember and ReadUpdate alike. Nothing is checked on the way; the callers
// test Failed() before the member reaches g_Party.
void ReadCondition(ByteReader& in, PartyMember& member)
{
    member.hp = in.U32();
    member.maxHp = in.U32();
    member.zone = in.U8();
    member.x = ReadCoordinate(in);
    member.z = ReadCoordinate(in);
    member.ki = in.U32();
    member.maxKi = in.U32();
    member.level = in.U32();
    member.extraByte = in.U8();
    member.buffs = ReadBuffs(in);
    member.channel = in.U8();
}

// Role, id and name stand before the shared block. The reader may have failed by the time this
// returns, so OnMemberJoined and OnMemberOfGroupJoined both check it before they use the member.
PartyMember ReadMember(ByteReader& in)
{
    PartyMember member;
    member.role = in.U8();
    member.id = in.I32();
    member.name = in.Text8();
    ReadCondition(in, member);
    return member;
}

// Serves the party and the master's group. Only the party's update ends in the extra number, so
// the group's caller passes false and `extra` keeps its default. The packet has neither name nor
// role, so those hold their defaults too when the member is handed to Update.
void ReadUpdate(ByteReader& in, bool hasExtra)
{
    PartyMember member;
    member.id = in.I32();
    ReadCondition(in, member);
    if (hasExtra)
        member.extra = in.I32();
    if (!in.Failed())
        g_Party.Update(member);
}

// Writes straight through the pointer from Find, without a call to Update. An id that is not in
// the party is ignored.
void ReadPosition(ByteReader& in)
{
    const int32_t id = in.I32();
    const float x = ReadCoordinate(in);
    const float z = ReadCoordinate(in);
    PartyMember* member = g_Party.Find(id);
    if (in.Failed() || !member)
        return;
    member->x = x;
    member->z = z;
}

// The target's plate tells how well the player there fits into the party.
void ShowHonour()
{
    // Callers run this after they have changed g_Party, so that the grade is worked out against
    // the new membership. Without a visible plate, or with no player as the target, nothing
    // happens.
    CUINPC_HP* plate = g_pUIHandler->IfVisible<CUINPC_HP>();
    const CLifeEntity* target = g_pLifeEntityMgr->GetTarget();
    if (plate && target && target->IsPlayer())
        plate->SetHonor(GetHarmonyGrade(*target));
}

// Covers the player's own departure as well as another member's, told apart by the id. The flags
// behind it give the reason and so choose the message.
void OnMemberLeft(ByteReader& in)
{
    const int32_t id = in.I32();
    const bool takenOut = in.Bool8();
    // The second flag is on the wire only if the first is set, and && keeps the reader from taking
    // it otherwise. A false first flag means the member left, true and false mean taken out, true
    // and true mean moved.
    const bool moved = takenOut && in.Bool8();
    if (in.Failed())
        return;

    if (id == g_pMyPlayer->GetTID())
    {
        g_Party.Clear();
        ShowHonour();
        // A player who simply left gets no message.
        if (takenOut)
            g_pMsgMgr->ShowMessage(kMessageTakenOut,
                                   GetTableString(kTableTextsTakenOut[moved ? 1 : 0]) + " ");
        return;
    }
    const PartyMember* member = g_Party.Find(id);
    // The name is copied before Remove, because `member` must not be used once its record is gone.
    // An unknown id gives an empty name, and then no message is shown below.
    const std::string name = member ? member->name : "";
    g_Party.Remove(id);
    ShowHonour();
    const int32_t message = moved      ? kMessageMemberMoved
                            : takenOut ? kMessageMemberTakenOut
                                       : kMessageMemberLeft;
    if (!name.empty())
        g_pMsgMgr->ShowMessage(message, name);
}

void OnMemberExpelled(ByteReader& in)
{
    const int32_t id = in.I32();
    if (in.Failed())
        return;

    // Looked up while the member is still listed. Clear or Remove takes the record away, but the
    // copied name lasts until the message.
    const PartyMember* member = g_Party.Find(id);
    const std::string name = member ? member->name : "";
    const bool isMe = id == g_pMyPlayer->GetTID();
    if (isMe)
        g_Party.Clear();
    else
        g_Party.Remove(id);
    ShowHonour();
    if (isMe)
        g_pMsgMgr->ShowMessage(kMessageExpelled);
    else if (!name.empty())
        g_pMsgMgr->ShowMessage(kMessageMemberExpelled, name);
}

// The extra number and the group byte follow the common member record. `removable` is not on the
// wire; it is set here for those who join through the party, while OnMemberOfGroupJoined sets
// `ofGroup` instead.
void OnMemberJoined(ByteReader& in)
{
    PartyMember member = ReadMember(in);
    member.extra = in.I32();
    member.group = in.U8();
    member.removable = true;
    if (in.Failed())
        return;

    // The player is marked along with the newcomer, since being in a party is new to both when the
    // first member joins. The newcomer's character may not be found, hence the null check. The
    // cast gives both entries the same type, without which the braced list would not compile.
    for (CPlayer* player : {static_cast<CPlayer*>(g_pMyPlayer), g_pLifeEntityMgr->FindPlayerByTID(member.id)})
    {
        if (!player)
            continue;
        player->SetInParty(true);
        player->UpdateNameColor();
    }
    // The window and the message depend on what Add returns; the marks above and the honour below
    // do not.
    if (g_Party.Add(member))
    {
        g_pUIHandler->GetUIParty()->SetVisible(true);
        g_pMsgMgr->ShowMessage(kMessageMemberJoined, member.name);
    }
    ShowHonour();
}

void OnItemObtained(ByteReader& in)
{
    const int32_t id = in.I32();
    // One byte between the member's id and the item is passed over.
    in.Skip(1);
    const ItemInstance item = ReadItem(in);
    const PartyMember* member = g_Party.Find(id);
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    // Both lookups have run on whatever was read, and their results count only here. A broken
    // packet, an id outside the party or an item without a table row shows nothing. The member's
    // name is put in front of the message text, while the item's name goes in as its argument.
    if (!in.Failed() && member && row)
        g_pMsgMgr->ShowMessageText(kMessageGotItem, member->name + " " + GetMessageText(kMessageGotItem),
                                   row->name);
}

// Goes over the same `sub` twice. The first switch takes the result off the wire for the replies
// that have one in front of their fields, and stops at a refusal; the second reads the fields. A
// reply that carries a result but is missing from the first switch would have all its fields read
// from the wrong place.
void RecvParty(ByteReader& in)
{
    const auto sub = in.Read<PartyReply>();
    switch (sub)
    {
    case PartyReply::Invited:
    case PartyReply::MemberLeft:
    case PartyReply::MemberJoined:
    case PartyReply::MemberExpelled:
        if (!ReadResult(in))
            return;
        break;
    default: break;
    }

    switch (sub)
    {
    case PartyReply::Invited:
    {
        const std::string name = in.Text8();
        const uint8_t offer = in.U8();
        if (!in.Failed())
            g_pUIHandler->GetUIPartyInvite()->ShowPartyInvite(name, offer);
        return;
    }
    // The result is all that is read of this reply, and nothing further depends on it.
    case PartyReply::Answered: ReadResult(in); return;
    case PartyReply::MemberLeft: return OnMemberLeft(in);
    case PartyReply::MemberJoined: return OnMemberJoined(in);
    case PartyReply::Dissolved:
        g_Party.Clear();
        ShowHonour();
        g_pMsgMgr->ShowMessage(kMessageDissolved);
        return;
    case PartyReply::MemberExpelled: return OnMemberExpelled(in);
    case PartyReply::Update: return ReadUpdate(in, true);
    case PartyReply::ItemObtained: return OnItemObtained(in);
    case PartyReply::OwnRole:
    {
        const bool follows = in.Bool8();
        if (in.Failed())
            return;
        // A false flag means the player leads. The role is set before TakeLead is called.
        g_Party.role = follows ? PartyRole::Member : PartyRole::Leader;
        if (!follows)
            g_Party.TakeLead();
        return ShowHonour();
    }
    case PartyReply::Position: return ReadPosition(in);
    default: return;
    }
}

// The bonuses are on the wire only behind an accepted result and a value other than 0. After a
// refusal `harmony` keeps its defaults and still replaces the old one, so the former harmony does
// not linger.
void RecvPartyHarmony(ByteReader& in)
{
    constexpr uint8_t kHarmony = 1;
    if (in.U8() != kHarmony)
        return;

    const uint16_t result = in.U16();
    PartyHarmony harmony;
    if (!in.Failed() && AcceptResult(result))
        harmony.value = in.U8();
    if (harmony.value != 0)
    {
        harmony.bonus = in.U16();
        for (uint8_t& bonus : harmony.bonuses)
            bonus = in.U8();
    }
    // One check covers all the reads above, before anything shared is touched, so a harmony that
    // was read halfway is not stored.
    if (in.Failed())
        return;
    g_Party.harmony = harmony;
    ++g_Party.revision;
    g_pUIHandler->GetUIPartyInfo();  // announces it, though it may be hidden
}

// ---- The master and the disciples

enum class MasterReply : uint8_t
{
    // Read from the head of each packet of the master's group. Numbers without a name here, such
    // as 11 or 15, reach the default case of RecvMasterGroup and do nothing.
    Founded = 1,
    Invited = 2,
    InvitationRefused = 3,
    SentAway = 4,
    Left = 5,
    Dissolved = 6,
    Group = 7,
    Awaited = 8,
    Application = 9,
    ApplicationRefused = 10,
    DiscipleJoined = 12,
    MemberJoined = 13,
    MemberUpdate = 14,
    MemberPosition = 16,
    Outgrown = 22,
    Message = 255,
};

// Called for the replies that settle a request of the master window. InvitationRefused, for one,
// leaves that window alone.
void EndRequest()
{
    g_pUIHandler->GetUIMasterInfo()->EndRequest();
}

// Only puts the question. The answer is sent from the callback, which holds the inviter's id by
// value because it may run after this function has returned.
void OnInvitedByMaster(ByteReader& in)
{
    constexpr size_t kLongestName = 20;
    const uint32_t inviter = in.U32();
    std::string name = in.Text8();
    if (in.Failed())
        return;
    // A name that is too long is dropped, but the invitation stands: 20 bytes are kept, 21 leave
    // the question with an empty name.
    if (name.size() > kLongestName)
        name.clear();

    // Someone already in a group is not asked. The player sees a message, and no answer is sent
    // from here.
    if (g_MasterGroup.joined)
    {
        g_pMsgMgr->ShowMessage(kMessageInGroupAlready);
        return;
    }
    g_Invitations.Ask(
        Invitation::ToBeDisciple, inviter, kMessageAskToBecomeDisciple, name, [inviter](bool accepted) {
            // The id goes first and the decision second; AnswerApplication has them the other way
            // round.
            Send(Request(Command::MasterGroup, MasterSub::AnswerInvitation).U32(inviter).U8(accepted));
        });
}

void OnApplication(ByteReader& in)
{
    // The leading flag decides what the rest means. If it is false, a single offer byte follows
    // and opens the invitation window; if it is true, the name and id of an applicant follow, in
    // the reverse order of an invitation.
    if (!in.Bool8())
    {
        const uint8_t offer = in.U8();
        if (!in.Failed())
            g_pUIHandler->GetUIPartyInvite()->ShowMasterInvite(offer);
        return;
    }

    const std::string name = in.Text8();
    const uint32_t applicant = in.U32();
    if (in.Failed())
        return;
    g_Invitations.Ask(
        Invitation::ToBeMaster, applicant, kMessageAskToTakeDisciple, name, [applicant](bool accepted) {
            // The decision goes before the id here, unlike in AnswerInvitation.
            Send(Request(Command::MasterGroup, MasterSub::AnswerApplication).U8(accepted).U32(applicant));
        });
}

// Takes id and name from the caller because the place stands between them on the wire, and the
// caller needs that for itself. Only a byte of exactly 1 counts as online. The caller checks the
// reader afterwards.
Disciple ReadDiscipleState(ByteReader& in, uint32_t id, const std::string& name)
{
    const uint32_t level = in.U32();
    const uint8_t zone = in.U8();
    return {.id = id, .name = name, .level = level, .zone = zone, .online = in.U8() == 1};
}

// The list may break off anywhere.
void ReadDisciples(ByteReader& in, MasterGroup& group)
{
    constexpr size_t kLongestName = 21;
    // Takes at most as many entries as there are places, and ends earlier if the packet does.
    for (size_t i = 0; i < group.disciples.size() && !in.AtEnd(); ++i)
    {
        const uint32_t id = in.U32();
        const uint8_t place = in.U8();
        const std::string name = in.Text8();
        const Disciple disciple = ReadDiscipleState(in, id, name);
        // Leaves the loop but keeps what is already in `group`, and OnGroup goes on to install it.
        // If the fourth entry is cut short, the first three remain. A name that is too long ends
        // the list in the same way.
        if (in.Failed() || name.size() > kLongestName)
            return;
        // Skips only this entry. It has been read to its end by now, so the next one starts at the
        // right byte.
        if (id == 0 || disciple.zone == 0 || disciple.level == 0 || place >= group.disciples.size())
            continue;
        // The packet names the place, so the order of the entries does not matter and gaps are
        // possible. A place that comes twice keeps the later entry.
        group.disciples[place] = disciple;
        // A disciple is recognised as the player by name, whereas OnGroup compares the master by
        // id.
        if (name == g_pMyPlayer->GetName())
            group.ownPlace = place;
    }
}

void OnGroup(ByteReader& in)
{
    // The group is built aside and moved in at the end, so a packet that breaks off in its head
    // leaves g_MasterGroup untouched. The revision goes on from the old group, 7 becoming 8, as a
    // fresh object would otherwise lose the count.
    MasterGroup group{.joined = true, .revision = g_MasterGroup.revision + 1};
    in.Skip(1);
    GroupMaster master{.id = in.U32()};
    master.name = in.Text8();
    const uint8_t count = in.U8();
    master.level = in.U32();
    master.online = in.U8() == 1;
    master.extraPlace = in.U8();
    if (in.Failed())
        return;

    if (static_cast<int32_t>(master.id) == g_pMyPlayer->GetTID())
        group.ownPlace = MasterGroup::kMaster;
    group.master = std::move(master);
    // With more disciples announced than there are places, the list is not read at all and the
    // group is installed with its master alone. Otherwise the count has no further use, since
    // ReadDisciples goes by the end of the packet.
    if (count <= group.disciples.size())
        ReadDisciples(in, group);
    g_MasterGroup = std::move(group);
    g_MasterGroup.ShowMarks();
}

// Has the layout of one entry in ReadDisciples, but goes into the live group and raises its
// revision. Whoever held the place before is replaced; a place outside the array drops the packet
// without a message.
void OnDiscipleJoined(ByteReader& in)
{
    const uint32_t id = in.U32();
    const uint8_t place = in.U8();
    const std::string name = in.Text8();
    const Disciple disciple = ReadDiscipleState(in, id, name);
    if (in.Failed() || place >= g_MasterGroup.disciples.size())
        return;
    g_MasterGroup.disciples[place] = disciple;
    ++g_MasterGroup.revision;
    g_MasterGroup.ShowMarks();
    g_pMsgMgr->ShowMessage(kMessageDiscipleJoined, name);
}

// Serves SentAway, Left and Outgrown. If it is the player who goes, the whole group is cleared,
// with a message unless the reason is Left. For anybody else Remove returns the name, or nothing
// for an unknown id, and then no message appears.
void OnLeftGroup(uint32_t id, MasterReply reason)
{
    if (static_cast<int32_t>(id) == g_pMyPlayer->GetTID())
    {
        if (reason != MasterReply::Left)
            g_pMsgMgr->ShowMessage(reason == MasterReply::SentAway ? kMessageSentAway : kMessageOutgrown);
        g_MasterGroup.Clear();
    }
    else if (const std::optional<std::string> name = g_MasterGroup.Remove(id))
    {
        // A disciple who is sent away brings two messages, this one and then the one about
        // leaving. Left and Outgrown bring one each.
        if (reason == MasterReply::SentAway)
            g_pMsgMgr->ShowMessage(kMessageDiscipleSentAway, *name);
        g_pMsgMgr->ShowMessage(
            reason == MasterReply::Outgrown ? kMessageDiscipleOutgrown : kMessageDiscipleLeft, *name);
    }
}

// One of the group who also stands among the party's members.
void OnMemberOfGroupJoined(ByteReader& in)
{
    if (!ReadResult(in))
        return;
    PartyMember member = ReadMember(in);
    // Neither the extra number nor the group byte follows the record here, unlike in
    // OnMemberJoined.
    member.ofGroup = true;
    if (in.Failed())
        return;
    if (g_Party.Add(member))
        g_pUIHandler->GetUIParty()->SetVisible(true);
    // The plate gets a plain 0 instead of the grade that ShowHonour would work out.
    if (CUINPC_HP* plate = g_pUIHandler->IfVisible<CUINPC_HP>())
        plate->SetHonor(0);
}

// There is no common result in front, so the handlers that expect one read it themselves. The
// reader is handed on just behind the sub.
void RecvMasterGroup(ByteReader& in)
{
    switch (const auto sub = in.Read<MasterReply>(); sub)
    {
    case MasterReply::Founded:
    {
        const uint8_t place = in.U8();
        if (in.Failed())
            return;
        // Founded brings only the player's own place. The master's and the disciples' details are
        // filled in by the Group reply.
        g_MasterGroup.ownPlace = place;
        g_MasterGroup.joined = true;
        ++g_MasterGroup.revision;
        g_pMsgMgr->ShowMessage(kMessageGroupFounded);
        return EndRequest();
    }
    case MasterReply::Invited: return OnInvitedByMaster(in);
    case MasterReply::InvitationRefused:
    case MasterReply::ApplicationRefused:
    {
        const std::string name = in.Text8();
        if (in.Failed())
            return;
        const bool invitation = sub == MasterReply::InvitationRefused;
        g_pMsgMgr->ShowMessage(invitation ? kMessageInvitationRefused : kMessageApplicationRefused, name);
        // Both branches of the conditional have to be of type void, so void() stands for doing
        // nothing.
        return invitation ? void() : EndRequest();
    }
    case MasterReply::SentAway:
    case MasterReply::Left:
    case MasterReply::Outgrown:
    {
        const uint32_t id = in.U32();
        if (in.Failed())
            return;
        OnLeftGroup(id, sub);
        return EndRequest();
    }
    case MasterReply::Dissolved:
        g_pMsgMgr->ShowMessage(kMessageGroupDissolved);
        g_MasterGroup.Clear();
        return EndRequest();
    case MasterReply::Group: return OnGroup(in);
    // Only the value 1 ends the request.
    case MasterReply::Awaited: return in.U8() == 1 ? EndRequest() : void();
    case MasterReply::Application: return OnApplication(in);
    case MasterReply::DiscipleJoined: return OnDiscipleJoined(in);
    case MasterReply::MemberJoined: return OnMemberOfGroupJoined(in);
    case MasterReply::MemberUpdate: return ReadUpdate(in, false);
    case MasterReply::MemberPosition: return ReadPosition(in);
    case MasterReply::Message: ReadResult(in); return EndRequest();
    default: return;
    }
}
}  // namespace

// The handlers sit in the unnamed namespace, so this table is the only way to them from outside.
// The rows are static and stay valid after the return.
PacketRows PartyPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::Party, RecvParty},
        {Command::MasterGroup, RecvMasterGroup},
        {Command::PartyHarmony, RecvPartyHarmony},
    };
    return kRows;
}
