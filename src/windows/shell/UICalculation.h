#pragma once

#include "ui/Asker.h"
#include "windows/shell/Keypad.h"
#include "world/items/ItemInstance.h"

class CJ8UIString;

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

// The number pad on which an amount or a count is typed for another window, with which it closes.
class CUICalculation : public Keypad
{
public:
    CUICalculation() : Keypad(". ") {}

    bool Load(LoadContext& file) override;
    void SetVisible(bool visible) override;
    // Opens it.
    void Ask(const Asker& asker, KeypadMode mode, const ItemInstance& about = {});
    // The next digit does not belong to the number that stands there.
    void BeginAnew() { m_fresh = true; }
    // To be called when the window no longer asks.
    void EndFor(const CJ8UIBase& window);

    ItemInstance item;  // what a count or a price is asked for
    int64_t amount = 0;

private:
    int64_t Limit() const override;
    void Reset() override;
    void TypeDigit(int digit) override;
    void Backspace() override;
    void Confirm() override;
    void Cancel() override;

    void ShowAmount();
    void PreviewAuctionPrice() const;
    // These are false when the keypad is to stay open.
    bool HandOver();
    bool Purchase();
    void SetShopPrice();
    void WithdrawShopItem();
    void Split();

    Asker m_asker = Asker::Player;
    KeypadMode m_mode = KeypadMode::Purchase;
    CJ8UIString* m_money = nullptr;
    bool m_fresh = true;  // the next digit replaces the amount
    bool m_isTyped = false;
};
