#pragma once

#include "base/Log.h"
#include "platform/AppendStream.h"

// Adds the log's lines to a file, each with the time, for as long as it lives.
class LogFile
{
public:
    explicit LogFile(std::string_view path);
    ~LogFile();
    LogFile(const LogFile&) = delete;
    LogFile& operator=(const LogFile&) = delete;

private:
    void WriteLine(std::string_view line);

    platform::AppendStream m_file;
    LogSink m_previous;
};
