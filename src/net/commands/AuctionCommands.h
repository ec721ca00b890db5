#pragma once

#include <cstdint>

// The second byte of Command::AuctionHouse, in both directions.
enum class AuctionSub : uint8_t
{
    Search = 0,
    Register = 1,
    Buy = 2,
    OwnEntries = 3,
    Collect = 4,
    Close = 5,
};
