// The guild and its members. The replies about its storehouse have a file of their own.

#include "base/Log.h"
#include "data/MsgMgr.h"
#include "data/Texts.h"
#include "net/commands/GuildCommands.h"
#include "packets/GuildStorage.h"
#include "packets/PacketFamilies.h"
#include "packets/WireRecords.h"
#include "settings/Account.h"
#include "ui/Attention.h"
#include "windows/community/GuildMembers.h"
#include "windows/community/UIDonation.h"
#include "windows/community/UIMunpaInfo.h"
#include "windows/community/UIMunpaSimple_ex.h"
#include "windows/community/UIMunpa_Create.h"
#include "windows/community/UIMunpa_Recommend.h"
#include "windows/items/UIWebPage.h"
#include "windows/shell/UIHandler.h"
#include "windows/shell/WhileOpen.h"
#include "world/MunpaDataMgr.h"
#include "world/OwnGuild.h"
#include "world/characters/LifeEntityMgr.h"
#include "world/player/MyPlayer.h"

#include <fmt/format.h>
#include <optional>

namespace
{
// The first two are the names of the factions in a recommendation. The last two enclose the new
// title in the sentence that TellPosition builds.
constexpr int32_t kTableTextJust = 163;
constexpr int32_t kTableTextEvil = 164;
constexpr int32_t kTableTextBecomes = 303;
constexpr int32_t kTableTextNow = 311;

constexpr int32_t kMessageGuildGone = 8010;
constexpr int32_t kMessageRecommended = 8023;
constexpr int32_t kMessageFounded = 8024;
constexpr int32_t kMessageExpelled = 8025;
constexpr int32_t kMessageLeft = 8026;
constexpr int32_t kMessageJoined = 8044;
constexpr int32_t kMessageOfGuild = 8065;
constexpr int32_t kMessageAttack = 8084;
constexpr int32_t kMessageAttackOver = 8085;
constexpr uint16_t kMessageAppointmentRefused = 8098;
constexpr int32_t kMessageHasCome = 10090;
constexpr int32_t kMessageNewLeader = 50067;

constexpr Color kNoticeColour = 0xFFFFFF00;

// The guild has other members than before, or has only changed.
void TellListChanged()
{
    // A new list also raises the general counter, so whoever compares only that one misses
    // nothing. TellChanged leaves the list counter alone.
    ++g_OwnGuild.changes;
    ++g_OwnGuild.listChanges;
}

void TellChanged()
{
    ++g_OwnGuild.changes;
}

bool IsMe(const MunpaMember& member)
{
    return member.name == g_pMyPlayer->GetName();
}

// ---- Groups of fields

enum class MemberForm
{
    Short,
    Full,
};

MunpaMember ReadMember(ByteReader& in, MemberForm form)
{
    MunpaMember member;
    member.id = in.I32();
    member.name = in.Text8();
    member.level = in.U32();
    member.position = in.U8();
    member.points = in.I32();
    in.Skip(sizeof(int32_t));
    member.renown = in.I32();
    in.Skip(2);
    member.online = in.U8();
    member.channel = in.I32();
    member.zoneId = in.I32();
    // The short form ends here. What the full one adds, such as the memo and what was donated,
    // keeps its default.
    if (form == MemberForm::Short)
        return member;

    in.Skip(1);
    member.donated = in.I64();
    member.location = in.Text8();
    member.memo = in.Text8();
    return member;
}

MunpaMark ReadMark(ByteReader& in, bool withName)
{
    MunpaMark mark;
    mark.dwID = in.I32();
    mark.dwStamp = in.U32();
    mark.dwParam = in.U8();
    mark.byFaction = in.U8();
    mark.byGrade = in.U8();
    // The reply about the own emblem leaves the name out, so the known one is put in. Otherwise
    // TakeMark would overwrite the guild's name with an empty text.
    mark.strName = withName ? in.Text8() : g_OwnGuild.name;
    mark.byMark = in.Read<decltype(mark.byMark)>();
    return mark;
}

// ---- The guild

// What is shown until now may be the emblem of the last run.
void TakeMark(const MunpaMark& mark)
{
    g_OwnGuild.id = mark.dwID;
    g_OwnGuild.name = mark.strName;
    g_OwnGuild.grade = mark.byGrade;
    // The mark is stored before the player and the window are given its id, so that it is there
    // when they refer to it. Raising the change counters is left to the callers.
    g_pMunpaDataMgr->UpdateMunpaMark(mark);
    g_pMyPlayer->m_iMunpaMarkVer = static_cast<int>(mark.dwStamp);
    g_pMyPlayer->SetMunpa(mark.dwID, true);
    g_pUIHandler->GetUIMunpaInfo()->SetGuildEmblem(mark.dwID, true);
}

// Over the head of whoever is in view. Those who come later bring it along.
void ShowGuildOf(int32_t characterId, int32_t guildId)
{
    if (CPlayer* player = g_pLifeEntityMgr->FindPlayerByTID(characterId))
        player->SetMunpa(guildId, false);
}

void ForgetGuild()
{
    CMyPlayer& me = *g_pMyPlayer;
    // Everything is reset except the two counters. If they started again from zero, a window that
    // compares them with the last number it saw could miss the change.
    g_OwnGuild = {.changes = g_OwnGuild.changes, .listChanges = g_OwnGuild.listChanges};
    TellListChanged();
    me.SetMunpa(kNoGuild, false);
    g_pUIHandler->GetUIMunpaInfo()->SetGuildEmblem(kNoGuild, false);
    me.m_iGuildPosition = 0;
    g_pUIHandler->SetInfo(InfoButton::Guild, false);
    g_pUIHandler->HideVisible<CUIMunpaInventory, CUIMunpaInvenRental, CUIDonation>();
    HideWindows(while_open::kBesideGuild);
}

void RecvFounded(ByteReader& in)
{
    // Hidden before the result is read, so the window closes after a refusal as well.
    g_pUIHandler->HideVisible<CUIMunpa_Create>();
    if (!ReadResult(in))
        return;
    const int32_t id = in.I32();
    const std::string name = in.Text8();
    if (in.Failed())
        return;
    g_OwnGuild.id = id;
    g_OwnGuild.name = name;
    // The object has a name so that it lives until the message is shown. A temporary would be gone
    // at the end of its own line.
    const PlayerActs answer;  // to what the player has just done, so that Enter is for it alone
    g_pMsgMgr->ShowMessage(kMessageFounded, name + ' ');
}

void RecvGuildGone(ByteReader&)
{
    // Has to come before ForgetGuild, which empties the member list.
    for (const MunpaMember& member : g_OwnGuild.members)
        ShowGuildOf(member.id, kNoGuild);
    ForgetGuild();
    g_pMsgMgr->ShowMessage(kMessageGuildGone);
    constexpr int kGuildClosedPage = 4;
    g_pUIHandler->GetUIWebPage()->OpenEventPage(kGuildClosedPage);
}

// Any guild's, as asked for when one of its members comes into view.
void RecvMark(ByteReader& in)
{
    constexpr uint32_t kHighestId = 200'000;
    const MunpaMark mark = ReadMark(in, true);
    // The cast also catches negative ids: -1 becomes 4294967295 and lies far above the limit.
    if (in.Failed() || static_cast<uint32_t>(mark.dwID) > kHighestId)
        return;
    // Another guild's mark is only stored. What follows would make it the player's own.
    if (mark.dwID != g_OwnGuild.id)
        return g_pMunpaDataMgr->UpdateMunpaMark(mark);

    TakeMark(mark);
    // The figures may be left out.
    if (in.Remaining() >= sizeof(int64_t))
        g_OwnGuild.funds = in.I64();
    // Each figure is read only if enough bytes are left. With 12 left, funds take 8 and power the
    // last 4; with only 4 left, funds are skipped and power is still read.
    if (in.Remaining() >= sizeof(uint32_t))
        g_OwnGuild.power = in.U32();
    TellChanged();
}

void RecvOwnGuild(ByteReader& in)
{
    // The least that a full member takes in ReadMember: 33 bytes for the short form with an empty
    // name, then 1 skipped, 8 for the donation and 1 each for two empty texts.
    constexpr size_t kSmallestMember = 44;
    const MunpaMark mark = ReadMark(in, true);
    const uint32_t power = in.U32();
    const int64_t funds = in.I64();
    std::vector<MunpaMember> members(in.CheckCount(in.U16(), kSmallestMember));
    for (MunpaMember& member : members)
        member = ReadMember(in, MemberForm::Full);
    if (in.Failed())
        return;

    TakeMark(mark);
    g_OwnGuild.power = power;
    g_OwnGuild.funds = funds;
    // The window is only looked up, not made. If there is none, the list is sorted forward;
    // otherwise it keeps the direction that the player has chosen.
    const CUIMunpaSimple_ex* window = g_pUIHandler->Existing<CUIMunpaSimple_ex>();
    std::ranges::sort(members, GuildOrder{.forward = !window || window->GetOrder().forward});
    g_OwnGuild.members = std::move(members);
    TellListChanged();

    CMyPlayer& me = *g_pMyPlayer;
    // If the player is not in the list, his position stays as it was.
    if (const MunpaMember* own = g_OwnGuild.FindMemberByName(me.GetName()))
        me.m_iGuildPosition = own->position;
    me.m_byFaction = mark.byFaction;
    me.SetPKState(me.m_iPKState, me.m_byTitleClass);
}

void RecvOwnMark(ByteReader& in)
{
    const MunpaMark mark = ReadMark(in, false);
    const uint32_t power = in.U32();
    const int64_t funds = in.I64();
    if (in.Failed())
        return;
    TakeMark(mark);
    g_OwnGuild.power = power;
    g_OwnGuild.funds = funds;
    TellChanged();
}

void RecvPower(ByteReader& in)
{
    const int32_t id = in.I32();
    const uint32_t power = in.U32();
    if (in.Failed())
        return;
    // Power is taken only for the player's own guild. For another id there is nothing but a line
    // in the log.
    if (id != g_OwnGuild.id)
        return WriteLog("문파 총전력 키값이 잘못 들어 왔다");
    g_OwnGuild.power = power;
    TellChanged();
}

// ---- Members

void RecvRecommendation(ByteReader& in)
{
    CUIMunpa_Recommend::Recommendation recommendation;
    recommendation.id = in.I32();
    const uint8_t side = in.U8();
    recommendation.level = in.U16();
    recommendation.leader = in.Text8();
    recommendation.guild = in.Text8();
    recommendation.kind = in.U8();
    if (in.Failed())
        return;
    // For any other side the faction text keeps its default, and the recommendation is shown all
    // the same.
    if (side == faction::kJustice || side == faction::kEvil)
        recommendation.faction = GetTableString(side == faction::kJustice ? kTableTextJust : kTableTextEvil);
    g_pUIHandler->GetUIMunpa_Recommend()->Show(recommendation);
}

void RecvJoined(ByteReader& in)
{
    MunpaMember member = ReadMember(in, MemberForm::Short);
    // A member who is already in the list is ignored, so a repeated reply neither doubles him nor
    // announces him again.
    if (in.Failed() || g_OwnGuild.FindMember(member.id))
        return;
    // Copied because the member is moved into the list before the message is shown.
    const std::string name = member.name;
    ShowGuildOf(member.id, g_pMyPlayer->m_iMunpaId);
    g_OwnGuild.members.push_back(std::move(member));
    TellListChanged();
    g_pMsgMgr->ShowMessage(kMessageJoined, name);
}

void RemoveMember(ByteReader& in, int32_t message)
{
    const int32_t id = in.I32();
    if (in.Failed())
        return;
    const MunpaMember* member = g_OwnGuild.FindMember(id);
    if (!member)
        return WriteLog("문파탈퇴 : 문파원을 찾을수 없습니다.");

    // The pointer leads into the member list, which both branches below change. The name must be
    // copied first, as the message needs it afterwards.
    const std::string name = member->name;
    // If it is the player himself who goes, the whole guild is forgotten, not just his entry.
    if (id == g_pMyPlayer->GetTID())
        ForgetGuild();
    else
    {
        ShowGuildOf(id, kNoGuild);
        // The distance from the start of the array gives the place to erase. For a pointer to the
        // fourth member it is 3.
        g_OwnGuild.members.erase(g_OwnGuild.members.begin() + (member - g_OwnGuild.members.data()));
        TellListChanged();
    }
    g_pMsgMgr->ShowMessage(message, name);
}

void RecvLeft(ByteReader& in)
{
    RemoveMember(in, kMessageLeft);
}

void RecvExpelled(ByteReader& in)
{
    RemoveMember(in, kMessageExpelled);
}

void TellPosition(const MunpaMember& before, const MunpaMember& now)
{
    // A leader who becomes something else is passed over. When the lead changes hands, only the
    // new leader is announced.
    if (before.position == now.position || before.position == guild_position::kLeader)
        return;
    // Positions are given by the leader alone.
    std::optional<PlayerActs> answer;
    // The optional keeps the object alive until the function ends, so it still covers the message
    // below. Declared inside the if, it would be gone before that.
    if (IsGuildLeader())
        answer.emplace();
    if (now.position == guild_position::kLeader)
        g_pMsgMgr->ShowMessage(kMessageNewLeader, now.name);
    else
        g_pMsgMgr->ShowString(DisplayKind::Box,
                              fmt::format("{}{} {}{}", now.name, GetTableString(kTableTextBecomes),
                                          GetPositionTitle(now.position), GetTableString(kTableTextNow)));
}

void RecvMember(ByteReader& in)
{
    constexpr uint8_t kLastOnline = 9;
    in.Skip(sizeof(int32_t));
    const MunpaMember now = ReadMember(in, MemberForm::Full);
    if (in.Failed())
        return;
    if (IsMe(now))
        g_pMyPlayer->m_iGuildPosition = now.position;

    if (MunpaMember* member = g_OwnGuild.FindMember(now.id))
    {
        // The exchange stores the new state and returns the old one, which the two comparisons
        // below need.
        const MunpaMember before = std::exchange(*member, now);
        TellPosition(before, now);
        // Only a step from 0 to a value of 1 to 9 counts as coming online. A change from 2 to 5
        // says nothing, nor does one from 0 to 10.
        if (before.online == 0 && now.online != 0 && now.online <= kLastOnline && !IsMe(now))
            g_pMsgMgr->ShowWarning(kMessageHasCome, now.name);
    }
    // The same members are still in the list, so only the general counter is raised. This also
    // happens if the id was not found.
    TellChanged();
}

// ---- Notices

void RecvRecommended(ByteReader&)
{
    g_pMsgMgr->ShowMessage(kMessageRecommended);
}

void RecvGuildNotice(ByteReader&)
{
    g_pMsgMgr->ShowMessage(kMessageOfGuild, g_OwnGuild.name);
}

void RecvAttack(ByteReader&)
{
    g_pMsgMgr->ShowMessage(kMessageAttack, {}, kNoticeColour);
}

void RecvAttackOver(ByteReader&)
{
    g_pMsgMgr->ShowMessage(kMessageAttackOver, {}, kNoticeColour);
}

// Whatever has been refused.
void RecvMessage(ByteReader& in)
{
    // Either window may be waiting for the answer, so both are released if they exist. Neither is
    // created for this.
    if (CUIDonation* donation = g_pUIHandler->Existing<CUIDonation>())
        donation->EndRequest();
    if (CUIMunpa_Create* founding = g_pUIHandler->Existing<CUIMunpa_Create>())
        founding->EndRequest();
    ReadResult(in);
}

void RecvAppointed(ByteReader& in)
{
    // Only 8098 is handed on. Every other result, a good one included, passes without a word.
    if (const uint16_t result = in.U16(); result == kMessageAppointmentRefused)
        AcceptResult(result);
}

void RecvDate(ByteReader& in)
{
    const auto date = in.Read<std::array<int32_t, 5>>();
    // The five numbers are year, month, day, hour and minute in the order of the output. Only the
    // last is padded to two digits, so 9 and 7 give 9:07.
    if (!in.Failed())
        g_pUIHandler->GetUIMunpaSimple_ex()->SetDateText(
            fmt::format(" {}-{}-{} {}:{:02} ", date[0], date[1], date[2], date[3], date[4]));
}

struct Reply
{
    GuildSub sub;
    void (*receive)(ByteReader& in);
    // If set, RecvGuild reads the result first and calls the handler only when it is good. Create
    // and Message leave it unset because they read the result themselves, after dealing with
    // windows that a refusal must also reach.
    bool hasResult = false;  // a refusal ends the reply
};
// Searched from the top, so only the first row for a sub would count. A handler finds the reader
// just behind the sub, or behind the result where the row has one.
constexpr Reply kReplies[] = {
    {GuildSub::Create, RecvFounded},
    {GuildSub::Dissolved, RecvGuildGone},
    {GuildSub::Invite, RecvRecommendation, true},
    {GuildSub::AnswerRecommendation, RecvRecommended},
    {GuildSub::Joined, RecvJoined},
    {GuildSub::Leave, RecvLeft},
    {GuildSub::Expel, RecvExpelled},
    {GuildSub::MemberChanged, RecvMember},
    {GuildSub::Mark, RecvMark},
    {GuildSub::OwnGuild, RecvOwnGuild},
    {GuildSub::ChangeEmblem, RecvOwnMark, true},
    {GuildSub::Power, RecvPower, true},
    {GuildSub::Notice, RecvGuildNotice},
    {GuildSub::UnderAttack, RecvAttack},
    {GuildSub::AttackOver, RecvAttackOver},
    {GuildSub::Message, RecvMessage},
    {GuildSub::AppointMember, RecvAppointed},
    {GuildSub::Date, RecvDate},
};

void RecvGuild(ByteReader& in)
{
    const auto sub = in.Read<GuildSub>();
    // The storehouse is asked first, and what it takes never reaches the table. For a sub that is
    // not its own it must leave the reader untouched, since the handlers below go on reading from
    // the same place.
    if (RecvGuildStorage(sub, in))
        return;
    const auto* const reply = std::ranges::find(kReplies, sub, &Reply::sub);
    // A sub that is in neither place is ignored. The result is read only for rows that have one,
    // as it would otherwise swallow the first bytes of the reply.
    if (reply != std::end(kReplies) && (!reply->hasResult || ReadResult(in)))
        reply->receive(in);
}
}  // namespace

PacketRows GuildPackets()
{
    static constexpr PacketRow kRows[] = {
        {Command::Guild, RecvGuild},
    };
    return kRows;
}
