#pragma once

#include <string_view>

// Drops a character's bars from the file that holds those of all who have played on this computer.
void RemoveQuickSlotRecords(std::string_view characterName);
