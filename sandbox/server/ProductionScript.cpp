// The forge and the kitchen. Nothing fails, and every third piece is a great success.

#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

enum Phase : uint8_t
{
    kBegin = 0,
    kFinish = 1,
};

constexpr uint8_t kForge = 32;

struct Recipe
{
    std::vector<std::pair<int32_t, uint16_t>> materials;
    int32_t product;
    int64_t cost;
};

// As in tb_production and tb_CookTable.
const std::map<int32_t, Recipe> kRecipes = {
    {101, {{{4003, 3}}, 1001, 50}},
    {102, {{{4003, 4}, {4001, 1}}, 1003, 120}},
    {103, {{{4003, 5}, {1, 1}}, 1002, 3000}},  // and the sword that the player has chosen
    {201, {{{4001, 3}}, 2001, 60}},
    {202, {{{4001, 2}}, 2201, 40}},
    {301, {{{4003, 5}}, 1, 100}},
    {302, {{{4003, 5}, {4002, 2}}, 2, 100}},
    {10001, {{{4002, 2}}, 11092, 5}},
    {10002, {{{4002, 1}, {4001, 1}}, 11091, 10}},
    {20001, {{{4002, 3}}, 12004, 15}},
    {20002, {{{3001, 1}, {4002, 3}}, 12003, 30}},
};

void TakeFromBag(Visit& visit, int32_t itemId, uint16_t count)
{
    while (count > 0)
    {
        const auto& items = visit.character.items;
        const auto stack = std::ranges::find_if(items, [=](const auto& entry) {
            return entry.first >= Character::kFirstBagSlot && entry.second.id == itemId;
        });
        if (stack == items.end())
            throw Fault("the bag lacks what the recipe needs");
        const uint16_t taken = std::min(count, stack->second.count);
        Take(visit, stack->first, taken);
        count -= taken;
    }
}

}  // namespace

void OnProduction(Visit& visit, uint8_t sub, Fields& in)
{
    const auto recipe = kRecipes.find(in.I32());
    if (recipe == kRecipes.end())
        throw Fault("there is no such recipe");
    const bool finishes = in.U8() == kFinish;
    const ByteSpan chosen = in.TakeRest();
    Body reply = Body(kCrafting).U8(sub).U16(kDone).U8(finishes ? kFinish : kBegin);
    if (finishes)
    {
        const Recipe& made = recipe->second;
        for (const auto& [itemId, count] : made.materials)
            TakeFromBag(visit, itemId, count);
        if (!chosen.empty())
            Take(visit, Fields(chosen).U16());
        Pay(visit, made.cost);
        Give(visit, {made.product});
        reply.I32(made.product);
        if (sub == kForge)
            reply.U8(visit.character.items.size() % 3 == 0 ? 2 : 1);
    }
    visit.Send(reply);
}

}  // namespace stand_in
