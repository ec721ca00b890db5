// Wars, battle realms and bounties.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

enum HomeSub : uint8_t
{
    kStatus = 1,
    kStart = 4,
    kRanking = 6,
    kGuildRanking = 9,
    kEndlessWar = 11,
    kEndlessWarZones = 12,
};

enum StatusKind : uint8_t
{
    kTwoSides = 1,
    kOre = 2,
};

constexpr uint8_t kNoList = 255;
constexpr uint8_t kThreeSides = 16;
constexpr int kRows = 5;

Body Home(HomeSub sub)
{
    return Body(kWarHome).U8(sub);
}

// Each side's plays, number and score, its points on the map, and the time.
void SendScore(Visit& visit, uint8_t pointCount)
{
    Body body = Home(kStatus).U8(kTwoSides).Text("Justice").I32(3).I32(25).I32(1200).U8(pointCount);
    visit.Send(body.Text("Evil").I32(2).I32(21).I32(900).U8(pointCount).I32(600));
}

void ShowScore(Visit& visit)
{
    SendScore(visit, kNoList);
}

void ShowWarMap(Visit& visit)
{
    SendScore(visit, 0);
}

void ShowOre(Visit& visit)
{
    visit.Send(Home(kStatus).U8(kOre).U8(1).I32(350));
}

void ShowStart(Visit& visit)
{
    visit.Send(
        Home(kStart).U8(0).Text("Take the mine.").Text("Hold it for ten minutes.").Text("Win its ore."));
}

void ShowRanking(Visit& visit)
{
    Body body = Home(kRanking).U8(1).I16(2);
    visit.Send(body.Text("Sora").U8(1).I32(5200).I32(7).Text("Daon").U8(2).I32(4100).I32(5));
}

void ShowGuildRanking(Visit& visit)
{
    visit.Send(Home(kGuildRanking).Text("The war is over").U8(1).Text("White Peak").I32(3).I32(2).I32(1));
}

void ShowEndlessWar(Visit& visit)
{
    constexpr std::array<int32_t, kRows> kNpcs{1001, 1002, 1003, 1004, 1101};
    Body body = Home(kEndlessWar);
    for (const int32_t npc : kNpcs)
        body.I32(npc).Text(npc == kNpcs[0] ? "White Peak" : "");
    visit.Send(body);
}

void ShowEndlessWarZones(Visit& visit)
{
    constexpr std::array<uint8_t, kRows> kZones{147, 233, 235, 249, 200};
    Body body = Home(kEndlessWarZones);
    for (const uint8_t zone : kZones)
        body.U8(zone).Text(zone == kZones[0] ? "White Peak" : "");
    visit.Send(body);
}

void ShowThreeSides(Visit& visit)
{
    visit.Send(Body(kThreeSidedWar).U8(kThreeSides).I32(1).I32(30).I32(2).I32(20).I32(3).I32(10).I32(600));
}

void ShowNotice(Visit& visit)
{
    visit.Send(Body(kWarNotice).I32(1).Text("White Peak").U16(0));
}

enum BountySub : uint8_t
{
    kRegister = 1,
    kRegistered = 2,
    kBountyList = 3,
};

Body ListBounty(std::string_view name, int64_t amount)
{
    return Body(kBounty).U8(kBountyList).U8(1).Text(name).I64(amount);
}

// By the option: as much as the form says.
void OnBounty(Visit& visit, Fields& in)
{
    if (in.U8() != kRegister)
        return Unscripted(visit, in);
    const std::string name = in.Text();
    const bool isRaised = in.U8() != 0;
    constexpr int64_t kAmounts[] = {5'000'000, 1'000'000, 100'000};
    const uint8_t option = in.U8();
    if (option >= std::size(kAmounts))
        throw Fault("the form has no such option");
    const int64_t amount = kAmounts[option];
    const int64_t price = isRaised ? amount : amount + amount / 4;
    if (price > visit.character.money)
        return visit.Send(Body(kBounty).U8(kRegistered).U16(kTooDear));
    Pay(visit, price);
    visit.Send(ListBounty(name, amount));
    visit.Send(Body(kBounty).U8(kRegistered).U16(kDone));
}

// The camp and the five realms.
constexpr std::array<Place, 6> kRealmPlaces{
    {{126, 128}, {108, 120}, {116, 120}, {124, 120}, {108, 136}, {114, 136}}};

// Whoever asks to travel is there at once.
void OnRealm(Visit& visit, Fields& in)
{
    enum Sub : uint8_t
    {
        kTravel = 2,
        kOwners = 3,
    };

    const uint8_t sub = in.U8();
    if (sub == kTravel)
    {
        const uint8_t zone = in.U8();
        const Place place = kRealmPlaces.at(in.U8());
        visit.Send(Body(kBattleRealm).U8(sub).U16(kDone));
        GoTo(visit, zone, place);
    }
    else if (sub == kOwners)
    {
        in.U8();  // the zone
        visit.Send(
            Body(kBattleRealm).U8(sub).U8(2).U8(1).I32(1).Text("White Peak").U8(4).I32(2).Text("Mist"));
    }
    else
        Unscripted(visit, in);
}

void SendRealmTime(Visit& visit, Fields&)
{
    constexpr int32_t kLord = 14;  // of the first realm, in tb_NPCPositionTable
    visit.Send(Body(kBattleRealmTime).I32(kLord).I32(2026).I32(12).I32(26).I32(21).I32(30));
}

}  // namespace

void ShowBounties(Visit& visit)
{
    constexpr uint8_t kOpenBounties = 24;
    constexpr uint8_t kWithForm = 0;
    visit.Send(ListBounty("Kang", 7'500'000));
    visit.Send(ListBounty("Mira", 1'200'000));
    visit.Send(Body(kNpc).U8(kOpenBounties).U8(kWithForm));
}

Script WarScript()
{
    return {.answers = {{kWarHome, Unscripted},
                        {kBattleRealm, OnRealm},
                        {kBattleRealmTime, SendRealmTime},
                        {kWarNotice, [](Visit& visit, Fields&) { ShowNotice(visit); }},
                        {kBounty, OnBounty}},
            .pushes = {{"score", ShowScore},
                       {"war-map", ShowWarMap},
                       {"ore", ShowOre},
                       {"start", ShowStart},
                       {"ranking", ShowRanking},
                       {"guild-ranking", ShowGuildRanking},
                       {"endless", ShowEndlessWar},
                       {"endless-zones", ShowEndlessWarZones},
                       {"three", ShowThreeSides},
                       {"notice", ShowNotice}}};
}

}  // namespace stand_in
