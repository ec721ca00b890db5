#pragma once

#include "sandbox/server/Server.h"

// The scripts, one source file for each family of requests. Handlers.cpp has the table that leads to them.
namespace stand_in
{

enum Command : uint8_t
{
    kLogin = 0,
    kCharacter = 1,
    kKeepAlive = 24,
    kGreeting = 56,
};

// Empty when a server of that role has no script for the command.
Handler FindHandler(Role role, uint8_t command);

// LoginScript.cpp
void OnGreeting(Server& server, Session& session, Fields& in);
void OnLogin(Server& server, Session& session, Fields& in);

// CharacterScript.cpp
void OnCharacter(Server& server, Session& session, Fields& in);
// Each game server has words of its own.
KeyWords KeyWordsOf(Role role);

}  // namespace stand_in
