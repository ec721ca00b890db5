#pragma once

#include "net/EntryWait.h"

#include <optional>

// The requests whose fields are still collected from the public fields of windows. It only shrinks: whoever
// builds a window writes its requests there, as expressions, and takes their lines out of this folder.

// What a builder gives: nothing when it declines.
using RequestBody = std::optional<ByteWriter>;

// The body of a request, whose argument is mostly the sub-command.
RequestBody BuildRequest(Command command, int argument);

// False when the request was held back or its builder declined.
template <class Argument = int>
bool SendCommand(Command command, Argument argument = 0)
{
    if (g_EntryWait.HoldsBack(command))
        return false;
    const RequestBody body = BuildRequest(command, static_cast<int>(argument));
    return body && Send(*body);
}
