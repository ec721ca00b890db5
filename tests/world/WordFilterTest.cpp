/*
 * Checks the banned word search, which ignores case but must respect two-byte characters.
 */
#include "world/WordFilter.h"
#include "platform/Files.h"
#include "tests/support/TempInstallation.h"

#include <gtest/gtest.h>

TEST(WordFilter, FindsListedWordsAnywhereOnWholeCharacters)
{
    TempInstallation installation;
    CWordFilter filter;
    filter.LoadFromResource();
    EXPECT_FALSE(filter.Check("aab"));

    // The empty entries must not become words, since an empty word would be found in any text.
    platform::SaveFile("Data\\BannedWords.qfw", "aab;;\r\nXy;\r\n;\x81\x41;q");
    filter.LoadFromResource();

    // In "\x81\x61" the second byte may not be folded to 0x41, and in "\x81q" the q is half a
    // character. "z\x81" ends after a lead byte.
    const std::pair<const char*, bool> cases[] = {
        {"", false},    {"aa", false},      {"xaabx", true},     {"aaab", true},   {"AaB", true},
        {"a xY", true}, {"\x81\x41", true}, {"\x81\x61", false}, {"\x81q", false}, {"z\x81", false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(filter.Check(c.first), c.second) << c.first;
}
