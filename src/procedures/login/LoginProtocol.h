#pragma once

#include <cstdint>

// The sub-commands of Command::Login.
enum class LoginSub : uint8_t
{
    LogIn = 0,
    LogInReply = 1,
    ListServers = 2,
    ServerList = 3,
    SelectServer = 4,
    SelectReply = 5,
    Notice = 8,
};

// The result byte of LogInReply and SelectReply. Every other value is a refusal too.
enum class LoginResult : uint8_t
{
    Accepted = 1,
    RefusedForNow = 2,  // does not end an automatic log-in
};
