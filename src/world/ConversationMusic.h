#pragma once

#include "world/PlayerData.h"

#include <cstdint>

// The music of a conversation, or of a promotion. The main procedure plays it in place of the area's.
struct ConversationMusic
{
    void Play(int32_t soundId)
    {
        playing = true;
        requested = soundId;
    }

    void Stop() { *this = {.stopRequested = true}; }

    bool playing = false;
    bool stopRequested = false;
    int32_t requested = 0;  // what is to be played next
};
inline ConversationMusic g_ConversationMusic = PlayerFact(&g_ConversationMusic);
