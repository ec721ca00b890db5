#pragma once

#include <cstdint>

// The second byte of Command::Guild.

enum class GuildSub : uint8_t
{
    Create = 1,
    Invite = 3,
    AnswerRecommendation = 4,
    Leave = 6,
    Expel = 7,
    Mark = 9,
    ChangeEmblem = 11,
    OpenStorage = 15,
    MoveStorageItem = 16,
    StorageMoney = 19,
    RentStorage = 27,
    CloseStorage = 28,
    AppointLeader = 48,
    AppointMember = 49,
    Donate = 50,
    Memo = 179,
};
