#pragma once

#include <cstdint>

// The second byte of Command::Rename.
enum class RenameSub : uint8_t
{
    Character = 1,
    Guild = 2,
    CheckCharacter = 3,  // whether the name is free
    CheckGuild = 4,
};
