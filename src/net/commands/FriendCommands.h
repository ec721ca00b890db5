#pragma once

#include <cstdint>

// The second byte of Command::Friends and Command::WebAnswer.

enum class FriendSub : uint8_t
{
    Add = 3,
    Remove = 4,
    Memo = 5,
};

enum class MessengerNameSub : uint8_t
{
    AddFriend = 1,
    Find = 2,
};
