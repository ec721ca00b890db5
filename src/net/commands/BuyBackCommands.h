#pragma once

#include <cstdint>

// The second byte of Command::ItemShopAndBin, as far as it is about what a shop keeps of the player's sales.
enum class BuyBackSub : uint8_t
{
    Take = 1,
    List = 2,
};
