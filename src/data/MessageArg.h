#pragma once

#include <concepts>
#include <string>
#include <string_view>

// A length of time, shown as hours and minutes.
struct Minutes
{
    int count;
};

// The one value that a message may carry: nothing, an integer, a float, a text or Minutes.
class MessageArg
{
public:
    MessageArg() = default;
    MessageArg(std::integral auto number) : m_text(std::to_string(number)), m_present(true) {}
    MessageArg(float number);
    MessageArg(Minutes time);
    MessageArg(const std::convertible_to<std::string_view> auto& text) : m_text(text), m_present(true) {}

    // The text with this value in place of its first "[ ]" or "[]", or in front when it has neither.
    std::string PutInto(std::string text) const;

private:
    std::string m_text;
    bool m_present = false;
};
