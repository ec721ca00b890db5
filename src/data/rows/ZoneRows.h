#pragma once

#include "data/Columns.h"

enum class ZoneType : uint8_t
{
    Ordinary = 0,
    Contested = 1,    // the world map shows it through its linked zone
    Home = 2,         // inside a house, where it is always noon
    Battle = 3,       // no warping, no personal shops
    Cooperative = 4,  // players are no targets
    Arena = 5,
};

enum class ZoneScaleRule : int32_t
{
    Natural = 0,
    Shrunk = 1,   // ten body-scale steps smaller
    Uniform = 2,  // everyone at step 0
};

// Values of ZoneTableRow::byMove.
namespace zone_move
{
inline constexpr uint8_t kWalkingOnly = 0;
inline constexpr uint8_t kNoLightStep = 1;
}  // namespace zone_move

// The types and order of these columns are shared with existing data files: give a new field one
// of the unused places.
struct ZoneTableRow
{
    TABLE_ROW("tb_ZoneTable");
    COLUMN(int32_t, id);
    COLUMN(std::string, name);
    COLUMN(int32_t, reviveRule);  // 0 enables the third button of the revival menu
    COLUMN(ZoneScaleRule, scaleRule);
    COLUMN(int32_t, menuKind);      // 1 and 2 change what the system menu's third button chooses
    COLUMN(uint8_t, sizeExponent);  // the zone is 256 << this units across; also the kind of its map
    COLUMN(uint8_t, fightKind);     // 0 (peaceful) to 4; some servers override it
    COLUMN(uint8_t, byMove);        // 0 no run toggle, 1 running, 2 and up also the move mode
    COLUMN(uint8_t, lightLevel);    // grey level of players and creatures
    COLUMN(uint8_t, npcLightLevel);
    COLUMN(uint8_t, mapLight);  // handed to the map lights
    COLUMN(ZoneType, zoneType);
    COLUMN(int32_t, houseClass);  // which houses may be placed; 1 is a housing zone
    COLUMN(std::string, terrainFile);
    COLUMN(std::string, objectFile);
    COLUMN(std::string, mapImage);
    COLUMN(std::string, loadingImage);
    COLUMNS(std::string, unusedText, 3);
    COLUMN(uint16_t, sightDistance);
    COLUMN(uint16_t, shapeDistance);
    COLUMN(uint16_t, grassDistance);
    COLUMN(uint16_t, unusedShort);
    COLUMN(uint8_t, viewOverride);  // not 0: the three distances replace the player's options
    COLUMN(uint8_t, showServerInfo);
    COLUMN(uint8_t, channelHidden);
    COLUMN(uint8_t, dimsOptions);  // 1 greys some tooltip lines
    COLUMN(uint8_t, itemBlock);    // 2: warp items do nothing
    COLUMN(uint8_t, warpAllowed);  // 0 refuses teleport items and saving a teleport place
    COLUMN(int32_t, level);
    COLUMN(uint8_t, linkedZone);  // 0: none
    COLUMN(uint8_t, warpRule);    // 0 no target of the world map; 1 to 5 by class tier
    COLUMN(int32_t, maxLevel);
    COLUMNS(int32_t, unusedInt, 3);
    COLUMN(uint8_t, autoHunting);          // 1 allowed
    COLUMNS(std::string, description, 2);  // "null" or "NULL": none
    COLUMN(uint8_t, noShop);               // 1 forbids a personal shop
    COLUMN(uint8_t, petRule);              // 2 forbids pet actions
    COLUMN(uint8_t, unusedByte);
};

// A zone that teleport items offer; by zone id.
struct SavePointRow
{
    TABLE_ROW("tb_SavePoint");
    COLUMN(int32_t, id);
    COLUMN(uint8_t, listed);
    COLUMN(uint8_t, factionRule);
    COLUMN(uint8_t, tierRule);
};
