#pragma once

#include <cstdint>

// The second byte of Command::Party and Command::MasterGroup.

enum class PartySub : uint8_t
{
    Invite = 1,
    Answer = 2,
    Leave = 3,
    Remove = 6,
};

enum class MasterSub : uint8_t
{
    Found = 1,
    Invite = 2,
    AnswerInvitation = 3,
    Expel = 4,
    Leave = 5,
    Dissolve = 6,
    AnswerApplication = 10,
};
