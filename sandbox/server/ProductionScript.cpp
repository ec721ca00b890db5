// The forge and the kitchen. Nothing fails, and every third piece is a great success.

#include "sandbox/server/SampleTable.h"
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
constexpr int kMaterialCount = 3;

// What the player has picked himself is in `chosen`; the rest is found in the bag.
int32_t Make(Visit& visit, const SampleTable& recipes, int32_t id, Fields chosen)
{
    Pay(visit, recipes.Number(id, "cost"));
    int32_t picked = 0;
    if (chosen.Left() > 0)
    {
        const uint16_t slot = chosen.U16();
        picked = visit.character.items.at(slot).id;
        Take(visit, slot);
    }
    const std::string_view material = recipes.Number(id, "materialIds0") != 0 ? "material" : "ingredient";
    for (int i = 0; i < kMaterialCount; ++i)
        if (const int32_t item = recipes.Number(id, fmt::format("{}Ids{}", material, i)); item != picked)
            if (!TakeAnywhere(
                    visit, item,
                    static_cast<uint16_t>(recipes.Number(id, fmt::format("{}Counts{}", material, i)))))
                throw Fault("the bag lacks what the recipe needs");

    const int32_t product = recipes.Number(id, "productId");
    Give(visit, {product});
    return product;
}

}  // namespace

void OnProduction(Visit& visit, uint8_t sub, Fields& in)
{
    static const SampleTable forging("tb_production");
    static const SampleTable cooking("tb_CookTable");
    const SampleTable& recipes = sub == kForge ? forging : cooking;
    const int32_t recipe = in.I32();
    const bool finishes = in.U8() == kFinish;
    const Fields chosen(in.TakeRest());

    // Unlike other refusals, this one says what was asked for.
    const bool canPay = visit.character.money >= recipes.Number(recipe, "cost");
    Body reply = Body(kCrafting).U8(sub).U16(canPay ? kDone : kTooDear).U8(finishes ? kFinish : kBegin);
    if (finishes && canPay)
    {
        reply.I32(Make(visit, recipes, recipe, chosen));
        if (sub == kForge)
            reply.U8(visit.character.items.size() % 3 == 0 ? 2 : 1);
    }
    visit.Send(reply);
}

}  // namespace stand_in
