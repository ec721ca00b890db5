#pragma once

#include "world/GuildEmblem.h"

#include <optional>
#include <string_view>

// Whether a guild could take the bitmap for its emblem: 16 by 16 pixels of 24 bits.
bool IsEmblemFile(std::string_view path);
// Nothing when the file is none by now.
std::optional<GuildEmblem::Pixels> ReadEmblemFile(std::string_view path);
