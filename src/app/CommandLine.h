#pragma once

#include "settings/Account.h"

#include <optional>
#include <span>
#include <string>

// What the launcher hands over after its token:
//   XPROCESS <address> <port>
//   INET <account> <key> <address as a number> <port> <server id> <number> <0 or 1>
struct CommandLine
{
    // Nothing for a wrong command line; `error` then says why, without repeating any word of it.
    static std::optional<CommandLine> Parse(std::span<const std::string> words, std::string_view token,
                                            std::string& error);

    // Hands the values on to the log-in.
    void Apply() const;

    LauncherServer server;
    bool autoLogin = false;
    bool autoLoginFlag = false;
    std::string account;
    std::string loginKey;
};

// The word with which this installation's launcher starts the command line.
std::string HandOffToken();
