#include "settings/Scramble.h"

#include "settings/IniFile.h"

namespace
{

constexpr std::string_view kDigits = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
constexpr size_t kGroupBytes = 4;
constexpr int kGroupDigits = 7;
constexpr uint32_t kWordBits = 32;

constexpr uint32_t kDefaultAddend = 1000003;
constexpr uint32_t kDefaultBitStride = 13;

uint32_t LittleEndianWord(std::string_view group)
{
    uint32_t word = 0;
    for (size_t i = 0; i < group.size(); ++i)
        word |= uint32_t{static_cast<uint8_t>(group[i])} << (8 * i);
    return word;
}

// Bit n goes to place n * stride. Only an odd stride gives every bit a place of its own.
uint32_t PermuteBits(uint32_t word, uint32_t stride)
{
    uint32_t permuted = 0;
    for (uint32_t bit = 0; bit < kWordBits; ++bit)
        permuted |= ((word >> bit) & 1) << (bit * (stride | 1) % kWordBits);
    return permuted;
}

}  // namespace

std::string ScrambleString(std::string_view text, uint32_t addend, uint32_t bitStride)
{
    std::string scrambled;
    for (size_t start = 0; start < text.size(); start += kGroupBytes)
    {
        uint32_t word = PermuteBits(LittleEndianWord(text.substr(start, kGroupBytes)) + addend, bitStride);
        for (int digit = 0; digit < kGroupDigits; ++digit, word /= kDigits.size())
            scrambled += kDigits[word % kDigits.size()];
    }
    return scrambled;
}

std::string ScrambleString(std::string_view text)
{
    const CIniFile file(kServerSettingsFile);
    const auto addend = file.FindInt("CIPHER", "SCRAMBLE_ADDEND").value_or(kDefaultAddend);
    const auto bitStride = file.FindInt("CIPHER", "SCRAMBLE_STRIDE").value_or(kDefaultBitStride);
    return ScrambleString(text, static_cast<uint32_t>(addend), static_cast<uint32_t>(bitStride));
}
