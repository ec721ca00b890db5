#pragma once

#include <cstdint>

// The second byte of Command::Trade, PersonShop, NpcShop, CashShop, InvenLock, PremiumDraw and
// ItemShopAndBin.

enum class TradeSub : uint8_t
{
    Invite = 1,
    Answer = 2,
    Cancel = 3,
    AddItem = 4,
    Money = 6,
    TakeBack = 8,
    Lock = 9,
    Confirm = 19,
};

enum class PersonShopSub : uint8_t
{
    Open = 1,
    Close = 2,
    Visit = 3,
    Buy = 4,
    Leave = 5,
    State = 9,
    List = 16,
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
    LockItems = 1,
    ReleaseItems = 2,
    Lock = 3,
    Unlock = 4,
    ChangePassword = 6,
    ClearPassword = 7,
};

enum class PremiumDrawSub : uint8_t
{
    Switch = 1,
};

enum class BasketSub : uint8_t
{
    TakeBack = 3,
    Contents = 4,
    Clear = 5,
};
