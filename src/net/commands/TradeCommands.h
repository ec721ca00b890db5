#pragma once

#include <cstdint>

// The second byte of Command::Trade, PersonShop, NpcShop, CashShop, InvenLock and PremiumDraw.

enum class TradeSub : uint8_t
{
    Invite = 1,
    Answer = 2,
    Cancel = 3,
    AddItem = 4,
    Money = 6,
    ReturnToBag = 7,
    TakeBack = 8,
    Lock = 9,
    Confirm = 19,
};

enum class PersonShopSub : uint8_t
{
    Open = 1,
    Visit = 3,
    Buy = 4,
    State = 9,
};

enum class NpcShopSub : uint8_t
{
    Buy = 1,
    Sell = 2,
};

enum class CashShopSub : uint8_t
{
    Open = 1,
    Close = 2,
    Balance = 3,
    Buy = 4,
    BuyOnPage = 5,  // what a web page of the shop has sold
    Stock = 20,
};

enum class InvenLockSub : uint8_t
{
    Lock = 3,
    Unlock = 4,
};

enum class PremiumDrawSub : uint8_t
{
    Switch = 1,
};
