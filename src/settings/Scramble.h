#pragma once

#include <cstdint>
#include <string>
#include <string_view>

inline constexpr std::string_view kServerSettingsFile = "Server.ini";

// The form in which item-lock passwords travel: seven base-36 characters for every started group
// of four bytes. It hides a password from a glance and is no encryption.
std::string ScrambleString(std::string_view text, uint32_t addend, uint32_t bitStride);

// The same with the constants that this installation shares with its servers.
std::string ScrambleString(std::string_view text);
