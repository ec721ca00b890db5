#include "procedures/GameProc.h"

#include "base/ByteReader.h"
#include "base/Log.h"
#include "net/Command.h"
#include "net/GameSocket.h"

#include <lzf.h>

void CGameProc::PumpPackets()
{
    if (!s_pSocket)
        return;

    // A handler may close or replace the socket, so the packet is ours until it has been handled.
    const uint64_t connection = s_pSocket->ConnectionId();
    while (s_pSocket && s_pSocket->ConnectionId() == connection)
    {
        const std::optional<CPacket> packet = s_pSocket->TakePacket();
        if (!packet)
            return;
        if (!PreProcessPacket(packet->data))
            HandleBody(packet->data);
    }
}

bool CGameProc::PreProcessPacket(ByteSpan body)
{
    ByteReader in(body);
    if (static_cast<Command>(in.U8()) != Command::Bundle)
        return false;
    if (!UnpackBundle(in))
        WriteLog("CGameProc - a bundle of {} bytes is damaged", body.size());
    return true;
}

bool CGameProc::UnpackBundle(ByteReader& in)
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

    for (ByteReader bodies(payload); !bodies.AtEnd();)
    {
        const ByteSpan body = bodies.Take(bodies.U16());
        if (body.empty())
            return false;
        HandleBody(body);
    }
    return true;
}

void CGameProc::HandleBody(ByteSpan body)
{
    ByteReader in(body);
    if (!body.empty())
        ProcessPacket(in);
    if (body.empty() || in.Failed())
        WriteLog("CGameProc - packet {} of {} bytes is short or senseless", ByteReader(body).U8(),
                 body.size());
}
