/*
 * Feeds hand-written table files to the loaders and checks the rows, the lookups and the refusals.
 * A file is a column count, one type code per column, a row count and then the rows, with a row
 * number ahead of the declared columns in each. The later tests go through CTableMgr, which loads
 * the tables from an installation folder and can swap some of them for another set. Damaged input
 * must leave a table empty, never half filled.
 */
#include "base/ByteWriter.h"
#include "data/BuffEntry.h"
#include "data/TableMgr.h"
#include "data/Texts.h"
#include "platform/Desktop.h"
#include "platform/Files.h"
#include "tests/support/Hex.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TempInstallation.h"

#include <gmock/gmock.h>

namespace
{

using testing::ElementsAre;
using testing::IsEmpty;

// Declares one field for each kind of column. COLUMNS with 2 and the Growth pair take two file
// columns each, so the ten fields make twelve columns, and with the row number thirteen, the 0D at
// the head of the test file.
struct EveryTypeRow
{
    TABLE_ROW("tb_EveryType");
    COLUMN(int32_t, id);
    COLUMN(int8_t, i8);
    COLUMNS(uint8_t, u8, 2);
    COLUMN(int16_t, i16);
    COLUMN(Growth<uint16_t>, pair);
    COLUMN(uint32_t, u32);
    COLUMN(std::string, name);
    COLUMN(double, f64);
    COLUMN(int64_t, i64);
    COLUMN(EmblemBytes, emblem);
};

// Four columns: the row number, the id, a text and one more number.
const std::string kEffectColumns = "04000000 06000000 06000000 07000000 06000000 ";
// One row, numbered 0, with id 5, the text "a" and the number 9.
const std::string kOneEffect = "01000000  00000000 05000000 01000000 'a' 09000000 ";

std::vector<int32_t> TypesOf(const TableFile& table)
{
    ByteWriter out;
    table.WriteColumnTypes(out);
    std::vector<int32_t> types;
    // The first four bytes are the column count. Codes are written low byte first and are small,
    // so the first byte of each four is the whole value.
    for (size_t at = 4; at < out.Size(); at += 4)
        types.push_back(out.Data()[at]);
    return types;
}

TEST(Table, ReadsEveryColumnType)
{
    Bytes file = Hex("0D000000 06000000 06000000 01000000 02000000 02000000 03000000 04000000 08000000"
                     "05000000 07000000 09000000 0A000000 0B000000  01000000"
                     "63000000 2A000000 FF 01 02 FEFF 3412 0000C03F 78563412 05000000 'abc' 0000"
                     "0000000000000440 0100000001000000");
    // The emblem is the last column and takes 768 raw bytes with no length in front; the check of
    // its last byte shows that it was read to the end.
    file.insert(file.end(), 768, 0x77);

    J8TableBase<EveryTypeRow> table;
    ASSERT_TRUE(table.LoadTableFile(file));
    const EveryTypeRow* row = table.Find(42);
    ASSERT_NE(row, nullptr);
    EXPECT_EQ(row->i8, -1);
    EXPECT_THAT(row->u8, ElementsAre(1, 2));
    EXPECT_EQ(row->i16, -2);
    EXPECT_EQ(row->pair.base, 0x1234);
    EXPECT_EQ(row->pair.perLevel, 1.5f);
    EXPECT_EQ(row->u32, 0x12345678u);
    // The stored length is 5, with two zero bytes after the letters; the text ends at the first
    // zero.
    EXPECT_EQ(row->name, "abc");
    EXPECT_EQ(row->f64, 2.5);
    EXPECT_EQ(row->i64, 0x100000001);
    EXPECT_EQ(row->emblem.bytes.back(), 0x77);
    EXPECT_EQ(table.FindByName("abc"), row);
    EXPECT_EQ(table.FindByName("ABC"), nullptr);
    EXPECT_EQ(table.Find(0x63), nullptr) << "the row number is no key";
}

TEST(Table, KeepsFileOrderAndFindsTheFirstOfAnId)
{
    J8TableBase<FXTableRow> table;
    ASSERT_TRUE(table.LoadTableFile(Hex(kEffectColumns + "03000000"
                                                         "00000000 09000000 01000000 'x' 00000000"
                                                         "01000000 02000000 01000000 'y' 00000000"
                                                         "02000000 09000000 01000000 'z' 00000000")));
    // Ids come in the order 9, 2, 9. Both rows with id 9 are kept and can be reached by index, but
    // Find gives the earlier one.
    EXPECT_EQ(table.Count(), 3);
    EXPECT_EQ(table.Find(9)->file, "x");
    EXPECT_EQ(table.GetRowByIndex(1)->file, "y");
    EXPECT_EQ(table.GetRowByIndex(2)->file, "z");
    EXPECT_EQ(table.GetRowByIndex(3), nullptr);
    EXPECT_EQ(table.GetRowByIndex(-1), nullptr);
}

TEST(Table, ADamagedFileLeavesItEmpty)
{
    // Each case spoils one thing: the columns, a count, a text length or the end of the file.
    // Comparing sizes would not catch a float column where a number is due, since both take four
    // bytes, so the codes themselves must match. Bytes left over after the counted rows also make
    // a file damaged.
    const std::pair<const char*, std::string> cases[] = {
        {"no bytes", ""},
        {"huge column count", "FFFFFF7F 06000000"},
        {"a column too few", "03000000 06000000 06000000 07000000 00000000"},
        {"signed row number", "04000000 05000000 06000000 07000000 06000000" + kOneEffect},
        {"signed id", "04000000 06000000 05000000 07000000 06000000" + kOneEffect},
        {"another type of the same width", "04000000 06000000 06000000 07000000 08000000" + kOneEffect},
        {"huge row count", kEffectColumns + "FFFFFF7F"},
        {"negative row count", kEffectColumns + "FFFFFFFF"},
        {"text past the end", kEffectColumns + "01000000  00000000 05000000 20000000 09000000"},
        {"negative text length", kEffectColumns + "01000000  00000000 05000000 FFFFFFFF 09000000"},
        {"more rows than it counts", kEffectColumns + kOneEffect + "01000000 06000000 00000000 00000000"},
    };
    for (const auto& [name, file] : cases)
    {
        SCOPED_TRACE(name);
        J8TableBase<FXTableRow> table;
        // A good load comes first, so the checks below show that a failed load also clears what
        // was there before.
        ASSERT_TRUE(table.LoadTableFile(Hex(kEffectColumns + kOneEffect)));
        EXPECT_FALSE(table.LoadTableFile(Hex(file)));
        EXPECT_EQ(table.Count(), 0);
        EXPECT_EQ(table.Find(5), nullptr);
    }

    J8TableBase<AbilityTableRow> speeds;
    // One row with id 0x35, which is 53, cut off before its float. 0000803F completes it with 1.0,
    // and 0000C07F with a NaN, which is refused although its width and type are right.
    const std::string upToSpeed = "03000000 06000000 06000000 08000000 01000000  00000000 35000000";
    EXPECT_TRUE(speeds.LoadTableFile(Hex(upToSpeed + "0000803F")));
    EXPECT_FALSE(speeds.LoadTableFile(Hex(upToSpeed + "0000C07F"))) << "not a number";
}

TEST(Table, AMissingFileIsFatalButADamagedOneOnlyLogged)
{
    const TempInstallation installation;
    const LogCapture log;
    std::vector<std::string> boxes;
    platform::SetSystemMessageHook([&](std::string_view caption, std::string_view text) {
        boxes.push_back(std::string(caption) + "|" + std::string(text));
    });

    J8TableBase<FXTableRow> table;
    platform::SaveFile("Data\\bad.tbl", "junk");
    // An empty path fails quietly: the log below holds only the line for the damaged file.
    EXPECT_FALSE(table.OpenTableFile(""));
    EXPECT_FALSE(table.OpenTableFile("Data\\bad.tbl"));
    EXPECT_THAT(log.Lines(), ElementsAre("J8TableBase - incorrect table (Data\\bad.tbl)"));
    EXPECT_THAT(boxes, IsEmpty());

    // This installation was made without the sample, so the effect table is missing; besides the
    // log line, the user gets a message box.
    EXPECT_FALSE(table.OpenFromFolder());
    EXPECT_TRUE(
        log.Contains("J8TableBase - Can't open file(read) File Handle error (Data\\tb_FX_Table.tbl)"));
    EXPECT_THAT(boxes, ElementsAre("Can't open file(read)|Data\\tb_FX_Table.tbl"));
    // The hook holds a reference to the local boxes and must be removed before that goes out of
    // scope. The checks above are EXPECTs, which carry on after a failure, so this line is still
    // reached.
    platform::SetSystemMessageHook({});
}

// Pins the column codes in file order. Adding, removing, reordering or retyping a column in one of
// these rows changes its list, and files with the old layout would then be refused.
TEST(Table, SharedLayoutsStayAsTheyAre)
{
    const GameTables tables;
    EXPECT_THAT(TypesOf(tables.zones),
                ElementsAre(6, 6, 7, 5, 5, 5, 2, 2, 2, 2, 2, 2, 2, 5, 7, 7, 7, 7, 7, 7, 7, 4, 4, 4, 4, 2, 2,
                            2, 2, 2, 2, 5, 2, 2, 5, 5, 5, 5, 2, 7, 7, 2, 2, 2));
    EXPECT_THAT(TypesOf(tables.tips), ElementsAre(6, 6, 2, 2, 7));
    EXPECT_THAT(TypesOf(tables.cashGoods), ElementsAre(6, 6, 5, 6, 7, 7, 2, 6, 2, 6, 6, 6, 2, 2, 3));
    EXPECT_THAT(TypesOf(J8TableBase<SoundTableRow>()), ElementsAre(6, 6, 7, 5, 5));
}

TEST(TableMgr, LoadsTheWholeSampleAndTakesSetOneFromItsOwnFolder)
{
    const TempInstallation installation(TempInstallation::Contents::Sample);
    // Set 1 starts as a full copy of the base folder, then gets a tip table of its own, so the
    // text "new" can only come from Data1.
    std::filesystem::copy(installation.Folder() / "Data", installation.Folder() / "Data1");
    platform::SaveFile("Data1\\tb_Tip_Message.tbl",
                       Hex("05000000 06000000 06000000 02000000 02000000 07000000"
                           "01000000  00000000 01000000 02 00 03000000 'new'"));
    const LogCapture log;

    CTableMgr tables;
    EXPECT_EQ(tables.TableSet(), CTableMgr::kNoTableSet);
    EXPECT_EQ(GetUIString(589), "Plain");
    const PlayerTableRow* player = tables.players.Find(53);
    ASSERT_NE(player, nullptr);

    tables.LoadGameTables(1);
    EXPECT_EQ(tables.TableSet(), 1);
    EXPECT_EQ(tables.tips.Find(1)->text, "new");
    // The pointer was taken before the change of set, so the player table must not be reloaded or
    // moved by it.
    EXPECT_EQ(player->id, 53) << "base rows outlive a change of set";

    tables.LoadZoneAndTipTables(0);
    // Loading zones and tips alone changes the rows but not the recorded set.
    EXPECT_EQ(tables.TableSet(), 1);
    EXPECT_NE(tables.tips.Find(1)->text, "new");
    EXPECT_THAT(log.Lines(), IsEmpty());
}

TEST(TableMgr, WhatIsAbsentIsNullOrEmpty)
{
    EXPECT_EQ(ItemTable::Find(1), nullptr) << "before there is a manager";
    EXPECT_EQ(GetUIString(589), "");

    const TempInstallation installation(TempInstallation::Contents::Sample);
    CTableMgr tables;
    tables.buffs.Clear();
    const BuffTableRow& row = tables.buffs.Add(7);

    BuffEntry entry;
    EXPECT_TRUE(entry.Set(7, 3, 2));
    // Id 8 has no row. A failed Set must leave the entry as it was, so level and count below are
    // still 3 and 2.
    EXPECT_FALSE(entry.Set(8, 9, 9));
    EXPECT_EQ(entry.row, &row);
    EXPECT_EQ(entry.level, 3);
    EXPECT_EQ(entry.count, 2);
}

}  // namespace
