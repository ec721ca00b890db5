/*
 * Gives the size of each column type and records the columns that ColumnList meets while it walks
 * a sample row.
 */
#include "data/Columns.h"

size_t ColumnWidth(ColumnType type)
{
    switch (type)
    {
    case ColumnType::Int8:
    case ColumnType::UInt8: return 1;
    case ColumnType::Int16:
    case ColumnType::UInt16: return 2;
    case ColumnType::Int32:
    case ColumnType::UInt32:
    case ColumnType::String:
    case ColumnType::Float: return 4;
    case ColumnType::Double:
    case ColumnType::Int64: return 8;
    case ColumnType::Emblem: return sizeof(EmblemBytes);
    }
    return 0;
}

void ColumnList::AddField(const std::string& name, ColumnType type, const void* field)
{
    // The field must lie inside the sample row; its distance from the start then holds for every
    // row of that type.
    const auto offset = static_cast<const char*>(field) - static_cast<const char*>(m_row);
    // Within a group the prefix is already "outer.", so the name becomes "outer.inner".
    m_columns.push_back({m_prefix + name, type, static_cast<size_t>(offset)});
}
