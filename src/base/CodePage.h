#pragma once

#include <string>
#include <string_view>

// Text is code page 949 everywhere: a byte with its top bit set starts a two-byte character, whose
// second byte may look like an ASCII letter. These functions never mistake one for the other.
namespace cp949
{
constexpr char32_t kReplacement = U'\uFFFD';

constexpr bool IsLeadByte(char byte)
{
    return (static_cast<unsigned char>(byte) & 0x80) != 0;
}

// The bytes of the character that starts at `position`: 1 or 2, and 0 at the end of the text.
constexpr size_t CharSize(std::string_view text, size_t position = 0)
{
    if (position >= text.size())
        return 0;
    return IsLeadByte(text[position]) && position + 1 < text.size() ? 2 : 1;
}

// Walks a text:  for (std::string_view character : Characters(text))
class Characters
{
public:
    constexpr explicit Characters(std::string_view text) : m_rest(text) {}

    constexpr Characters begin() const { return *this; }
    constexpr std::nullptr_t end() const { return nullptr; }
    constexpr bool operator==(std::nullptr_t) const { return m_rest.empty(); }
    constexpr std::string_view operator*() const { return {m_rest.data(), CharSize(m_rest)}; }
    constexpr void operator++() { m_rest.remove_prefix(CharSize(m_rest)); }

private:
    std::string_view m_rest;
};

// Where the character before `position` starts.
size_t PreviousChar(std::string_view text, size_t position);
size_t CharCount(std::string_view text);
// The longest start of the text that has at most `maxBytes` bytes and ends on a whole character.
std::string_view Cut(std::string_view text, size_t maxBytes);

// The code point of the character that starts at `position`; kReplacement for invalid bytes.
char32_t CodePoint(std::string_view text, size_t position = 0);
std::string ToUtf8(std::string_view text);
// Drops what the code page cannot hold. Every non-ASCII literal goes through here.
std::string FromUtf8(std::string_view utf8);

std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsNoCase(std::string_view a, std::string_view b);
}  // namespace cp949
