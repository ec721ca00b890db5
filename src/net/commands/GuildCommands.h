/*
 * Numbers the guild sub-commands in a scoped one-byte enum. RecvGuildStorage picks out those about
 * the storehouse, such as OpenStorage and StorageOutOfDate, and answers false for the rest,
 * leaving their bytes unread.
 */
#pragma once

#include <cstdint>

// The second byte of Command::Guild, in both directions.

enum class GuildSub : uint8_t
{
    Create = 1,
    Dissolved = 2,
    Invite = 3,
    AnswerRecommendation = 4,
    Joined = 5,
    Leave = 6,
    Expel = 7,
    MemberChanged = 8,
    Mark = 9,
    OwnGuild = 10,
    ChangeEmblem = 11,
    Power = 12,
    OpenStorage = 15,
    MoveStorageItem = 16,
    StoredMoney = 18,
    StorageMoney = 19,
    StorageOutOfDate = 20,
    RentStorage = 27,
    CloseStorage = 28,
    Notice = 29,
    UnderAttack = 30,
    AttackOver = 31,
    Message = 32,
    AppointLeader = 48,
    AppointMember = 49,
    Donate = 50,
    Memo = 179,
    Date = 180,
};
