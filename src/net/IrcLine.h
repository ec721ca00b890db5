#pragma once

#include <string_view>

// A line of the messenger's server, taken apart: ":NAME!USER@HOST COMMAND PARAMETERS".
struct IrcLine
{
    static IrcLine Read(std::string_view text);

    std::string_view whole;
    std::string_view sender;  // the name in front
    bool isUsers = false;     // not the server's own
    std::string_view command;
    std::string_view parameters;

    // Of the parameters: what follows the first '#', up to a blank.
    std::string_view Room() const;
};
