/*
 * Overwrites one column of the loaded game tables in every row and puts the old bytes back at the
 * end of the object's life. The constructor reads a column number and four raw bytes from the
 * input, finds the table to which the number belongs and has its rows changed. Each overwritten
 * place is kept with its former bytes, and the destructor copies them back. The rows must
 * therefore stay where they are in memory for as long as the object lives.
 */
#include "fuzz/support/TableDamage.h"

#include "base/ByteReader.h"
#include "data/TableMgr.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace
{

// 0 for what is not damaged here. No table loads with a float that is not a number.
size_t SizeOf(ColumnType type, ByteSpan value)
{
    // Integers take any bit pattern, so their width alone decides. With 0, Damage copies nothing
    // and the column stays as it was.
    switch (type)
    {
    case ColumnType::Int8:
    case ColumnType::UInt8: return sizeof(uint8_t);
    case ColumnType::Int16:
    case ColumnType::UInt16: return sizeof(uint16_t);
    case ColumnType::Int32:
    case ColumnType::UInt32: return sizeof(uint32_t);
    case ColumnType::Float: return std::isfinite(ByteReader(value).F32()) ? sizeof(float) : 0;
    default: return 0;
    }
}

}  // namespace

TableDamage::TableDamage(ByteReader& in)
{
    GameTables& all = *g_pTableMgr;
    const auto tables =
        std::tie(all.items, all.skills, all.buffs, all.npcs, all.pets, all.players, all.ukungs, all.shinkungs,
                 all.missiles, all.characterStatuses, all.resultEffects, all.itemAppearances,
                 all.upgradeTextures, all.abilities, all.houses, all.zones, all.messages, all.itemSets,
                 all.itemJudgements, all.petExperience, all.experience, all.ukungExperience, all.ukungExpPlus,
                 all.fxLinks, all.npcItems, all.npcPositions, all.animals, all.animalPositions);
    // The number comes before the value in the input. If the input is too short for both, the
    // constructor returns before any table is touched.
    size_t column = in.U16();
    const ByteSpan value = in.Take(sizeof(uint32_t));
    if (in.Failed())
        return;

    // Never the id, by which the rows have been filed. Past its table the count wraps far out of reach.
    const auto countOf = [](const TableFile& table) { return table.Columns().size() - 1; };
    // With tables of 3 and 4 countable columns, number 5 misses the first, becomes 2 and hits
    // Columns()[3] of the second, as index 0 is the id.
    const auto visit = [&](auto& table) {
        if (column < countOf(table))
            Damage(table, table.Columns()[1 + column], value);
        column -= countOf(table);
    };
    std::apply(
        [&](auto&... table) {
            // The remainder brings each u16 within the total over all the tables, so the number
            // always picks a column.
            column %= (countOf(table) + ...);
            (visit(table), ...);
        },
        tables);
}

TableDamage::~TableDamage()
{
    // Holds raw addresses into the rows, so the tables must not be reloaded or resized before this
    // runs.
    for (const Field& field : m_fields)
        std::ranges::copy(field.sound, field.place);
}

template <class Table>
void TableDamage::Damage(Table& table, const Column& column, ByteSpan value)
{
    const size_t size = SizeOf(column.type, value);
    for (auto& row : table)
    {
        // The column's offset counts from the start of the row object. The old bytes are saved
        // before the copy overwrites them, and a narrow column takes just the first bytes of the
        // value: two of the four for an Int16.
        uint8_t* place = reinterpret_cast<uint8_t*>(&row) + column.offset;
        m_fields.push_back({place, Bytes(place, place + size)});
        std::ranges::copy(value.first(size), place);
    }
}
