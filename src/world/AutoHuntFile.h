#pragma once

struct AutoHuntOptions;

// The account's options for hunting by itself, in a file of their own.

// A failure is logged.
bool SaveAutoHuntOptions(AutoHuntOptions& options);
// False without a file, and for a damaged one, which is logged; what had been read by then stays.
bool LoadAutoHuntOptions(AutoHuntOptions& options);
void DeleteAutoHuntFile();
