#pragma once

#include <string>
#include <string_view>

// The form in which a password travels: its SHA-256 hash in 64 upper-case hexadecimal digits.
std::string MakeLoginDigest(std::string_view password);
