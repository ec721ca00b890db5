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
    kSavePoint = 41,
    kDuel = 42,
    kKillerSearch = 47,
    kEntity = 49,
    kMove = 51,
    kGreeting = 56,
    kAuction = 61,
    kAttack = 65,
    kSkill = 66,
    kStance = 67,
    kSweep = 68,
    kShot = 69,
    kCasting = 73,
    kTimedState = 77,
    kCompanionTalk = 78,
    kPremiumDraw = 79,
    kWorldMap = 80,
    kPetButtons = 81,
    kParty = 82,
    kExchange = 83,
    kCrafting = 84,
    kStall = 85,
    kItemLock = 86,
    kNpc = 87,
    kNpcShop = 88,
    kItem = 89,
    kItemChange = 96,
    kSecondItemChange = 97,
    kOtherItems = 98,
    kStoredMoney = 99,
    kCashShop = 100,
    kWarHome = 101,
    kThreeSidedWar = 102,
    kGroundItems = 103,
    kChat = 113,
    kSystem = 114,
    kEnterZone = 115,
    kPremiumState = 117,
    kSummon = 118,
    kBagSlot = 120,
    kRefresh = 121,
    kSecondBagSlot = 128,
    kSkillBook = 129,
    kTechniques = 130,
    kGuild = 131,
    kMapMarks = 133,
    kBounty = 136,
    kMasterGroup = 138,
    kMail = 139,
    kHarmony = 140,
    kServerMove = 141,
    kMessenger = 149,
    kWarNotice = 156,
    kMixing = 162,
    kExpansion = 163,
    kBoardGame = 164,
    kInitiation = 165,
    kRename = 167,
    kMemorial = 169,
    kDice = 170,
    kHouse = 172,
    kBasket = 175,
    kReport = 184,
    kBattleRealm = 187,
    kBattleRealmTime = 190,
    kBidding = 191,
    kDungeon = 192,
    kPetAttack = 193,
    kPetSkill = 194,
    kStatPoints = 196,
    kFriends = 203,
    kQuickSlots = 204,
    kPetRename = 206,
    kTarget = 207,
    kSurvey = 208,
    kSurveyText = 213,
    kHunters = 215,
    kAutoPassword = 216,
    kEventMail = 217,
    kEventProgress = 231,
    kAutoHunting = 250,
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
// What every way into the world begins with.
void CheckTicket(Fields& in);

}  // namespace stand_in
