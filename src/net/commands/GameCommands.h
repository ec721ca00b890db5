#pragma once

#include <cstdint>

// The second byte of Command::Bidding, Command::BoardGame, Command::Memorial and Command::Dice.

enum class BiddingSub : uint8_t
{
    List = 0,
    Bid = 1,
    NewBid = 2,
    Claim = 3,
    Received = 4,
    Opened = 5,
    Won = 6,
    Message = 7,
};

enum class BoardGameSub : uint8_t
{
    Challenge = 1,
    Answer = 2,  // the server begins the game with it
    Move = 3,
    Over = 4,
    WorldMove = 5,
    GiveUp = 6,
};

enum class MemorialSub : uint8_t
{
    List = 1,
    Save = 2,
    Delete = 3,
    Select = 4,
};

enum class DiceSub : uint8_t
{
    Roll = 1,
};
