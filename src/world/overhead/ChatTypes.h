#pragma once

#include "base/Color.h"

#include <cstddef>
#include <cstdint>

// Where a typed text goes. The first seven are the channels that the player can choose.
enum class ChatMode : uint8_t
{
    Normal = 0,
    Shout = 1,
    Whisper = 2,
    Party = 3,
    Guild = 4,
    Faction = 5,
    World = 6,
    Command = 8,
    PlayerNotice = 9,
    Nothing = 12,  // there is nothing (more) to send
};

inline constexpr size_t kChatChannelCount = 7;

// What a line is, and with that the switch of a chat window's filter that lets it through.
enum class ChatLineKind
{
    Normal = 0,
    Shout = 1,
    Whisper = 2,
    Party = 3,
    Guild = 4,
    Faction = 5,
    World = 6,
    System = 7,
    Combat = 8,
};

namespace chat_colour
{
inline constexpr Color kNotice = 0xFFFFFF00;
inline constexpr Color kWarning = 0xFFFF0000;   // over the world
inline constexpr Color kLightRed = 0xFFFF6060;  // can be read on the chat's dark ground
inline constexpr Color kShoutRefused = 0xFFB09979;
inline constexpr Color kWhisper = 0xFFEECE3D;
inline constexpr Color kWorld = 0xFFC864C8;
}  // namespace chat_colour

// The UI strings that name the channels on the mode buttons and in the filter.
inline constexpr int32_t kChatChannelNames[kChatChannelCount] = {23, 27, 24, 25, 67, 36, 462};
