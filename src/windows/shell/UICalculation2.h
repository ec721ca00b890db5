#pragma once

#include "windows/shell/Keypad.h"

class CJ8UIString;

// A number pad for a price, with a count, their total and the player's money.
class CUICalculation2 : public Keypad
{
public:
    CUICalculation2() : Keypad("") {}

    bool Load(LoadContext& file) override;

private:
    void Reset() override;
    void TypeDigit(int digit) override;
    void Backspace() override;
    void Confirm() override;
    void Cancel() override;
    void AfterKeys() override;

    void SetCount(int count);
    void ShowPrice();

    CJ8UIString* m_countText = nullptr;
    CJ8UIString* m_priceText = nullptr;
    CJ8UIString* m_totalText = nullptr;
    CJ8UIString* m_accountText = nullptr;
    int64_t m_price = 0;
    int m_count = 1;
    int64_t m_moneyShown = 0;
};
