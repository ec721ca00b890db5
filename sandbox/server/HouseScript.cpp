// Houses, and the treasure hunters who live in them.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

enum Sub : uint8_t
{
    kInView = 3,
    kOwnHouse = 6,
    kRest = 8,
};

constexpr int32_t kFirstHouseSid = 65000;

void ShowHouse(Visit& visit)
{
    const std::optional<House>& house = visit.character.house;
    if (!house || visit.character.zone != Scene::kValley)
        return;

    // The height is in the middle.
    const auto place = [&](Body& body) -> Body& {
        return body.F32(house->place.x).F32(0).F32(house->place.z);
    };
    Body inView = Body(kHouse).U8(kInView).U16(kDone).I32(kFirstHouseSid + house->id).I32(house->id);
    place(inView.I32(house->tableId).F32(0)).U8(house->open).Text("30 days").Text(visit.character.name);
    visit.Send(inView);

    Body own = Body(kHouse).U8(kOwnHouse).U16(kDone).I32(house->id).I32(house->tableId).U8(house->open);
    visit.Send(place(own.Text("30 days")));
}

void ShowRest(Visit& visit)
{
    visit.Send(Body(kHouse).U8(kRest).U16(kDone).I32(40).I32(100));
}

void ListHunters(Visit& visit)
{
    constexpr int32_t kHunterCount = 12;
    Body body = Body(kHunters).U8(1);
    for (int32_t i = 1; i <= kHunterCount; ++i)
        body.I32(i).I32(i).U8(static_cast<uint8_t>(i % 3)).Text("1:30");
    visit.Send(body);
}

}  // namespace

Script HouseScript()
{
    return {.answers = {{kHouse, Unscripted}, {kHunters, Unscripted}},
            .pushes = {{"rest", ShowRest}, {"hunters", ListHunters}},
            .arrive = ShowHouse};
}

}  // namespace stand_in
