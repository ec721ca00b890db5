// Turns tab-separated text into the client's tables; docs/formats.md describes the sources. Names,
// order and types of the columns come from the client's own row declarations.

#include "base/ByteWriter.h"
#include "base/CodePage.h"
#include "base/Text.h"
#include "data/GameTables.h"
#include "sandbox/builder/Build.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <sstream>

namespace
{

// A mistake within one line; the caller adds file and line.
struct LineError : std::runtime_error
{
    using runtime_error::runtime_error;
};

std::vector<std::string> SplitCells(const std::string& line)
{
    std::vector<std::string> cells;
    std::istringstream in(line);
    // A tab at the very end yields no further cell; ReadRow treats such missing cells as empty. An
    // empty line would give no cells at all, so ReadLine skips it beforehand.
    for (std::string cell; std::getline(in, cell, '\t');)
        cells.push_back(cell);
    return cells;
}

template <class T>
T CellNumber(const Column& column, std::string_view cell)
{
    // An empty cell is zero in a column of numbers.
    if (cell.empty())
        return 0;

    // Only whole numbers may be written in hexadecimal: "0x1F" is 31 in an integer column and an
    // error in a float column.
    const bool isHex = std::is_integral_v<T> && cell.starts_with("0x");
    const std::optional<T> value = isHex ? ParseNumber<T>(cell.substr(2), 16) : ParseNumber<T>(cell);
    // Numbers outside the type's range fail too, such as 300 in a UInt8 column; the second test
    // turns away infinities and NaN.
    if (!value || !std::isfinite(*value))
        throw LineError(fmt::format("'{}' is no number that fits column {}", cell, column.name));
    return *value;
}

std::string ToClientText(const std::string& utf8)
{
    std::string text = cp949::FromUtf8(utf8);
    // Converting back shows whether a character was lost or replaced on the way.
    if (cp949::ToUtf8(text) != utf8)
        throw LineError(fmt::format("'{}' cannot be written in code page 949", utf8));
    return text;
}

ByteWriter& WriteCell(ByteWriter& out, const Column& column, const std::string& cell)
{
    // The column's type sets both the width written and the range that CellNumber accepts.
    switch (column.type)
    {
    case ColumnType::Int8: return out.Write(CellNumber<int8_t>(column, cell));
    case ColumnType::UInt8: return out.Write(CellNumber<uint8_t>(column, cell));
    case ColumnType::Int16: return out.Write(CellNumber<int16_t>(column, cell));
    case ColumnType::UInt16: return out.Write(CellNumber<uint16_t>(column, cell));
    case ColumnType::Int32: return out.Write(CellNumber<int32_t>(column, cell));
    case ColumnType::UInt32: return out.Write(CellNumber<uint32_t>(column, cell));
    case ColumnType::Int64: return out.Write(CellNumber<int64_t>(column, cell));
    case ColumnType::Float: return out.Write(CellNumber<float>(column, cell));
    case ColumnType::Double: return out.Write(CellNumber<double>(column, cell));
    case ColumnType::String: return out.Text32(ToClientText(cell));
    // Has no text form, so it leaves the switch for the error below.
    case ColumnType::Emblem: break;
    }
    throw LineError(fmt::format("column {} cannot be written as text", column.name));
}

// Gathers one table's rows from its source files.
class TableSource
{
public:
    explicit TableSource(const TableFile& table) : m_table(table) {}

    void Read(const std::filesystem::path& file)
    {
        // A heading holds for one file only, while the rows of several files gather in m_rows.
        m_heading.clear();
        std::istringstream in(ReadSource(file));
        int lineNumber = 0;
        for (std::string line; std::getline(in, line);)
        {
            // Comments and empty lines count too, so the number matches what an editor shows.
            const std::string place = fmt::format("{}:{}", file.string(), ++lineNumber);
            try
            {
                ReadLine(line, place);
            }
            catch (const LineError& error)
            {
                throw BuildError(place + ": " + error.what());
            }
        }
    }

    Bytes Contents() const
    {
        ByteWriter out;
        m_table.WriteColumnTypes(out);
        out.U32(static_cast<uint32_t>(m_rows.size()));
        uint32_t rowNumber = 0;
        // The map hands out the rows by ascending id, whatever their order in the sources: ids 5
        // and 2 are written as row 0 with id 2 and row 1 with id 5. A table without rows still
        // gets its column types and a count of 0.
        for (const auto& [id, row] : m_rows)
            out.U32(rowNumber++).Append(row.bytes);
        return out.Data();
    }

private:
    struct HeadingCell
    {
        // The position among the table's columns, not within the line.
        size_t column;
        std::string usual;  // what an empty cell stands for
    };

    struct Row
    {
        // Kept so that a second row with the same id can name the first.
        std::string place;
        Bytes bytes;
    };

    void ReadLine(const std::string& line, const std::string& place)
    {
        if (line.empty() || line.starts_with('#'))
            return;

        const std::vector<std::string> cells = SplitCells(line);
        // A heading may come again further down and then replaces the earlier one for the lines
        // after it.
        if (cells.front() == "id")
            ReadHeading(cells);
        else
            ReadRow(cells, place);
    }

    void ReadHeading(const std::vector<std::string>& names)
    {
        const std::vector<Column>& columns = m_table.Columns();
        m_heading.clear();
        for (const std::string& cell : names)
        {
            // "level=1" names the column level and makes 1 its usual value. Without a '=' the
            // whole cell is the name and the usual value is empty.
            const std::string name = cell.substr(0, cell.find('='));
            const auto column =
                std::find_if(columns.begin(), columns.end(), [&](const Column& c) { return c.name == name; });
            if (column == columns.end())
                throw LineError(fmt::format("{} has no column '{}'", m_table.Name(), name));
            const auto index = static_cast<size_t>(column - columns.begin());
            if (std::ranges::find(m_heading, index, &HeadingCell::column) != m_heading.end())
                throw LineError(fmt::format("column '{}' is named twice", name));
            m_heading.push_back({index, name == cell ? "" : cell.substr(name.size() + 1)});
        }
    }

    void ReadRow(const std::vector<std::string>& cells, const std::string& place)
    {
        if (m_heading.empty())
            throw LineError("a line of column names, starting with 'id', must come first");
        // Fewer cells are fine and count as empty; surplus ones have no column to go to.
        if (cells.size() > m_heading.size())
            throw LineError(fmt::format("{} cells under {} column names", cells.size(), m_heading.size()));
        if (cells.front().empty())
            throw LineError("the row has no id");

        const std::vector<Column>& columns = m_table.Columns();
        // Arranged in the table's own order, so the sources may order their columns freely. A
        // column that the heading leaves out stays empty and is written as zero or as empty text.
        std::vector<std::string> values(columns.size());
        for (size_t i = 0; i < m_heading.size(); ++i)
            values[m_heading[i].column] =
                i < cells.size() && !cells[i].empty() ? cells[i] : m_heading[i].usual;

        // Tested after the usual values are filled in, so one from the heading can satisfy it.
        if (m_table.Name() == std::string_view("tb_DropItem") && (values[1].empty() || values[1] == "0"))
            throw LineError("whoever leaves something needs at least one entry, in the first column");

        ByteWriter out;
        for (size_t i = 0; i < columns.size(); ++i)
            WriteCell(out, columns[i], values[i]);

        const auto id = CellNumber<int32_t>(columns.front(), cells.front());
        // try_emplace leaves a row that is already there untouched, so the message can tell where
        // the id was first used, even in another file.
        const auto [row, isNew] = m_rows.try_emplace(id, Row{place, out.Data()});
        if (!isNew)
            throw LineError(fmt::format("id {} is taken by {}", id, row->second.place));
    }

    // Only a reference, so the table must outlive this object.
    const TableFile& m_table;
    std::vector<HeadingCell> m_heading;  // what the cells of the lines that follow are
    std::map<int32_t, Row> m_rows;
};

}  // namespace

void BuildTables(const Build& build)
{
    // These four own the tables that the sources refer to, so they must be declared before
    // `sources` and live until the last write.
    const GameTables managed;
    const J8TableBase<StringTableRow> strings;
    const J8TableBase<FXTableRow> effects;
    const J8TableBase<SoundTableRow> sounds;

    std::vector<const TableFile*> tables = {&strings, &effects, &sounds};
    for (const GameTables::Entry& entry : managed.Entries())
        tables.push_back(entry.table);

    std::map<std::string, TableSource> sources;
    for (const TableFile* table : tables)
        sources.try_emplace(table->Name(), *table);

    for (const auto& file : build.Sources(".tsv"))
    {
        // Only the part before the first dot names the table, so several files, such as name.a.tsv
        // and name.b.tsv, can fill the same one.
        const std::string fileName = file.filename().string();
        const std::string tableName = fileName.substr(0, fileName.find('.'));
        if (!sources.contains(tableName))
            throw BuildError(fmt::format("{}:1: the client has no table {}", file.string(), tableName));
        sources.at(tableName).Read(file);
    }

    // Every table is written, even one that no source file mentions. Since this runs after all
    // files are read, a mistake in any of them stops the build before a table is written.
    for (const auto& [name, source] : sources)
        build.Write("Data\\" + name + ".tbl", source.Contents());
}
