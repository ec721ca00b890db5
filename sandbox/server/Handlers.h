#pragma once

#include "sandbox/server/Server.h"

// The scripts, one source file for each family of requests. Handlers.cpp has the table that leads to them.
namespace stand_in
{

enum Command : uint8_t
{
    kLogin = 0,
    kCharacter = 1,
    kEnterWorld = 7,
    kMyCharacter = 8,
    kLeave = 9,
    kLevelUp = 16,
    kPetMove = 17,
    kFallen = 18,
    kExperience = 19,
    kMyStatus = 20,
    kHit = 22,
    kKeepAlive = 24,
    kRevived = 26,
    kPetCell = 32,
    kPlayerInView = 33,
    kMyPosition = 34,
    kPlaced = 36,
    kLeap = 38,
    kCell = 39,
    kPortal = 40,
    kEntity = 49,
    kMove = 51,
    kGreeting = 56,
    kAttack = 65,
    kSkill = 66,
    kStance = 67,
    kSweep = 68,
    kShot = 69,
    kCasting = 73,
    kTimedState = 77,
    kItem = 89,
    kOtherItems = 98,
    kGroundItems = 103,
    kChat = 113,
    kSystem = 114,
    kEnterZone = 115,
    kTechniques = 130,
    kMail = 139,
    kReport = 184,
    kPetAttack = 193,
    kQuickSlots = 204,
    kTarget = 207,
    kPing = 251,
    kBlowLanded = 254,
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
