/*
 * Turns a value into text when the argument is made, and puts that text into a message later.
 */
#include "data/MessageArg.h"

#include "data/Placeholder.h"
#include "data/Texts.h"
#include "data/TimeUnits.h"

#include <fmt/format.h>

MessageArg::MessageArg(float number) : MessageArg(fmt::format("{:g}", number)) {}

// 135 minutes give 2 hours and 15 minutes; the trailing space parts them from text they are put in
// front of.
MessageArg::MessageArg(Minutes time)
    : MessageArg(fmt::format("{} {} {} {} ", time.count / 60, GetTableString(time_unit::kHours),
                             time.count % 60, GetTableString(time_unit::kMinutes)))
{}

std::string MessageArg::PutInto(std::string text) const
{
    // Without a value the text keeps its marks.
    if (m_present && !FillPlaceholder(text, m_text))
        text.insert(0, m_text);
    return text;
}
