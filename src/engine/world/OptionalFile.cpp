/*
 * Reads a whole file into memory and passes it to the callback. A context that has failed counts
 * as damage even when the callback returns true.
 */
#include "engine/world/OptionalFile.h"

#include "base/Log.h"
#include "platform/Files.h"

bool LoadOptionalFile(std::string_view fileName, const std::function<bool(LoadContext&)>& load)
{
    const std::optional<Bytes> bytes = platform::ReadFile(fileName);
    if (!bytes)
    {
        WriteLog("{} - Can't open file (read)", fileName);
        return false;
    }

    LoadContext file(*bytes);
    if (load(file) && !file.Failed())
        return true;
    WriteLog("{} - Damaged file", fileName);
    return false;
}
