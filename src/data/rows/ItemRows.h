#pragma once

#include "data/rows/ItemStatBlock.h"

// Two model files: a part or plug, and the overlay that takes the upgrade texture. "null": none.
struct ModelPair
{
    COLUMN_GROUP();
    COLUMN(std::string, body);
    COLUMN(std::string, overlay);
};

struct ItemTableRow
{
    TABLE_ROW("tb_ItemTable_Normal");
    COLUMN(int32_t, id);
    COLUMN(std::string, name);
    COLUMN(std::string, affixText);    // what an option item adds to its owner's name line
    COLUMN(std::string, optionText);   // the line shown for it as an extra option
    COLUMN(std::string, description);  // lines parted by '|'; "null": none
    COLUMN(std::string, iconFile);     // a layout; "null": none
    COLUMN(uint8_t, kind);
    COLUMN(uint8_t, subKind);
    COLUMN(uint8_t, nameGrade);   // 162 to 167 colour the name
    COLUMN(uint16_t, itemLevel);  // 1 to 500, a tier to each hundred
    COLUMN(uint16_t, equipPos);   // a player slot id; 11 stacks, 12 is a counter item
    COLUMN(int32_t, setId);       // 0: no set piece

    // Looks
    COLUMN(std::string, groundModel);  // lying in the world, or thrown
    COLUMN(ModelPair, model);
    COLUMN(ModelPair, promotedModel);    // for a pet in the shape of a promoted class
    COLUMN(ModelPair, appearanceModel);  // for a pet in human shape, without an appearance row
    COLUMNS(ModelPair, petModels, 5);    // by the pet's model kind, less one
    COLUMN(uint8_t, petKind);            // the PetTableRow::kind that can wear it
    COLUMN(uint16_t, decalIndex);        // where a guild costume carries the emblem; 0: nowhere
    COLUMN(uint8_t, tier2Excluded);      // 1: classes of the second promotion do not show it
    COLUMN(int32_t, missileId);
    COLUMN(int32_t, useEffect);

    // Requirements
    COLUMN(uint8_t, classReq);
    COLUMN(uint8_t, classLineRule);  // 1 excludes class line 4, 2 requires it
    COLUMN(uint8_t, groupReq);
    COLUMN(uint8_t, rankReq);
    COLUMN(uint32_t, levelReq);
    COLUMN(uint32_t, levelMax);  // 0: none
    COLUMNS(uint16_t, statReq, 6);

    // Use
    COLUMN(uint8_t, periodType);     // 0 permanent, 1 counted in minutes, 2 to 4 limited periods
    COLUMN(uint32_t, duration);      // minutes, of the period or the cool-down
    COLUMN(uint8_t, useRule);        // 1 not while the player is in another shape, 2 only then
    COLUMN(uint16_t, kindValue);     // shown for kind 162
    COLUMN(uint32_t, kindAmount);    // shown for kinds 192 and 194 to 196
    COLUMN(uint16_t, defaultCount);  // of a new instance
    COLUMN(int32_t, skillId);        // cast by kind 180
    COLUMN(int32_t, houseId);        // placed by kind 239
    COLUMN(uint8_t, petVariant);     // of kind 223: 1 feeds pets above 100

    // Crafting
    COLUMN(uint32_t, upgradesNeeded);  // that gear has before this material may upgrade it further
    COLUMN(int32_t, upgradeClass);     // an aid and its materials must both have one, or neither
    COLUMN(uint8_t, socketRule);       // 0: gear that takes no sockets
    COLUMN(uint8_t, costFactor);       // x the base value is what a socket costs
    COLUMN(uint16_t, handoverValue);   // 0: its options cannot be handed over
    COLUMN(uint16_t, cubeValue);       // 0: does not go into the cube
    COLUMN(int32_t, exemption);        // not 0: an item change may take it although it is bound
    COLUMN(int32_t, changeAllowed);    // 0: no item change takes it
    COLUMN(uint8_t, pairMatch);        // two of kind 100 must share it to be combined

    // Trade
    COLUMN(uint32_t, baseValue);    // also the most that a counter item holds
    COLUMN(int32_t, barterItemId);  // what a shop takes for it; 0: money
    COLUMN(int32_t, barterCount);   // the shop price
    COLUMN(uint8_t, sellDivisor);   // 0 counts as 1
    COLUMN(uint8_t, priceClass);    // 2: no surcharge
    COLUMN(uint8_t, tradeRule);     // 0 and 2 bound, 1 free, 3 from level 40, 4 not by auction
    COLUMN(uint8_t, sellAllowed);
    COLUMN(uint8_t, dropAllowed);
    COLUMN(uint8_t, canLock);
    COLUMN(uint8_t, inSearch);

    // Values
    COLUMNS(uint32_t, avgStat, 3);  // shown as their average
    COLUMN(uint16_t, lowStat);
    COLUMN(uint16_t, highStat);
    COLUMN(ItemStatBlock, stats);
    COLUMN(uint8_t, extraOptionSlots);
    COLUMN(uint8_t, gradeCode);    // 1 to 5 name gradeRateA
    COLUMN(uint16_t, gradeRateA);  // per mille, as are the next three
    COLUMN(uint16_t, gradeRateB);
    COLUMN(uint16_t, rateA);
    COLUMN(uint16_t, rateB);
    COLUMN(uint8_t, hideRates);
    COLUMN(uint8_t, ratePercent);
    COLUMN(uint8_t, weaponPercent);  // the character sheet shows what it lacks to 100
    COLUMN(uint8_t, chanceA);        // per cent
    COLUMN(uint8_t, chanceB);
    COLUMN(uint8_t, chanceC);
    COLUMNS(uint8_t, couponBonus, 5);  // per cent, in the order shown
};

// How an item looks on each class; by item id.
struct ItemAppearanceRow
{
    TABLE_ROW("tb_ItemTable_appearance");
    COLUMN(int32_t, id);
    COLUMNS(ModelPair, models, 8);  // for the classes 53, 54, 56, 57, 59, 52, 50, 51 and their promotions
};

// What NPCs wear and wield.
struct NpcItemRow
{
    TABLE_ROW("tb_ItemTable_NPC");
    COLUMN(int32_t, id);
    COLUMN(std::string, modelFile);  // a part or a plug
    COLUMN(uint8_t, kind);           // the item kind of a weapon
    COLUMN(float, reach);
};

// The overlay texture of an upgrade level, which is also the dye of a pet's costume.
struct UpgradeTextureRow
{
    TABLE_ROW("tb_UpgradeTex_Table");
    COLUMN(int32_t, id);
    COLUMN(std::string, file);
};

// The outcome of an appraisal. The values are named after the texts that label them.
struct ItemJudgementRow
{
    TABLE_ROW("tb_ItemJudgement");
    COLUMN(int32_t, id);
    COLUMN(std::string, judgePrefix);
    COLUMN(uint32_t, judgeRangeBonus);
    COLUMN(uint16_t, judgeVal3115);
    COLUMN(uint16_t, judgeVal3125);
    COLUMN(uint16_t, judgeVal3126);
    COLUMN(uint16_t, judgeVal3127);
    COLUMN(uint32_t, judgeAvgBonus);
    COLUMN(uint32_t, judgeBonus63);
    COLUMN(uint32_t, judgeBonus51);
    COLUMN(uint32_t, judgeBonus53);
    COLUMN(uint16_t, judgeVal3114);
    COLUMN(uint32_t, judgeVal3120);
    COLUMN(uint16_t, judgeBonus379);
    COLUMN(uint16_t, judgeBonus380);
    COLUMN(uint16_t, judgeBonus381);
    COLUMN(float, judgeVal3113);
    COLUMN(uint8_t, judgeColour);  // 162 green, 163 yellow, any other pink
};

// The bonuses of a set are the stat blocks of option items.
struct ItemSetRow
{
    TABLE_ROW("tb_ItemSet");
    COLUMN(int32_t, id);
    COLUMN(uint8_t, stageCount);  // a damaged table may claim more than there are
    COLUMNS(uint16_t, stageOptionId, 12);
    COLUMNS(uint16_t, fullSetOptionId, 5);  // 0 ends the list
};

// By the player's premium code.
struct PremiumAbilityRow
{
    TABLE_ROW("tb_premiumability");
    COLUMN(int32_t, id);
    COLUMN(uint8_t, sellPercent);  // the surcharge when the player sells
    COLUMN(uint8_t, buyPercent);
    COLUMN(uint8_t, specialServerRow);      // adds its percentage on a special server
    COLUMN(uint8_t, secondEntitlementRow);  // adds its percentage for a second entitlement
};

// What opening a gambling item costs; by item id.
struct GamblingItemRow
{
    TABLE_ROW("tb_GamblingItem");
    COLUMN(int32_t, id);
    COLUMNS(float, amount, 2);
    COLUMN(uint32_t, money);
};

// Only whether an item has a row matters to the client.
struct GambleRateRow
{
    TABLE_ROW("tb_gamblerate");
    COLUMN(int32_t, id);
};

// The types and order of these columns are shared with existing data files. Row 0 holds the notice.
struct CashGoodsRow
{
    TABLE_ROW("tb_cashshop");
    COLUMN(int32_t, id);
    COLUMN(int32_t, itemId);
    COLUMN(uint32_t, unused0);
    COLUMN(std::string, descText1);
    COLUMN(std::string, descText2);
    COLUMN(uint8_t, tab0Key);
    COLUMN(uint32_t, unused1);
    COLUMN(uint8_t, tab1Key);
    COLUMN(uint32_t, stockCount);  // overwritten by the server's reports
    COLUMN(uint32_t, saleStart);   // yyyymmdd
    COLUMN(uint32_t, saleEnd);
    COLUMN(uint8_t, unused2);
    COLUMN(uint8_t, onSale);
    COLUMN(int16_t, unused3);
};
