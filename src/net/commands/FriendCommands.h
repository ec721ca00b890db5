#pragma once

#include <cstdint>

// The second byte of Command::Friends and Command::WebAnswer.

enum class FriendSub : uint8_t
{
    Add = 3,
    Remove = 4,
    Memo = 5,
};

enum class WebAnswerSub : uint8_t
{
    NameCheck = 1,  // is there such a character?
    BlogPage = 2,
};
