/*
 * Scrambles packet bodies by XOR, after appending a CRC, under a key combined from two halves.
 * Setting either half rebuilds the key, and Encrypt uses whatever key stands at that moment.
 */
#include "net/PacketCipher.h"

#include "base/ByteWriter.h"
#include "settings/IniFile.h"
#include "settings/Scramble.h"

#include <zlib.h>

CipherSettings CipherSettings::Load()
{
    const CIniFile file(kServerSettingsFile);
    const auto read = [&]<class T>(std::string_view key, T& value) {
        value = static_cast<T>(file.FindInt("CIPHER", key).value_or(value));
    };

    CipherSettings settings;
    read("KEY0", settings.clientKey[0]);
    read("KEY1", settings.clientKey[1]);
    read("START", settings.start);
    read("MULTIPLIER", settings.multiplier);
    read("LENGTH_FACTOR", settings.lengthFactor);
    return settings;
}

// An empty span may hold a null pointer, for which zlib returns its initial value instead of the
// running one, so start is handed back directly.
uint32_t PacketCrc32(ByteSpan bytes, uint32_t start)
{
    // zlib inverts the register on the way in and on the way out.
    return bytes.empty() ? start : ~static_cast<uint32_t>(crc32_z(~start, bytes.data(), bytes.size()));
}

void CPacketCipher::SetKeyA(KeyWords words)
{
    m_serverHalf = words;
    MakeKey();
}

void CPacketCipher::SetKeyB(KeyWords words)
{
    m_clientHalf = words;
    MakeKey();
}

void CPacketCipher::MakeKey()
{
    const KeyWords words = {m_serverHalf[0] ^ m_clientHalf[0], m_serverHalf[1] ^ m_clientHalf[1]};
    m_key = std::bit_cast<decltype(m_key)>(words);
}

Bytes CPacketCipher::Encrypt(ByteSpan body) const
{
    Bytes bytes = ByteWriter().Append(body).U32(PacketCrc32(body, UINT32_MAX)).Data();
    Scramble(bytes);
    return bytes;
}

// XOR undoes itself: a second pass with the same key, settings and length restores the bytes.
void CPacketCipher::Scramble(std::span<uint8_t> bytes) const
{
    // The length includes the CRC when Encrypt calls: a body of 6 makes 10 bytes, and 10 * 113 =
    // 1130 leaves 106 in the low byte.
    const auto lengthByte = static_cast<uint8_t>(bytes.size() * m_settings.lengthFactor);
    uint32_t generator = m_settings.start;
    for (size_t i = 0; i < bytes.size(); ++i)
    {
        bytes[i] ^= m_key[i % m_key.size()] ^ static_cast<uint8_t>(generator >> 8) ^ lengthByte;
        generator *= m_settings.multiplier;
    }
}
