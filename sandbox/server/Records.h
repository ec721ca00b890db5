#pragma once

#include "sandbox/server/Fields.h"
#include "sandbox/server/RecordFields.h"
#include "sandbox/server/Scene.h"

// The layouts of the world's large replies, and of the fields that many bodies share.
namespace stand_in
{

// Results: ids of the client's message table.
enum Outcome : uint16_t
{
    kDone = 10,
    kBagFull = 6021,
    kTooDear = 6022,
    kNoUseAlone = 6023,
    kNoPet = 6024,
    kPetIsFull = 6025,
    kOnlyForFallen = 6026,
    kEmpty = 6027,
    kPlaceTaken = 6028,
    kKnown = 6029,
    kBusy = 6030,  // somebody else
    kWrongPassword = 6031,
    kNotWhileDead = 6032,
    kAlreadyOwned = 6033,
    kNoGuild = 6034,
    kNoPoints = 6035,
    kNoMana = 6036,
    kStillLocked = 6042,
    kSoldAlready = 6043,
    kNotNeeded = 6044,
    kLockedItem = 52000,
};

inline constexpr int32_t kSorasGuild = 3;

inline constexpr uint8_t kWalking = 1;
inline constexpr uint8_t kRunning = 2;
inline constexpr float kWalkSpeed = 4;
inline constexpr float kRunSpeed = 8;

// The answer to a request; its command and sub-command go back with it.
Body ReplyTo(const Fields& in, uint16_t result = kDone);
Place ReadPlace(Fields& in);
Body& PutPlace(Body& body, Place place);
// The lasting id of another player.
int32_t PlayerId(uint16_t sid);
Body& PutItem(Body& body, uint16_t slot, const Item& item);
Body& PutQuest(Body& body, int32_t id, const Quest& quest);

Body OwnCharacter(uint16_t sid, const Character& character, uint8_t faction);
Body OwnStatus(const Character& character);
// What the partner of an initiation is shown.
Body& PutSheet(Body& body, const Character& character);
Body Equipment(uint16_t sid, const Character& character);
Body PlayerAppearance(uint16_t sid, const Figure& player, uint8_t faction,
                      const std::map<uint16_t, Item>& items);
// Sora is of the character's faction, and Daon of the other.
Body Appearance(uint16_t sid, const Figure& figure, uint8_t zone, uint8_t faction = 0);
Body Disappearance(uint16_t sid);
Body Movement(uint16_t sid, const Figure& figure);
Body Hit(uint16_t target, uint16_t attacker, int32_t hp, int32_t mp, int32_t cause);
// What is left of somebody else than the character.
Body Hit(uint16_t target, const Figure& figure, uint16_t attacker, int32_t cause = 0);
// How an attacker attacks, which begins each attack. One that strikes only once is 1.
inline constexpr uint8_t kStrikesOn = 2;
Body CreatureAttack(uint16_t attacker, uint16_t target);
Body PlayerAttack(uint8_t command, uint16_t attacker, uint8_t sequence, uint16_t target);
Body ChatLine(uint8_t kind, uint16_t sid, std::string_view name, const std::string& text);

}  // namespace stand_in
