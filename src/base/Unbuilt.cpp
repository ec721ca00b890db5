/*
 * Writes the name of an unfinished operation to the log.
 */
#include "base/Unbuilt.h"

#include "base/Log.h"

void LogUnbuilt(const char* operation)
{
    WriteLog("Not built yet: {}", operation);
}
