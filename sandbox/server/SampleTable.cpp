/*
 * Loads tab-separated text into rows by id, and looks cells up by id and column name. The
 * constructor reads every matching file at once, and lookups then use memory alone. Number goes
 * through Exact, and Exact through Text, so the check for a missing row is in one place.
 */
#include "sandbox/server/SampleTable.h"

#include "sandbox/server/Fields.h"

#include <charconv>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace stand_in
{
namespace
{

std::vector<std::string> Cells(const std::string& line)
{
    std::vector<std::string> cells;
    std::istringstream in(line);
    for (std::string cell; std::getline(in, cell, '\t');)
        cells.push_back(cell);
    return cells;
}

// A cell that does not begin with a number leaves the 0 in place. Reading stops at the first
// character that does not fit, so "12x" gives 12.
template <class T>
T NumberIn(std::string_view cell)
{
    T number = 0;
    std::from_chars(cell.data(), cell.data() + cell.size(), number);
    return number;
}

}  // namespace

SampleTable::SampleTable(std::string_view name)
{
    for (const auto& file : std::filesystem::directory_iterator(SAMPLE_TABLES))
    {
        const std::string fileName = file.path().filename();
        // The name is compared up to the first dot, so "tb_A.one.txt" and "tb_A.two.txt" both
        // belong to "tb_A".
        if (std::string_view(fileName).substr(0, fileName.find('.')) != name)
            continue;

        std::vector<std::string> columns;
        std::ifstream in(file.path());
        for (std::string line; std::getline(in, line);)
        {
            if (line.empty() || line.starts_with('#'))
                continue;
            const std::vector<std::string> cells = Cells(line);
            if (cells[0] == "id")
            {
                columns = cells;
                continue;
            }
            Row& row = m_rows[NumberIn<int32_t>(cells[0])];
            // A row may be shorter than its header, as Cells yields nothing for an empty last
            // cell.
            for (size_t i = 0; i < std::min(cells.size(), columns.size()); ++i)
                row[columns[i]] = cells[i];
        }
    }
}

int32_t SampleTable::Number(int32_t id, std::string_view column) const
{
    return static_cast<int32_t>(Exact(id, column));
}

double SampleTable::Exact(int32_t id, std::string_view column) const
{
    return NumberIn<double>(Text(id, column));
}

std::string SampleTable::Text(int32_t id, std::string_view column) const
{
    const auto row = m_rows.find(id);
    if (row == m_rows.end())
        throw Fault("there is no such row in the sample's table");
    const auto cell = row->second.find(column);
    return cell == row->second.end() ? "" : cell->second;
}

}  // namespace stand_in
