#pragma once

#include <cstdint>

// The second byte of Command::Mail.

enum class MailSub : uint8_t
{
    List = 1,
    Read = 2,
    Send = 3,
    Delete = 4,
    Change = 5,
    Attach = 6,
    Detach = 7,
    TakeMoney = 9,
    Return = 16,
    TakeAttachments = 21,
};
