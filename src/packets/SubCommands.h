/*
 * Scoped one-byte enumerations whose values are the numbers that go on the wire, so a changed
 * value changes what is asked of the server. A number has a meaning only within its own
 * enumeration: 1 is Open in CashShopSub, PickUp in ItemSub and Buy in NpcShopSub.
 */
#pragma once

#include <cstdint>

// The second byte of a body, by command. A request and its reply mostly share it.

enum class TradeSub : uint8_t
{
    Cancel = 3,
    TakeBack = 7,
};

enum class ItemCraftSub : uint8_t
{
    OpenCube = 19,
    CloseCube = 20,
};

enum class CashShopSub : uint8_t
{
    Open = 1,
    Close = 2,
};

enum class ItemSub : uint8_t
{
    PickUp = 1,
    ThrowAway = 2,
    Move = 3,
    Use = 4,
    SwitchWeapon = 5,
    Merge = 6,
    Swap = 7,
    Gamble = 8,
    Split = 9,
    Reset = 16,
    Dice = 21,
    StartPeriod = 22,
    EquipTimed = 33,
    SwapTimed = 34,
    Destroy = 48,
    QuickStripToBag = 64,
    Appraise = 65,
    OpenRandomBox = 66,
};

enum class PersonShopSub : uint8_t
{
    Buy = 4,
};

enum class NpcServiceSub : uint8_t
{
    Confirm = 34,
};

enum class NpcShopSub : uint8_t
{
    Buy = 1,
    Sell = 2,
};

enum class SortSub : uint8_t
{
    Sort = 1,
};

enum class GuildSub : uint8_t
{
    MoveStorageItem = 16,
};

enum class ServerMoveSub : uint8_t
{
    Open = 1,
};
