// The party, and the group of a master and the disciples. Sora joins whichever she is asked to.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

// Keeps the player's party with Sora and the master's group, both as optional fields of
// visit.character that are empty while there is none. Handlers change these fields and then tell
// the client, in part through ShowParty and ShowGroup, which build their messages from the stored
// state. The same two run on arrival, so the client learns again what still holds. Offers from
// Sora store nothing: the party or group begins when the client's answer comes in.
enum Sub : uint8_t
{
    kInvite = 1,
    kAnswer = 2,
    // Shares its number with kAnswer: 2 is an answer when the client sends it and a refusal when
    // the server does.
    kRefusal = 2,
    kLeaveParty = 3,
    kJoined = 4,
    kExpel = 6,
    kOwnRole = 11,
};

enum MasterSub : uint8_t
{
    kFound = 1,
    kInviteDisciple = 2,
    kAnswerMaster = 3,
    kDismiss = 4,
    kLeaveMaster = 5,
    kDissolve = 6,
    kGroup = 7,
    kDiscipleJoined = 12,
};

enum Role : uint8_t
{
    kLeads = 0,
    kFollows = 1,
};

constexpr uint8_t kMasterPlace = 12;
constexpr uint8_t kHarmonious = 72;

void ShowParty(Visit& visit)
{
    // Tests whether there is a party at all; the value inside, which says if she leads, is read
    // afterwards.
    if (!visit.character.soraLeads)
        return;
    const bool sheLeads = *visit.character.soraLeads;
    const Figure sora = Scene::OtherPlayer(Scene::kSora);
    Body body = Body(kParty).U8(kJoined).U16(kDone).U8(sheLeads ? kLeads : kFollows);
    body.I32(PlayerId(Scene::kSora)).Text(sora.name).I32(sora.hp).I32(sora.MaxHp());
    body.U8(Scene::kValley).F32(sora.home.x).F32(sora.home.z).I32(100).I32(100).I32(sora.level);
    // No buffs; on the character's channel.
    body.U8(0).U8(0).U8(visit.Channel()).I32(Scene::kSora).U8(1);
    visit.Send(body);
    // The player's role is the opposite of the one sent for Sora above, so that exactly one of the
    // two leads.
    visit.Send(Body(kParty).U8(kOwnRole).U8(sheLeads ? kFollows : kLeads));
    Body harmony = Body(kHarmony).U8(1).U16(kDone).U8(kHarmonious).U16(10);
    for (uint8_t bonus = 1; bonus <= 7; ++bonus)
        harmony.U8(bonus);
    visit.Send(harmony);
}

void JoinSora(Visit& visit, bool sheLeads)
{
    visit.character.soraLeads = sheLeads;
    ShowParty(visit);
}

// It ends with either of the two.
void LeaveParty(Visit& visit, Body reply)
{
    visit.character.soraLeads.reset();
    visit.Send(reply);
}

void OnParty(Visit& visit, Fields& in)
{
    switch (in.U8())
    {
    case kInvite:
        // Whoever is asked by the player follows, hence false below; anybody but Sora is reported
        // as busy.
        if (in.U16() != Scene::kSora)
            return visit.Send(Body(kParty).U8(kRefusal).U16(kBusy));
        return JoinSora(visit, false);
    // Yes to an offer makes Sora the leader, as she was the one who asked. A zero changes nothing
    // and gets no reply.
    case kAnswer: return in.U8() != 0 ? JoinSora(visit, true) : void();
    case kLeaveParty: return LeaveParty(visit, ReplyTo(in).I32(in.I32()).U8(0));
    // The id is sent back without being compared with anybody's, since a party of two ends whoever
    // is expelled.
    case kExpel: return LeaveParty(visit, ReplyTo(in).I32(in.I32()));
    default: return Unscripted(visit, in);
    }
}

// Whether there is a character of that name, for the messenger.
void OnMessenger(Visit& visit, Fields& in)
{
    constexpr uint8_t kNameCheck = 1;
    constexpr std::string_view kNames[] = {"SORA", "DAON", "YUNA", "MIRAE"};
    if (in.U8() != kNameCheck)
        return Unscripted(visit, in);
    const std::string name = in.Text();
    // Names are compared letter by letter, capitals included: "SORA" gives 0, for found, and
    // "Sora" gives 1.
    visit.Send(Body(kMessenger).U8(kNameCheck).U16(std::ranges::count(kNames, name) > 0 ? 0 : 1));
}

void Invite(Visit& visit)
{
    constexpr uint8_t kOffer = 0x21;  // one mark in each row
    visit.Send(Body(kParty).U8(kInvite).U16(kDone).Text("Sora").U8(kOffer));
}

// ---- The master's group

Body& PutSora(Body& body)
{
    const Figure sora = Scene::OtherPlayer(Scene::kSora);
    return body.I32(PlayerId(Scene::kSora)).U8(0).Text(sora.name).I32(sora.level).U8(Scene::kValley).U8(1);
}

void ShowGroup(Visit& visit)
{
    constexpr int32_t kSorasLevel = 120;
    const Character& me = visit.character;
    if (!me.masterGroup)
        return;
    const MasterGroup& group = *me.masterGroup;
    Body body = Body(kMasterGroup).U8(kGroup).U8(0);
    body.I32(group.isMaster ? me.id : PlayerId(Scene::kSora)).Text(group.isMaster ? me.name : "Sora");
    // The first byte is the number of disciples and must match the records added below. It is 1
    // when the player is the disciple; for a master it is 1 with Sora and 0 without her.
    body.U8(!group.isMaster || group.hasSora).I32(group.isMaster ? me.level : kSorasLevel).U8(1);
    body.U8(group.extraPlace);
    if (!group.isMaster)
        body.I32(me.id).U8(0).Text(me.name).I32(me.level).U8(me.zone).U8(1);
    else if (group.hasSora)
        PutSora(body);
    visit.Send(body);
}

void FoundGroup(Visit& visit)
{
    // A group that is there already is replaced, and what it held, such as the extra place, is
    // lost with it.
    visit.character.masterGroup = MasterGroup{};
    visit.Send(Body(kMasterGroup).U8(kFound).U8(kMasterPlace));
    ShowGroup(visit);
}

// Whoever takes a disciple is a master.
void TakeSora(Visit& visit)
{
    // Without a group there would be nothing to set hasSora in below. The client then sees the new
    // group first, still without Sora, and her joining after it.
    if (!visit.character.masterGroup)
        FoundGroup(visit);
    visit.character.masterGroup->hasSora = true;
    Body joined = Body(kMasterGroup).U8(kDiscipleJoined);
    visit.Send(PutSora(joined));
}

void OnMasterGroup(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    // A reference to the character's own field, so that ShowGroup below sees what is assigned
    // here.
    std::optional<MasterGroup>& group = visit.character.masterGroup;
    const Body body = Body(kMasterGroup).U8(sub);
    switch (sub)
    {
    case kFound: return FoundGroup(visit);
    case kInviteDisciple: in.U16(); return TakeSora(visit);  // only Sora is asked
    case kAnswerMaster:
        in.I32();  // who has asked
        if (in.U8() != 0)
            group = MasterGroup{.isMaster = false};
        // Also sent after a no, where it shows the group as it was, or nothing if there is none.
        return ShowGroup(visit);
    case kDismiss:
        if (group)
            group->hasSora = false;
        // Copied because body is const, and I32 writes into the body it is called on.
        return visit.Send(Body(body).I32(in.I32()));
    case kLeaveMaster: group.reset(); return visit.Send(Body(body).I32(visit.character.id));
    case kDissolve: group.reset(); return visit.Send(body);
    default: return Unscripted(visit, in);
    }
}

void OfferToTeach(Visit& visit)
{
    visit.Send(Body(kMasterGroup).U8(kInviteDisciple).I32(PlayerId(Scene::kSora)).Text("Sora"));
}

}  // namespace

void GrantDisciple(Visit& visit)
{
    // A player without a group gets one first and is shown it twice, the second time with the
    // extra place.
    if (!visit.character.masterGroup)
        FoundGroup(visit);
    visit.character.masterGroup->extraPlace = true;
    ShowGroup(visit);
}

Script PartyScript()
{
    return {.answers = {{kParty, OnParty},
                        {kHarmony, Unscripted},
                        {kMasterGroup, OnMasterGroup},
                        {kMessenger, OnMessenger}},
            .invitations = {{"party", Invite}, {"master", OfferToTeach}},
            .arrive = [](Visit& visit) {
                ShowGroup(visit);
                ShowParty(visit);
            }};
}

}  // namespace stand_in
