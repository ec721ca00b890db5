#pragma once

#include <cstdint>

enum class EntityKind
{
    MyPlayer = 0,
    Player = 1,
    Npc = 2,
    Animal = 3,
    Pet = 4,
    Companion = 5,
    House = 6,
};

enum class LifeState
{
    Normal = 0,
    Weakened = 1,  // only an appear record gives this
    Dying = 2,     // the death has been ordered
    Dead = 3,      // the death has been played
    Gone = 4,      // the body has faded, and its manager deletes it
};

enum class FadeState
{
    StartFadeIn = 0,
    FadingIn = 1,
    Shown = 2,
    StartFadeOut = 3,
    FadingOut = 4,
    Faded = 5,
};

enum class MoveMode : uint8_t
{
    Stopped = 0,
    Walk = 1,
    Run = 2,
    FastRun = 3,  // only on the wire; a character keeps it as Run
    LightStep = 4,
};

// How a character fights, by the weapon that it holds.
enum class AttackKind
{
    Unarmed = 0,
    Sword = 1,
    Sabre = 2,
    Bow = 3,
    Spear = 4,
    Gauntlet = 5,  // worn as body parts
    Thrown = 6,    // the weapon itself flies to the target
    Staff = 7,
    Claw = 8,
    TwinBlades = 9,
    Fan = 10,  // this and the next launch a projectile
    Charm = 11,
    Tool = 12,
    HeavyTool = 13,
};
constexpr int kAttackKindCount = 14;

// What the local player is to another character.
enum class Relation
{
    Neutral = 0,
    Hostile = 1,
    Friendly = 2,  // or itself
    NeutralObject = 4,
};

enum class GMMode : uint8_t
{
    None = 0,
    Visible = 1,
    Invisible = 2,
    Quiet = 3,  // shows no level-up
    Untargetable = 4,
};

enum class NpcType
{
    Fixed = 21,  // never turns
    Occupation = 24,
    Gate = 29,
    SiegeObject = 30,
    SiegeCore = 31,
    SideMarked = 32,
    SecretHealth = 34,  // the target plate gives no figures
    None = 99,
    Creature = 255,  // what the target plate is told for a pet
};

// Why a character's plate is up, which decides its bars.
enum class MarkMode
{
    Hover = 0,
    Enemy = 1,
    Self = 2,
    Neutral = 3,
    EnemyAgain = 4,  // selected while it was the target already
    Ally = 5,
};

enum class ShopState
{
    None = 0,
    Selling = 2,
    Preparing = 3,
};

// The kind byte of a buff's row. Kinds that only show an effect have no name.
enum class BuffKind : uint8_t
{
    Detection = 1,
    Stealth = 2,
    WeaponGlow = 3,
    Shield = 4,
    Halo = 5,
    Stunned = 6,
    Frozen = 7,
    Rooted = 8,
    Confused = 9,
    Silenced = 10,
    Blinded = 16,
    RootedAndSilenced = 22,
    ConfusedAndBlinded = 23,
    Protection = 26,
    Form = 27,
};

// A character's places for lasting effects; each is a row of the character status table.
enum class StateSlot
{
    GameMaster = 0,
    AuraLevel100 = 1,
    BodySizeNormal = 2,
    BodySizeChanged = 3,
    BodySizeChangedSecond = 4,
    Meditation = 5,
    MoveTrail = 6,
    Silenced = 7,
    Rooted = 8,
    Confused = 9,
    Stunned = 10,
    Frozen = 11,
    Shield = 12,
    NpcWeaponGlow = 13,
    Master = 15,
    Halo = 16,
    SizeFirst = 20,
    SizeSecond = 21,
    SizeThird = 22,
    FirstBuff = 23,  // up to 33
    Blinded = 29,
    AuraLevel200 = 44,
    AuraPromoted = 45,
    All = 46,  // only for stopping
};
constexpr int kStateSlotCount = 46;

// A point of a body, as tables name it.
enum class BodyPoint : uint8_t
{
    Feet = 0,
    Top = 1,
    Middle = 2,
    Quarter = 3,
};

constexpr int kNoClass = 255;
constexpr int kNoCamp = 0;
constexpr int kNeutralObjectCamp = -9999;

// A killer of players, whose name is red to all.
constexpr bool IsPKCamp(int camp)
{
    return camp >= 1000 && camp <= 1999;
}
