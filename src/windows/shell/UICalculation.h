#pragma once

#include "windows/items/ItemInstance.h"
#include "windows/shell/UIUnbuiltWindow.h"

// What the number is for.
enum class KeypadMode
{
    Purchase = 0,
    ShopPrice = 1,
    TradeMoney = 2,
    Deposit = 4,  // this and the next for the second inventory
    Withdraw = 5,
    Split = 6,
    GuildDeposit = 7,
    GuildWithdraw = 8,
    Initiation = 9,
    MailMoney = 11,
    Bid = 12,
    AuctionPrice = 13,
};

class CUICalculation : public CUIUnbuiltWindow
{
public:
    KeypadMode mode = KeypadMode::Purchase;
    ItemInstance item;  // what a count or a price is asked for
    int64_t amount = 0;
    uint8_t guildMoneyDirection = 0;  // 1 into the storage, 2 out of it
};
