#pragma once

#include "sandbox/server/Records.h"
#include "sandbox/server/Server.h"

namespace stand_in
{

// All that a script of the world works on: one client's character, in its scene.
struct Visit
{
    // A Fault when the session has chosen no character.
    Visit(Server& host, Session& peer);

    // The character has another on each game server.
    uint16_t Sid() const;
    uint16_t PetSid() const;
    uint8_t Channel() const { return session.GetRole() == Role::Game ? 1 : 2; }
    bool IsDead() const { return character.Hp() == 0; }

    void Send(ByteSpan body) const { session.Send(body); }
    // Does it. If that has changed what is worn or ridden, the client then learns of its new figures.
    void Do(const std::function<void(Visit&)>& action);
    // Does not happen if the character has left this scene by then.
    void After(double seconds, std::function<void(Visit&)> action) const;
    // Happens in whatever scene the character is by then, or comes into later.
    void AfterWherever(double seconds, std::function<void(Visit&)> action) const;
    // For each new scene.
    void AwaitDeadlines() const;

    Server& server;
    Session& session;
    Character& character;
    Scene& scene;
};

// WorldScript.cpp
void OnEnterWorld(Visit& visit, Fields& in);
void OnEnterZone(Visit& visit, Fields& in);
void OnArrived(Visit& visit, Fields& in);
void OnWalk(Visit& visit, Fields& in);
void OnLeap(Visit& visit, Fields& in);
void OnPortal(Visit& visit, Fields& in);
void OnLeave(Visit& visit, Fields& in);
void OnQuickSlots(Visit& visit, Fields& in);
void OnChat(Visit& visit, Fields& in);
void SendHome(Visit& visit);
// Within the zone.
void SendTo(Visit& visit, Place place);
// To another zone on the same server.
void GoToZone(Visit& visit, uint8_t zone);
void GoToZone(Visit& visit, uint8_t zone, Place place);
// Out of a house, a dungeon or a war, to where the character came in.
void GoOutside(Visit& visit);
// To that place, wherever the character is.
void GoTo(Visit& visit, uint8_t zone, Place place);
void GoToOtherServer(Visit& visit);

// CombatScript.cpp
void OnTarget(Visit& visit, Fields& in);
void OnAttack(Visit& visit, Fields& in);
void OnShot(Visit& visit, Fields& in);
void OnSweep(Visit& visit, Fields& in);
void OnSkill(Visit& visit, Fields& in);
void OnCasting(Visit& visit, Fields& in);
void OnBlowLanded(Visit& visit, Fields& in);
void OnPetAttack(Visit& visit, Fields& in);
void OnRevive(Visit& visit, Fields& in);
// One turn of a monster that has been struck.
void FightBack(Visit& visit, uint16_t sid, Figure& monster);
void GainExperience(Visit& visit, int64_t amount);
// After any change of the most health or mana, by which nobody falls or rises again.
void ShowGrowth(Visit& visit, bool wasDead);
// Tells the client its character's HP and MP.
void SendVitals(Visit& visit);

// PetScript.cpp: shows or removes the pet, as its slot says.
void ShowPet(Visit& visit);

// ItemScript.cpp
void OnItem(Visit& visit, Fields& in);
void Drop(Visit& visit, Place place, const GroundItem& ground);

}  // namespace stand_in
