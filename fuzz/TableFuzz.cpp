// The first byte chooses a table. The rest is tried as a whole file, and again behind the table's
// own column types, which a fuzzer would hardly guess.

#include "base/ByteWriter.h"
#include "data/GameTables.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    if (size == 0)
        return 0;

    static GameTables tables;
    TableFile& table = *tables.Entries()[data[0] % tables.Entries().size()].table;
    const ByteSpan rest(data + 1, size - 1);
    table.LoadTableFile(rest);

    ByteWriter file;
    table.WriteColumnTypes(file);
    table.LoadTableFile(file.Append(rest).Data());
    return 0;
}
