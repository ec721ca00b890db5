// What lies on the ground. It is gone after a while.

#include "sandbox/server/Script.h"

#include <algorithm>

namespace stand_in
{
namespace
{

enum GroundSub : uint8_t
{
    kDropped = 2,
    kGone = 4,
};

enum GroundKind : uint8_t
{
    kAnItem = 1,
    kMoney = 2,
};

constexpr double kSecondsOnGround = 90;

// Both PickUp and the timer set in Drop come here. Whichever is second erases nothing and so sends
// nothing.
void RemoveFromGround(Visit& visit, uint16_t groundId)
{
    if (visit.scene.groundItems.erase(groundId) > 0)
        visit.Send(Body(kGroundItems).U8(kGone).U16(groundId));
}

}  // namespace

void Drop(Visit& visit, Place place, const GroundItem& ground)
{
    const uint16_t groundId = ++visit.scene.lastGroundId;
    visit.scene.groundItems[groundId] = ground;

    Body body = Body(kGroundItems).U8(kDropped).U16(groundId).U8(ground.money > 0 ? kMoney : kAnItem).U8(0);
    // Here the height is in the middle.
    body.F32(place.x).F32(0).F32(place.z);
    if (ground.money > 0)
        body.I64(ground.money);
    else
        PutItem(body, 0, ground.item);
    visit.Send(body.I32(visit.Sid()));
    // The callback keeps only the id, since it runs later with a Visit of its own.
    visit.After(kSecondsOnGround, [groundId](Visit& later) { RemoveFromGround(later, groundId); });
}

void PickUp(Visit& visit, Fields& in)
{
    in.U8();  // its kind
    const uint16_t groundId = in.U16();
    Character& character = visit.character;
    // An id that has expired or was already picked up is refused here.
    const auto ground = visit.scene.groundItems.find(groundId);
    if (ground == visit.scene.groundItems.end())
        throw Refusal(kEmpty);

    Body reply = ReplyTo(in);
    if (ground->second.money > 0)
        reply.U8(kMoney).I64(character.money += ground->second.money);
    else
    {
        // With a full bag the refusal leaves the thing on the ground, because it is removed only
        // at the end.
        const std::optional<uint16_t> slot = Stow(character, ground->second.item);
        if (!slot)
            throw Refusal(kBagFull);
        // The reply shows what the slot holds after stowing, not what lay on the ground.
        PutItem(reply.U8(kAnItem), *slot, character.items[*slot]).U16(groundId);
    }
    visit.Send(reply);
    RemoveFromGround(visit, groundId);
}

// The request names no slot.
void LayDown(Visit& visit, Fields& in)
{
    in.U8();  // only items can be laid down
    const int32_t id = in.I32();
    auto& items = visit.character.items;
    // Slots below the first bag slot are passed over. If several slots hold this id, the first one
    // found is taken.
    const auto entry = std::ranges::find_if(items, [id](const auto& held) {
        return held.first >= Character::kFirstBagSlot && held.second.id == id;
    });
    if (entry == items.end())
        throw Fault("the bag does not hold what is to be laid down");

    // Slot and item are copied here, because the erase makes the entry invalid. The whole count
    // leaves the bag.
    const auto [slot, item] = *entry;
    items.erase(entry);
    visit.Send(ReplyTo(in).U8(kAnItem).I32(id).U16(slot));
    Drop(visit, {visit.character.place.x + 1, visit.character.place.z}, {.item = item});
}

}  // namespace stand_in
