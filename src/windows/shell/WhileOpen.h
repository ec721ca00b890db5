#pragma once

#include <cstdint>

class CJ8UIBase;

// What a window means to the rest of the game while it is open, as its row in WindowTable.cpp says. One bit
// answers one question that several places ask, or one place of many windows: a new window needs only its
// bits. A place that means just certain windows names them.
namespace while_open
{
inline constexpr uint32_t kTakesItems = 0x1;        // a right press in the bag goes to it
inline constexpr uint32_t kTakesUnappraised = 0x2;  // and does not ask for an appraisal first
inline constexpr uint32_t kBlocksItemUse = 0x4;     // items can neither be used nor sorted
inline constexpr uint32_t kBlocksItemMoves = 0x8;   // worn and stored items stay where they are
inline constexpr uint32_t kExcludesOthers = 0x10;   // the windows for mixing do not open beside it
inline constexpr uint32_t kHoldsKeys = 0x20;        // the movement keys do not move the player
inline constexpr uint32_t kHoldsClicks = 0x40;      // a click does not act on the world
inline constexpr uint32_t kHoldsEnter = 0x80;       // Enter is its own, and does not open the chat
inline constexpr uint32_t kClosesWithBag = 0x100;
inline constexpr uint32_t kHoldsGround = 0x200;  // a press on the ground says that something is unfinished
inline constexpr uint32_t kBlocksSignboards = 0x400;  // so does one on a name, a stall's sign or an answer
inline constexpr uint32_t kRefusesItems = 0x800;      // a right press in the bag is refused
inline constexpr uint32_t kClosesWithAll = 0x1000;    // a conversation, a death and a new zone close it
inline constexpr uint32_t kClosesOnLeaving = 0x2000;  // belongs to a place: a walk away from there closes it
inline constexpr uint32_t kClosesForMenu = 0x4000;    // the system menu takes its place
inline constexpr uint32_t kClosesWithZone = 0x8000;   // outlasts conversations, but not the zone
inline constexpr uint32_t kWithAnother = 0x10000;     // of two players: nothing that comes up takes its place
inline constexpr uint32_t kHoldsButtons = 0x20000;    // the info buttons do nothing
inline constexpr uint32_t kTakesNumber = 0x40000;     // it has the keys, and no item can be picked up
inline constexpr uint32_t kGivesWay = 0x80000;  // to the window of an info button, and to a villager's words
inline constexpr uint32_t kBesideGuild = 0x100000;    // one at a time, and goes with the guild's window
inline constexpr uint32_t kClosesFarAway = 0x200000;  // belongs to a place, too, and closes far from there
}  // namespace while_open

// The first open window whose row has one of the bits; null without one.
CJ8UIBase* FindOpen(uint32_t whileOpen, const CJ8UIBase* except = nullptr);
inline bool IsAnyOpen(uint32_t whileOpen)
{
    return FindOpen(whileOpen) != nullptr;
}
// Whether the player is free to do something with another one, who may have agreed late.
bool MayBeginWithAnother(const CJ8UIBase* window = nullptr);
// Whether what a villager or an item opens comes so late that it would end what the player does with another.
bool OpensTooLate();
// Only those that are open. What belongs to a place takes the questions of its people with it.
void HideWindows(uint32_t whileOpen, const CJ8UIBase* except = nullptr);
