// Duels. Sora accepts any, and gives up after a while.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

enum Sub : uint8_t
{
    kChallenge = 1,
    kAnswer = 2,  // from the server, where the flag stands
    kFlag = 2,
    kDeclined = 3,
    kBegun = 4,
    kOver = 5,
};

constexpr double kDuelSeconds = 20;

void Begin(Visit& visit)
{
    const Place flag = visit.character.place;
    visit.Send(Body(kDuel).U8(kFlag).F32(flag.x).F32(flag.z));
    visit.Send(Body(kDuel).U8(kBegun));
    visit.After(kDuelSeconds, [](Visit& later) { later.Send(Body(kDuel).U8(kOver)); });
}

void OnDuel(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    const uint16_t sid = in.U16();
    const bool wanted = sub == kAnswer ? in.U8() != 0 : sid == Scene::kSora;
    if (wanted)
        Begin(visit);
    else if (sub == kChallenge)
        visit.Send(Body(kDuel).U8(kDeclined));
}

void Challenge(Visit& visit)
{
    visit.Send(Body(kDuel).U8(kChallenge).U16(Scene::kSora));
}

void Summon(Visit& visit)
{
    visit.Send(Body(kSummon).U8(1).U16(1).Text("Sora"));
}

}  // namespace

Script DuelScript()
{
    return {.answers = {{kDuel, OnDuel}, {kSummon, Unscripted}},
            .pushes = {{"summon", Summon}},
            .invitations = {{"duel", Challenge}}};
}

}  // namespace stand_in
