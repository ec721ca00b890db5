// Duels, and who has killed the character. Sora accepts any duel.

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

// The two fight in a camp of their own, so that nobody beside them becomes a foe.
void MoveToCamp(Visit& visit, int32_t camp)
{
    visit.character.camp = camp;
    visit.Send(OwnStatus(visit.character));
    Figure& sora = visit.scene.figures.at(Scene::kSora);
    sora.camp = camp;
    // A copy goes out with her present position as its home, so that she appears where she stands.
    // The figure in the scene keeps its own home.
    Figure shown = sora;
    shown.home = sora.walk.At(visit.server.Now());
    visit.Send(Appearance(Scene::kSora, shown, visit.character.zone, visit.server.account.faction));
}

void Begin(Visit& visit)
{
    MoveToCamp(visit, kDuelCamp);
    const Place flag = visit.character.place;
    visit.Send(Body(kDuel).U8(kFlag).F32(flag.x).F32(flag.z));
    visit.Send(Body(kDuel).U8(kBegun));
    visit.scene.rival = Scene::kSora;
    Tell(visit, "The duel with Sora begins. Strike her until she gives up.");
}

void OnDuel(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    const uint16_t sid = in.U16();
    // An answer carries one more byte, the yes or no; otherwise the sid decides. Begin needs Sora
    // among the figures, as MoveToCamp looks her up with at(). Only a challenge is declined aloud:
    // a no to her own gets no reply.
    const bool wanted = sub == kAnswer ? in.U8() != 0 : sid == Scene::kSora;
    if (wanted && visit.scene.figures.contains(Scene::kSora))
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

// To her side.
void OnSummon(Visit& visit, Fields& in)
{
    in.U8();
    const bool comes = in.U8() != 0;
    in.U16();  // the question
    const Place sora = Scene::OtherPlayer(Scene::kSora).home;
    if (comes)
        GoTo(visit, Scene::kValley, {sora.x + 1, sora.z});
}

// ---- The killers

enum KillerSub : uint8_t
{
    kKillers = 242,
    kLocate = 243,
    kForget = 244,
};

struct Killer
{
    std::string_view name;
    uint32_t level;
    Place place;
};
constexpr Killer kKnownKillers[] = {{"Kang", 150, {250, 230}}, {"Mira", 1, {180, 260}}};

void ListKillers(Visit& visit)
{
    Body list = Body(kKillerSearch).U8(kKillers).U8(std::size(kKnownKillers));
    // Ids on the wire start at 1, while the killers and killerSearches are both indexed from 0. A
    // new killer needs an entry in each.
    for (uint32_t id = 0; id < std::size(kKnownKillers); ++id)
        list.U32(id + 1)
            .Text(kKnownKillers[id].name)
            .U8(5)
            .U8(14)
            .U8(21)
            .U8(30)
            .I32(visit.character.killerSearches.at(id));
    visit.Send(list);
}

void OnKillerSearch(Visit& visit, Fields& in)
{
    const int64_t fee = visit.character.IsPromoted() ? 500'000 : 100'000;
    const uint8_t sub = in.U8();
    const uint32_t id = in.U32();
    if (id == 0 || id > std::size(kKnownKillers))
        throw Fault("nobody of that number has killed the character");
    const Killer& killer = kKnownKillers[id - 1];
    if (sub == kForget)
        return visit.Send(Body(kKillerSearch).U8(sub).U32(id));
    if (sub != kLocate)
        throw Fault("no script knows it");
    int32_t& searches = visit.character.killerSearches.at(id - 1);
    // Each earlier search adds half the fee: 100,000, then 150,000, then 200,000, or five times
    // that once promoted. The count rises after the payment, and the reply carries the new one.
    Pay(visit, fee + fee * searches / 2);
    visit.Send(Body(kKillerSearch)
                   .U8(sub)
                   .U16(0)
                   .U32(id)
                   .Text(killer.name)
                   .U32(killer.level)
                   .U32(0)  // the channel
                   .U8(Scene::kValley)
                   .F32(killer.place.x)
                   .F32(killer.place.z)
                   .I32(++searches));
}

}  // namespace

void EndDuel(Visit& visit, bool won)
{
    visit.Send(Body(kDuel).U8(kOver));
    Tell(visit,
         won ? "Sora gives up: you have won the duel." : "You can hardly stand: Sora has won the duel.");
    MoveToCamp(visit, kPlayersCamp);
    // Clears the rival and keeps the sid for the lines below, so this must follow a Begin.
    const uint16_t rival = std::exchange(visit.scene.rival, 0);
    Figure& sora = visit.scene.figures.at(rival);
    sora.provoked = false;
    // Healed before Hit is built from the figure.
    sora.hp = sora.MaxHp();
    visit.Send(Hit(rival, sora, rival));
    visit.character.hpLost = 0;
    SendVitals(visit);
}

Script DuelScript()
{
    return {.answers = {{kDuel, OnDuel}, {kSummon, OnSummon}, {kKillerSearch, OnKillerSearch}},
            .pushes = {{"summon", Summon}, {"killers", ListKillers}},
            .invitations = {{"duel", Challenge}}};
}

}  // namespace stand_in
