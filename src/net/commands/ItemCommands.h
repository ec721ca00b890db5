/*
 * Scoped one-byte enums number the sub-commands of the commands that deal with items and money.
 * CPacketHandler's constructor, for one, sends OtherItemsSub::Permit. Numbers overlap between the
 * enums: 1 is PickUp in ItemSub, Present in GroundSub and Load in QuickSlotSub, so the command
 * byte must be known first.
 */
#pragma once

#include <cstdint>

// The second byte of Command::ItemAction, GroundItems, QuickSlots, BagSlot, Inven2Slot, OtherItems and Money.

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
    Look = 17,
    Detection = 18,
    Dice = 21,
    StartPeriod = 22,
    RemainingTime = 25,
    AskStart = 32,
    EquipTimed = 33,
    SwapTimed = 34,
    Effect = 35,
    SavePlace = 36,
    Return = 37,
    Notice = 38,
    FillBottle = 39,
    Destroy = 48,
    QuickStripToBag = 64,
    Appraise = 65,
    OpenRandomBox = 66,
};

enum class GroundSub : uint8_t
{
    Present = 1,
    Drop = 2,
    Owner = 3,
    Gone = 4,
};

enum class QuickSlotSub : uint8_t
{
    Save = 0,
    Load = 1,
};

enum class SortSub : uint8_t
{
    Sort = 1,
    Slot = 2,
};

enum class OtherItemsSub : uint8_t
{
    View = 1,
    Permit = 2,
};

enum class MoneySub : uint8_t
{
    Deposit = 1,
    Withdraw = 2,
};
