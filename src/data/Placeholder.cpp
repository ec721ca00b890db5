#include "data/Placeholder.h"

#include <algorithm>
#include <vector>

namespace
{

struct Mark
{
    size_t at;
    size_t size;
    std::string_view value;
};

// The marks that get the values. No trail byte of code page 949 is a bracket, so a plain search is safe.
std::vector<Mark> AssignMarks(std::string_view text, std::initializer_list<std::string_view> values)
{
    std::vector<Mark> marks;
    for (const std::string_view form : {"[ ]", "[]"})
    {
        for (size_t at = text.find(form); at != text.npos && marks.size() < values.size();
             at = text.find(form, at + form.size()))
            marks.push_back({at, form.size(), values.begin()[marks.size()]});
    }
    return marks;
}

bool Fill(std::string& text, std::initializer_list<std::string_view> values)
{
    // From the end, so that the marks still to be filled stay where they are.
    std::vector<Mark> marks = AssignMarks(text, values);
    std::ranges::sort(marks, std::ranges::greater(), &Mark::at);
    for (const Mark& mark : marks)
        text.replace(mark.at, mark.size, mark.value);
    return !marks.empty();
}

}  // namespace

bool FillPlaceholder(std::string& text, std::string_view value)
{
    return Fill(text, {value});
}

std::string FillPlaceholders(std::string text, std::initializer_list<std::string_view> values)
{
    Fill(text, values);
    return text;
}

std::string FillAfterBrackets(std::string text, std::initializer_list<std::string_view> values)
{
    size_t from = 0;
    for (const std::string_view value : values)
    {
        const size_t bracket = text.find('[', from);
        if (bracket == text.npos)
            break;
        text.insert(bracket + 1, value);
        from = bracket + 1 + value.size();
    }
    return text;
}
