#pragma once

#include <cstdint>
#include <string>

// Behind a number of items, such as a price that is paid in them.
inline constexpr int32_t kTextPieces = 81;

class CJ8UIString;

enum class MoneyWords
{
    All = 0,
    NoCurrency = 1,
    None = 2,
};

// "1,234,567"; padded, "01,234,567".
std::string FormatNumber(int64_t value, bool padTo8 = false);
// With the word for a hundred million where the amount has one, and the currency.
std::string FormatMoney(int64_t amount, MoneyWords words = MoneyWords::All);
// Rounded down to ten thousands or to hundred millions.
std::string FormatMoneyUnit(int64_t amount);
// Each power of ten from 100,000 on has its colour.
void SetMoneyColor(CJ8UIString* text, int64_t amount);
