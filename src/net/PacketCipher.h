#pragma once

#include "base/Bytes.h"

#include <array>

using KeyWords = std::array<uint32_t, 2>;

// What the client and its servers must agree on beforehand.
struct CipherSettings
{
    // From the section CIPHER of "Server.ini"; a missing key keeps its default.
    static CipherSettings Load();

    KeyWords clientKey = {1'234'567'890, 987'654'321};
    uint16_t start = 4111;
    uint16_t multiplier = 31'421;
    uint8_t lengthFactor = 113;
};

// The CRC-32 register after these bytes, without the usual final inversion.
uint32_t PacketCrc32(ByteSpan bytes, uint32_t start);

// Protects requests once the server has sent its half of the key. What the server sends is plain.
class CPacketCipher
{
public:
    explicit CPacketCipher(const CipherSettings& settings) : m_settings(settings) {}

    const CipherSettings& Settings() const { return m_settings; }

    // The server's half and the client's.
    void SetKeyA(KeyWords words);
    void SetKeyB(KeyWords words);

    // The body and its CRC, scrambled.
    Bytes Encrypt(ByteSpan body) const;
    // The keystream starts anew for each packet.
    void Scramble(std::span<uint8_t> bytes) const;

private:
    void MakeKey();

    CipherSettings m_settings;
    KeyWords m_serverHalf{};
    KeyWords m_clientHalf{};
    std::array<uint8_t, sizeof(KeyWords)> m_key{};
};
