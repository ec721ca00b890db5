/*
 * Pins down the byte layout of the saved auto-hunt options by comparing a saved example with a
 * file written out by hand. That file is then damaged at known offsets or cut short to see what
 * loading accepts. The offsets, the sample and the expected sizes depend on each other: a field
 * that is added or resized moves all that follows it, so they have to change together.
 */
#include "world/AutoHuntFile.h"

#include "platform/Files.h"
#include "settings/Account.h"
#include "tests/support/Hex.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"
#include "world/AutoHunt.h"

#include <gmock/gmock.h>

namespace
{
using Options = AutoHuntOptions;

const std::string kFile = UserFilePath("autohunting.ini");

// The places of what the cases below damage.
constexpr size_t kTechnique = 77;
constexpr size_t kRange = 90;
constexpr size_t kReaction = 118;
constexpr size_t kMixing = 131;
constexpr size_t kThresholds = 135;
// The seven thresholds end at 135 + 28 = 163; a 4-byte count and the first 10 bytes of the item
// follow, which gives 177.
constexpr size_t kCharacterChoice = 177;
constexpr size_t kPetThresholds = 183;

// Numbers are little-endian. The skills are stored as a count and then the filled entries with
// their index: "01000000 BD1B0000 0300" is one skill, 7101, at index 3.
const std::string kSaved = "48420F00 00" + std::string(24, '0') + "1E000000" + std::string(88, '0') +
                           "01000000 BD1B0000 0300 0000"               // skill 7101
                           "E91C0000 0F00 0000 01  01000000 23000000"  // the technique; 35 around
                           "01 00 01 01  00000000 A10F0000 000000000000000000000000"  // the second item
                           "03000000 00  01 01 00 01 01 01 01 00  02000000"
                           "46000000 28000000 46000000 32000000 46000000 32000000 F4010000"
                           "01000000 B90B0000 02 00 0A00 0D00 1100"  // ten potions of slot 13
                           "01 01 01 01  46000000 00000000 46000000"
                           "01000000 BA0B0000 00 00 0300 0E00 1800";

Options Example()
{
    Options options;
    options.skills.inOrder = false;
    options.skills.intervals[3] = 30;
    options.skills.skills[3].itemId = 7101;
    options.technique.item.itemId = 7401;
    options.range = {true, 35};
    options.looting = {true, false, true, true, {0, 4001}};
    options.reaction = Options::Reaction::Ignore;
    options.revive = false;
    options.character.flags[2] = options.character.flags[7] = false;
    options.mixing = 2;
    options.character.thresholds[1] = 40;
    // The seventh threshold may exceed 100, which is the limit for the first.
    options.character.thresholds[6] = 500;
    options.character.items[1] = {.itemId = 3001, .grade = 2, .count = 10, .slot = 13};
    options.pet.flags[3] = true;
    options.pet.thresholds[1] = 0;
    options.pet.items[1] = {.itemId = 3002, .count = 3, .slot = 14};
    return options;
}

TEST(AutoHuntFile, KeepsEveryOption)
{
    TempInstallation installation;
    Options options = Example();
    ASSERT_TRUE(SaveAutoHuntOptions(options));
    EXPECT_EQ(ToHex(platform::ReadFile(kFile).value()), ToHex(Hex(kSaved)));

    Options loaded;
    ASSERT_TRUE(LoadAutoHuntOptions(loaded));
    // Saving what was loaded compares the stored fields in one go: one that was not read back
    // would change the bytes.
    ASSERT_TRUE(SaveAutoHuntOptions(loaded));
    EXPECT_EQ(ToHex(platform::ReadFile(kFile).value()), ToHex(Hex(kSaved)));

    Options empty;
    ASSERT_TRUE(SaveAutoHuntOptions(empty));
    // Empty lists store just their count: the sample's 211 bytes less 8 for the skill and 12 for
    // each of the two items leave 179.
    EXPECT_EQ(platform::ReadFile(kFile)->size(), 179);
}

TEST(AutoHuntFile, ADamagedOneIsRefused)
{
    struct Case
    {
        size_t offset;
        int32_t value;
        bool valid;
    };
    // Offset 65 is the count of saved skills. In the last case the low half changes the choice
    // from 17 to 0x17 = 23, while the upper bytes 01 01 repeat the two pet flags that follow it,
    // so nothing else is damaged.
    const Case cases[] = {
        {0, 1'000'007, false},
        {kRange, -1, false},
        {kRange, 0, true},
        {kReaction, 4, true},
        {kReaction, 5, false},
        {kReaction, -1, false},
        {kMixing, 0, false},
        {kMixing, 4, false},
        {kThresholds, 101, false},
        {kThresholds + 24, 0, true},
        {kPetThresholds, 100, true},
        {kPetThresholds, -1, false},
        {65, 16, false},
        {65, -1, false},
        {kCharacterChoice, 0x01010017, false},
    };

    TempInstallation installation;
    LogCapture log;
    Options options;
    EXPECT_FALSE(LoadAutoHuntOptions(options));
    // A file that does not exist fails to load as well, but is not reported as damaged.
    EXPECT_FALSE(log.Contains("damaged"));
    for (const Case& c : cases)
    {
        Bytes file = Hex(kSaved);
        std::memcpy(&file[c.offset], &c.value, sizeof(c.value));
        platform::SaveFile(kFile, file);
        log.Clear();
        EXPECT_EQ(LoadAutoHuntOptions(options), c.valid) << c.offset << " = " << c.value;
        EXPECT_EQ(log.Contains("damaged"), !c.valid);
    }
}

TEST(AutoHuntFile, OneThatEndsEarlyKeepsWhatItHas)
{
    TempInstallation installation;
    const Bytes whole = Hex(kSaved);
    for (size_t size = 0; size < whole.size(); size += 5)
    {
        Options read;
        platform::SaveFile(kFile, ByteSpan(whole).first(size));
        // The leading 4-byte number is enough for success; fields beyond the end keep their
        // defaults.
        EXPECT_EQ(LoadAutoHuntOptions(read), size >= sizeof(uint32_t)) << size;
        // Half a technique is none.
        EXPECT_EQ(read.technique.item.itemId, size < kTechnique + 9 ? 0 : 7401) << size;
        // Mixing ends at 131 + 4 = 135, a size the steps of 5 hit exactly: 130 keeps the default
        // and 135 reads the 2.
        EXPECT_EQ(read.mixing, size < kMixing + 4 ? Options().mixing : 2) << size;
    }
}
}  // namespace
