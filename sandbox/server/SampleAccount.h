#pragma once

#include <string_view>

// The one account of the stand-in. None of this is secret: it opens nothing but a toy on this machine.
namespace stand_in::sample
{

inline constexpr std::string_view kAccount = "guest";
inline constexpr std::string_view kPassword = "blossom";
inline constexpr std::string_view kCharacter = "Haneul";
inline constexpr std::string_view kVeteran = "Baram";

// What a log-in is answered with. The first also serves a launcher in place of the password.
inline constexpr std::string_view kLoginKey = "sample-login-key";
inline constexpr std::string_view kWebKey = "sample-web-key";
inline constexpr std::string_view kSessionKey = "sample-session-key";

}  // namespace stand_in::sample
