#pragma once

#include "tests/journeys/stuck/Player.h"

#include <span>

namespace never_stuck
{

// Something that a player does, or that happens to anyone.
struct Deed
{
    std::string_view name;
    void (*act)(Player& player, Dice& dice);
    int weight = 1;  // how often it is drawn
};

std::span<const Deed> Actions();  // Actions.cpp
std::span<const Deed> Events();   // Events.cpp

// What takes its time, and what may end it in the middle.
std::span<const Deed> Beginnings();     // Actions.cpp
std::span<const Deed> Interruptions();  // Events.cpp

}  // namespace never_stuck
