#pragma once

#include <string>
#include <string_view>
#include <vector>

class DFont;

// Cutting and wrapping by width. None of these parts the two bytes of a character; cp949::Cut does the
// same by length.

// The longest start of the text that is at most `width` pixels wide.
std::string_view CutToWidth(const DFont& font, std::string_view text, int width);

// The pieces between the bytes of `separators`, empty ones too. An empty text has none.
std::vector<std::string_view> SplitText(std::string_view text, std::string_view separators);

// With a blank in place of each line break and tab, but for breaks at the end.
std::string OnOneLine(std::string text);

struct WrapRules
{
    std::string_view breaks = "\n";  // each of these bytes ends a line and is not shown
    bool keepWords = false;          // a full line ends after its last blank, if it has one
};

// The lines of a text at that width, as views into it. A break at the very end starts no further line.
// A character that is wider than the whole line gets a line of its own.
std::vector<std::string_view> BreakLines(const DFont& font, std::string_view text, int width,
                                         const WrapRules& rules = {});

// For windows that deal a text out to rows of their own: as BreakLines, but the text is dropped from the
// first character that is wider than the whole line.
std::vector<std::string> WrapText(const DFont& font, std::string_view text, int width,
                                  std::string_view breaks = "\n");
