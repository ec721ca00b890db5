#pragma once

#include "data/TableFile.h"

#include <deque>
#include <string_view>
#include <unordered_map>

// The rows of one table, in file order and by id. A pointer to a row stays good until the table is
// loaded again or cleared.
template <class Row>
class J8TableBase : public TableFile
{
public:
    // Of several rows with one id, the first is found.
    const Row* Find(int32_t id) const
    {
        const auto found = m_indexById.find(id);
        return found == m_indexById.end() ? nullptr : &m_rows[found->second];
    }

    Row* Find(int32_t id) { return const_cast<Row*>(std::as_const(*this).Find(id)); }

    const Row* GetRowByIndex(int index) const
    {
        return index >= 0 && index < Count() ? &m_rows[static_cast<size_t>(index)] : nullptr;
    }

    const Row* FindByName(std::string_view name) const
    {
        for (const Row& row : m_rows)
            if (row.name == name)
                return &row;
        return nullptr;
    }

    int Count() const { return static_cast<int>(m_rows.size()); }

    auto begin() { return m_rows.begin(); }
    auto end() { return m_rows.end(); }
    auto begin() const { return m_rows.begin(); }
    auto end() const { return m_rows.end(); }

    // Appends a row whose other fields are zero or empty.
    Row& Add(int32_t id)
    {
        m_indexById.try_emplace(id, m_rows.size());
        Row& row = m_rows.emplace_back();
        row.id = id;
        return row;
    }

    void Clear() override
    {
        m_rows.clear();
        m_indexById.clear();
    }

    const char* Name() const override { return Row::kTableName; }
    const std::vector<Column>& Columns() const override { return ColumnList::Of<Row>(); }

private:
    void* AppendRow(int32_t id) override { return &Add(id); }

    std::deque<Row> m_rows;
    std::unordered_map<int32_t, size_t> m_indexById;
};
