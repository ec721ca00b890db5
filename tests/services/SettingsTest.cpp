/*
 * Checks how settings get from ini files into COptionMgr and back. The tests write a file into a
 * temporary installation, let the options load or save it, and then look at the values or the
 * file's text. Shared settings lie in one file for all, while user options lie in a folder whose
 * name is made from g_strAccount. The last two tests cover that folder name and the scrambler,
 * which reads its constants from the server settings.
 */
#include "platform/Files.h"
#include "settings/Account.h"
#include "settings/IniFile.h"
#include "settings/OptionMgr.h"
#include "settings/Scramble.h"
#include "tests/support/TempInstallation.h"

#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::Not;

namespace
{

class Settings : public testing::Test
{
protected:
    static void Put(std::string_view path, std::string_view text) { platform::SaveFile(path, text); }
    // A missing file reads as "none", so a check for a line fails with a message instead of ending
    // the test.
    static std::string Text(std::string_view path) { return platform::ReadTextFile(path).value_or("none"); }

    TempInstallation installation;
    COptionMgr options;
};

TEST_F(Settings, AMissingKeyIsWrittenBackAndTheRestIsKept)
{
    Put("a.ini", "; mine\r\n[Sound]\r\nrate = 44100\r\nBIT=many\r\nname=\xB0\xA1\r\n");
    {
        // The file is found in spite of the other case of its name. It is written when the object
        // goes out of scope, hence the braces.
        CIniFile file("A.INI");
        EXPECT_EQ(file.GetInt("SOUND", "RATE", 22050), 44100);
        EXPECT_EQ(file.GetInt("SOUND", "BIT", 16), 16);
        EXPECT_EQ(file.GetFloat("SOUND", "MASTERVOLUME", 1.0f), 1.0f);
        EXPECT_EQ(file.FindInt("SOUND", "ONLY_LOOKED_FOR"), std::nullopt);
        // The value ends at the line break. Written out whole, it would add a section and a key of
        // its own to the file.
        file.SetString("EXTRA", "ID", "me\n[GRAPHIC]\nWINDOW=0");
    }

    for (const char* kept :
         {"; mine", "rate=44100", "BIT=many", "name=\xB0\xA1", "MASTERVOLUME=1.0", "ID=me"})
        EXPECT_THAT(Text("a.ini"), HasSubstr(kept));
    EXPECT_THAT(Text("a.ini"), Not(HasSubstr("ONLY_LOOKED_FOR")));
    EXPECT_THAT(Text("a.ini"), Not(HasSubstr("WINDOW")));
}

TEST_F(Settings, SenselessValuesAreBroughtIntoRange)
{
    // Each value is out of range in its own way: 0 becomes the least width of 640, 7 the greatest
    // volume of 1, and a volume that is no number falls back to 0.8.
    Put(kSharedSettingsFile,
        "[GRAPHIC]\nSCREEN_WIDTH=0\nSCREEN_HEIGHT=600\nSIGHT=9\nSIGHTCHAR=-1\nTEXTURE=2\n"
        "SIGHTMAX=300\n[SOUND]\nSFXVOLUME=nan\nBGMVOLUME=7\n[EXTRA]\nADDSLOT=4\n");
    options.Reload();

    EXPECT_EQ(options.screenWidth, 640);
    EXPECT_FLOAT_EQ(options.uiScaleY, 600.0f / 768);
    EXPECT_EQ(options.SightDistance(), 300);
    EXPECT_EQ(options.CharacterSightDistance(), 40);
    EXPECT_TRUE(options.fineTextures);
    EXPECT_EQ(options.GetSfxVolume(), 0.8f);
    EXPECT_EQ(options.GetBgmVolume(), 1.0f);
    EXPECT_EQ(options.GetAddSlot(), 3);
}

TEST_F(Settings, ReloadReturnsToWhatWasSavedAndAppliesIt)
{
    float musicVolume = -1;
    int colorChanges = 0;
    options.hooks.setBgmVolume = [&](float volume) { musicVolume = volume; };
    options.hooks.applyColor = [&] { ++colorChanges; };

    options.SetBgmVolume(0.5f);
    // Brightness is kept in steps of 0.0078125. 0.1 is 12.8 of them and is saved as 12, so it
    // comes back as 0.09375. The 1.5 that follows leaves this unchanged.
    options.SetBrightness(0.1f);
    options.SetBrightness(1.5f);
    options.SetContrast(0.4f);
    options.grassLevel = 2;
    options.SetID("mira");
    ASSERT_TRUE(options.Save());
    for (const char* line : {"BGMVOLUME=0.5", "BRIGHT_BLUE=12", "CONTRAST_RED=1.0", "GLASS=2", "ID=mira"})
        EXPECT_THAT(Text(kSharedSettingsFile), HasSubstr(line));

    options.SetBgmVolume(0.0f);
    options.grassLevel = 0;
    // Writes the screen size alone: the volume and the grass level changed just above must not
    // reach the file, as the reload shows. The height of 0 is read back as 768.
    ASSERT_TRUE(options.SaveScreen(1280, 0));
    options.Reload();

    EXPECT_EQ(musicVolume, 0.5f);
    EXPECT_EQ(colorChanges, 2);
    EXPECT_EQ(options.GetBrightness(), 12 * 0.0078125f);
    EXPECT_EQ(options.GrassDistance(), 48);
    EXPECT_EQ(options.screenWidth, 1280);
    EXPECT_EQ(options.screenHeight, 768);
}

TEST_F(Settings, ASecondClientsChangesStay)
{
    options.Reload();
    COptionMgr other;
    other.Reload();
    other.grassLevel = 2;
    ASSERT_TRUE(other.Save());
    // These options were loaded before the other client saved and still hold the old grass level.
    // Saving must write just what was changed here, or it would undo the other's change.
    options.SetID("mira");
    ASSERT_TRUE(options.Save());
    for (const char* line : {"GLASS=2", "ID=mira"})
        EXPECT_THAT(Text(kSharedSettingsFile), HasSubstr(line));
}

TEST_F(Settings, WhatCouldNotBeWrittenIsWrittenLater)
{
    options.Reload();
    const std::filesystem::path inTheWay = installation.Folder() / kSharedSettingsFile;
    std::filesystem::remove(inTheWay);
    // A folder with the file's name makes every attempt to write the file fail.
    std::filesystem::create_directory(inTheWay);
    options.grassLevel = 2;
    // The second attempt must fail as well. If the first had forgotten the change, there would be
    // nothing left to write and Save would succeed.
    for (int attempt = 0; attempt < 2; ++attempt)
        EXPECT_FALSE(options.Save());
    options.SetAddSlot(3);
    // Neither the grass level nor the slot is lost by this: both still reach the file with the
    // save below.
    options.DropChanges();
    EXPECT_EQ(options.grassLevel, 2) << "it holds here all the same";

    std::filesystem::remove(inTheWay);
    ASSERT_TRUE(options.Save());
    for (const char* line : {"GLASS=2", "ADDSLOT=3"})
        EXPECT_THAT(Text(kSharedSettingsFile), HasSubstr(line));
}

TEST_F(Settings, EachAccountHasItsOwnOptions)
{
    g_strAccount = "abc";
    options.quickSlotLock = true;
    // Six windows are handed over, but four come back after loading.
    options.SetChatWindows(std::vector<ChatWindowSetting>(6, {5, 400, -20, 30, 0x7F}));
    ASSERT_TRUE(options.SaveUserOption());
    EXPECT_THAT(Text("userdata\\098099097\\UserOption.ini"), HasSubstr("[CHATNUM_3]"));

    g_strAccount = "other";
    // This account has no file yet, so the options must return to their defaults and not keep
    // those of "abc".
    options.LoadUserOption();
    EXPECT_FALSE(options.quickSlotLock);
    EXPECT_TRUE(options.GetChatWindows().empty());

    g_strAccount = "abc";
    options.LoadUserOption();
    EXPECT_TRUE(options.quickSlotLock);
    EXPECT_EQ(options.GetChatWindows(), std::vector<ChatWindowSetting>(4, {5, 400, -20, 30, 0x7F}));
}

// The first byte moves to the end and each byte becomes three digits: B0 A1 09 turns into A1 09
// B0, which is 161, 009 and 176. A single letter stays where it is.
TEST(UserFolder, IsTheRotatedAccountInDecimalBytes)
{
    EXPECT_EQ(MakeUserFolderName("A"), "065");
    EXPECT_EQ(MakeUserFolderName(""), "");
    EXPECT_EQ(MakeUserFolderName("\xB0\xA1\t"), "161009176");
}

TEST_F(Settings, TheScramblerTakesItsConstantsFromTheServerSettings)
{
    // 'A' + 1 = 0x42: bits 1 and 6 go to 3 and 18, which makes 262152 = 5 * 36^3 + 22 * 36^2 + 10 * 36.
    Put(kServerSettingsFile, "[CIPHER]\nSCRAMBLE_ADDEND=1\nSCRAMBLE_STRIDE=3\n");
    // The digits come lowest first: 0, A for 10, M for 22 and 5, filled up with zeros to seven.
    // Five characters no longer fit into one such group and take two, which makes 14.
    EXPECT_EQ(ScrambleString("A"), "0AM5000");
    EXPECT_EQ(ScrambleString("12345").size(), 14u);
    EXPECT_EQ(ScrambleString(""), "");
}

}  // namespace
