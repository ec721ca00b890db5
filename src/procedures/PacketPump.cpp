#include "procedures/GameProc.h"

#include "base/ByteReader.h"
#include "base/Clock.h"
#include "base/Log.h"
#include "net/Command.h"
#include "net/GameSocket.h"
#include "net/PacketFields.h"

#include <lzf.h>

#include <deque>

namespace
{
// Of one tick. A few hundred bytes can unpack to thousands of replies.
constexpr int64_t kShareMilliseconds = 50;

// What has been taken from the connection and not handled yet.
struct Waiting
{
    std::deque<Bytes> bodies;
    uint64_t connection = 0;
};
Waiting g_waiting;

bool UnpackBundle(ByteReader& in, std::deque<Bytes>& bodies)
{
    const int compressedSize = in.I16();
    const int size = in.I16();
    if (compressedSize < 0 || size < 0)
        return false;

    ByteSpan payload = in.Take(compressedSize > 0 ? compressedSize : size);
    if (in.Failed())
        return false;

    std::array<uint8_t, INT16_MAX> unpacked;
    if (compressedSize > 0)
    {
        if (static_cast<int>(
                lzf_decompress(payload.data(), payload.size(), unpacked.data(), unpacked.size())) != size)
            return false;
        payload = std::span(unpacked).first(size);
    }

    for (ByteReader packed(payload); !packed.AtEnd();)
    {
        const ByteSpan body = packed.Take(packed.U16());
        if (body.empty())
            return false;
        bodies.emplace_back(body.begin(), body.end());
    }
    return true;
}

void Unpack(Bytes packet, std::deque<Bytes>& bodies)
{
    ByteReader in(packet);
    if (static_cast<Command>(in.U8()) != Command::Bundle)
        bodies.push_back(std::move(packet));
    else if (!UnpackBundle(in, bodies))
        WriteLog("CGameProc - a bundle of {} bytes is damaged", packet.size());
}
}  // namespace

void CGameProc::PumpPackets()
{
    if (!s_pSocket)
        return;

    // A handler may close or replace the socket, as on the way to another server. What has come from the old
    // one goes with it, the rest of a bundle too.
    const uint64_t connection = s_pSocket->ConnectionId();
    if (std::exchange(g_waiting.connection, connection) != connection)
        g_waiting.bodies.clear();
    const int64_t end = Clock::Milliseconds() + kShareMilliseconds;
    do
    {
        while (g_waiting.bodies.empty())
        {
            std::optional<CPacket> packet = s_pSocket->TakePacket();
            if (!packet)
                return;
            Unpack(std::move(packet->data), g_waiting.bodies);
        }
        const Bytes body = std::move(g_waiting.bodies.front());
        g_waiting.bodies.pop_front();
        HandleBody(body);
    } while (s_pSocket && s_pSocket->ConnectionId() == connection && Clock::Milliseconds() < end);
}

void CGameProc::HandleBody(ByteSpan body)
{
    ByteReader in(body);
    if (!body.empty())
        ProcessPacket(in);
    if (body.empty() || in.Failed())
        LogFailedBody(body, in);
}
