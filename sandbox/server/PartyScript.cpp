// The party, and the group of a master and the disciples. Sora joins whichever she is asked to.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

enum Sub : uint8_t
{
    kInvite = 1,
    kAnswer = 2,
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

void JoinSora(Visit& visit, bool sheLeads)
{
    const Figure sora = Scene::Of(Scene::kValley).figures.at(Scene::kSora);
    Body body = Body(kParty).U8(kJoined).U16(kDone).U8(sheLeads ? kLeads : kFollows);
    body.I32(PlayerId(Scene::kSora)).Text(sora.name).I32(sora.hp).I32(sora.MaxHp());
    body.U8(Scene::kValley).F32(sora.home.x).F32(sora.home.z).I32(100).I32(100).I32(sora.level);
    // No buffs; on the character's channel.
    body.U8(0).U8(0).U8(visit.Channel()).I32(Scene::kSora).U8(1);
    visit.Send(body);
    visit.Send(Body(kParty).U8(kOwnRole).U8(sheLeads ? kFollows : kLeads));
    Body harmony = Body(kHarmony).U8(1).U16(kDone).U8(kHarmonious).U16(10);
    for (uint8_t bonus = 1; bonus <= 7; ++bonus)
        harmony.U8(bonus);
    visit.Send(harmony);
}

void OnParty(Visit& visit, Fields& in)
{
    switch (in.U8())
    {
    case kInvite:
        if (in.U16() != Scene::kSora)
            return visit.Send(Body(kParty).U8(kRefusal).U16(kRefused));
        return JoinSora(visit, false);
    case kAnswer: return in.U8() != 0 ? JoinSora(visit, true) : void();
    case kLeaveParty: return visit.Send(Body(kParty).U8(kLeaveParty).U16(kDone).I32(in.I32()).U8(0));
    case kExpel: return visit.Send(Body(kParty).U8(kExpel).U16(kDone).I32(in.I32()));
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
    const Figure sora = Scene::Of(Scene::kValley).figures.at(Scene::kSora);
    return body.I32(PlayerId(Scene::kSora)).U8(0).Text(sora.name).I32(sora.level).U8(Scene::kValley).U8(1);
}

// The character is the master, or else Sora is.
void ShowGroup(Visit& visit, bool isMaster)
{
    const Character& me = visit.character;
    Body body = Body(kMasterGroup).U8(kGroup).U8(0);
    body.I32(isMaster ? me.id : PlayerId(Scene::kSora)).Text(isMaster ? me.name : "Sora");
    body.U8(isMaster ? 0 : 1).I32(isMaster ? me.level : 120).U8(1).U8(0);
    if (!isMaster)
        body.I32(me.id).U8(0).Text(me.name).I32(me.level).U8(me.zone).U8(1);
    visit.Send(body);
}

void OnMasterGroup(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    Body body = Body(kMasterGroup).U8(sub);
    switch (sub)
    {
    case kFound: visit.Send(body.U8(kMasterPlace)); return ShowGroup(visit, true);
    case kInviteDisciple:
    {
        in.U16();  // only Sora is asked
        Body joined = Body(kMasterGroup).U8(kDiscipleJoined);
        return visit.Send(PutSora(joined));
    }
    case kAnswerMaster:
        in.I32();  // who has asked
        return in.U8() != 0 ? ShowGroup(visit, false) : void();
    case kDismiss: return visit.Send(body.I32(in.I32()));
    case kLeaveMaster: return visit.Send(body.I32(visit.character.id));
    case kDissolve: return visit.Send(body);
    default: return Unscripted(visit, in);
    }
}

void OfferToTeach(Visit& visit)
{
    visit.Send(Body(kMasterGroup).U8(kInviteDisciple).I32(PlayerId(Scene::kSora)).Text("Sora"));
}

}  // namespace

Script PartyScript()
{
    return {.answers = {{kParty, OnParty},
                        {kHarmony, Unscripted},
                        {kMasterGroup, OnMasterGroup},
                        {kRefresh, Unscripted},
                        {kMessenger, OnMessenger}},
            .invitations = {{"party", Invite}, {"master", OfferToTeach}}};
}

}  // namespace stand_in
