#pragma once

#include <fmt/core.h>

#include <functional>
#include <string_view>

// Receives each line in code page 949, without time stamp or line end.
using LogSink = std::function<void(std::string_view line)>;

// Returns the sink that was installed before. Without a sink, lines go nowhere.
LogSink SetLogSink(LogSink sink);

void WriteLogLine(fmt::string_view utf8Format, fmt::format_args arguments);

// The format is a UTF-8 literal and is converted here; text arguments are code page 949 already.
template <class... Args>
void WriteLog(fmt::format_string<Args...> format, Args&&... arguments)
{
    WriteLogLine(format, fmt::make_format_args(arguments...));
}
