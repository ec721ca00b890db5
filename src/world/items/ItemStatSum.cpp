/*
 * Adds up the stats of an item and of the items set into it. GetStatSum starts from the item's own
 * block, and AddStats then merges in one block for each filled socket.
 */
#include "world/items/ItemStatSum.h"

#include "data/TableMgr.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"

#include <algorithm>

namespace
{
using B = ItemStatBlock;

// Expands to one assignment per listed field. Small integer types are added as int, so the cast
// brings each result back to the type of its field.
template <auto... Fields>
void Add(B& sum, const B& more)
{
    ((sum.*Fields = static_cast<std::remove_reference_t<decltype(sum.*Fields)>>(sum.*Fields + more.*Fields)),
     ...);
}
void AddStats(B& sum, const B& more)
{
    // A field left out of this list keeps the item's own value, and whatever the set items give to
    // it is lost.
    Add<&B::optHidden1, &B::opt55, &B::opt29, &B::opt30, &B::opt31, &B::opt379, &B::opt380, &B::opt381,
        &B::opt36, &B::opt37, &B::opt38, &B::opt40, &B::opt41, &B::opt42, &B::opt44, &B::opt45, &B::opt46,
        &B::opt49, &B::opt50, &B::opt51, &B::opt52, &B::opt53, &B::opt54, &B::opt92, &B::optHidden2,
        &B::optHidden3, &B::opt56, &B::opt57, &B::opt58, &B::opt59, &B::opt60, &B::opt61, &B::opt62,
        &B::opt62Pct, &B::optHidden4, &B::opt63, &B::opt63Pct, &B::optHidden5, &B::opt525, &B::opt64,
        &B::opt65, &B::opt66, &B::opt67, &B::optFlags, &B::optHidden6, &B::optUi734, &B::optUi736,
        &B::optUi735, &B::optUi737>(sum, more);

    // Durations of 30 and 50 give 50, not 80.
    for (const auto duration : {&B::opt39, &B::opt43, &B::opt47})
        sum.*duration = std::max(sum.*duration, more.*duration);
}
}  // namespace

ItemStatBlock GetStatSum(const ItemInstance& item, const ItemTableRow& row)
{
    // A stone's own stats are left out of its sum.
    const bool isStone = IsOneOf(row.kind, item_kind::kUpgradeStone, item_kind::kGreatUpgradeStone);
    ItemStatBlock sum = isStone ? ItemStatBlock{} : row.stats;
    if (row.equipPos == equip_pos::kCounter)
        return sum;

    for (const ItemTableRow* setItem : GetSetItems(item, row))
        AddStats(sum, setItem->stats);
    return sum;
}
