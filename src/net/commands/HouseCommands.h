/*
 * Two scoped one-byte enums number the sub-commands of two commands. Equal values in them, such as
 * 1, are unrelated.
 */
#pragma once

#include <cstdint>

// The second byte of Command::House and Command::HouseHunter.

enum class HouseSub : uint8_t
{
    Owner = 1,
    Build = 2,
    Appear = 3,
    Leave = 4,
    OwnHouse = 6,
    Motion = 7,
    Rest = 8,
    Harvest = 9,
    Allow = 10,
    Tax = 11,
    Function = 12,
};

enum class HunterSub : uint8_t
{
    List = 1,
    Start = 2,
    Cancel = 3,
    Result = 4,
};
