// Houses, and the treasure hunters who live in them.

#include "sandbox/server/SampleTable.h"
#include "sandbox/server/Script.h"

#include <cmath>

namespace stand_in
{
namespace
{

// Answers requests about a character's house and its treasure hunters, and pushes the rest
// display, the hunters' list and the tax demand. What lasts between requests is
// visit.character.house: Build sets it, leaving the house resets it, and the other house requests
// fail without it. ShowHouse runs when a character arrives and picks by zone what is to be seen.
// The hunters have no stored state: each reply is made from the number the client sends, and a
// hunter's return is simply a second message sent after a delay.
enum Sub : uint8_t
{
    kBuild = 2,
    kInView = 3,
    kLeave = 4,
    kOwnHouse = 6,
    kMotion = 7,
    kRest = 8,
    kHarvest = 9,
    kAllow = 10,
    kTax = 11,
    kFunction = 12,
};

enum HunterSub : uint8_t
{
    kList = 1,
    kStart = 2,
    kCancel = 3,
    kResult = 4,
};

// Sent as one byte, so the order of the values is part of the message format.
enum HunterState : uint8_t
{
    kIdle,
    kAway,
    kBack,
};

// The sids of house, shed and mat are these bases plus the house's id, so house 1 has 65001, 65101
// and 65201. The ranges are 100 apart, and OnHouse tells a house from the rest by comparing with
// kFirstShedSid, so ids have to stay below 100.
constexpr int32_t kFirstHouseSid = 65000;
constexpr int32_t kFirstShedSid = 65100;
constexpr int32_t kFirstMatSid = 65200;
constexpr int32_t kGardenShed = 90;
constexpr int32_t kStrawMat = 91;
constexpr int32_t kHunterCount = 12;
constexpr int64_t kTaxPrice = 5000;
// Unlike anybody else, a house is not put on the client's ground.
constexpr float kMeadowHeight = 11;
constexpr float kGardenHeight = 10;
constexpr double kJourneySeconds = 5;

// The height is in the middle.
Body& PutHousePlace(Body& body, const Place& place, float height = kMeadowHeight)
{
    return body.F32(place.x).F32(height).F32(place.z);
}

// Takes the house as an argument instead of reading the character's, because OnHouse also calls it
// with an empty one after the real house has been reset.
void TellOwner(Visit& visit, const House& house)
{
    Body own = Body(kHouse).U8(kOwnHouse).U16(kDone).I32(house.id).I32(house.tableId).U8(house.open);
    visit.Send(PutHousePlace(own.Text("30 days"), house.place));
}

void ShowHouse(Visit& visit)
{
    const std::optional<House>& house = visit.character.house;
    if (!house)
        return;

    const auto show = [&](int32_t sid, int32_t tableId, const Place& place, float yaw = 0,
                          float height = kMeadowHeight) {
        Body body = Body(kHouse).U8(kInView).U16(kDone).I32(sid).I32(house->id).I32(tableId).F32(yaw);
        PutHousePlace(body, place, height).U8(house->open).Text("30 days").Text(visit.character.name);
        visit.Send(body);
    };
    // The valley shows house and shed, the garden zone shows the mat, and any other zone shows
    // neither.
    if (visit.character.zone == Scene::kValley)
    {
        show(kFirstHouseSid + house->id, house->tableId, house->place, house->yaw);
        // The offset ignores the house's yaw: a house at x 100, z 200 has its shed at x 110, z
        // 198, whichever way it faces.
        show(kFirstShedSid + house->id, kGardenShed, {house->place.x + 10, house->place.z - 2});
    }
    else if (visit.character.zone == kGardenZone)
        show(kFirstMatSid + house->id, kStrawMat, {117, 123}, 0, kGardenHeight);
    TellOwner(visit, *house);  // who may have entered the game anywhere
}

void ShowRest(Visit& visit)
{
    visit.Send(Body(kHouse).U8(kRest).U16(kDone).I32(40).I32(100));
}

// The amount follows from the week: 2 gives 10000 and 0 gives 0. DemandTax's 2 has to match the 2
// * kTaxPrice that OnHouse charges, or the client is shown another sum than it pays.
void SendTax(Visit& visit, uint8_t week)
{
    visit.Send(Body(kHouse).U8(kTax).U16(kDone).U8(week).I64(week * kTaxPrice).U8(1));
}

void DemandTax(Visit& visit)
{
    SendTax(visit, 2);
}

Body& PutHunter(Body& body, int32_t number, HunterState state)
{
    return body.I32(number).I32(110 * number).U8(state).Text("1:30");
}

// The list is the same each time: hunter 2 is back and the others are idle, whatever has been
// started or cancelled before.
void ListHunters(Visit& visit)
{
    Body body = Body(kHunters).U8(kList);
    for (int32_t i = 1; i <= kHunterCount; ++i)
        PutHunter(body, i, i == 2 ? kBack : kIdle);
    visit.Send(body);
}

// By the deed in that slot. Nobody has two.
void Build(Visit& visit, Fields& in)
{
    const int32_t deed = in.I32();
    const float yaw = in.F32();
    const float x = in.F32();
    // The height lies between x and z and is read just to get past it; ShowHouse puts in a fixed
    // one.
    in.F32();
    const Place place{x, in.F32()};
    // Checked before the deed is taken, so that a refusal does not cost it.
    if (visit.character.house)
        throw Refusal(kAlreadyOwned);
    Take(visit, static_cast<uint16_t>(deed));
    visit.character.house = House{.id = 1, .place = place, .yaw = yaw};
    ShowHouse(visit);
}

// The client walks up to the middle of the house. Its way out leads to the door.
void EnterHouse(Visit& visit, const House& house)
{
    constexpr float kStepsToDoor = 7;
    // Seven steps against the direction of the yaw. With yaw 0 the sine is 0 and the cosine 1, so
    // a house at x 100, z 200 gives x 100, z 193.
    visit.character.place = {house.place.x - kStepsToDoor * std::sin(house.yaw),
                             house.place.z - kStepsToDoor * std::cos(house.yaw)};
    GoToZone(visit, kGardenZone);
}

void OnHouse(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    std::optional<House>& house = visit.character.house;
    // Has to come before the check below, since building is the one request made without a house.
    if (sub == kBuild)
        return Build(visit, in);
    if (!house)
        throw Fault("the character owns no house");
    const int32_t id = in.I32();
    switch (sub)
    {
    case kAllow:
        in.I32();
        house->open = in.U8() != 0;
        visit.Send(ReplyTo(in).I32(kFirstHouseSid + house->id).U8(house->open));
        return TellOwner(visit, *house);
    // Charges the two weeks that DemandTax names, then reports week 0 and with it an amount of 0.
    case kTax: Pay(visit, 2 * kTaxPrice); return SendTax(visit, 0);
    case kLeave:
        in.I32();
        // An id below 65100 means the house itself, so 65001 gives it up, while 65101 or 65201 is
        // just echoed by the last line.
        if (id < kFirstShedSid)
        {
            // The shed goes with the house. Its sid needs house->id, so this must be sent before
            // the reset.
            visit.Send(ReplyTo(in).I32(kFirstShedSid + house->id));
            house.reset();
            TellOwner(visit, {.open = false});
        }
        return visit.Send(ReplyTo(in).I32(id));
    case kFunction: in.TakeRest(); return id < kFirstShedSid ? EnterHouse(visit, *house) : ListHunters(visit);
    // The fields are echoed in the order they came: in such a chain each call is done before the
    // next one's argument is read.
    case kMotion: return visit.Send(ReplyTo(in).I32(id).I32(in.I32()).I32(in.I32()).F32(in.F32()));
    case kHarvest:
        Give(visit, {sample_item::kPotion});
        return visit.Send(ReplyTo(in).I32(visit.Sid()).I32(in.I32()));
    default: throw Fault("no script knows it");
    }
}

void ShowHunter(Visit& visit, HunterSub sub, int32_t number, HunterState state)
{
    Body body = Body(kHunters).U8(sub);
    visit.Send(PutHunter(body, number, state));
}

void OnHunters(Visit& visit, Fields& in)
{
    const uint8_t sub = in.U8();
    const int32_t number = in.I32();
    if (sub == kCancel)
        return ShowHunter(visit, kCancel, number, kIdle);
    if (sub == kResult)
    {
        Give(visit, {sample_item::kPelt, 3});
        return ShowHunter(visit, kResult, number, kIdle);
    }

    // Static, so the table is made at the first start of a hunter and kept for later ones.
    static const SampleTable hunters("tb_Treasure_HunterTable");
    constexpr uint16_t kWithoutPermit = 0xFFFF;
    // The permit is a slot number. 0xFFFF stands for none, and then only the cost is due.
    if (const uint16_t permit = in.U16(); permit != kWithoutPermit)
        Take(visit, permit);
    Pay(visit, hunters.Number(number, "cost"));
    ShowHunter(visit, kStart, number, kAway);
    // Captures just the number and uses the Visit it is handed, because the reference from this
    // call may no longer be valid five seconds later.
    visit.AfterWherever(kJourneySeconds,
                        [number](Visit& later) { ShowHunter(later, kStart, number, kBack); });
}

}  // namespace

Script HouseScript()
{
    return {.answers = {{kHouse, OnHouse}, {kHunters, OnHunters}},
            .pushes = {{"rest", ShowRest}, {"hunters", ListHunters}, {"tax", DemandTax}},
            .arrive = ShowHouse};
}

}  // namespace stand_in
