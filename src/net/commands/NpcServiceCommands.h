/*
 * Two scoped one-byte enums number the sub-commands of two commands. Values repeat between them: 1
 * is Talk in one and Open in the other.
 */
#pragma once

#include <cstdint>

// The second byte of Command::NpcService and Command::ServerMove.

enum class NpcServiceSub : uint8_t
{
    Talk = 1,
    Answer = 2,
    Confirm = 34,
    ConfirmMoney = 37,
    ConfirmCount = 38,
    DeleteItems = 39,
    Rags = 40,
    Channels = 41,
    WarpAnswer = 48,
    Quest = 53,
};

enum class ServerMoveSub : uint8_t
{
    Open = 1,
    Servers = 2,
    Choose = 3,
    Requirements = 4,
    Confirm = 5,
};
