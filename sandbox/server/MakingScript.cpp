// Recipes, mixtures, the cube, and options that are handed over.

#include "sandbox/server/SampleTable.h"
#include "sandbox/server/Script.h"

namespace stand_in
{
namespace
{

enum Sub : uint8_t
{
    kMake = 4,
    kMix = 7,
    kMakeRare = 9,
    kHandOver = 18,
    kOpenCube = 19,
    kCloseCube = 20,
    kFillCube = 21,
    kMakeJewel = 37,
    kMakeRareJewel = 38,
};

constexpr int32_t kPearl = 10003;

bool IsRare(Sub sub)
{
    return sub == kMakeRare || sub == kMakeRareJewel;
}

// Every work succeeds.
void Make(Visit& visit, Sub sub, Fields& in)
{
    // The tables below are function statics, so each is built on the first call and kept for the
    // later ones.
    constexpr uint16_t kMade = 4104;

    const bool fine = sub == kMakeJewel || sub == kMakeRareJewel;
    in.U8();
    static const SampleTable plainRecipes("tb_ItemMaking");
    static const SampleTable rareRecipes("tb_ItemMakingPI");
    const SampleTable& recipes = IsRare(sub) ? rareRecipes : plainRecipes;
    const uint16_t recipeSlot = in.U16();
    // The id is read before the recipe leaves its slot, because the materials and the product are
    // looked up by it further down.
    const int32_t recipe = ItemIn(visit, recipeSlot).id;
    Pay(visit, recipes.Number(recipe, "cost"));
    Take(visit, recipeSlot);
    // Each of the two materials comes as a slot, and in the plain kinds a byte follows it. That
    // byte has to be read although the table decides the count; otherwise the fields after it
    // would be read one byte off.
    for (const std::string_view count : {"materials0.count", "materials1.count"})
    {
        const uint16_t slot = in.U16();
        if (!IsRare(sub))
            in.U8();  // the same count
        Take(visit, slot, static_cast<uint16_t>(recipes.Number(recipe, count)));
    }
    // Jewel work carries two optional slots and other work one. A slot of 0 means that nothing was
    // put there, but the field itself is still read.
    for (int extra = 0; extra < (fine ? 2 : 1); ++extra)
        if (const uint16_t slot = in.U16(); slot != 0)
            Take(visit, slot);

    const uint16_t target = in.U16();
    // emplace never overwrites: if the target slot holds an item, nothing is inserted and the
    // false result becomes the fault.
    if (!visit.character.items.emplace(target, Item{recipes.Number(recipe, "productId")}).second)
        throw Fault("the place for what is made is taken");
    ShowSlot(visit, target);
    visit.Send(ReplyTo(in, kMade).U8(1));
}

// The first field selects the row whose resultId is made. A count byte then says how many slots
// follow, and each is taken from before the result is given.
void Mix(Visit& visit, Fields& in)
{
    constexpr uint16_t kMixed = 4112;

    static const SampleTable mixtures("tb_ItemMakingEx");
    const int32_t mixture = mixtures.Number(in.I32(), "resultId");
    for (uint8_t left = in.U8(); left > 0; --left)
        Take(visit, in.U16());
    in.U16();
    Give(visit, {mixture});
    visit.Send(ReplyTo(in, kMixed).U8(0).I32(mixture).U8(0).U8(0));
}

void HandOver(Visit& visit, Fields& in)
{
    constexpr int64_t kCostPerOption = 10'000;

    const uint16_t before = in.U16();
    const uint16_t after = in.U16();
    auto& options = ItemIn(visit, before).options;
    // Only options other than 0 cost something: four entries of which one is 0 make 3 * 10,000 =
    // 30,000.
    Pay(visit, kCostPerOption * (std::ssize(options) - std::ranges::count(options, 0)));
    // The exchange empties the first item's options as it hands them on, and whatever options the
    // second item had are replaced.
    ItemIn(visit, after).options = std::exchange(options, {});
    ShowSlot(visit, before);
    ShowSlot(visit, after);
    visit.Send(ReplyTo(in).U8(1));
}

void FillCube(Visit& visit, Fields& in)
{
    uint8_t left = in.U8();
    // This is settled before the loop counts left down to 0. An empty cube yields 0, which the
    // reply still reports; a filled one yields the same pearl whatever went in.
    const int32_t yield = left == 0 ? 0 : kPearl;
    for (; left > 0; --left)
    {
        const uint16_t slot = in.U16();
        // The count comes from the slot itself, so the whole stack goes.
        Take(visit, slot, ItemIn(visit, slot).count);
    }
    if (yield != 0)
        Give(visit, {yield});
    visit.Send(ReplyTo(in).I32(yield));
}

}  // namespace

void OnMaking(Visit& visit, uint8_t sub, Fields& in)
{
    switch (sub)
    {
    case kMake:
    case kMakeRare:
    case kMakeJewel:
    case kMakeRareJewel: return Make(visit, static_cast<Sub>(sub), in);
    case kMix: return Mix(visit, in);
    case kHandOver: return HandOver(visit, in);
    case kOpenCube:
    case kCloseCube: return visit.Send(ReplyTo(in));
    case kFillCube: return FillCube(visit, in);
    default: return Unscripted(visit, in);
    }
}

}  // namespace stand_in
