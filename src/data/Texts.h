#pragma once

#include "data/J8TableBase.h"
#include "data/rows/TextRows.h"

// Loaded before everything else, so that start-up can speak.
extern J8TableBase<StringTableRow> g_StringTable;

// The text of a row of g_StringTable; empty when there is none.
const std::string& GetTableString(int32_t id);

// The text of a row of the UI-string table; empty when there is none.
const std::string& GetUIString(int32_t id);

// The text of a row of the message table, with its marks unfilled; empty when there is none.
const std::string& GetMessageText(int32_t id);
