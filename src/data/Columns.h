#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

// A row type declares each of its columns once, in file order, and both the loader and the tools
// that write tables take names, order and types from that declaration:
//
//     struct FXTableRow
//     {
//         TABLE_ROW("tb_FX_Table");
//         COLUMN(int32_t, id);
//         COLUMN(std::string, file);
//         COLUMNS(int32_t, sounds, 2);  // a std::array; the columns "sounds0" and "sounds1"
//     };
//
// The first column is always `int32_t id`. A column is a number, an enum, a std::string, or a struct
// that starts with COLUMN_GROUP(), whose columns are then named "outer.inner".

#define TABLE_ROW(tableName)                                                                                 \
    static constexpr const char* kTableName = tableName;                                                     \
    COLUMN_GROUP()

#define COLUMN_GROUP() static constexpr int kFirstLine = __LINE__

#define COLUMN(Type, name)                                                                                   \
    DESCRIBE_COLUMN(name)                                                                                    \
    Type name = {}

#define COLUMNS(Type, name, count)                                                                           \
    DESCRIBE_COLUMN(name)                                                                                    \
    std::array<Type, count> name = {}  // NOLINT(bugprone-macro-parentheses): it declares `name`

// Each column leaves an overload tagged with its line; ColumnList tries the lines in turn.
#define DESCRIBE_COLUMN(name)                                                                                \
    static_assert(__LINE__ - kFirstLine < kMaxRowLines, "move some columns into a group");                   \
    static void Describe(RowLine<__LINE__ - kFirstLine>, auto& list, const auto& row)                        \
    {                                                                                                        \
        list.Add(#name, row.name);                                                                           \
    }

constexpr int kMaxRowLines = 160;

template <int>
struct RowLine
{};

// The type codes of a table file.
enum class ColumnType : int32_t
{
    Int8 = 1,
    UInt8 = 2,
    Int16 = 3,
    UInt16 = 4,
    Int32 = 5,
    UInt32 = 6,
    String = 7,
    Float = 8,
    Double = 9,
    Int64 = 10,
    Emblem = 11,
};

// The 16 x 16 pixels, three bytes each, of an Emblem column.
struct EmblemBytes
{
    std::array<uint8_t, 768> bytes = {};
};

// Bytes on disk; for a string, those of its length. 0 for an unknown type.
size_t ColumnWidth(ColumnType type);

template <class T>
constexpr ColumnType ColumnTypeOf()
{
    if constexpr (std::is_enum_v<T>)
        return ColumnTypeOf<std::underlying_type_t<T>>();
    else if constexpr (std::is_same_v<T, int8_t>)
        return ColumnType::Int8;
    else if constexpr (std::is_same_v<T, uint8_t>)
        return ColumnType::UInt8;
    else if constexpr (std::is_same_v<T, int16_t>)
        return ColumnType::Int16;
    else if constexpr (std::is_same_v<T, uint16_t>)
        return ColumnType::UInt16;
    else if constexpr (std::is_same_v<T, int32_t>)
        return ColumnType::Int32;
    else if constexpr (std::is_same_v<T, uint32_t>)
        return ColumnType::UInt32;
    else if constexpr (std::is_same_v<T, std::string>)
        return ColumnType::String;
    else if constexpr (std::is_same_v<T, float>)
        return ColumnType::Float;
    else if constexpr (std::is_same_v<T, double>)
        return ColumnType::Double;
    else if constexpr (std::is_same_v<T, int64_t>)
        return ColumnType::Int64;
    else
    {
        static_assert(std::is_same_v<T, EmblemBytes>, "a table file has no column of this type");
        return ColumnType::Emblem;
    }
}

struct Column
{
    std::string name;
    ColumnType type;
    size_t offset;  // of the field within its row
};

// Flattens the declaration of a row type into its columns.
class ColumnList
{
public:
    template <class Row>
    static const std::vector<Column>& Of()
    {
        static const std::vector<Column> columns = [] {
            const Row row;
            ColumnList list(&row);
            list.AddMembers(row, std::make_integer_sequence<int, kMaxRowLines>());
            return std::move(list.m_columns);
        }();
        return columns;
    }

    template <class T, size_t N>
    void Add(const std::string& name, const std::array<T, N>& fields)
    {
        for (size_t i = 0; i < N; ++i)
            Add(name + std::to_string(i), fields[i]);
    }

    template <class T>
    void Add(const std::string& name, const T& field)
    {
        if constexpr (requires { T::kFirstLine; })
        {
            const std::string outer = std::exchange(m_prefix, m_prefix + name + ".");
            AddMembers(field, std::make_integer_sequence<int, kMaxRowLines>());
            m_prefix = outer;
        }
        else
            AddField(name, ColumnTypeOf<T>(), &field);
    }

private:
    explicit ColumnList(const void* row) : m_row(row) {}

    template <class T, int... Lines>
    void AddMembers(const T& group, std::integer_sequence<int, Lines...>)
    {
        (AddMember(RowLine<Lines>(), group), ...);
    }

    template <int Line, class T>
    void AddMember(RowLine<Line> line, const T& group)
    {
        if constexpr (requires { T::Describe(line, *this, group); })
            T::Describe(line, *this, group);
    }

    void AddField(const std::string& name, ColumnType type, const void* field);

    const void* m_row;
    std::string m_prefix;
    std::vector<Column> m_columns;
};
