#pragma once

#include "base/ByteReader.h"

#include <memory>

class CMsInfoMgr;

// Hands each packet of the main game to the function that its family names for it (PacketFamilies.h).
class CPacketHandler
{
public:
    CPacketHandler();
    CPacketHandler(const CPacketHandler&) = delete;
    CPacketHandler& operator=(const CPacketHandler&) = delete;
    ~CPacketHandler();

    // A command without a handler is ignored.
    void ProcessPacket(ByteReader& in);

private:
    std::unique_ptr<CMsInfoMgr> m_quests;
};

inline CPacketHandler* g_pPacketHandler = nullptr;
