#pragma once

#include "tests/journeys/stuck/Player.h"

namespace never_stuck
{

// Has the server answer all that it owes, answers every question, closes every window and lets some seconds
// pass. Then tries all that a player must always be able to do, in an order that the dice decide, and asks in
// vain for so many of the things that are held back until an answer comes. Gives what no longer works; empty
// when all does.
std::string FindWhatIsLost(Player& player, Dice dice, size_t holds);

// Rest.cpp: gives what does not end. The player may have left the world meanwhile.
std::string ComesToRest(Player& player, Dice& dice);
// With Escape, which opens the system menu when nothing is left to close.
bool ClosesEverything(Player& player);
// Nobody fights any more, and who lives is well and in no state.
void CalmDown(Player& player);

// Holds.cpp: rows of its table.
inline constexpr size_t kAllHolds = 1000;
std::vector<size_t> ChooseHolds(size_t count, Dice& dice);
// Asks for what the row is about, and once more when the server has not answered.
std::string AsksAgain(Player& player, size_t hold);

}  // namespace never_stuck
