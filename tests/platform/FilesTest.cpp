/*
 * Checks file access by the game's own paths, which use backslashes, ignore letter case and are
 * encoded in code page 949, against what std::filesystem sees on the disk. Each test gets two
 * temporary folders: relative paths resolve in the installation, and the neighbour is the place no
 * path may reach. Files are often put in place behind the platform layer's back, so that a lookup
 * can't rely on having created them itself.
 */
#include "platform/Files.h"

#include "base/CodePage.h"
#include "platform/AppendStream.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"

#include <gmock/gmock.h>

#include <fstream>

namespace fs = std::filesystem;
using namespace platform;
using namespace std::string_literals;
using testing::ElementsAre;

namespace
{

// Writes directly to the disk; the temporary stream closes at the end of the statement, so the
// text is complete when Put returns.
void Put(const fs::path& place, std::string_view text)
{
    fs::create_directories(place.parent_path());
    std::ofstream(place) << text;
}

// Keeps the order of ListFolder and marks folders with a slash, so comparisons check order and
// kind as well as names.
std::vector<std::string> NamesIn(std::string_view folder)
{
    std::vector<std::string> names;
    for (const FolderEntry& entry : ListFolder(folder))
        names.push_back(entry.name + (entry.isFolder ? "/" : ""));
    return names;
}

class Files : public testing::Test
{
protected:
    TempInstallation m_neighbour;
    TempInstallation m_installation;
    // The two paths are read from the folders above, which must therefore be declared first.
    const fs::path m_outside = m_neighbour.Folder();
    const fs::path m_root = m_installation.Folder();
};

TEST_F(Files, FindsAFileHoweverItsPathIsSpelled)
{
    Put(m_root / "Data/tb_Item.tbl", "rows");
    for (const std::string& path :
         {"Data\\tb_Item.tbl"s, "data/TB_ITEM.TBL"s, ".\\DATA\\\\tb_item.tbl"s, "UI\\..\\Data\\tb_Item.tbl"s,
          cp949::ToLower(InstallationPrefix() + "Data\\tb_Item.tbl")})
    {
        EXPECT_EQ(ReadTextFile(path), "rows") << path;
    }
    EXPECT_FALSE(ReadFile("Data"));
    EXPECT_FALSE(ReadFile("Data\\missing.tbl"));
    EXPECT_TRUE(FolderExists("data\\"));
    EXPECT_FALSE(FileExists("data"));
}

TEST_F(Files, KeepsKoreanNamesApartThatDifferLikeLetterCase)
{
    // 0x41 and 0x61 are 'A' and 'a' alone, but here they are second bytes of two different
    // syllables. Folding case byte by byte would make the second save overwrite the first.
    ASSERT_TRUE(SaveFile("\x81\x41.bmp", "first"));
    ASSERT_TRUE(SaveFile("\x81\x61.bmp", "second"));
    EXPECT_EQ(ReadTextFile("\x81\x41.BMP"), "first");
    EXPECT_TRUE(fs::exists(m_root / "갂.bmp"));
    EXPECT_THAT(NamesIn(""), ElementsAre("\x81\x41.bmp", "\x81\x61.bmp"));
}

TEST_F(Files, NoticesWhatOtherProgramsChange)
{
    // This miss must not be remembered, or the file created next would stay invisible.
    EXPECT_FALSE(FileExists("late.txt"));
    Put(m_root / "Late.txt", "here");
    EXPECT_TRUE(FileExists("late.txt"));
    fs::rename(m_root / "Late.txt", m_root / "LATE.TXT");
    EXPECT_EQ(ReadTextFile("late.txt"), "here");
}

TEST_F(Files, NoPathLeadsOutOfTheInstallation)
{
    Put(m_outside / "secret", "kept");
    Put(m_root / "own", "mine");
    fs::create_directory_symlink(m_outside, m_root / "Door");
    fs::create_symlink(m_outside / "secret", m_root / "link");
    // The target does not exist, so writing through this link would create a file outside.
    fs::create_symlink(m_outside / "new", m_root / "dangling");

    const std::string up = "..\\" + m_outside.filename().string() + "\\secret";
    // The s suffix keeps the text after the zero byte; as a plain C string that path would end at
    // "own", which exists.
    for (const std::string& path :
         {up, "Data\\..\\" + up, InstallationPrefix() + up, (m_outside / "secret").string(), "door\\secret"s,
          "door\\new"s, "link"s, "dangling"s, "own\0.txt"s, "C:\\own"s})
    {
        SCOPED_TRACE(path);
        const LogCapture log;
        EXPECT_FALSE(ReadFile(path));
        EXPECT_TRUE(log.Contains("outside the installation"));
        EXPECT_FALSE(SaveFile(path, "lost"));
        EXPECT_FALSE(AppendStream().Open(path));
        // "own" is a valid source, so it is the target that has to be refused.
        EXPECT_FALSE(RenameFile("own", path));
        EXPECT_FALSE(RenameFile(path, "stolen"));
        EXPECT_FALSE(RemoveFile(path));
        EXPECT_FALSE(MakeFolder(path));
    }
    EXPECT_THAT(NamesIn("door"), ElementsAre());
    EXPECT_EQ(fs::file_size(m_outside / "secret"), 4u);
    EXPECT_FALSE(fs::exists(m_outside / "new"));

    // Links as such are allowed, as long as they lead to something inside.
    fs::create_symlink("own", m_root / "alias");
    EXPECT_EQ(ReadTextFile("alias"), "mine");
}

TEST_F(Files, SavingReplacesTheFileRatherThanWritingIntoIt)
{
    Put(m_root / "UserData/Hotkey.ini", "old");
    // Both names share one file, so writing in place would change "before" too; it keeps "old"
    // only if a new file takes the name over.
    fs::create_hard_link(m_root / "UserData/Hotkey.ini", m_root / "before");

    ASSERT_TRUE(SaveFile("userdata\\hotkey.ini", "new"));
    // Saving creates the missing folder, and empty text still makes a file.
    ASSERT_TRUE(SaveFile("userdata\\097\\Data.ini", ""));
    EXPECT_FALSE(SaveFile("userdata\\097", "a folder is in the way"));

    EXPECT_EQ(ReadTextFile("before"), "old");
    EXPECT_EQ(ReadTextFile("UserData\\Hotkey.ini"), "new");
    EXPECT_EQ(ReadTextFile("UserData\\097\\Data.ini"), "");
    EXPECT_THAT(NamesIn("userdata"), ElementsAre("097/", "Hotkey.ini"));
}

TEST_F(Files, RenamesRemovesAndLists)
{
    ASSERT_TRUE(MakeFolder("Emblem\\Old"));
    for (const char* name : {"emblem\\B.bmp", "emblem\\a.bmp", "emblem\\c.bmp"})
        ASSERT_TRUE(SaveFile(name, name));
    // Sorted without regard to letter case; by byte value "B.bmp" would come before "a.bmp".
    EXPECT_THAT(NamesIn("EMBLEM"), ElementsAre("a.bmp", "B.bmp", "c.bmp", "Old/"));

    // The target exists and is replaced, but its spelling "B.bmp" stays. Each file holds the name
    // it was saved under, which shows whose content survived.
    EXPECT_TRUE(RenameFile("emblem\\A.BMP", "emblem\\b.bmp"));
    EXPECT_TRUE(RemoveFile("emblem\\C.bmp"));
    EXPECT_FALSE(RemoveFile("emblem\\old"));
    EXPECT_THAT(NamesIn("Emblem"), ElementsAre("B.bmp", "Old/"));
    EXPECT_EQ(ReadTextFile("emblem\\b.bmp"), "emblem\\a.bmp");
}

TEST_F(Files, AppendedTextIsThereBeforeTheStreamCloses)
{
    Put(m_root / "Log.txt", "one ");
    AppendStream stream;
    EXPECT_FALSE(stream.Write("nowhere"));
    ASSERT_TRUE(stream.Open("log.txt"));
    stream.Write("two");
    EXPECT_EQ(ReadTextFile("Log.txt"), "one two");

    // Opening again needs no Close before it, and Empty discards the earlier text where the
    // default start keeps it.
    ASSERT_TRUE(stream.Open("Log.txt", AppendStream::Start::Empty));
    stream.Write("three");
    EXPECT_EQ(ReadTextFile("Log.txt"), "three");
}

}  // namespace
