#pragma once

#include "data/Columns.h"

// A category of the production window, or a recipe of the category above it.
struct ProductionRow
{
    TABLE_ROW("tb_production");
    COLUMN(int32_t, id);
    COLUMN(std::string, name);
    COLUMN(uint8_t, kind);  // of a category, the kind of production that offers it; 0: a recipe
    COLUMNS(int32_t, materialIds, 6);
    COLUMNS(uint16_t, materialCounts, 6);
    COLUMN(int32_t, productId);
    COLUMNS(int32_t, sounds, 3);  // failure, success, great success
    COLUMN(uint32_t, cost);       // of one product
    COLUMN(uint8_t, oneAtATime);  // not 0: the player picks the first material, and makes one product
};

// A category of the cook, whose id is a multiple of 10000, or one of its dishes, which follow it without
// gaps.
struct CookRow
{
    TABLE_ROW("tb_CookTable");
    COLUMN(int32_t, id);
    COLUMN(std::string, name);
    COLUMN(std::string, description);  // "null": none
    COLUMNS(int32_t, ingredientIds, 7);
    COLUMNS(uint16_t, ingredientCounts, 7);
    COLUMN(int32_t, productId);
    COLUMN(uint32_t, cost);  // of one portion
};

struct MakingMaterial
{
    COLUMN_GROUP();
    COLUMN(int32_t, itemId);
    COLUMN(uint16_t, count);
};

// What can be made of an item; by that item's id.
struct ItemMakingRow
{
    TABLE_ROW("tb_ItemMaking");
    COLUMN(int32_t, id);
    COLUMNS(MakingMaterial, materials, 2);
    COLUMN(int32_t, extraItemId);  // 0: none
    COLUMN(uint8_t, classRule);    // 1 and 20 anyone, 29 ranks 25 and 26, 30 ranks from 30 on
    COLUMN(int32_t, cost);
    COLUMN(int32_t, productId);
};

// The second table of the same kind, for two of the four ways of making.
struct ItemMakingPIRow : ItemMakingRow
{
    static constexpr const char* kTableName = "tb_ItemMakingPI";
};

// A recipe that mixes three items into one.
struct ItemMixRow
{
    TABLE_ROW("tb_ItemMakingEx");
    COLUMN(int32_t, id);
    COLUMNS(int32_t, itemIds, 3);
    COLUMN(int32_t, resultId);
    COLUMN(uint8_t, listFlag);  // 0 listed, 1 shown alone by the recipe item of the same id, else never
};

// What melting an item costs; by item id.
struct ItemMeltingRow
{
    TABLE_ROW("tb_itemmelting");
    COLUMN(int32_t, id);
    COLUMN(uint8_t, classRule);  // from 30 on, the player's rank must be 30 or more
    COLUMN(int32_t, cost);
    COLUMN(uint8_t, anyItem);  // 1: holds for other item ids too
};
