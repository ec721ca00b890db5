#pragma once

#include <cstdint>

// The second byte of Command::Chat.

enum class ChatSub : uint8_t
{
    Normal = 1,
    Whisper = 2,
    Party = 3,
    Guild = 4,
    Shout = 5,
    Notice = 6,
    Command = 7,
    SystemLine = 8,
    Emote = 9,
    MessageNotice = 11,
    Question = 12,
    Answer = 13,
    PlayerNotice = 14,
    PostNotice = 15,
    Alarm = 16,
    Faction = 17,
    World = 18,
    Banner = 20,
    RankBanner = 22,
    ItemNews = 25,
    Unsigned = 255,  // an ordinary line without a sender
};
