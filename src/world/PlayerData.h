#pragma once

#include <functional>
#include <type_traits>

// What is known of the local player and its company (the party, the friends, the house and the like) lies in
// globals that are declared so:
//
//     inline Party g_Party = PlayerFact(&g_Party);
//
// Such a fact returns to its start value when the player leaves the world, and not just the zone: the next
// character does not inherit it.
void OnPlayerLeft(std::function<void()> reset);

template <class T>
T PlayerFact(T* fact, const std::type_identity_t<T>& start = {})
{
    OnPlayerLeft([fact, start] { *fact = start; });
    return start;
}

void ResetPlayerData();
