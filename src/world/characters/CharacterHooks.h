#pragma once

#include <cstdint>
#include <functional>

struct BuffEntry;

// How the windows follow what is done to the characters. Without windows nothing happens.
struct CharacterHooks
{
    // Somebody has been chosen as the target, anew or once more; kNoSid for nobody. Who is dead does not
    // become the target.
    std::function<void(int sid)> targetChosen = [](int) {};

    // The local player has lost all its status effects, got one, or heard for how long it will last.
    std::function<void()> ownBuffsCleared = [] {};
    std::function<void(const BuffEntry& buff)> ownBuffAdded = [](const BuffEntry&) {};
    std::function<void(int32_t buffId, int32_t seconds)> ownBuffTimed = [](int32_t, int32_t) {};
};
inline CharacterHooks g_CharacterHooks;
