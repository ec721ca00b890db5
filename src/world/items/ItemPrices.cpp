/*
 * Works out what shops pay and ask. An item's value comes from its table row and the items set
 * into it; the player's buff and premium percentages then go on top when selling and come off when
 * buying.
 */
#include "world/items/ItemPrices.h"

#include "base/Math.h"
#include "data/TableMgr.h"
#include "world/Premium.h"
#include "world/ServerList.h"
#include "world/items/ItemRules.h"
#include "world/items/ItemSlots.h"
#include "world/player/MyPlayer.h"

namespace
{
constexpr int kPriceClassFixed = 2;
constexpr float kDiscount = 0.8f;

int PremiumPercent(bool selling)
{
    const auto percentOf = [selling](int code) {
        const PremiumAbilityRow* row = g_pTableMgr->premiumAbilities.Find(code);
        return !row ? 0 : selling ? row->sellPercent : row->buyPercent;
    };

    // Without a row of the player's own, the two linked rows do not count either.
    const PremiumAbilityRow* own = g_pTableMgr->premiumAbilities.Find(g_Premium.abilityRow);
    if (!own)
        return 0;
    return percentOf(own->id) + (IsOnSpecialServer() ? percentOf(own->specialServerRow) : 0) +
           (g_Premium.secondEntitlement != 0 ? percentOf(own->secondEntitlementRow) : 0);
}

int BuffPermille(bool selling)
{
    return g_pMyPlayer ? ToInt(std::round(g_pMyPlayer->GetBuffBonus(selling) * 1000)) : 0;
}
}  // namespace

uint64_t GetItemValue(const ItemInstance& item)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    if (!row)
        return 0;

    uint64_t value = row->baseValue;
    if (item_slot::kGear.Holds(row->equipPos) && item.grade != item_grade::kNoSockets &&
        row->barterItemId == 0)
    {
        const std::vector<const ItemTableRow*> setItems = GetSetItems(item, *row);
        uint64_t sum = 0;
        for (const ItemTableRow* setItem : setItems)
            sum += setItem->baseValue;
        // Two set items worth 8 each make 16 / 8 * 2 = 4 times the base value. A sum below 8
        // divides to 0, and the maximum then keeps the base value.
        value = std::max(value, sum / 8 * setItems.size() * value);
    }
    return IsCountedInPieces(*row) ? value * item.count : value;
}

int64_t GetPriceSurcharge(int priceClass, int64_t price, bool selling)
{
    if (priceClass == kPriceClassFixed || price <= 0)
        return 0;
    // Whole percent only: a buff of 0.055 and a premium of 10 give (55 + 100) / 10 = 15.
    const int percent = (BuffPermille(selling) + 10 * PremiumPercent(selling)) / 10;
    return ToInt<int64_t>(percent * static_cast<double>(price) * 0.01);
}

int64_t GetGoodsPrice(const ItemTableRow& row)
{
    const int64_t price = row.barterCount;
    if (row.barterItemId != 0)
        return price;
    // Buying turns the surcharge into a reduction: at 10 percent, 1000 becomes 900, and the
    // discount makes that 720.
    const int64_t reduced = price - GetPriceSurcharge(row.priceClass, price, false);
    return g_Premium.HasDiscount() ? ToInt<int64_t>(static_cast<double>(reduced) * double{kDiscount})
                                   : reduced;
}

int64_t GetBuyBackPrice(const ItemInstance& item)
{
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    auto paid = static_cast<int64_t>(GetItemValue(item));
    if (row && row->barterItemId == 0)
        paid += GetPriceSurcharge(row->priceClass, paid, true);
    // A value of 1000 with 10 percent on top was paid as 1100 and costs 2200. An unknown item has
    // value 0 and costs nothing.
    return 2 * paid;
}
