/*
 * Turns the words of a node into numbers, colours, vectors and choices, and throws with the node's
 * place when a word does not parse. Option getters end up in Find, which notes in m_asked the
 * options it has found. RejectUnusedOptions compares the notes with the options present, so it has
 * to run after a step has read all it wants. Positional arguments are not tracked this way.
 */
#include "sandbox/builder/Outline.h"

#include <fmt/format.h>

#include <charconv>

// Empty pieces are kept: "a,,b" gives three and "a," gives two. An empty text gives none at all.
std::vector<std::string> Split(std::string_view text, char separator)
{
    std::vector<std::string> pieces;
    // Allowing start to equal the size yields the empty piece after a final separator. When no
    // separator is left, substr cuts the oversized length at the end of the text.
    for (size_t start = 0; !text.empty() && start <= text.size(); start += pieces.back().size() + 1)
        pieces.emplace_back(text.substr(start, text.find(separator, start) - start));
    return pieces;
}

void Node::Fail(std::string_view problem) const
{
    throw BuildError(fmt::format("{}: {}: {}", place, keyword, problem));
}

const std::string& Node::Argument(size_t index) const
{
    if (index >= arguments.size())
        Fail(fmt::format("argument {} is missing", index + 1));
    return arguments[index];
}

std::string Node::Argument(size_t index, std::string_view fallback) const
{
    return index < arguments.size() ? arguments[index] : std::string(fallback);
}

float Node::Number(size_t index) const
{
    return ParseNumber(Argument(index));
}

int Node::Int(size_t index) const
{
    return ToInt(Number(index));
}

Vector3 Node::Vector(size_t firstIndex) const
{
    return {Number(firstIndex), Number(firstIndex + 1), Number(firstIndex + 2)};
}

// The one place where an option is marked as asked for. A getter that read the options directly
// would make RejectUnusedOptions refuse a valid option.
const std::string* Node::Find(std::string_view option) const
{
    const auto found = options.find(option);
    if (found == options.end())
        return nullptr;
    m_asked.emplace(option);
    return &found->second;
}

bool Node::Has(std::string_view option) const
{
    return Find(option) != nullptr;
}

std::string Node::Text(std::string_view option, std::string_view fallback) const
{
    const std::string* value = Find(option);
    return value ? *value : std::string(fallback);
}

float Node::Number(std::string_view option, float fallback) const
{
    const std::string* value = Find(option);
    return value ? ParseNumber(*value) : fallback;
}

int Node::Int(std::string_view option, int fallback) const
{
    return Has(option) ? ToInt(Number(option, 0)) : fallback;
}

// The fallback is tested too, and the negated comparison also turns down NaN.
float Node::Above0(std::string_view option, float fallback) const
{
    const float number = Number(option, fallback);
    if (!(number > 0))
        Fail(fmt::format("{} must be greater than 0", option));
    return number;
}

std::vector<float> Node::Numbers(std::string_view option, size_t count) const
{
    std::vector<float> numbers;
    for (const std::string& piece : Split(Text(option), ','))
        numbers.push_back(ParseNumber(piece));
    // With a count of 4, "3" becomes 3,3,3,3 and an absent option becomes four zeros. A count of 0
    // takes the list as it is, even when empty.
    if (count > 0 && numbers.size() <= 1)
        numbers.assign(count, numbers.empty() ? 0.0f : numbers[0]);
    if (count > 0 && numbers.size() != count)
        Fail(fmt::format("{} takes one number or {}", option, count));
    return numbers;
}

Vector3 Node::Vector(std::string_view option, Vector3 fallback) const
{
    const std::vector<float> numbers = Numbers(option, 3);
    // Numbers has made sure of three elements, even without the option, but its zeros cannot be
    // told from real ones, so Has decides.
    return Has(option) ? Vector3{numbers[0], numbers[1], numbers[2]} : fallback;
}

Color Node::GetColor(std::string_view option, Color fallback) const
{
    const std::string* value = Find(option);
    return value ? ParseColor(*value) : fallback;
}

std::vector<Color> Node::Colors(std::string_view option) const
{
    std::vector<Color> colors;
    for (const std::string& piece : Split(Text(option), ','))
        colors.push_back(ParseColor(piece));
    return colors;
}

int Node::Choice(std::string_view option, std::initializer_list<std::string_view> names) const
{
    // The first name doubles as the default, so the list must not be empty and reordering it
    // changes the results.
    const auto found = std::find(names.begin(), names.end(), Text(option, *names.begin()));
    if (found == names.end())
        Fail(fmt::format("{} is one of: {}", option, fmt::join(names, ", ")));
    return static_cast<int>(found - names.begin());
}

float Node::ParseNumber(std::string_view text) const
{
    float number = 0;
    // The whole text must be used up, so "12px" fails instead of giving 12.
    if (text.empty() || std::from_chars(text.begin(), text.end(), number).ptr != text.end())
        Fail(fmt::format("\"{}\" is not a number", text));
    return number;
}

Color Node::ParseColor(std::string_view text) const
{
    constexpr size_t kOpaqueLength = 7;
    constexpr size_t kFullLength = 9;
    Color color = 0;
    // The length is checked first, so text[0] exists.
    if ((text.size() != kOpaqueLength && text.size() != kFullLength) || text[0] != '#' ||
        std::from_chars(text.begin() + 1, text.end(), color, 16).ptr != text.end())
        Fail(fmt::format("\"{}\" is not a colour", text));
    // Six digits carry no alpha, so the bits of kBlack supply it; eight digits are taken as
    // written.
    return text.size() == kOpaqueLength ? color | kBlack : color;
}

void Node::RejectUnusedOptions() const
{
    for (const auto& option : options)
    {
        if (!m_asked.contains(option.first))
            Fail(fmt::format("the option \"{}\" means nothing here", option.first));
    }
    for (const Node& child : children)
        child.RejectUnusedOptions();
}
