#pragma once

#include <cstdint>

// The second byte of Command::Guild.

enum class GuildSub : uint8_t
{
    Mark = 9,
    OpenStorage = 15,
    MoveStorageItem = 16,
    StorageMoney = 19,
    RentStorage = 27,
    CloseStorage = 28,
};
