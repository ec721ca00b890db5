/*
 * Numbers the item crafting operations in a scoped one-byte enum. The values go over the wire and
 * have gaps, so each is written out and must not be renumbered.
 */
#pragma once

#include <cstdint>

// The second byte of Command::ItemCraft.

enum class ItemCraftSub : uint8_t
{
    GainItem = 1,
    Upgrade = 2,
    ChangeForMoney = 3,
    Make = 4,
    Melt = 5,
    TakeStonesOut = 6,
    Mix = 7,
    UpgradePet = 8,
    MakeWithStones = 9,
    AddOption = 16,
    HandOver = 18,
    OpenCube = 19,
    CloseCube = 20,
    FillCube = 21,
    OpenSocket = 22,
    ChangeOptions = 23,
    TakeOptionsBack = 24,
    Produce = 32,
    Cook = 33,
    TakeLook = 34,
    RestoreLook = 36,
    MakeFine = 37,
    MakeFineWithStones = 38,
    UseChangeCharm = 40,
};
