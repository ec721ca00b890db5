#pragma once

#include "base/Unbuilt.h"

#include <string_view>
enum class IrcRequest
{
    Groups = 2035,
    Friends = 2055,
    Location = 2120,
};

// The messenger's connection.
class CIrcClient
{
public:
    void Close();
    void ClearRetryCounters() { UNBUILT(); }
    void Request(IrcRequest, std::string_view /*text*/ = {}) { UNBUILT(); }
};
