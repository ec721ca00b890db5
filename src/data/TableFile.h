#pragma once

#include "base/Bytes.h"
#include "data/Columns.h"

#include <string>
#include <vector>

class ByteReader;
class ByteWriter;

// The part of a table that does not depend on its row type: reading a ".tbl" file.
class TableFile
{
public:
    virtual ~TableFile() = default;

    // Loads the file at a path within the installation. A file that cannot be opened is reported in
    // a box and ends the program; one that does not parse is logged. Either leaves the table empty.
    bool OpenTableFile(const std::string& path);

    // Loads the table under its own name from a folder of the installation.
    bool OpenFromFolder(const std::string& folder = "Data");

    // Replaces the rows by those of a file's contents. False, and no rows, when they do not parse.
    bool LoadTableFile(ByteSpan contents);

    // What a file of this table starts with: the number of its columns and their types.
    void WriteColumnTypes(ByteWriter& out) const;

    virtual void Clear() = 0;
    virtual const char* Name() const = 0;
    virtual const std::vector<Column>& Columns() const = 0;

private:
    bool ReadColumnTypes(ByteReader& in) const;
    void ReadRows(ByteReader& in);

    // Appends an empty row for the loader to fill.
    virtual void* AppendRow(int32_t id) = 0;
};
