/*
 * Times loading a table of 100,000 wide rows from memory. The file is built once, before the
 * timing: the column types, the row count, then the rows. A failed load marks the benchmark as
 * failed.
 */
#include "base/ByteWriter.h"
#include "bench/Figure.h"
#include "data/J8TableBase.h"

#include <benchmark/benchmark.h>

namespace
{

using namespace std::chrono_literals;

constexpr int32_t kRows = 100'000;

// With the row number, twenty columns.
struct WideRow
{
    TABLE_ROW("tb_Wide");
    COLUMN(int32_t, id);
    COLUMN(std::string, name);
    COLUMN(std::string, description);
    COLUMNS(uint8_t, bytes, 6);
    COLUMNS(uint16_t, shorts, 4);
    COLUMNS(int32_t, ints, 4);
    COLUMNS(float, floats, 2);
};

void LoadTable(benchmark::State& state)
{
    J8TableBase<WideRow> table;
    const WideRow row;
    ByteWriter file;
    table.WriteColumnTypes(file);
    file.I32(kRows);
    for (int32_t i = 0; i < kRows; ++i)
    {
        // The row number, then the columns in the order in which WideRow declares them; 1 + 3 + 6
        // + 4 + 4 + 2 make the twenty.
        file.I32(i).I32(i * 7).Text32("Iron Sword").Text32("A plain blade, well kept by its last owner.");
        file.Array(row.bytes).Array(row.shorts).Array(row.ints).Array(row.floats);
    }

    for (auto _ : state)
        if (!table.LoadTableFile(file.Data()))
            state.SkipWithError("the table did not load");
}

BENCHMARK(LoadTable)->Name("Table/Load")->Unit(benchmark::kMillisecond);
const Figure kLoad = Figure::Under("Table/Load", 100ms);

}  // namespace
