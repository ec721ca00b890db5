#pragma once

#include "base/Log.h"

#include <string>
#include <vector>

// Collects the log while it lives, as UTF-8, and passes each line on to the sink that was there before.
class LogCapture
{
public:
    LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;
    ~LogCapture();

    const std::vector<std::string>& Lines() const { return m_lines; }
    std::vector<std::string> LinesWith(std::string_view text) const;
    bool Contains(std::string_view text) const { return !LinesWith(text).empty(); }
    void Clear() { m_lines.clear(); }

private:
    std::vector<std::string> m_lines;
    LogSink m_previous;
};
