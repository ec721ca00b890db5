/*
 * Cuts and wraps CP949 text by pixel width. BreakLines splits a text into paragraphs with
 * SplitText, then takes line after line off the front of each with FirstLine, which measures
 * through CutToWidth. These work on views into the caller's text, so that text must outlive what
 * they return. WrapText runs the same path but hands out copies, and OnOneLine flattens a text
 * instead of wrapping it.
 */
#include "ui/TextWrap.h"

#include "base/CodePage.h"
#include "base/Log.h"
#include "ui/AntiFont.h"
#include "ui/DFont.h"

#include <algorithm>

namespace
{

// A box this narrow is a mistake in the layout, not an unusually wide character.
constexpr int kUselessWidth = 15;

// The first line of a text that has no breaks. At least one character, unless the text is empty.
std::string_view FirstLine(const DFont& font, std::string_view text, int width, bool keepWords)
{
    const std::string_view fitting = CutToWidth(font, text, width);
    // Even a character too wide for the line is taken, since BreakLines loops until the paragraph
    // is used up and an empty line would never shorten it.
    if (fitting.empty())
        return text.substr(0, cp949::CharSize(text));
    if (!keepWords || fitting.size() == text.size())
        return fitting;

    // The blank after the last word may hang over the edge.
    size_t end = 0;
    // One byte past the fitting part is looked at too. With room for two characters, "ab cd" fits
    // "ab", but the blank behind it makes the line "ab ", and the next line starts at "cd" instead
    // of at a blank.
    size_t afterBlank = 0;
    for (const std::string_view character : cp949::Characters(text.substr(0, fitting.size() + 1)))
    {
        end += character.size();
        if (character == " ")
            afterBlank = end;
    }
    // A blank that is the very first character gives 1 and does not count, or the line would hold
    // nothing but that blank.
    return afterBlank > 1 ? text.substr(0, afterBlank) : fitting;
}

}  // namespace

std::string_view CutToWidth(const DFont& font, std::string_view text, int width)
{
    size_t end = 0;
    for (const std::string_view character : cp949::Characters(text))
    {
        // A text that uses up the width exactly still fits, as only a negative rest ends the loop.
        width -= font.Glyphs().Advance(character);
        if (width < 0)
            break;
        end += character.size();
    }
    return text.substr(0, end);
}

std::string OnOneLine(std::string text)
{
    // If the text is nothing but breaks, the search gives npos, npos + 1 wraps to 0, and
    // everything is erased.
    text.erase(text.find_last_not_of("\r\n") + 1);
    std::erase(text, '\r');
    std::ranges::replace_if(
        text, [](char c) { return c == '\n' || c == '\t'; }, ' ');
    return text;
}

std::vector<std::string_view> SplitText(std::string_view text, std::string_view separators)
{
    std::vector<std::string_view> pieces;
    size_t begin = 0;
    // Steps by whole characters, so the second byte of a character is never taken for a separator.
    for (size_t at = 0; at < text.size(); at += cp949::CharSize(text, at))
    {
        if (separators.find(text[at]) == std::string_view::npos)
            continue;
        pieces.push_back(text.substr(begin, at - begin));
        begin = at + 1;
    }
    // The piece after the last separator counts even when empty: "a,b," split at commas gives "a",
    // "b" and "".
    if (!text.empty())
        pieces.push_back(text.substr(begin));
    return pieces;
}

std::vector<std::string_view> BreakLines(const DFont& font, std::string_view text, int width,
                                         const WrapRules& rules)
{
    std::vector<std::string_view> paragraphs = SplitText(text, rules.breaks);
    // Only one empty piece goes: "a\n" is one line, while "a\n\n" keeps an empty second one.
    if (!paragraphs.empty() && paragraphs.back().empty())
        paragraphs.pop_back();

    std::vector<std::string_view> lines;
    for (std::string_view rest : paragraphs)
    {
        // The body runs once even for an empty paragraph, which is how blank lines survive.
        do
        {
            lines.push_back(FirstLine(font, rest, width, rules.keepWords));
            rest.remove_prefix(lines.back().size());
        } while (!rest.empty());
    }
    return lines;
}

std::vector<std::string> WrapText(const DFont& font, std::string_view text, int width,
                                  std::string_view breaks)
{
    std::vector<std::string> lines;
    for (const std::string_view line : BreakLines(font, text, width, {.breaks = breaks}))
    {
        // The keepWords rule stays off here, so a blank hanging over the edge cannot set off this
        // check.
        if (font.GetTextWidth(line) > width)
        {
            if (width <= kUselessWidth)
                WriteLog("너무 좁아서 한글자도 찍을 수가 없다");
            break;
        }
        lines.emplace_back(line);
    }
    return lines;
}
