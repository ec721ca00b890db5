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

// Sends over the current socket. False when there is none or it refused the request.
bool Send(const ByteWriter& request);

// clang-format off
inline void PacketPutByte(ByteWriter& out, int value) { out.U8(static_cast<uint8_t>(value)); }
inline void PacketPutShort(ByteWriter& out, int value) { out.U16(static_cast<uint16_t>(value)); }
inline void PacketPutInt(ByteWriter& out, int64_t value) { out.U32(static_cast<uint32_t>(value)); }
inline void PacketPutInt64(ByteWriter& out, int64_t value) { out.I64(value); }
// The bytes only; their length is a field of its own.
inline void PacketPutString(ByteWriter& out, std::string_view text) { out.Text(text); }

inline uint8_t PacketGetByte(ByteReader& in) { return in.U8(); }
inline uint16_t PacketGetShort(ByteReader& in) { return in.U16(); }
inline uint32_t PacketGetInt(ByteReader& in) { return in.U32(); }
inline int64_t PacketGetInt64(ByteReader& in) { return in.I64(); }
inline std::string PacketGetString(ByteReader& in, int length) { return in.Text(length); }
// A length byte and that many bytes, as nearly every text travels.
inline std::string PacketGetString(ByteReader& in) { return PacketGetString(in, PacketGetByte(in)); }
// clang-format on
