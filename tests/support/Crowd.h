#pragma once

#include "tests/support/TestWorld.h"

// Brings a player into view, whose class, clothes and weapon vary with its SID.
CPlayer& AddDressedPlayer(TestWorld& world, int sid, const Vector3& position);

// As the server's report of a move does.
void StartWalking(CPlayer& player, const Vector3& destination, float speed);
