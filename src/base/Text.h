#pragma once

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <optional>
#include <string>
#include <string_view>

// Without the blanks and tabs at either end.
constexpr std::string_view Trim(std::string_view text)
{
    constexpr std::string_view kBlanks = " \t";
    text.remove_prefix(std::min(text.find_first_not_of(kBlanks), text.size()));
    return text.substr(0, text.find_last_not_of(kBlanks) + 1);
}

// Takes the text up to the separator, or all of it, off the front of `rest`, and gives it trimmed.
constexpr std::string_view TakeField(std::string_view& rest, char separator)
{
    const std::string_view field = rest.substr(0, rest.find(separator));
    rest.remove_prefix(std::min(field.size() + 1, rest.size()));
    return Trim(field);
}

// Nothing unless the whole text is a number that fits the type. The radix is for whole numbers.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text, [[maybe_unused]] int radix = 10)
{
    Number value{};
    const char* end = text.data() + text.size();
    std::from_chars_result result;
    if constexpr (std::is_integral_v<Number>)
        result = std::from_chars(text.data(), end, value, radix);
    else
        result = std::from_chars(text.data(), end, value);
    if (result.ec != std::errc() || result.ptr != end)
        return std::nullopt;
    return value;
}

// The number with which a player's text begins, be it after blanks or grouped like "1,000"; 0 for none.
inline int64_t TypedNumber(std::string text)
{
    std::erase(text, ',');
    return std::strtoll(text.c_str(), nullptr, 10);
}
