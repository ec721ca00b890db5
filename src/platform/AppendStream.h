#pragma once

#include <cstdio>
#include <memory>
#include <string_view>

namespace platform
{

// A file that only grows, such as the log. Each write reaches the system at once and so survives a crash.
class AppendStream
{
public:
    enum class Start
    {
        AtEnd,
        Empty,
    };

    // Takes a game path (see Files.h) and makes the file if it is missing.
    bool Open(std::string_view path, Start start = Start::AtEnd);
    void Close() { m_file.reset(); }
    bool IsOpen() const { return m_file != nullptr; }

    bool Write(std::string_view text);
    // Of what is in the file already; 0 while none is open.
    size_t Size() const;

private:
    struct Closer
    {
        void operator()(std::FILE* file) const { std::fclose(file); }
    };

    std::unique_ptr<std::FILE, Closer> m_file;
};

}  // namespace platform
