#include "app/LogFile.h"

#include "base/Clock.h"
#include "base/CodePage.h"
#include "platform/Files.h"

#include <fmt/format.h>

#include <algorithm>

namespace
{

constexpr size_t kRuleLength = 75;
// Of one run. Every senseless packet is logged, and a server that sends nothing else must not fill the disk.
constexpr size_t kMostLines = 200'000;
// Of all runs. A run that finds more begins the file anew.
constexpr size_t kMostBytes = 16 * 1024 * 1024;

std::string Heading(std::string_view utf8Title)
{
    const std::tm now = Clock::LocalTime();
    return cp949::FromUtf8(fmt::format("// {} [{:02}월 {:02}일 {:02}시 {:02}분]\r\n", utf8Title,
                                       now.tm_mon + 1, now.tm_mday, now.tm_hour, now.tm_min));
}

std::string TimeStamp()
{
    const std::tm now = Clock::LocalTime();
    return cp949::FromUtf8(
        fmt::format("    [{:02}시 {:02}분 {:02}초] ", now.tm_hour, now.tm_min, now.tm_sec));
}

}  // namespace

LogFile::LogFile(std::string_view path)
{
    m_previous = SetLogSink([this, lines = size_t{0}](std::string_view line) mutable {
        if (++lines < kMostLines)
            WriteLine(line);
        else if (lines == kMostLines)
            WriteLine("The log is full; the rest of this run is left out");
    });
    if (m_file.Open(path) && m_file.Size() > kMostBytes)
        m_file.Open(path, platform::AppendStream::Start::Empty);
    if (!m_file.IsOpen())
        return;

    m_file.Write(std::string(kRuleLength, '-') + "\r\n");
    m_file.Write(Heading("로그 파일 기록 시작"));
    m_file.Write(cp949::FromUtf8(fmt::format("실행경로 : {}\r\n", platform::InstallationFolder().string())));
}

LogFile::~LogFile()
{
    SetLogSink(std::move(m_previous));
    if (m_file.IsOpen())
        m_file.Write(Heading("로그 파일 기록 끝"));
}

void LogFile::WriteLine(std::string_view line)
{
    if (m_previous)
        m_previous(line);
    if (!m_file.IsOpen())
        return;

    // Lines quote what other players and the servers send, which must not pass for a line of its own.
    std::string text = TimeStamp().append(line);
    std::ranges::replace_if(
        text, [](char c) { return c == '\r' || c == '\n'; }, ' ');
    m_file.Write(text + "\r\n");
}
