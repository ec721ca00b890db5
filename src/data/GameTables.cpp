#include "data/GameTables.h"

template <class Row, TableGroup Group>
GameTables::Table<Row, Group>::Table(GameTables* owner)
{
    owner->m_entries.push_back({this, Group});
}

// Out of line, so that only this file works out the columns of every table.
GameTables::GameTables() = default;
GameTables::~GameTables() = default;
