#include "data/GameTables.h"

// Out of line, so that only this file works out the columns of every table.
GameTables::GameTables() = default;
GameTables::~GameTables() = default;
