// The three wars. Raiders hold the land; when the last has fallen, or the time is up, the client shows how it
// ended, and whoever has read that is home.

#include "sandbox/server/Script.h"

#include <algorithm>

namespace stand_in
{
namespace
{

// The byte that Home puts after kWarHome; what follows it differs from one to the next.
enum HomeSub : uint8_t
{
    kBegins = 1,
    kStatus = 3,
    kAims = 4,
    kSideRanking = 6,
    kTaken = 7,
    kGuildRanking = 9,
    kEndlessWarGuild = 10,
    kEndlessWar = 11,
    kEndlessWarZones = 12,
};

// The numbers go to the client when a war begins, so they cannot be chosen freely.
enum Kind : uint8_t
{
    kOfTwoSides = 1,
    kForOre = 2,
    kEndless = 3,
};

constexpr int32_t kHerald = 2911;
constexpr int32_t kKeeper = 2924;

constexpr double kSecondsToPrepare = 10;
constexpr double kSecondsToLoot = 10;  // after the last raider
constexpr double kMinute = 60;
// ShowAims names these ten minutes in its text, so the two must change together.
constexpr int kMinutes = 10;

Body Home(HomeSub sub)
{
    return Body(kWarHome).U8(sub);
}

Kind KindOfWar(uint8_t zone)
{
    // Any zone but the two named counts as a war of two sides, so this has an answer even outside
    // a war.
    return zone == kOreWarZone ? kForOre : zone == kEndlessWarZone ? kEndless : kOfTwoSides;
}

// Whoever has no faction helps the second.
uint8_t SideOf(const Visit& visit)
{
    return visit.server.account.faction == 1 ? 1 : 2;
}

std::string GuildOf(const Visit& visit)
{
    // Without a guild, the character's own name stands in its place.
    return visit.character.guild ? visit.character.guild->name : visit.character.name;
}

struct Raiders
{
    int32_t standing = 0;
    int32_t fallen = 0;
};

// Counted afresh from the scene's figures each time. The fallen are those with no hp left, so a
// slain raider has to stay among the figures for the count to hold.
Raiders Count(const Visit& visit)
{
    Raiders raiders;
    for (const auto& [sid, figure] : visit.scene.figures)
        if (figure.kind == Figure::Kind::Monster)
            ++(figure.hp > 0 ? raiders.standing : raiders.fallen);
    return raiders;
}

int32_t MinutesLeft(const Visit& visit)
{
    // Rounded to the nearest minute, so a timer that fires a little early or late still shows the
    // right number: 595 seconds left give 10, and 25 give 0. With no war on, warEnd is 0 and the
    // result is 0 as well.
    return std::max(0,
                    static_cast<int32_t>(std::lround((visit.scene.warEnd - visit.server.Now()) / kMinute)));
}

// ---- How it stands

// Each side's name, fighters, places and points, and what it holds on the map; then the time. The herald goes
// over to whoever has beaten half of the other side.
Body& PutSides(Body& body, const Visit& visit)
{
    // With ten raiders and four fallen, the character's side has 1 fighter and 400 points, the
    // other 6 fighters and 600 points. The fifth kill makes it 5 against 5 and brings the herald
    // over.
    const auto [standing, fallen] = Count(visit);
    for (const uint8_t side : {1, 2})
    {
        const bool own = side == SideOf(visit);
        const bool hasHerald = own && fallen >= standing;
        body.Text("").I32(own ? 1 : standing).I32(hasHerald).I32(100 * (own ? fallen : standing));
        // Says whether the herald's id comes next; the id is left out when it does not.
        body.U8(hasHerald);
        if (hasHerald)
            body.I32(kHerald);
    }
    return body.I32(MinutesLeft(visit));
}

void TellState(Visit& visit, HomeSub sub)
{
    const Kind kind = KindOfWar(visit.character.zone);
    Body body = Home(sub);
    // The kind of war goes out just once, with the beginning; later reports leave it out.
    if (sub == kBegins)
        body.U8(kind);
    if (kind == kForOre)
        visit.Send(body.U8(SideOf(visit)).I32(100 * Count(visit).fallen));
    else if (kind == kEndless)
        visit.Send(body.I32(MinutesLeft(visit)));
    else
        visit.Send(PutSides(body, visit));
}

void ShowAims(Visit& visit)
{
    constexpr uint8_t kAccepted = 2;
    Body body = Home(kAims).U8(kAccepted).Text("Defeat everybody who holds this land.");
    body.Text("You have ten minutes.|The War Herald by the road|takes you home at any time.");
    visit.Send(body.Text("Five health potions."));
}

void ShowNotice(Visit& visit)
{
    // 3 less the side gives the other one: 1 becomes 2, and 2 becomes 1.
    visit.Send(Body(kWarNotice).I32(3 - SideOf(visit)).Text("White Peak").U16(0));
}

void ShowEndlessWar(Visit& visit)
{
    Body body = Home(kEndlessWar);
    // The lords have ids in a row, so these are kFirstLord to kFirstLord + 4.
    for (int32_t lord = 0; lord < 5; ++lord)
        body.I32(kFirstLord + lord).Text("Mist");
    visit.Send(body);
}

void ShowEndlessWarZones(Visit& visit)
{
    constexpr std::array<uint8_t, 5> kZones{kEndlessWarZone, kRealmZone, kOreWarZone, kTwoSidedWarZone,
                                            kDungeonZone};
    Body body = Home(kEndlessWarZones);
    for (const uint8_t zone : kZones)
        body.U8(zone).Text(zone == kEndlessWarZone ? "Mist" : zone == kRealmZone ? "Red Maple" : "");
    visit.Send(body);
}

// ---- Its end

void ShowSideRanking(Visit& visit)
{
    const uint8_t side = SideOf(visit);
    const auto [standing, fallen] = Count(visit);
    const bool won = standing == 0;
    // The byte names the winning side, not whether the character won: 0 for the first, 1 for the
    // second. If the character is on side 2 and raiders still stand, side 1 has won and it is 0.
    // The 3 is the number of rows that follow.
    Body body = Home(kSideRanking).U8(won == (side == 1) ? 0 : 1).I16(3);
    body.Text(visit.character.name).U8(side).I32(90 * fallen).I32(fallen);
    body.Text("Mira").U8(side).I32(80).I32(0).Text("Kang").U8(3 - side).I32(100 * standing).I32(0);
    visit.Send(body);
}

void ShowGuildRanking(Visit& visit)
{
    const int32_t fallen = Count(visit).fallen;
    // The 2 matches the two guilds listed below, each with three numbers.
    Body body = Home(kGuildRanking).Text("The war is over").U8(2);
    visit.Send(
        body.Text(GuildOf(visit)).I32(fallen).I32(fallen).I32(fallen).Text("Mist").I32(1).I32(1).I32(1));
}

// The list of guilds is only for those who have one.
void End(Visit& visit)
{
    // Both the loot timer and the last minute lead here. The first to come clears warEnd, and the
    // other finds 0 and returns, so the potions are given and the ranking is shown once.
    if (std::exchange(visit.scene.warEnd, 0) == 0)
        return;
    // When time runs out with raiders still standing, there is no reward, just the ranking.
    if (Count(visit).standing == 0)
    {
        Give(visit, {sample_item::kPotion, 5});
        Tell(visit, "Well fought! Five health potions are in your bag.");
    }
    const bool amongGuilds = visit.character.zone != kTwoSidedWarZone && visit.character.guild;
    amongGuilds ? ShowGuildRanking(visit) : ShowSideRanking(visit);
}

void PassMinute(Visit& visit)
{
    // A war that has ended breaks the chain here, since the timer set a minute ago still fires.
    if (visit.scene.warEnd == 0)
        return;
    if (MinutesLeft(visit) <= 0)
        return End(visit);
    TellState(visit, kStatus);
    visit.After(kMinute, PassMinute);
}

// ---- Its course

void Begin(Visit& visit)
{
    if (visit.scene.warEnd == 0)
        return;
    if (visit.character.zone == kEndlessWarZone)
        ShowEndlessWar(visit);
    TellState(visit, kBegins);
    visit.After(kMinute, PassMinute);
}

void Arrive(Visit& visit)
{
    if (!IsWar(visit.character.zone))
        return;
    // Set before anything else, because the rest of the war takes 0 to mean that none is on. It
    // lies 10 + 600 seconds ahead: Begin finds 10 minutes left, and the tenth PassMinute finds 0
    // and calls End. Leaving the scene drops these timers.
    visit.scene.warEnd = visit.server.Now() + kSecondsToPrepare + kMinutes * kMinute;
    visit.character.zone == kOreWarZone ? ShowNotice(visit) : ShowAims(visit);
    visit.After(kSecondsToPrepare, Begin);
}

// The keeper leans towards whoever wins.
void SwayKeeper(Visit& visit)
{
    for (auto& [sid, figure] : visit.scene.figures)
        if (figure.tableId == kKeeper)
        {
            // The keeper's mp serves as the gauge: each call moves it 10 down for the first side
            // or 10 up for the second.
            figure.mp += SideOf(visit) == 1 ? -10 : 10;
            visit.Send(Hit(sid, figure, sid));
        }
}

}  // namespace

// To be called once the raider's hp is 0, since Count sorts the figures by hp and would otherwise
// still have it standing.
void CountWarKill(Visit& visit, int32_t raider)
{
    const auto [standing, fallen] = Count(visit);
    const Kind kind = KindOfWar(visit.character.zone);
    if (kind == kEndless)
        visit.Send(Home(kEndlessWarGuild).I32(raider).Text(GuildOf(visit)));
    if (kind == kOfTwoSides)
        SwayKeeper(visit);
    if (kind == kOfTwoSides && fallen == standing)
        visit.Send(Home(kTaken).I32(kHerald).U8(SideOf(visit)));
    TellState(visit, kStatus);
    // The war is not over yet: warEnd stays set, so PassMinute may still end it first if the time
    // runs out during the looting.
    if (standing == 0)
        visit.After(kSecondsToLoot, End);
}

void TellOfWar(Visit& visit)
{
    switch (visit.character.zone)
    {
    case kRealmZone: return ShowRealms(visit);
    case kEndlessWarZone: return ShowEndlessWarZones(visit);
    case kOreWarZone: return ShowNotice(visit);
    default: return ShowAims(visit);
    }
}

Script WarScript()
{
    // The pushes show single screens by name, at any time. None of them starts a war, as Arrive
    // alone sets warEnd; outside one they show whatever the scene's figures amount to.
    return {.answers = {{kWarNotice, [](Visit& visit, Fields&) { ShowNotice(visit); }}},
            .pushes = {{"start", ShowAims},
                       {"score", [](Visit& visit) { TellState(visit, kBegins); }},
                       {"ranking", ShowSideRanking},
                       {"guild-ranking", ShowGuildRanking},
                       {"endless", ShowEndlessWar},
                       {"endless-zones", ShowEndlessWarZones}},
            .arrive = Arrive};
}

}  // namespace stand_in
