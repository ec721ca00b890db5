#pragma once

#include <functional>

// How the windows follow what is done to the characters. Without windows nothing happens.
struct CharacterHooks
{
    // Somebody has been chosen as the target, anew or once more; kNoSid for nobody. Who is dead does not
    // become the target.
    std::function<void(int sid)> targetChosen = [](int) {};
};
inline CharacterHooks g_CharacterHooks;
