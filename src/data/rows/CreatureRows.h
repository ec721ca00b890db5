#pragma once

#include "data/rows/Growth.h"
#include "data/rows/PlayerRows.h"

struct NpcTableRow
{
    TABLE_ROW("tb_NPCTable");
    COLUMN(int32_t, id);
    COLUMN(std::string, name);
    COLUMN(uint8_t, npcType);  // 29: a gate
    COLUMN(int32_t, level);
    COLUMN(uint8_t, levelColour);  // 1 to 3: the name is coloured by the level
    COLUMN(uint8_t, nameFlag);
    COLUMN(uint8_t, skillFlag);  // 1: a target for skills of NPC-type rule 4
    COLUMN(uint8_t, signboardMode);
    COLUMN(uint8_t, openState);  // the state in which a gate stands open
    COLUMN(std::string, modelFile);
    COLUMNS(std::string, parts, 3);
    COLUMNS(int32_t, equipment, 2);  // NpcItemRow ids
    COLUMN(uint16_t, scalePercent);  // 0: 100
    COLUMN(uint8_t, height);
    COLUMN(uint8_t, size);
    COLUMN(float, reach);
    COLUMN(int32_t, missileId);
    COLUMN(int32_t, dropId);
    COLUMN(std::string, portraitImage);
    COLUMN(std::string, mapMarkFile);  // a layout
    COLUMNS(int32_t, hitEffects, kHitEffectCount);
};

// Where NPCs stand and monsters appear. Ids run from 1 without gaps.
struct NpcPositionRow
{
    static constexpr float kAngleOfMapRows = 362;

    TABLE_ROW("tb_NPCPositionTable");
    COLUMN(int32_t, id);
    COLUMN(int32_t, zoneId);
    COLUMN(int32_t, npcId);
    COLUMN(float, angle);  // degrees, or kAngleOfMapRows for a place that the maps mark
    COLUMN(float, x0);     // the corners of the area; the first is an NPC's place
    COLUMN(float, z0);
    COLUMN(float, x1);
    COLUMN(float, z1);
    COLUMN(uint8_t, count);
    COLUMN(uint8_t, kind);   // 2: monsters
    COLUMN(int32_t, realm);  // of the battle realms, from 1
};

enum class PetType : uint8_t
{
    Basic = 0,  // the one that is ridden
    Fighter = 1,
    Companion = 3,
    FighterEx = 4,
};

// Two values of a pet that its level leaves alone. What it wears adds to the second.
struct PetFixedPair
{
    COLUMN_GROUP();
    COLUMN(uint8_t, plain);
    COLUMN(uint8_t, raised);
};

// Pets and companions; a pet's id is that of its item.
struct PetTableRow
{
    TABLE_ROW("tb_PetTable");
    COLUMN(int32_t, id);
    COLUMN(std::string, petName);
    COLUMN(std::string, petIconFile);
    COLUMN(PetType, petType);
    COLUMN(uint8_t, kind);       // which equipment fits
    COLUMN(uint8_t, modelKind);  // 1 to 5: which of that equipment's models
    COLUMN(uint8_t, petGroupReq);
    COLUMN(uint8_t, petGrade);
    COLUMN(uint8_t, petBaseLevel);  // at which the stats have their base values
    COLUMN(uint32_t, petShopPrice);
    COLUMN(uint32_t, petValue);
    COLUMNS(Growth<uint16_t>, gauges, 2);  // the most that each holds
    COLUMNS(Growth<uint16_t>, stats, 6);
    COLUMNS(PetFixedPair, fixedPairs, 3);
    COLUMN(std::string, modelFile);
    COLUMNS(std::string, parts, 6);  // "null": none
    COLUMNS(uint16_t, look, 2);
    COLUMN(float, walkSpeed);  // anything faster is a run
    COLUMN(float, runSpeed);
    COLUMN(uint8_t, searchRange);
    COLUMN(uint8_t, summoned);
    COLUMN(uint8_t, action);
    COLUMNS(int32_t, skillIds, 4);  // 0: none
};

// By pet level.
struct PetExpRow
{
    TABLE_ROW("tb_PetEXPTable");
    COLUMN(int32_t, id);
    COLUMNS(uint32_t, experience, 10);

    // What a pet of the grade needs to pass the level.
    uint32_t ForGrade(uint8_t petGrade) const
    {
        const size_t column = petGrade + 2u;
        return column < experience.size() ? experience[column] : 0;
    }
};

// A creature that is only scenery. Its files are stems within the character folder.
struct AnimalTableRow
{
    TABLE_ROW("tb_Animal_Table");
    COLUMN(int32_t, id);
    COLUMN(float, scale);
    COLUMN(float, speed);
    COLUMN(std::string, jointStem);
    COLUMN(std::string, animationStem);
    COLUMN(std::string, partStem);
};

// The id is the one that the creature has in the world.
struct AnimalPositionRow
{
    TABLE_ROW("tb_AnimalPos_Table");
    COLUMN(int32_t, id);
    COLUMN(int32_t, animalId);
    COLUMN(float, x);
    COLUMN(float, z);
    COLUMN(uint8_t, wanderRadius);
};

struct HouseTableRow
{
    TABLE_ROW("tb_House_NPCTable");
    COLUMN(int32_t, id);
    COLUMN(std::string, name);
    COLUMN(std::string, modelFile);
    COLUMN(std::string, partFile);
    COLUMN(int32_t, kind);       // 1 to 3; 1 has a name plate and can be entered
    COLUMN(int32_t, footprint);  // cells to a side
    COLUMN(int32_t, motion);     // what its owner does at it: a HouseMotion
    COLUMN(int32_t, function);   // what a click asks the server for; 0: nothing
    COLUMN(int32_t, functionValue);
    COLUMN(int32_t, rest);  // that its visitors find there
};
