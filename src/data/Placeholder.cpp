#include "data/Placeholder.h"

namespace
{

constexpr size_t kNoMark = std::string::npos;

// Returns the position after the value. No trail byte of code page 949 is a bracket, so a plain
// search is safe.
size_t FillFrom(std::string& text, size_t from, std::string_view value)
{
    for (const std::string_view mark : {"[ ]", "[]"})
    {
        const size_t at = text.find(mark, from);
        if (at == kNoMark)
            continue;
        text.replace(at, mark.size(), value);
        return at + value.size();
    }
    return kNoMark;
}

}  // namespace

bool FillPlaceholder(std::string& text, std::string_view value)
{
    return FillFrom(text, 0, value) != kNoMark;
}

std::string FillPlaceholders(std::string text, std::initializer_list<std::string_view> values)
{
    size_t from = 0;
    for (const std::string_view value : values)
        from = FillFrom(text, from, value);
    return text;
}
