#include "data/TableFile.h"

#include "base/ByteReader.h"
#include "base/ByteWriter.h"
#include "base/Log.h"
#include "platform/Desktop.h"
#include "platform/Files.h"

#include <cmath>

namespace
{

// Every file starts with two such columns: a row number that nothing reads, and the id.
constexpr ColumnType kKeyType = ColumnType::UInt32;
constexpr size_t kKeyColumns = 2;

std::span<const Column> AfterId(const std::vector<Column>& columns)
{
    return std::span(columns).subspan(1);
}

// Files do not tell signed from unsigned reliably.
ColumnType WithoutSign(ColumnType type)
{
    switch (type)
    {
    case ColumnType::Int8: return ColumnType::UInt8;
    case ColumnType::Int16: return ColumnType::UInt16;
    case ColumnType::Int32: return ColumnType::UInt32;
    default: return type;
    }
}

// Copies bytes, since the field may be an enum or of the other signedness.
template <class T>
void Store(void* field, const T& value)
{
    std::memcpy(field, &value, sizeof(T));
}

double ReadFiniteDouble(ByteReader& in)
{
    const double value = in.F64();
    if (!std::isfinite(value))
        in.Fail();
    return value;
}

void ReadField(ByteReader& in, ColumnType type, void* field)
{
    switch (type)
    {
    case ColumnType::Int8:
    case ColumnType::UInt8: return Store(field, in.U8());
    case ColumnType::Int16:
    case ColumnType::UInt16: return Store(field, in.U16());
    case ColumnType::Int32:
    case ColumnType::UInt32: return Store(field, in.U32());
    case ColumnType::Int64: return Store(field, in.I64());
    case ColumnType::Float: return Store(field, in.FiniteF32());
    case ColumnType::Double: return Store(field, ReadFiniteDouble(in));
    case ColumnType::Emblem: return Store(field, in.Read<EmblemBytes>());
    case ColumnType::String:
        // A text may be padded with zeros.
        const std::string_view text = AsText(in.Take(in.Count32(1)));
        static_cast<std::string*>(field)->assign(text.substr(0, text.find('\0')));
        return;
    }
}

}  // namespace

bool TableFile::OpenTableFile(const std::string& path)
{
    Clear();
    if (path.empty())
        return false;

    const std::optional<Bytes> contents = platform::ReadFile(path);
    if (!contents)
    {
        WriteLog("J8TableBase - Can't open file(read) File Handle error ({})", path);
        platform::ReportFatalError("Can't open file(read)", path);
        return false;
    }

    if (!LoadTableFile(*contents))
    {
        WriteLog("J8TableBase - incorrect table ({})", path);
        return false;
    }
    return true;
}

bool TableFile::OpenFromFolder(const std::string& folder)
{
    return OpenTableFile(folder + "\\" + Name() + ".tbl");
}

bool TableFile::LoadTableFile(ByteSpan contents)
{
    Clear();
    ByteReader in(contents);
    if (!ReadColumnTypes(in))
        return false;

    ReadRows(in);
    if (in.Failed() || !in.AtEnd())
    {
        Clear();
        return false;
    }
    return true;
}

void TableFile::WriteColumnTypes(ByteWriter& out) const
{
    const std::span<const Column> columns = AfterId(Columns());
    out.U32(static_cast<uint32_t>(kKeyColumns + columns.size())).Write(kKeyType).Write(kKeyType);
    for (const Column& column : columns)
        out.Write(column.type);
}

bool TableFile::ReadColumnTypes(ByteReader& in) const
{
    const std::span<const Column> columns = AfterId(Columns());
    const std::vector<ColumnType> types = in.Array<ColumnType>(in.I32());
    if (types.size() != kKeyColumns + columns.size() || types[0] != kKeyType || types[1] != kKeyType)
        return false;

    for (size_t i = 0; i < columns.size(); ++i)
        if (WithoutSign(types[kKeyColumns + i]) != WithoutSign(columns[i].type))
            return false;
    return true;
}

void TableFile::ReadRows(ByteReader& in)
{
    const std::span<const Column> columns = AfterId(Columns());
    size_t shortestRow = kKeyColumns * ColumnWidth(kKeyType);
    for (const Column& column : columns)
        shortestRow += ColumnWidth(column.type);

    for (size_t left = in.Count32(shortestRow); left > 0 && !in.Failed(); --left)
    {
        in.Skip(ColumnWidth(kKeyType));
        auto* row = static_cast<std::byte*>(AppendRow(in.I32()));
        for (const Column& column : columns)
            ReadField(in, column.type, row + column.offset);
    }
}
