/*
 * Turns a password into the text form of its SHA-256 hash.
 */
#include "procedures/login/LoginDigest.h"

#include "base/Bytes.h"

#include <cryptopp/sha.h>

std::string MakeLoginDigest(std::string_view password)
{
    const ByteSpan bytes = AsBytes(password);
    std::array<uint8_t, CryptoPP::SHA256::DIGESTSIZE> hash;
    CryptoPP::SHA256().CalculateDigest(hash.data(), bytes.data(), bytes.size());
    // The format applies to each byte, with a leading zero: 10 becomes 0A, so 32 bytes always give
    // 64 digits.
    return fmt::format("{:02X}", fmt::join(hash, ""));
}
