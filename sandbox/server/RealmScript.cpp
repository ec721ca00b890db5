// The battle realms. Each has a lord, who returns after a while, and three guilds count whom they have
// beaten.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{
enum Sub : uint8_t
{
    kTravel = 2,
    kOwners = 3,
};

// The guilds that fight here. Those of the players have lower numbers.
constexpr int32_t kMist = 4;
constexpr int32_t kRedMaple = 5;
constexpr int32_t kRiverWind = 6;

constexpr int32_t kFirstLordsPosition = 16;  // in tb_NPCPositionTable
constexpr int kSecondsOfRound = 1800;

int32_t ScoreOfRedMaple(const Visit& visit)
{
    return 10 + visit.scene.beatenLords;
}

int SecondsLeft(const Visit& visit)
{
    return kSecondsOfRound - static_cast<int>(visit.server.Now()) % kSecondsOfRound;
}

void TellScores(Visit& visit)
{
    constexpr uint8_t kThreeSides = 16;
    visit.Send(Body(kThreeSidedWar)
                   .U8(kThreeSides)
                   .I32(kRedMaple)
                   .I32(ScoreOfRedMaple(visit))
                   .I32(kRiverWind)
                   .I32(8)
                   .I32(kMist)
                   .I32(5)
                   .I32(SecondsLeft(visit)));
}

void EndRound(Visit& visit)
{
    Announce(visit, "The round is over",
             fmt::format("Red Maple has won it, with {} points.", ScoreOfRedMaple(visit)));
    visit.scene.beatenLords = 0;
    visit.After(SecondsLeft(visit), EndRound);
}

// Also for the clock beside them. The client asks for names that it does not know, and shows them next time.
void KeepTellingScores(Visit& visit)
{
    TellScores(visit);
    visit.After(1, KeepTellingScores);
}

// Whoever asks to travel is there at once: in the camp, or a few steps from the realm's lord.
void Travel(Visit& visit, uint8_t zone, uint8_t realm)
{
    constexpr float kSteps = 9;
    const Place camp = Scene::HomeOf(kRealmZone);
    visit.Send(Body(kBattleRealm).U8(kTravel).U16(kDone));
    if (realm == 0)
        return GoTo(visit, zone, camp);
    const Scene realms = Scene::Of(kRealmZone);
    const auto lord = static_cast<uint16_t>(Scene::kFirstNpc + realm - 1);
    GoTo(visit, zone, realms.figures.at(lord).home.Towards(camp, kSteps));
}

void OnRealm(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    if (sub == kTravel)
    {
        const uint8_t zone = in.U8();
        Travel(visit, zone, in.U8());
    }
    else if (sub == kOwners)
    {
        in.U8();  // the zone
        ShowRealms(visit);
    }
    else
        Unscripted(visit, in);
}

// Whoever has been beaten is back within a minute.
void TellReturns(Visit& visit, Fields&)
{
    if (visit.character.zone != kRealmZone)
        return;
    const auto [hour, minute] = ReadClock(visit);
    for (const auto& [sid, figure] : visit.scene.figures)
        if (figure.kind == Figure::Kind::Monster && figure.hp == 0)
            visit.Send(Body(kBattleRealmTime)
                           .I32(kFirstLordsPosition + sid - Scene::kFirstNpc)
                           .I32(2026)
                           .I32(5)
                           .I32(12)
                           .I32(hour)
                           .I32(minute + 1));
}

void Arrive(Visit& visit)
{
    if (visit.character.zone != kRealmZone)
        return;
    Tell(visit, "You fight for Red Maple. M shows the realms, and a click there leads to the lord.");
    Tell(visit, "The War Herald by the road takes you home.");
    KeepTellingScores(visit);
    visit.After(SecondsLeft(visit), EndRound);
}
}  // namespace

void ShowRealms(Visit& visit)
{
    Body body = Body(kBattleRealm).U8(kOwners).U8(2).U8(1).I32(kRedMaple).Text("Red Maple");
    visit.Send(body.U8(4).I32(kMist).Text("Mist"));
}

void CountLordKill(Visit& visit)
{
    ++visit.scene.beatenLords;
    TellScores(visit);
}

Script RealmScript()
{
    return {.answers = {{kBattleRealm, OnRealm}, {kBattleRealmTime, TellReturns}}, .arrive = Arrive};
}

}  // namespace stand_in
