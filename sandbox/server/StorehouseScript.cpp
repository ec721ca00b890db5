// The storehouse of a guild.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

enum Sub : uint8_t
{
    kContents = 15,
    kMoveItem = 16,
    kMoney = 18,
    kMoveMoney = 19,
    kRent = 27,
    kClose = 28,
};

enum MoveKind : uint8_t
{
    kFromBag = 1,
    kToBag = 2,
    kWithin = 3,
};

constexpr size_t kTitleSize = 20;

Body Reply(uint8_t sub, uint16_t result = kDone)
{
    return Body(kGuild).U8(sub).U16(result);
}

// Between bag and storehouse, first is the bag slot and second the storehouse slot, whichever way
// the item goes. Kind 2 with 20 and 3 takes storehouse slot 3 into bag slot 20. Within the
// storehouse, the item goes from first to second.
void MoveItem(Visit& visit, uint8_t kind, uint16_t first, uint16_t second)
{
    auto& bag = visit.character.items;
    auto& stored = visit.character.guild->storehouse;
    auto& source = kind == kFromBag ? bag : stored;
    auto& target = kind == kToBag ? bag : stored;
    const uint16_t from = kind == kToBag ? second : first;
    const uint16_t to = kind == kToBag ? first : second;
    if (!source.contains(from))
        throw Fault("there is no such item to store or take out");
    // Only a move within the storehouse may swap two items.
    if (target.contains(to) && kind != kWithin)
        throw Refusal(kPlaceTaken);

    // Taken out before the target is looked at, so a move from slot 3 to slot 3 finds it empty and
    // puts the item back.
    const Item item = source.extract(from).mapped();
    if (target.contains(to))
        source[from] = target[to];
    target[to] = item;
    visit.Send(Reply(kMoveItem).Unknown(8).U8(kind).U16(first).U16(second));
}

void MoveMoney(Visit& visit, uint8_t direction, int64_t amount)
{
    constexpr uint8_t kIntoStorehouse = 1;
    int64_t& own = visit.character.money;
    int64_t& stored = visit.character.guild->funds;
    // The payer's balance bounds the amount, so neither side falls below zero.
    if (amount <= 0 || amount > (direction == kIntoStorehouse ? own : stored))
        throw Refusal(kTooDear);
    // Counted from the player's side: storing 100 with 500 in hand and 50 in the funds leaves 400
    // and 150.
    const int64_t gain = direction == kIntoStorehouse ? -amount : amount;
    own += gain;
    stored -= gain;
    visit.Send(Reply(kMoveMoney).I64(own).I64(stored));
}

// The guild pays, by its power.
void Rent(Visit& visit)
{
    Guild& guild = *visit.character.guild;
    // The highest threshold is tested first: a power of 1,000,000 pays 80,000,000, and 999,999
    // pays 50,000,000. Funds equal to the price are enough.
    const int64_t price = guild.power >= 10'000'000  ? 100'000'000
                          : guild.power >= 1'000'000 ? 80'000'000
                                                     : 50'000'000;
    if (price > guild.funds)
        throw Refusal(kTooDear);
    guild.funds -= price;
    visit.Send(Reply(kRent));
}

}  // namespace

// Sends the items, then the funds as a second message. It has its own guild check for callers that
// don't come through OnStorehouse.
void OpenStorehouse(Visit& visit)
{
    if (!visit.character.guild)
        return visit.Send(Reply(kContents, kNoGuild));
    const Guild& guild = *visit.character.guild;
    Body body = Reply(kContents).I32(guild.id).I32(0);
    body.U16(static_cast<uint16_t>(guild.storehouse.size()));
    for (const auto& [slot, item] : guild.storehouse)
        PutItem(body, slot, item);
    visit.Send(body.FixedText("for the whole guild", kTitleSize));
    visit.Send(Reply(kMoney).Unknown(8).I64(guild.funds));
}

void OnStorehouse(Visit& visit, uint8_t sub, Fields& in)
{
    // The functions below use the guild pointer unchecked and rely on this.
    if (!visit.character.guild)
        throw Refusal(kNoGuild);

    switch (sub)
    {
    case kContents: return OpenStorehouse(visit);
    case kMoveItem:
    {
        // Read into locals because C++ leaves the order of evaluating arguments open; only the
        // last read may stand in the call.
        const uint8_t kind = in.U8();
        const uint16_t first = in.U16();
        return MoveItem(visit, kind, first, in.U16());
    }
    case kMoveMoney:
    {
        const uint8_t direction = in.U8();
        return MoveMoney(visit, direction, in.I64());
    }
    case kRent: return Rent(visit);
    case kClose: return visit.Send(Reply(sub));
    default: return Unscripted(visit, in);
    }
}

}  // namespace stand_in
