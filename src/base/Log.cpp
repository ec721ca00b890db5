#include "base/Log.h"

#include "base/CodePage.h"

#include <utility>

namespace
{
// Never destroyed, because other statics log as they go.
LogSink& Sink()
{
    static auto* sink = new LogSink;
    return *sink;
}
}  // namespace

LogSink SetLogSink(LogSink sink)
{
    return std::exchange(Sink(), std::move(sink));
}

void WriteLogLine(fmt::string_view utf8Format, fmt::format_args arguments)
{
    if (Sink())
        Sink()(fmt::vformat(cp949::FromUtf8({utf8Format.data(), utf8Format.size()}), arguments));
}
