// The character's guild. Its storehouse has a file of its own.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

enum Sub : uint8_t
{
    kFound = 1,
    kGone = 2,
    kRecommend = 3,
    kAnswer = 4,
    kJoin = 5,
    kLeave = 6,
    kExpel = 7,
    kMember = 8,
    kMark = 9,
    kWholeGuild = 10,
    kEmblem = 11,
    kFirstOfStorehouse = 15,
    kLastOfStorehouse = 28,
    kAppointLeader = 48,
    kAppoint = 49,
    kDonate = 50,
    kMemo = 179,
};

constexpr uint8_t kGrade = 3;
constexpr uint16_t kSoraIsMember = 6038;
constexpr uint16_t kInAGuild = 6039;

Body Reply(Sub sub)
{
    return Body(kGuild).U8(sub);
}

// Rounds down: 1999 gives 1. Donate adds this to the guild's power gift by gift, while PutMember
// works it out from a member's total, so two gifts of 500 add no power but show a renown of 1.
int32_t RenownFor(int64_t donated)
{
    return static_cast<int32_t>(donated / 1000);
}

// Everybody is where the character is.
Body& PutMember(Body& body, const GuildMember& member, const Character& me, bool whole = true)
{
    // The player's own entry is known by its name, and goes out with the character's present id
    // and always as online, whatever the entry itself says.
    const bool isMe = member.name == me.name;
    const int32_t renown = RenownFor(member.donated);
    body.I32(isMe ? me.id : member.id).Text(member.name).I32(member.level).U8(member.position);
    body.I32(renown).Unknown(4).I32(renown).Unknown(2).U8(isMe || member.online).I32(1).I32(me.zone);
    return whole ? body.U8(0).I64(member.donated).Text("").Text(member.memo) : body;
}

void ShowMember(Visit& visit, const GuildMember& member)
{
    Body body = Reply(kMember).I32(visit.character.guild->id);
    visit.Send(PutMember(body, member, visit.character));
}

// The stamp changes with the emblem.
Body& PutMark(Body& body, const Guild& guild, const Visit& visit)
{
    // Each byte is mixed into the stamp: from 1, a first byte of 10 gives 1 * 31 + 10 = 41. The
    // remainder keeps the stamp below about a million, so that the multiplication by 31 cannot
    // overflow 32 bits.
    int32_t stamp = 1;
    for (const uint8_t byte : guild.mark)
        stamp = stamp * 31 % 1'000'003 + byte;
    return body.I32(guild.id).I32(stamp).U8(0).U8(visit.server.account.faction).U8(kGrade);
}

// Also runs on arrival, where a character without a guild is normal and gets no message.
void ShowGuild(Visit& visit)
{
    if (!visit.character.guild)
        return;
    const Guild& guild = *visit.character.guild;
    Body body = Reply(kWholeGuild);
    // Power goes before funds here and in ShowMark, but the answer to kMark has them the other way
    // round.
    PutMark(body, guild, visit).Text(guild.name).Append(guild.mark).I32(guild.power).I64(guild.funds);
    body.U16(static_cast<uint16_t>(guild.members.size()));
    for (const GuildMember& member : guild.members)
        PutMember(body, member, visit.character);
    visit.Send(body);
}

// Reads the guild without a check, so callers must have made sure that there is one.
void ShowMark(Visit& visit)
{
    const Guild& guild = *visit.character.guild;
    Body body = Reply(kEmblem).U16(kDone);
    visit.Send(PutMark(body, guild, visit).Append(guild.mark).I32(guild.power).I64(guild.funds));
}

void ReadEmblem(Fields& in, Guild& guild)
{
    std::ranges::copy(in.Take(guild.mark.size()), guild.mark.begin());
}

// Adds the member to the character's guild and announces it in the short form, without donation
// and memo.
void Admit(Visit& visit, const GuildMember& member)
{
    visit.character.guild->members.push_back(member);
    Body body = Reply(kJoin);
    visit.Send(PutMember(body, member, visit.character, false));
}

const GuildMember kSora{.id = PlayerId(Scene::kSora), .name = "Sora", .level = 12, .online = true};

// Two friends from elsewhere join at once.
void Found(Visit& visit, Fields& in)
{
    constexpr int32_t kNewGuild = 2;
    Character& me = visit.character;
    if (me.guild)
        throw Refusal(kInAGuild);
    // The fields are read in the order in which they came: these two bytes stand before the name,
    // and the emblem follows it.
    in.U8();
    in.U8();
    Guild guild{.id = kNewGuild, .name = in.Text(), .power = 100};
    ReadEmblem(in, guild);
    guild.members = {{.id = me.id, .name = me.name, .level = me.level, .position = Guild::kLeader}};
    // The character gets a copy. Admit adds the two friends to that copy after ShowGuild, so the
    // client first sees a guild of one and then two members joining.
    me.guild = guild;
    visit.Send(Reply(kFound).U16(kDone).I32(guild.id).Text(guild.name));
    ShowGuild(visit);

    Admit(visit, {.id = 5003, .name = "Mira", .level = 12, .online = true});
    Admit(visit, {.id = 5002, .name = "Jin", .level = 21});
}

// Only Sora can be invited; anybody else counts as busy. She is looked for by name, so that she
// cannot join twice.
void Invite(Visit& visit, uint16_t sid)
{
    const std::optional<Guild>& guild = visit.character.guild;
    if (!guild)
        throw Refusal(kNoGuild);
    if (sid != Scene::kSora)
        throw Refusal(kBusy);
    if (std::ranges::count(guild->members, kSora.name, &GuildMember::name) > 0)
        throw Refusal(kSoraIsMember);
    Admit(visit, kSora);
}

void Leave(Visit& visit)
{
    // Found and AnswerRecommendation both put the player first in the list, so the first position
    // tells whether the guild ends with its leader or merely loses a member. It has to be read
    // before the reset destroys the list.
    const bool isLeader = visit.character.guild->members.front().position == Guild::kLeader;
    visit.character.guild.reset();
    visit.Send(Reply(isLeader ? kGone : kLeave).I32(visit.character.id));
}

// Finds the player by name too, in case the entry has another id than the character. The reference
// points into the member list and holds only until that list changes.
GuildMember& FindMember(Visit& visit, int32_t id)
{
    for (GuildMember& member : visit.character.guild->members)
        if (member.id == id || (member.name == visit.character.name && id == visit.character.id))
            return member;
    throw Fault("the guild has no such member");
}

void Expel(Visit& visit, int32_t id)
{
    // A copy of the name, because erase_if moves the members about while it still compares with
    // it.
    const std::string name = FindMember(visit, id).name;
    std::erase_if(visit.character.guild->members,
                  [&](const GuildMember& member) { return member.name == name; });
    visit.Send(Reply(kExpel).I32(id));
}

void Appoint(Visit& visit, int32_t id, uint8_t position)
{
    GuildMember& member = FindMember(visit, id);
    member.position = position;
    ShowMember(visit, member);
}

void Donate(Visit& visit, int64_t amount)
{
    // A negative gift would take money out of the guild, so it is turned down before anything is
    // paid.
    if (amount < 0)
        throw Fault("less than nothing is given");
    Pay(visit, amount);
    visit.character.guild->funds += amount;
    visit.character.guild->power += RenownFor(amount);
    GuildMember& me = FindMember(visit, visit.character.id);
    me.donated += amount;
    ShowMark(visit);
    ShowMember(visit, me);
}

// Sends only the offer; nothing changes until AnswerRecommendation gets the player's answer.
void Recommend(Visit& visit)
{
    constexpr int32_t kSomebody = 77;
    visit.Send(Reply(kRecommend)
                   .U16(kDone)
                   .I32(kSomebody)
                   .U8(visit.server.account.faction)
                   .U16(12)
                   .Text("Sora")
                   .Text("White Peak")
                   .U8(3));
}

// Of the guilds in the wars, and Sora's.
Guild OtherGuild(int32_t id)
{
    constexpr std::array<std::string_view, 4> kNames{"Mist", "Red Maple", "River Wind", "White Peak"};
    // The id picks the name by its remainder: 5 gives 5 % 4 = 1, "Red Maple". As an unsigned
    // number even a negative id stays within the four names.
    Guild guild{.id = id, .name = std::string(kNames[static_cast<size_t>(id) % kNames.size()])};
    // A white peak, from its foot upwards.
    for (int pixel = 0; pixel < 16 * 16; ++pixel)
    {
        // The lowest row is white in columns 1 to 14, where the distance is at most 13. Each
        // second row loses a pixel on either side, down to columns 7 and 8 in row 12, and the rows
        // above have none.
        const bool isPeak = pixel / 16 + std::abs(2 * (pixel % 16) - 15) < 14;
        uint8_t* const colour = &guild.mark[3 * static_cast<size_t>(pixel)];
        colour[0] = isPeak ? 230 : 60;
        // Only the low byte is kept, so the shade wraps round: an id of 6 gives 300, which becomes
        // 44.
        colour[1] = isPeak ? 230 : static_cast<uint8_t>(50 * id);
        colour[2] = isPeak ? 230 : 140;
    }
    return guild;
}

// Sora's guild takes whoever wants to come.
void AnswerRecommendation(Visit& visit, Fields& in)
{
    const bool accepts = in.U8() != 0;
    in.I32();
    in.U8();
    Character& me = visit.character;
    // Declining, or having a guild by now, ends the matter without a reply.
    if (!accepts || me.guild)
        return;
    GuildMember leader = kSora;
    leader.position = Guild::kLeader;
    me.guild = OtherGuild(kSorasGuild);
    me.guild->power = 100;
    // The player comes first, with the default position, since Leave judges by the first entry.
    me.guild->members = {{.id = me.id, .name = me.name, .level = me.level}, leader};
    ShowGuild(visit);
}

// OnGuild has already made sure that there is a guild, which these cases use unchecked.
void OnMember(Visit& visit, uint8_t sub, Fields& in)
{
    switch (sub)
    {
    case kLeave: return Leave(visit);
    case kExpel: return Expel(visit, in.I32());
    case kEmblem:
        in.I32();
        in.U8();
        ReadEmblem(in, *visit.character.guild);
        return ShowMark(visit);
    case kAppointLeader:
    {
        const int32_t id = in.I32();
        in.I32();
        // The player steps down before the other is raised. Whoever names himself thus still ends
        // as leader, as the second call overwrites the first.
        Appoint(visit, visit.character.id, 1);
        return Appoint(visit, id, Guild::kLeader);
    }
    case kAppoint:
    {
        in.I32();
        const int32_t id = in.I32();
        return Appoint(visit, id, in.U8());
    }
    case kDonate: in.I32(); return Donate(visit, in.I64());
    case kMemo:
    {
        in.I32();
        GuildMember& member = FindMember(visit, in.I32());
        in.I32();
        member.memo = in.Text();
        return ShowMember(visit, member);
    }
    default: Unscripted(visit, in);
    }
}

// The guild's other windows show its funds too.
void OnStorehouseRequest(Visit& visit, uint8_t sub, Fields& in)
{
    // Looks the guild up anew at each call, and gives 0 without one, so it can be compared before
    // and after the storehouse has done its work.
    const auto funds = [&] { return visit.character.guild ? visit.character.guild->funds : 0; };
    const int64_t before = funds();
    OnStorehouse(visit, sub, in);
    if (funds() != before)
        ShowMark(visit);
}

// The order of the checks matters: the storehouse, founding, answering and inviting come before
// the test for a guild, as they deal with its absence themselves. A kMark request may ask about
// any guild and is let through as well.
void OnGuild(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    if (sub >= kFirstOfStorehouse && sub <= kLastOfStorehouse)
        return OnStorehouseRequest(visit, sub, in);
    if (sub == kFound)
        return Found(visit, in);
    if (sub == kAnswer)
        return AnswerRecommendation(visit, in);
    if (sub == kRecommend)
        return Invite(visit, in.U16());
    if (sub != kMark && !visit.character.guild)
        throw Fault("the character has no guild");
    if (sub != kMark)
        return OnMember(visit, sub, in);

    const int32_t id = in.I32();
    // Another id than the player's own gets a guild made up on the spot by OtherGuild, with the
    // same name and emblem each time.
    const bool own = visit.character.guild && visit.character.guild->id == id;
    const Guild guild = own ? *visit.character.guild : OtherGuild(id);
    Body body = Reply(kMark);
    visit.Send(
        PutMark(body, guild, visit).Text(guild.name).Append(guild.mark).I64(guild.funds).I32(guild.power));
}

}  // namespace

Script GuildScript()
{
    return {.answers = {{kGuild, OnGuild}},
            .pushes = {{"storehouse", OpenStorehouse}, {"recommendation", Recommend}},
            .arrive = ShowGuild};
}

}  // namespace stand_in
