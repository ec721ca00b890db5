#pragma once

#include "tests/journeys/stuck/Player.h"

namespace never_stuck
{

// Has the server answer all that it owes, answers every question, closes every window and lets some seconds
// pass. Then tries all that a player must always be able to do, in an order that the dice decide. Gives what
// no longer works; empty when all does.
std::string FindWhatIsLost(Player& player, Dice dice);

}  // namespace never_stuck
