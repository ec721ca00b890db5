/*
 * Holds the body of Close, which consists of UNBUILT alone.
 */
#include "windows/chat/IrcClient.h"

#include "base/Unbuilt.h"

void CIrcClient::Close()
{
    UNBUILT();
}
