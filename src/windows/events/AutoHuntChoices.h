#pragma once

#include "world/items/ItemInstance.h"

#include <vector>

// What the player could choose for a place of the hunting window, by its number in AutoHuntOptions: learned
// skills, or items of the bag, whose stacks are added up. `fitting` leaves out what would do nothing there.
std::vector<ItemInstance> ListAutoHuntChoices(int choice, bool fitting);
