#pragma once

#include "base/Bytes.h"

// The one connection to the log-in or game server.
class CGameSocket
{
public:
    void Poll();
    void Send(ByteSpan body);
    void DisableEncryption();

    static void QuitProgram();
};

// Set once the connection has ended or is being ended; no packet is handled after that.
inline bool g_bDisconnected = false;
