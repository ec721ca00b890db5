#pragma once

#include "tests/support/TestWorld.h"

// Class, clothes and weapon vary with a player's SID.
uint8_t CrowdClass(int sid);
void Dress(CPlayer& player);
// Brings such a player into view.
CPlayer& AddDressedPlayer(TestWorld& world, int sid, const Vector3& position);

// As the server's report of a move does.
void StartWalking(CPlayer& player, const Vector3& destination, float speed);
