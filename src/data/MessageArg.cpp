#include "data/MessageArg.h"

#include "data/Placeholder.h"
#include "data/Texts.h"

#include <fmt/format.h>

namespace
{

constexpr int32_t kTextHours = 320;
constexpr int32_t kTextMinutes = 321;

}  // namespace

MessageArg::MessageArg(float number) : MessageArg(fmt::format("{:g}", number)) {}

MessageArg::MessageArg(Minutes time)
    : MessageArg(fmt::format("{} {} {} {} ", time.count / 60, GetTableString(kTextHours), time.count % 60,
                             GetTableString(kTextMinutes)))
{}

std::string MessageArg::PutInto(std::string text) const
{
    if (m_present && !FillPlaceholder(text, m_text))
        text.insert(0, m_text);
    return text;
}
