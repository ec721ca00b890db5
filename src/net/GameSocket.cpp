#include "net/GameSocket.h"

#include "base/Unbuilt.h"
#include "platform/Events.h"

void CGameSocket::QuitProgram()
{
    g_bDisconnected = true;
    platform::RequestQuit();
}

void CGameSocket::Poll()
{
    UNBUILT();
}

void CGameSocket::Send(ByteSpan)
{
    UNBUILT();
}

void CGameSocket::DisableEncryption()
{
    UNBUILT();
}
