// Those whom the character knows: its party, its master's group and its friends.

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

enum Role : uint8_t
{
    kLeads = 0,
    kFollows = 1,
};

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
    if (in.U8() != kNameCheck)
        return Unscripted(visit, in);
    const std::string name = in.Text();
    visit.Send(Body(kMessenger).U8(kNameCheck).U16(name == "SORA" || name == "DAON" ? 0 : 1));
}

void Invite(Visit& visit)
{
    constexpr uint8_t kOffer = 0x21;  // one mark in each row
    visit.Send(Body(kParty).U8(kInvite).U16(kDone).Text("Sora").U8(kOffer));
}

}  // namespace

Script PartyScript()
{
    return {.answers = {{kParty, OnParty},
                        {kHarmony, Unscripted},
                        {kMasterGroup, Unscripted},
                        {kFriends, Unscripted},
                        {kRefresh, Unscripted},
                        {kMessenger, OnMessenger}},
            .invitations = {{"party", Invite}}};
}

}  // namespace stand_in
