/*
 * Ties a global pointer to the life of the messenger's connection: the constructor sets it and the
 * destructor clears it. Two clients at once would overwrite each other's entry.
 */
#pragma once

#include "base/Unbuilt.h"

#include <string_view>
enum class IrcRequest
{
    Groups = 2035,
    Friends = 2055,
    Location = 2120,
};

class CIrcClient;
inline CIrcClient* g_pIrc = nullptr;

// The messenger's connection.
class CIrcClient
{
public:
    CIrcClient() { g_pIrc = this; }
    ~CIrcClient() { g_pIrc = nullptr; }
    CIrcClient(const CIrcClient&) = delete;
    CIrcClient& operator=(const CIrcClient&) = delete;

    void Close();
    void ClearRetryCounters() { UNBUILT(); }
    void Request(IrcRequest, std::string_view /*text*/ = {}) { UNBUILT(); }
};
