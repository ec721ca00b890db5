/*
 * Puts a sink of its own before the present one and restores that one at the end. Captures that
 * overlap must end in reverse order, since each puts back the sink it found.
 */
#include "tests/support/LogCapture.h"

#include "base/CodePage.h"

LogCapture::LogCapture()
{
    // The sink keeps a pointer to this object, so the object must stay in its place while it is
    // installed. The earlier sink gets the line as it came, not the converted copy.
    m_previous = SetLogSink([this](std::string_view line) {
        m_lines.push_back(cp949::ToUtf8(line));
        if (m_previous)
            m_previous(line);
    });
}

LogCapture::~LogCapture()
{
    SetLogSink(std::move(m_previous));
}

std::vector<std::string> LogCapture::LinesWith(std::string_view text) const
{
    std::vector<std::string> found;
    for (const std::string& line : m_lines)
    {
        if (line.find(text) != std::string::npos)
            found.push_back(line);
    }
    return found;
}
