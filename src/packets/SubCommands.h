#pragma once

#include <cstdint>

// The second byte of a body, by command. A request and its reply mostly share it.

enum class TradeSub : uint8_t
{
    Cancel = 3,
};

enum class ItemCraftSub : uint8_t
{
    CloseCube = 20,
};

enum class CashShopSub : uint8_t
{
    Open = 1,
    Close = 2,
};
