/*
 * Loads the sample tables from a temporary installation and checks them against each other. The
 * first test follows the ids that rows hold for other tables and gathers those that lead nowhere;
 * the second compares what a merchant pays for goods with what he asks. Both work on plain table
 * data, without a running game.
 */
#include "data/TableMgr.h"
#include "platform/Files.h"
#include "tests/support/TempInstallation.h"
#include "world/items/ItemInstance.h"
#include "world/items/ItemPrices.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace
{

// The rows of one topic name those of others: a slip shows as an empty cell or a nameless monster.
TEST(SampleTables, NameOnlyWhatExists)
{
    // Has to live until the end of the test, since the icon files are looked up in it after the
    // tables are loaded.
    const TempInstallation installation(TempInstallation::Contents::Sample);
    CTableMgr tables;
    tables.LoadGameTables(0);

    std::vector<std::string> missing;
    // An id of 0 stands for no reference and is passed over. Others that are not found are noted
    // with the row that names them, so that one run shows all slips at once.
    const auto find = [&](const auto& table, const auto& row, const auto&... ids) {
        const auto check = [&](int32_t id) {
            if (id != 0 && !table.Find(id))
                missing.push_back(fmt::format("{} {}: {} {}", row.kTableName, row.id, table.Name(), id));
        };
        (check(ids), ...);
    };
    // For columns that hold a list of ids; each one goes through find and so follows the same rule
    // for 0.
    const auto findAll = [&](const auto& table, const auto& row, const auto& ids) {
        for (const int32_t id : ids)
            find(table, row, id);
    };

    const auto& items = tables.items;
    // The word null in this column marks an item without an icon, not a file of that name.
    for (const ItemTableRow& row : items)
        if (row.iconFile != "null" && !platform::FileExists(row.iconFile))
            missing.push_back(fmt::format("{} {}: {}", row.kTableName, row.id, row.iconFile));
    for (const ProductionRow& row : tables.productions)
    {
        findAll(items, row, row.materialIds);
        find(items, row, row.productId);
    }
    for (const CookRow& row : tables.cooking)
    {
        findAll(items, row, row.ingredientIds);
        find(items, row, row.productId);
    }
    for (const ItemMixRow& row : tables.itemMixes)
    {
        findAll(items, row, row.itemIds);
        find(items, row, row.resultId);
    }
    // The row's own id is an item as well, so it is looked up along with the materials and the
    // product. Both making tables share this check.
    const auto checkMakings = [&](const auto& makings) {
        for (const ItemMakingRow& row : makings)
            find(items, row, row.id, row.materials[0].itemId, row.materials[1].itemId, row.extraItemId,
                 row.productId);
    };
    checkMakings(tables.itemMakings);
    checkMakings(tables.itemMakingsPI);
    for (const ShopRow& row : tables.shops)
        findAll(tables.shopPages, row, row.pageIds);
    for (const ShopPageRow& row : tables.shopPages)
        for (const ShopGood& good : row.goods)
            find(items, row, good.itemId);
    for (const CashGoodsRow& row : tables.cashGoods)
        find(items, row, row.itemId);
    // An entry may name another drop row or an item. The drops are tried first, and what is in
    // neither table is reported as a missing item.
    for (const DropItemRow& row : tables.drops)
        for (const int32_t entry : row.entries)
            if (!tables.drops.Find(entry))
                find(items, row, entry);
    for (const NpcTableRow& row : tables.npcs)
        find(tables.drops, row, row.dropId);
    for (const NpcPositionRow& row : tables.npcPositions)
    {
        find(tables.npcs, row, row.npcId);
        find(tables.zones, row, row.zoneId);
    }
    // A save point has the id of its zone, so its own id is what has to be found there.
    for (const SavePointRow& row : tables.savePoints)
        find(tables.zones, row, row.id);
    for (const QuestListRow& row : tables.questNpcs)
        find(tables.npcs, row, row.offeredNpcId, row.runningNpcId);
    for (const PriceTableRow& row : tables.eventPrices)
        findAll(items, row, row.coinItemIds);

    EXPECT_THAT(missing, testing::IsEmpty());
}

TEST(SampleTables, NoMerchantPaysWhatIsAsked)
{
    const TempInstallation installation(TempInstallation::Contents::Sample);
    CTableMgr tables;
    tables.LoadGameTables(0);
    for (const ShopPageRow& page : tables.shopPages)
        for (const ShopGood& good : page.goods)
        {
            // Goods without a row are left to the test above, and what may not be sold cannot
            // bring the player a profit.
            const ItemTableRow* row = tables.items.Find(good.itemId);
            if (!row || !row->sellAllowed)
                continue;
            const ItemTableRow* payment = tables.items.Find(row->barterItemId);
            // The price is a count of the payment item times that item's own count, or times 1 if
            // there is no such item. With 3 and 100 the merchant asks 300, so the goods may be
            // worth 150 at most. The first factor is widened before the multiplication, so that
            // large counts do not overflow.
            const int64_t asked = int64_t{row->barterCount} * (payment ? payment->barterCount : 1);
            EXPECT_LE(2 * static_cast<int64_t>(GetItemValue({.itemId = row->id})), asked) << row->name;
        }
}

}  // namespace
