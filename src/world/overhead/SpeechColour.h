#pragma once

#include "world/overhead/ChatTypes.h"

// Of what a character says, in the chat windows and in its balloon.
constexpr Color SpeechColour(ChatLineKind kind)
{
    switch (kind)
    {
    case ChatLineKind::Shout: return 0xFF98FF00;
    case ChatLineKind::Whisper: return chat_colour::kWhisper;
    case ChatLineKind::Party: return 0xFF8BDB7C;
    case ChatLineKind::Guild: return 0xFFF38B82;
    case ChatLineKind::Faction: return 0xFF318CFD;
    default: return kWhite;
    }
}
