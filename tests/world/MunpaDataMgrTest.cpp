/*
 * Checks how guild marks are kept in a table file between runs, byte for byte. A manager reads the
 * file when it is constructed and writes it in SaveToFile, so each run is played by a new manager
 * in the same temporary installation. Marks belong to one server, and a file that does not fit its
 * layout is deleted and logged as a whole.
 */
#include "world/MunpaDataMgr.h"

#include "platform/Files.h"
#include "tests/support/Hex.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"
#include "world/ServerList.h"

#include <gtest/gtest.h>

namespace
{
constexpr std::string_view kFile = "Data\\tb_NewMunpaData.tbl";
// The first number is 7, and seven more follow, as many as a record has fields.
constexpr std::string_view kColumns =
    "07000000 05000000 06000000 05000000 02000000 02000000 07000000 0B000000";

std::string Mark(std::string_view id, std::string_view nameSize = "14000000")
{
    // The name fills a fixed 20 bytes, 0x14, padded with zeros, and the mark has 767 zero bytes
    // and a 7F. With the numbers before them a record takes 806 bytes.
    return std::string(id) + "00000080 03000000 02 05" + std::string(nameSize) +
           "'White Peak' 00000000000000000000" + std::string(2 * 767, '0') + "7F";
}

TEST(GuildMarks, AreKeptFromOneRunToTheNext)
{
    const TempInstallation installation;
    MunpaMark mark{.dwID = 9,
                   .dwStamp = 0x80000000,
                   .dwParam = 3,
                   .byFaction = 2,
                   .byGrade = 5,
                   .strName = "White Peak"};
    mark.byMark.back() = 0x7F;
    {
        CMunpaDataMgr guilds;
        guilds.UpdateMunpaMark(mark);
        guilds.SaveToFile();
    }
    EXPECT_EQ(ToHex(platform::ReadFile(kFile).value()),
              ToHex(Hex(std::string(kColumns) + "01000000" + Mark("09000000"))));

    CMunpaDataMgr guilds;
    ASSERT_TRUE(guilds.FindMunpaMark(9));
    EXPECT_EQ(guilds.FindMunpaMark(9)->strName, "White Peak");
    EXPECT_EQ(guilds.FindMunpaMark(9)->byMark, mark.byMark);
    // The id -1 is not stale although no mark is stored for it.
    EXPECT_FALSE(guilds.IsMarkStale(9, 0x80000000) || guilds.IsMarkStale(-1, 0));
    // A different stamp makes a mark stale even if it is the smaller number, and so does an id
    // that is not stored.
    EXPECT_TRUE(guilds.IsMarkStale(9, 1) && guilds.IsMarkStale(8, 0));

    mark.strName = "A name of more than twenty bytes";
    for (mark.dwID = 1; mark.dwID <= 500; ++mark.dwID)
        guilds.UpdateMunpaMark(mark);
    guilds.SaveToFile();
    // Id 9 is replaced and not added again, so 500 records follow the 32 bytes of columns and the
    // 4 of the count.
    EXPECT_EQ(platform::ReadFile(kFile)->size(), 36 + 500 * 806);
    guilds.Load();
    // Twenty characters fill the field completely, so the reader cannot count on a terminating
    // zero.
    EXPECT_EQ(guilds.FindMunpaMark(500)->strName, "A name of more than ");

    // The loop has left dwID at 501, so this is one mark more than the file may hold, and saving
    // then leaves no file.
    guilds.UpdateMunpaMark(mark);
    guilds.SaveToFile();
    EXPECT_FALSE(platform::FileExists(kFile));
}

TEST(GuildMarks, OfAnotherServerAreNotKept)
{
    const TempInstallation installation;
    // The last visit finds nothing, because saving on Willow Bank replaced the marks of Plum
    // Blossom.
    const std::pair<std::string, bool> visits[] = {
        {"Plum Blossom", false}, {"Plum Blossom", true}, {"Willow Bank", false}, {"Plum Blossom", false}};
    for (const auto& [server, isKnown] : visits)
    {
        g_strServerName = server;
        CMunpaDataMgr guilds;
        EXPECT_EQ(guilds.IsMarkStale(9, 1), !isKnown);
        guilds.UpdateMunpaMark({.dwID = 9, .dwStamp = 1});
        guilds.SaveToFile();
    }
    g_strServerName.clear();
}

TEST(GuildMarks, OfADamagedFileAreForgottenAndTheLogNamesIt)
{
    const std::string columns(kColumns);
    const std::string otherColumns = "07000000 06000000" + columns.substr(17);
    // The last case begins with a sound record, which must be forgotten together with the broken
    // one after it.
    const std::string cases[] = {
        "",
        columns,
        columns + "01000000" + Mark("09000000") + "00",
        columns + "02000000" + Mark("09000000"),
        columns + "FFFFFFFF",
        otherColumns + "01000000" + Mark("09000000"),
        columns + "01000000" + Mark("09000000", "15000000"),
        columns + "02000000" + Mark("09000000") + Mark("08000000", "FFFFFFFF"),
    };
    for (const std::string& contents : cases)
    {
        SCOPED_TRACE(contents.substr(0, 100));
        const TempInstallation installation;
        const LogCapture log;
        ASSERT_TRUE(platform::SaveFile(kFile, Hex(contents)));
        const CMunpaDataMgr guilds;
        EXPECT_FALSE(guilds.FindMunpaMark(9) || platform::FileExists(kFile));
        EXPECT_TRUE(log.Contains("tb_NewMunpaData.tbl"));
    }
}
}  // namespace
