#include "platform/AppendStream.h"

#include "platform/PathResolver.h"

namespace platform
{

bool AppendStream::Open(std::string_view path, Start start)
{
    Close();
    const auto place = PathResolver::Instance().LocateForWriting(path);
    if (!place)
        return false;

    // Removed rather than cut short: another running copy of the client may still be writing to it.
    std::error_code error;
    if (start == Start::Empty && std::filesystem::is_regular_file(*place, error))
        std::filesystem::remove(*place, error);

    m_file.reset(std::fopen(place->c_str(), "ab"));
    return IsOpen();
}

bool AppendStream::Write(std::string_view text)
{
    if (!m_file)
        return false;
    return text.empty() ||
           (std::fwrite(text.data(), text.size(), 1, m_file.get()) == 1 && std::fflush(m_file.get()) == 0);
}

size_t AppendStream::Size() const
{
    return m_file && std::fseek(m_file.get(), 0, SEEK_END) == 0 ? std::ftell(m_file.get()) : 0;
}

}  // namespace platform
