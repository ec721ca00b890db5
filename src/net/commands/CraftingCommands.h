#pragma once

#include <cstdint>

// The second byte of Command::ItemCraft.

enum class ItemCraftSub : uint8_t
{
    Change = 1,
    Combine = 2,
    Single = 3,
    OpenCube = 19,
    CloseCube = 20,
    ChangeDress = 34,
    ChangeSecond = 40,
};
