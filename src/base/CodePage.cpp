/*
 * Converts text between CP949 and UTF-8 through iconv, and walks, cuts, folds and compares CP949
 * text by whole characters. The walking functions start at the front and step by CharSize, because
 * a second byte can have the value of an ASCII letter or of a first byte and cannot be told apart
 * on its own. Text that IsAscii accepts skips iconv and is copied as it is.
 */
#include "base/CodePage.h"

#include <iconv.h>

#include <algorithm>
#include <cstring>

namespace cp949
{
namespace
{
// Never closed: the last objects of a program still name files and write to the log as they go.
class Converter
{
public:
    Converter(const char* to, const char* from) : m_handle(iconv_open(to, from)) {}
    Converter(const Converter&) = delete;

    // Converts the start of `text` and removes it from there; stops at the first character that fails.
    std::string ConvertPrefix(std::string_view& text)
    {
        if (!IsOpen())
            return {};
        // Four bytes for each input byte is the most needed here: an ASCII byte fills four in
        // UTF-32.
        std::string result(text.size() * 4, '\0');
        char* in = const_cast<char*>(text.data());
        char* out = result.data();
        size_t inLeft = text.size();
        size_t outLeft = result.size();
        // The return value is not needed: inLeft shows how far the conversion came, and the caller
        // sees the rest still in `text`.
        iconv(m_handle, &in, &inLeft, &out, &outLeft);
        text.remove_prefix(text.size() - inLeft);
        result.resize(result.size() - outLeft);
        return result;
    }

private:
    // iconv_open reports failure as -1, not as null.
    bool IsOpen() const { return reinterpret_cast<intptr_t>(m_handle) != -1; }

    iconv_t m_handle;
};

bool IsAscii(std::string_view text)
{
    return std::none_of(text.begin(), text.end(), IsLeadByte);
}

constexpr char Lower(char c)
{
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}

constexpr char Upper(char c)
{
    return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
}

std::string FoldCase(std::string_view text, char (*fold)(char))
{
    std::string result(text);
    // Stepping by characters leaves second bytes alone; folding one that looks like a letter would
    // turn the character into another.
    for (size_t i = 0; i < result.size(); i += CharSize(result, i))
        result[i] = fold(result[i]);
    return result;
}
}  // namespace

size_t PreviousChar(std::string_view text, size_t position)
{
    position = std::min(position, text.size());
    size_t start = 0;
    // Stops at the last character that begins before `position`. For a one-byte character followed
    // by a two-byte one, position 3 gives 1; position 0 gives 0.
    while (start + CharSize(text, start) < position)
        start += CharSize(text, start);
    return start;
}

size_t CharCount(std::string_view text)
{
    size_t count = 0;
    for (size_t i = 0; i < text.size(); i += CharSize(text, i))
        ++count;
    return count;
}

std::string_view Cut(std::string_view text, size_t maxBytes)
{
    // The character holding byte maxBytes is the first to go. With characters of 1, 2 and 1 bytes,
    // a limit of 2 keeps 1 byte and a limit of 3 keeps 3.
    return text.size() <= maxBytes ? text : text.substr(0, PreviousChar(text, maxBytes + 1));
}

char32_t CodePoint(std::string_view text, size_t position)
{
    if (position >= text.size())
        return kReplacement;
    if (!IsLeadByte(text[position]))
        return static_cast<char32_t>(text[position]);

    static Converter converter("UTF-32LE", "CP949");
    std::string_view pair = text.substr(position, 2);
    const std::string converted = converter.ConvertPrefix(pair);
    char32_t codePoint = kReplacement;
    // One converted character is exactly four bytes; a failed conversion leaves kReplacement.
    if (converted.size() == sizeof(codePoint))
        std::memcpy(&codePoint, converted.data(), sizeof(codePoint));
    return codePoint;
}

std::string ToUtf8(std::string_view text)
{
    if (IsAscii(text))
        return std::string(text);

    static Converter converter("UTF-8", "CP949");
    std::string result;
    while (!text.empty())
    {
        // Going one character at a time confines a failure to that character, which becomes U+FFFD
        // while the rest still converts.
        std::string_view character = text.substr(0, CharSize(text));
        text.remove_prefix(character.size());
        const std::string converted = converter.ConvertPrefix(character);
        result += converted.empty() ? "\uFFFD" : converted;
    }
    return result;
}

std::string FromUtf8(std::string_view utf8)
{
    if (IsAscii(utf8))
        return std::string(utf8);

    static Converter converter("CP949", "UTF-8");
    std::string result = converter.ConvertPrefix(utf8);
    while (!utf8.empty())
    {
        // Drops the byte at which iconv stopped and tries again from the next, so what cannot be
        // converted vanishes without a substitute. Removing a byte on each round also ends the
        // loop when the converter did not open.
        utf8.remove_prefix(1);
        result += converter.ConvertPrefix(utf8);
    }
    return result;
}

std::string ToLower(std::string_view text)
{
    return FoldCase(text, Lower);
}

std::string ToUpper(std::string_view text)
{
    return FoldCase(text, Upper);
}

bool EqualsNoCase(std::string_view a, std::string_view b)
{
    if (a.size() != b.size())
        return false;
    for (size_t i = 0; i < a.size(); i += CharSize(a, i))
    {
        // Case is ignored in the first byte only; the second byte of a pair must match exactly.
        if (Lower(a[i]) != Lower(b[i]) || (CharSize(a, i) == 2 && a[i + 1] != b[i + 1]))
            return false;
    }
    return true;
}
}  // namespace cp949
