/*
 * Checks how sums of money are written and coloured. Each text is made up front and compared with
 * what the player should read, then one string control is recoloured for sums on both sides of the
 * limits.
 */
#include "windows/shell/Money.h"
#include "tests/support/TestClient.h"
#include "ui/J8UIString.h"

#include <gtest/gtest.h>

TEST(Money, IsGroupedAndNamed)
{
    TestClient client;
    ASSERT_TRUE(client.Start());

    // A gold is 100'000'000, and what is left keeps its zeros to eight digits, so 100'000'000
    // reads "1 gold 00,000,000". INT64_MIN is here because its positive counterpart does not fit
    // into int64_t.
    const std::pair<std::string, const char*> cases[] = {
        {FormatNumber(999), "999"},
        {FormatNumber(-123), "-123"},
        {FormatNumber(1234, true), "00,001,234"},
        {FormatNumber(INT64_MIN), "-9,223,372,036,854,775,808"},
        {FormatMoney(1500), "1,500 coins"},
        {FormatMoney(0), "0 coins"},
        {FormatMoney(0, MoneyWords::NoCurrency), "0"},
        {FormatMoney(100'000'000), "1 gold 00,000,000 coins"},
        {FormatMoney(-123'456'789, MoneyWords::NoCurrency), "-1 gold 23,456,789"},
        {FormatMoney(123'456'789, MoneyWords::None), "1 23,456,789"},
        {FormatMoneyUnit(9999), "9,999"},
        {FormatMoneyUnit(123'456), "about 120k"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.first, c.second);

    CJ8UIString text;
    const std::pair<int64_t, Color> colors[] = {{-5, kWhite},
                                                {99'999, kWhite},
                                                {100'000, 0xFFFFFF00},
                                                {9'999'999'999, 0xFFFF64FF},
                                                {10'000'000'000, 0xFFDB631F}};
    for (const auto& c : colors)
    {
        SetMoneyColor(&text, c.first);
        EXPECT_EQ(text.GetColor(), c.second) << c.first;
    }
}
