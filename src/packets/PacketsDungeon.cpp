// The dungeon party, and the mission in the dungeon.

#include "data/CommonMessages.h"
#include "data/MsgMgr.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "net/PacketFields.h"
#include "net/commands/DungeonCommands.h"
#include "packets/PacketFamilies.h"
#include "packets/WireRecords.h"
#include "ui/Invitations.h"
#include "windows/maps/UIDunGeon.h"
#include "windows/maps/UIDunGeonMission.h"
#include "windows/maps/UIDunGeonTime.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/UIMyStateNew.h"
#include "world/Dungeon.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>

namespace
{
constexpr int32_t kMessageJoined = 50039;
constexpr int32_t kMessageLevel = 50040;
constexpr int32_t kMessageLeft = 50041;
constexpr int32_t kMessageRule = 50042;
constexpr int32_t kMessageLeads = 50044;
constexpr int32_t kMessageAskJoin = 50050;
// Reason 1 is the first entry, so the index is the reason less one: 3 gives 50049.
constexpr int32_t kMessagesNotInvited[] = {50047, 50048, 50049};  // by the server's reason, from 1

// Levels are subtracted: level 0 gives text 457, level 2 gives 455. Rules count upwards from their
// first text instead, so rule 2 gives 460.
constexpr int32_t kTextLowestLevel = 457;  // the higher ones come before it
constexpr int32_t kTextFirstRule = 458;
constexpr int32_t kTableTextAfterName = 4;

enum class DungeonReply : uint8_t
{
    Joined = 1,
    Left = 2,
    Invitation = 3,
    NotInvited = 4,
    Dissolved = 7,
    Values = 8,
    Room = 16,
    RoomChange = 18,
    Found = 19,
    Mission = 23,
    TargetProgress = 24,
    CountProgress = 25,
};

// What is told of a member each time.
void ReadValues(ByteReader& in, DungeonMember& member)
{
    // The order of these reads is the order in the packet, each maximum before its current value.
    // RecvValues and ReadMember both depend on it.
    member.maxHp = ReadAmount(in);
    member.hp = ReadAmount(in);
    member.maxMp = ReadAmount(in);
    member.mp = ReadAmount(in);
    member.buffs = ReadBuffs(in);
}

// Does not check the reader itself. The callers test in.Failed() before the member gets into the
// party.
DungeonMember ReadMember(ByteReader& in)
{
    DungeonMember member;
    member.id = in.I32();
    member.present = in.Bool8();
    member.name = in.Text8();
    ReadValues(in, member);
    return member;
}

void TellLevel()
{
    // Takes the level from g_Dungeon, so the room must be stored before this is called. The same
    // holds for TellRule.
    g_pMsgMgr->ShowWarning(kMessageLevel, GetUIString(kTextLowestLevel - g_Dungeon.room.level));
}

void TellRule()
{
    g_pMsgMgr->ShowWarning(kMessageRule, GetUIString(kTextFirstRule + g_Dungeon.room.rule));
}

// The leader comes first.
void SetLeader(int32_t leaderId)
{
    using enum DungeonRoom::Leader;
    // The leader is recorded even when no such member is in the list; only the reordering and the
    // message need one.
    g_Dungeon.leaderId = leaderId;
    g_Dungeon.room.leader = leaderId == g_pMyPlayer->GetTID() ? Me : Other;

    std::vector<DungeonMember>& members = g_Dungeon.members;
    const auto leader = std::ranges::find(members, leaderId, &DungeonMember::id);
    if (leader == members.end())
        return;
    // Moves the leader to the front and keeps the others in their order: A B C D with C as leader
    // becomes C A B D.
    std::rotate(members.begin(), leader, leader + 1);
    ++g_Dungeon.revision;
    g_pMsgMgr->ShowMessage(kMessageLeads, members.front().name);
}

void RecvJoined(ByteReader& in)
{
    const int32_t room = in.I32();
    const uint8_t level = in.U8();
    DungeonMember member = ReadMember(in);
    if (in.Failed())
        return;

    // Only these two fields of the room are replaced. Its rule and leader stay as they were.
    g_Dungeon.room.value = room;
    g_Dungeon.room.level = level;
    ++g_Dungeon.revision;
    // Someone already in the list is replaced on the spot, which keeps the place in the order and
    // avoids a second entry and a second message.
    if (DungeonMember* known = g_Dungeon.FindMember(member.id))
    {
        *known = std::move(member);
        return;
    }
    // The message has to come first, because the member, name included, is moved away in the next
    // step.
    g_pMsgMgr->ShowMessage(kMessageJoined, member.name);
    g_Dungeon.members.push_back(std::move(member));
}

void RecvLeft(ByteReader& in)
{
    const int32_t id = in.I32();
    const DungeonMember* member = g_Dungeon.FindMember(id);
    if (in.Failed() || !member)
        return;
    // The name must be used before the erase, since the pointer leads into the vector itself.
    g_pMsgMgr->ShowMessage(kMessageLeft, member->name);
    // The distance from the start of the vector turns the pointer into an index: the third member
    // gives begin() + 2.
    g_Dungeon.members.erase(g_Dungeon.members.begin() + (member - g_Dungeon.members.data()));
    ++g_Dungeon.revision;
}

void RecvInvitation(ByteReader& in)
{
    const uint32_t invitation = in.U32();
    const std::string inviter = in.Text8();
    if (in.Failed())
        return;
    // The number is captured by value, because the answer comes when this packet is long done. It
    // goes back with the answer to show which invitation is meant.
    g_Invitations.Ask(Invitation::Dungeon, invitation, kMessageAskJoin, inviter, [invitation](bool accepted) {
        Send(Request(Command::Dungeon, DungeonSub::Answer).U32(invitation).U8(accepted));
    });
}

void RecvNotInvited(ByteReader& in)
{
    in.Skip(5);
    const size_t reason = in.U8();
    // Reasons run from 1 to 3. The test for 0 is needed because reason - 1 is unsigned and would
    // wrap round to a huge index.
    if (reason >= 1 && reason <= std::size(kMessagesNotInvited))
        g_pMsgMgr->ShowWarning(kMessagesNotInvited[reason - 1]);
}

// A mission that is under way goes on.
void LeaveParty()
{
    // The fields are cleared one by one rather than by resetting g_Dungeon as a whole, which would
    // also wipe the mission's state.
    g_Dungeon.room = {};
    g_Dungeon.leaderId = -1;
    g_Dungeon.members.clear();
    ++g_Dungeon.revision;
    g_pUIHandler->HideExisting<CUIDunGeon>();
    g_pUIHandler->GetUIMyStateNew()->Clear();
}

void RecvValues(ByteReader& in)
{
    // Goes to CheckCount with the announced count before the vector is sized, so it must be kept
    // in step with the layout read below. These entries have no name, unlike those of ReadMember.
    constexpr size_t kEntrySize = 22;
    // All entries are read into a list of their own first, so a packet cut short does not leave
    // half the party updated.
    std::vector<DungeonMember> changed(in.CheckCount(in.U8(), kEntrySize));
    for (DungeonMember& now : changed)
    {
        now.id = in.I32();
        now.present = in.Bool8();
        ReadValues(in, now);
    }
    if (in.Failed())
        return;

    for (DungeonMember& now : changed)
    {
        if (DungeonMember* member = g_Dungeon.FindMember(now.id))
        {
            // The entry replaces the whole member, so the name it lacks must be carried over
            // first. Entries for unknown ids are ignored.
            now.name = member->name;
            *member = std::move(now);
        }
    }
    ++g_Dungeon.revision;
}

// Replaces the whole party at once, where the other replies change parts of it. Everything is read
// into locals, and the old party stays if the packet is broken.
void RecvRoom(ByteReader& in)
{
    constexpr size_t kMemberSize = 23;
    DungeonRoom room;
    room.value = in.I32();
    const int32_t leaderId = in.I32();
    room.level = in.U8();
    room.rule = in.U8();
    std::vector<DungeonMember> members(in.CheckCount(in.U8(), kMemberSize));
    for (DungeonMember& member : members)
        member = ReadMember(in);
    if (in.Failed())
        return;

    g_Dungeon.room = room;
    g_Dungeon.members = std::move(members);
    ++g_Dungeon.revision;
    g_pUIHandler->GetUIDunGeon()->SetVisible(true);
    // Must follow the storing of both room and members: it writes into the room and looks for the
    // leader in the new list. Storing the room later would overwrite its leader field.
    SetLeader(leaderId);
    TellLevel();
    TellRule();
}

void RecvRoomChange(ByteReader& in)
{
    const int32_t leaderId = in.I32();
    const uint8_t level = in.U8();
    const uint8_t rule = in.U8();
    // It may come after the party's end.
    if (in.Failed() || g_Dungeon.members.empty())
        return;

    // The leader is set only on a change, or each reply would announce the same leader again.
    if (leaderId != g_Dungeon.leaderId)
        SetLeader(leaderId);
    // The exchange stores the new level and gives back the old one. With 1 stored and 2 arriving,
    // 1 differs from 2 and the level is told; a second 2 stays silent.
    if (std::exchange(g_Dungeon.room.level, level) != level)
        TellLevel();
    if (std::exchange(g_Dungeon.room.rule, rule) != rule)
        TellRule();
}

void RecvFound(ByteReader& in)
{
    // The finder may be unknown, and the message then goes without a name. An unknown item gives
    // no message at all.
    const DungeonMember* finder = g_Dungeon.FindMember(in.I32());
    const ItemTableRow* item = ItemTable::Find(in.I32());
    if (!in.Failed() && item)
        g_pMsgMgr->ShowWarning(kMessageGotItem, fmt::format("{}{} {}", finder ? finder->name : "",
                                                            GetTableString(kTableTextAfterName), item->name));
}

void RecvMission(ByteReader& in)
{
    const uint32_t seconds = in.U32();
    const int32_t missionId = in.I32();
    if (in.Failed())
        return;

    // Repeated replies during a mission only set the time again, and so does one with mission id
    // 0.
    if (missionId != 0 && !g_Dungeon.onMission)
    {
        g_pUIHandler->GetUIDunGeonMission()->SetMission(missionId);
        g_pUIHandler->GetUIDunGeonMission()->SetActive(true);
    }
    g_Dungeon.SetTime(seconds);
    g_pUIHandler->GetUIDunGeonTime()->SetVisible(true);
}

// The target and the count have the same layout, so the caller passes the setter of the window
// that is to get the number.
void RecvProgress(ByteReader& in, void (CUIDunGeonMission::*set)(int))
{
    const int count = in.U16();
    if (!in.Failed())
        (g_pUIHandler->GetUIDunGeonMission()->*set)(count);
}

void RecvDungeon(ByteReader& in)
{
    // There is no default, so a value outside the enum does nothing.
    switch (in.Read<DungeonReply>())
    {
    case DungeonReply::Joined: return RecvJoined(in);
    case DungeonReply::Left: return RecvLeft(in);
    case DungeonReply::Invitation: return RecvInvitation(in);
    case DungeonReply::NotInvited: return RecvNotInvited(in);
    case DungeonReply::Dissolved: return LeaveParty();
    case DungeonReply::Values: return RecvValues(in);
    case DungeonReply::Room: return RecvRoom(in);
    case DungeonReply::RoomChange: return RecvRoomChange(in);
    case DungeonReply::Found: return RecvFound(in);
    case DungeonReply::Mission: return RecvMission(in);
    case DungeonReply::TargetProgress: return RecvProgress(in, &CUIDunGeonMission::SetTargetProgress);
    case DungeonReply::CountProgress: return RecvProgress(in, &CUIDunGeonMission::SetCountProgress);
    }
}
}  // namespace

PacketRows DungeonPackets()
{
    // One row is enough for all dungeon replies, as RecvDungeon tells them apart by their first
    // field.
    static constexpr PacketRow kRows[] = {
        {Command::Dungeon, RecvDungeon},
    };
    return kRows;
}
