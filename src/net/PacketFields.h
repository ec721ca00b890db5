#pragma once

#include "base/ByteReader.h"
#include "base/ByteWriter.h"
#include "net/Command.h"

// The start of a request's body; its fields are chained on:
//
//     Send(Request(Command::Trade, TradeSub::AddItem).U16(bagSlot).U16(count));
inline ByteWriter Request(Command command)
{
    return ByteWriter().U8(command);
}

template <class Sub>
ByteWriter Request(Command command, Sub subCommand)
{
    return Request(command).U8(static_cast<uint8_t>(subCommand));
}

// Logs the body that `in` has failed to read. Whoever writes a server looks there first.
void LogFailedBody(ByteSpan body, const ByteReader& in);

// Sends over the current socket. False when there is none or it refused the request.
bool Send(const ByteWriter& request);
