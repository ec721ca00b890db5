/*
 * Runs the make_sample program as a separate process on small table sources and checks what it
 * leaves behind. Each test writes its .tsv files into a temporary installation and calls
 * BuildTables, which starts the program there and hands back its error text. One test compares the
 * built table byte by byte, the other looks for the file and line in the complaint.
 */
#include "platform/Files.h"
#include "tests/support/Hex.h"
#include "tests/support/Paths.h"
#include "tests/support/TempInstallation.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <cstdlib>

namespace
{

// Runs the builder's step on the installation's "tables" folder and returns its complaint.
std::string BuildTables()
{
    // The program works on relative paths, so the shell first changes into the installation. Its
    // error output lands there too, where it is read back.
    const std::string command =
        fmt::format("cd '{}' && '{}' tables . . 2>errors", platform::InstallationFolder().string(),
                    (BuildFolder() / "make_sample").string());
    const bool failed = std::system(command.c_str()) != 0;
    const std::string errors = platform::ReadTextFile("errors").value();
    // A failure without a word, or a complaint with a successful exit, is wrong in itself.
    EXPECT_EQ(failed, !errors.empty());
    return errors;
}

TEST(TableBuilder, MergesSourcesWithDifferentColumnsInIdOrder)
{
    const TempInstallation installation;
    platform::SaveFile("tables/tb_FX_Table.tsv", "# comment\nid\tsoundId\tfile\n9\t0x10\t가\n\n2\t\ta\n");
    // A line starting with "id" begins a new set of columns within the file. Row 7 has no cell for
    // soundId and gets the 3 from its heading.
    platform::SaveFile("tables/tb_FX_Table.more.tsv", "id\tsoundId\n5\t-1\nid\tfile\tsoundId=3\n7\n8\t\t4\n");

    ASSERT_EQ(BuildTables(), "");
    EXPECT_EQ(platform::ReadFile("Data/tb_FX_Table.tbl"),
              Hex("04000000 06000000 06000000 07000000 05000000  05000000"
                  "00000000 02000000 01000000 'a'  00000000"
                  "01000000 05000000 00000000      FFFFFFFF"
                  "02000000 07000000 00000000      03000000"
                  "03000000 08000000 00000000      04000000"
                  "04000000 09000000 02000000 B0A1 10000000"));
}

TEST(TableBuilder, AMistakeNamesFileAndLine)
{
    const std::pair<const char*, const char*> cases[] = {
        {"1\tx\n", "tb_Message.tsv:1: a line of column names"},
        {"id\ttxet\n", "tb_Message.tsv:1: tb_Message has no column 'txet'"},
        {"id\ttext\n1\ta\tb\n", "tb_Message.tsv:2: 3 cells under 2 column names"},
        {"id\tkind\n# too big\n1\t256\n", "tb_Message.tsv:3: '256' is no number that fits column kind"},
        {"id\ttext\n1 blanks for a tab\n", "tb_Message.tsv:2: '1 blanks for a tab' is no number"},
        {"id\ttext\n1\t😀\n", "tb_Message.tsv:2: '😀' cannot be written in code page 949"},
        {"id\n4\n5\n4\n", "tb_Message.tsv:4: id 4 is taken by ./tables/tb_Message.tsv:2"},
    };
    const TempInstallation installation;
    for (const auto& [source, error] : cases)
    {
        platform::SaveFile("tables/tb_Message.tsv", source);
        EXPECT_THAT(BuildTables(), testing::HasSubstr(error));
    }
    // Emptied, so that the mistake of the last round does not come up again before the one meant
    // here.
    platform::SaveFile("tables/tb_Message.tsv", "");
    platform::SaveFile("tables/tb_DropItem.tsv", "id\tentries0\tentries1\n1\t\t3001\n");
    EXPECT_THAT(BuildTables(), testing::HasSubstr("tb_DropItem.tsv:2: "));
}

}  // namespace
