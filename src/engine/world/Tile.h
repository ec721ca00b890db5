#pragma once

#include <cstdint>

// World units along a tile's side.
constexpr float kTileSize = 2;

// The bits of Tile::flags.
namespace tile_flag
{
constexpr uint8_t kUpperLevel = 0x01;  // objects stand here, and one walks on them
constexpr uint8_t kTwoLevels = 0x02;   // one walks both on the objects and under them
constexpr uint8_t kWalkable = 0x04;
constexpr uint8_t kArcPassable = 0x08;  // can be crossed by a jump or in flight
constexpr uint8_t kSafeZone = 0x20;
}  // namespace tile_flag

// The numbers of Tile::value: what the ground is made of.
namespace tile_value
{
constexpr int kNoTile = -1;
constexpr int kEarth = 0;
constexpr int kGrass = 1;
constexpr int kSand = 2;
constexpr int kWater = 3;  // the river is drawn here
constexpr int kMarsh = 4;
constexpr int kStillWater = 6;  // water to those who stand in it, but no river is drawn
}  // namespace tile_value

// One square of a zone's tile map, as it lies in the file.
struct Tile
{
    // Any of the bits.
    bool Has(uint8_t bits) const { return (flags & bits) != 0; }

    float lowerHeight = 0;
    float upperHeight = 0;
    uint16_t area = 0;  // what the place is for: a house site, a portal, no shops
    uint8_t flags = 0;
    uint8_t value = 0;
};
static_assert(sizeof(Tile) == 12);
