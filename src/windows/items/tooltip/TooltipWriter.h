#pragma once

#include "base/Color.h"

#include <fmt/core.h>

#include <string>
#include <string_view>

class CJ8UITooltip;

namespace tooltip_colour
{
inline constexpr Color kRed = 0xFFFF0000;
inline constexpr Color kGreen = 0xFF00FF00;
inline constexpr Color kYellow = 0xFFFFFF00;
inline constexpr Color kOrange = 0xFFFF8000;
inline constexpr Color kGrey = 0xFF808080;
inline constexpr Color kHeader = 0xFF66FFFF;
inline constexpr Color kSectionHeader = 0xFFFFCC99;
inline constexpr Color kRate = 0xFFA0F0B4;
inline constexpr Color kMaxLevel = 0xFFFFC000;
inline constexpr Color kExperience = 0xFF7FBC8D;

constexpr Color OfRequirement(bool met)
{
    return met ? kWhite : kRed;
}
}  // namespace tooltip_colour

// How a table of lines writes a label and its number.
namespace line_format
{
inline constexpr const char* kWhole = "{}: {:.0f}";
inline constexpr const char* kTenths = "{}: {:.1f}";
inline constexpr const char* kPlus = "{}: +{:.0f}";
inline constexpr const char* kMinus = "{}: -{:.0f}";
inline constexpr const char* kPercent = "{}: {:.0f}%";
inline constexpr const char* kFinePercent = "{}: {:.1f}%";
}  // namespace line_format

// Fills a tooltip line after line. What does not fit is dropped.
class TooltipWriter
{
public:
    explicit TooltipWriter(CJ8UITooltip& tooltip) : m_tooltip(tooltip) {}

    void Line(std::string_view text, Color colour = kWhite);
    template <class... Args>
    void Line(Color colour, fmt::format_string<Args...> format, Args&&... args)
    {
        Line(fmt::format(format, std::forward<Args>(args)...), colour);
    }
    // "label: value"
    template <class Value>
    void Pair(std::string_view label, const Value& value, Color colour = kWhite)
    {
        Line(colour, "{}: {}", label, value);
    }
    void Number(const char* format, std::string_view label, double value, Color colour);
    // A text of the string table; no line when there is none.
    void LineIfKnown(int32_t textId, Color colour);
    void Icon(std::string_view layoutFile);
    void Title(std::string_view text, Color colour);

    void Blank();
    // Closes the section that began when Count() was `start`, unless it is empty.
    void EndSection(int start);
    int Count() const { return m_lineIndex; }
    // The next line replaces the first.
    void Restart() { m_lineIndex = 0; }

    // A line with a second text right behind it. CentreSuffixedLines has to follow the last line.
    void AddSuffixedLine(std::string_view text, Color colour, std::string_view suffix, Color suffixColour);
    void CentreSuffixedLines();

    CJ8UITooltip& Window() const { return m_tooltip; }

private:
    CJ8UITooltip& m_tooltip;
    int m_lineIndex = 0;
};
