#pragma once

#include <cstdint>

// The second byte of Command::Mail and Command::MailNotice.

enum class MailSub : uint8_t
{
    List = 1,
    Read = 2,
    Send = 3,
    Delete = 4,
    Attach = 6,
    Detach = 7,
    Return = 16,
    StopWriting = 17,
    TakeAttachments = 21,
};

enum class EventMailSub : uint8_t
{
    Take = 3,
};
