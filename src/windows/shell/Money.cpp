/*
 * Formats amounts of money with grouped digits, in full or rounded down to a large unit, and picks
 * a colour by size. The unit and currency words come from the UI string table, and FormatNumber
 * does the grouping for the other two formatters.
 */
#include "windows/shell/Money.h"

#include "data/Texts.h"
#include "ui/J8UIString.h"

#include <fmt/format.h>

namespace
{
constexpr int64_t kTenThousand = 10'000;
constexpr int64_t kHundredMillion = 100'000'000;

constexpr int32_t kTextCurrency = 287;
constexpr int32_t kTextHundredMillion = 604;
constexpr int32_t kTextAbout = 990;
constexpr int32_t kTextUnitTenThousand = 991;
constexpr int32_t kTextUnitHundredMillion = 992;

// Falling; the first that an amount reaches gives its colour.
constexpr std::pair<int64_t, Color> kMoneyColors[] = {
    {10'000'000'000, 0xFFDB631F}, {1'000'000'000, 0xFFFF64FF}, {100'000'000, 0xFFFF00FF},
    {10'000'000, 0xFF3399FF},     {1'000'000, 0xFF11F615},     {100'000, 0xFFFFFF00},
    {INT64_MIN, kWhite},
};
}  // namespace

std::string FormatNumber(int64_t value, bool padTo8)
{
    // Negated as unsigned, because INT64_MIN has no positive counterpart in int64_t.
    const uint64_t magnitude = value < 0 ? 0 - static_cast<uint64_t>(value) : value;
    std::string digits = fmt::format("{:0{}}", magnitude, padTo8 ? 8 : 1);
    // Works from the right, so earlier commas don't shift later places: 1234567 becomes 1234,567
    // and then 1,234,567.
    for (size_t end = digits.size(); end > 3; end -= 3)
        digits.insert(end - 3, 1, ',');
    return value < 0 ? '-' + digits : digits;
}

std::string FormatMoney(int64_t amount, MoneyWords words)
{
    const std::string currency = words == MoneyWords::All ? GetUIString(kTextCurrency) : "";
    const int64_t high = amount / kHundredMillion;
    if (high == 0)
        return FormatNumber(amount) + currency;

    const std::string unit = words == MoneyWords::None ? "" : GetUIString(kTextHundredMillion);
    // The sign stays on the high part alone, and the rest keeps eight digits: -200,000,005 gives
    // -2, the unit, then 00,000,005.
    return FormatNumber(high) + unit + ' ' + FormatNumber(std::abs(amount % kHundredMillion), true) +
           currency;
}

std::string FormatMoneyUnit(int64_t amount)
{
    // Negative amounts end here too, and are written in full.
    if (amount < kTenThousand)
        return FormatNumber(amount);
    const bool large = amount >= kHundredMillion;
    return GetUIString(kTextAbout) + ' ' + FormatNumber(amount / (large ? kHundredMillion : kTenThousand)) +
           GetUIString(large ? kTextUnitHundredMillion : kTextUnitTenThousand);
}

void SetMoneyColor(CJ8UIString* text, int64_t amount)
{
    // The last step starts at INT64_MIN, so the search always finds an entry to read.
    if (text)
        text->SetColor(std::ranges::find_if(kMoneyColors, [&](const auto& step) {
                           return amount >= step.first;
                       })->second);
}
