#pragma once

#include <cstdint>

// The second byte of Command::ItemCraft.

enum class ItemCraftSub : uint8_t
{
    Change = 1,
    Upgrade = 2,
    Single = 3,
    Melt = 5,
    TakeStonesOut = 6,
    UpgradePet = 8,
    AddOption = 16,
    OpenCube = 19,
    CloseCube = 20,
    OpenSocket = 22,
    ChangeOptions = 23,
    TakeOptionsBack = 24,
    Produce = 32,
    Cook = 33,
    TakeLook = 34,
    RestoreLook = 36,
    UseChangeCharm = 40,
};
