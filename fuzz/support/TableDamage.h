#pragma once

#include "base/Bytes.h"

#include <vector>

class ByteReader;
struct Column;

// Gives one column of numbers another value in every row of a loaded table, as a damaged file might, for as
// long as it lives.
class TableDamage
{
public:
    // Reads the u16 number of the column, counted through all the tables, and four bytes of a value.
    explicit TableDamage(ByteReader& in);
    TableDamage(const TableDamage&) = delete;
    TableDamage& operator=(const TableDamage&) = delete;
    ~TableDamage();

private:
    struct Field
    {
        uint8_t* place;
        Bytes sound;
    };

    template <class Table>
    void Damage(Table& table, const Column& column, ByteSpan value);

    std::vector<Field> m_fields;
};
