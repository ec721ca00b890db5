/*
 * Reads, saves, lists and changes the game's files by game path. PathResolver first turns the path
 * into a place on the disk, and a path without one makes the call fail or come back empty. Saving
 * goes through a temporary file that takes the old one's place only when it is complete. Failures
 * are reported by the return value, and those of SaveFile are logged too.
 */
#include "platform/Files.h"

#include "base/CodePage.h"
#include "base/Log.h"
#include "platform/PathResolver.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <unistd.h>

namespace fs = std::filesystem;

namespace platform
{
namespace
{

constexpr uintmax_t kMaxFileSize = uintmax_t{1} << 30;

PathResolver& Resolver()
{
    return PathResolver::Instance();
}

fs::file_type TypeOf(std::string_view path)
{
    std::error_code error;
    const auto place = Resolver().Locate(path);
    return place ? fs::status(*place, error).type() : fs::file_type::not_found;
}

template <class Buffer>
std::optional<Buffer> ReadWhole(std::string_view path)
{
    const auto place = Resolver().Locate(path);
    if (!place)
        return std::nullopt;

    std::error_code error;
    const uintmax_t size = fs::file_size(*place, error);  // fails for anything but a regular file
    if (error || size > kMaxFileSize)
        return std::nullopt;

    // The parentheses matter: they make a buffer of that many zeros, while braces could make a
    // list of two values.
    Buffer contents(size, 0);
    std::ifstream file(*place, std::ios::binary);
    // A file that has become shorter since its size was taken gives nothing rather than a part.
    if (!file.read(reinterpret_cast<char*>(contents.data()), static_cast<std::streamsize>(size)))
        return std::nullopt;
    return contents;
}

bool WriteNewFile(const fs::path& place, ByteSpan contents, bool waitForDisk)
{
    // The x makes fopen fail if the name exists, so this never writes over a file.
    std::FILE* file = std::fopen(place.c_str(), "wbx");
    if (!file)
        return false;

    // The contents are written as a single item, so 1 means all of it. An empty write would return
    // 0 and look like a failure, hence the separate test.
    bool written = contents.empty() || std::fwrite(contents.data(), contents.size(), 1, file) == 1;
    // The flush must come first: fsync only covers what has left the program's own buffer.
    if (written && waitForDisk)
        written = std::fflush(file) == 0 && fsync(fileno(file)) == 0;
    // Closing stands first in the condition so that it also happens after a failed write. It can
    // fail itself, when the last buffered bytes do not fit on the disk.
    return std::fclose(file) == 0 && written;
}

bool ReplaceFile(const fs::path& place, ByteSpan contents)
{
    // It lies in the target's own folder because a rename cannot cross file systems. The process
    // id keeps two running clients from sharing one temporary file.
    const fs::path temporary = place.parent_path() / (".saving-" + std::to_string(getpid()));
    std::error_code error;
    // One left over from an earlier run with the same process id would make WriteNewFile fail.
    fs::remove(temporary, error);

    // Only a file that already exists has something to lose in a power cut.
    if (WriteNewFile(temporary, contents, fs::exists(place, error)))
    {
        // The rename swaps the file in one step, so other programs find either the old contents or
        // the new, never a mixture.
        fs::rename(temporary, place, error);
        if (!error)
            return true;
    }
    fs::remove(temporary, error);
    return false;
}

}  // namespace

fs::path ProgramFolder()
{
    std::error_code error;
    // On Linux this link leads to the running program, whatever the current folder is. That folder
    // is only the fallback.
    const fs::path program = fs::read_symlink("/proc/self/exe", error);
    return error ? fs::current_path(error) : program.parent_path();
}

void SetInstallationFolder(const fs::path& folder)
{
    Resolver().SetRoot(folder);
}

const fs::path& InstallationFolder()
{
    return Resolver().Root();
}

const std::string& InstallationPrefix()
{
    return Resolver().Prefix();
}

bool FileExists(std::string_view path)
{
    return TypeOf(path) == fs::file_type::regular;
}

bool FolderExists(std::string_view path)
{
    return TypeOf(path) == fs::file_type::directory;
}

std::optional<Bytes> ReadFile(std::string_view path)
{
    return ReadWhole<Bytes>(path);
}

std::optional<std::string> ReadTextFile(std::string_view path)
{
    return ReadWhole<std::string>(path);
}

bool SaveFile(std::string_view path, ByteSpan contents)
{
    const auto place = Resolver().LocateForWriting(path);
    if (place && ReplaceFile(*place, contents))
        return true;

    WriteLog("Can't save file ({})", path);
    return false;
}

bool SaveFile(std::string_view path, std::string_view contents)
{
    return SaveFile(path, AsBytes(contents));
}

bool MakeFolder(std::string_view path)
{
    const auto place = Resolver().Locate(path);
    if (!place)
        return false;

    std::error_code error;
    fs::create_directories(*place, error);
    // Judged by whether the folder is there at the end, so one that existed before is a success
    // too.
    return fs::is_directory(*place, error);
}

bool RenameFile(std::string_view from, std::string_view to)
{
    std::error_code error;
    const auto source = Resolver().Locate(from);
    if (!source || !fs::exists(*source, error))
        return false;

    const auto target = Resolver().LocateForWriting(to);
    if (!target)
        return false;

    // A file that already has the target's name is replaced.
    fs::rename(*source, *target, error);
    return !error;
}

bool RemoveFile(std::string_view path)
{
    std::error_code error;
    const auto place = Resolver().Locate(path);
    // The check for a regular file matters, since fs::remove would also delete an empty folder.
    return place && fs::is_regular_file(*place, error) && fs::remove(*place, error);
}

std::vector<FolderEntry> ListFolder(std::string_view path)
{
    std::vector<FolderEntry> entries;
    const auto place = Resolver().Locate(path);
    if (!place)
        return entries;

    std::error_code error;
    for (fs::directory_iterator entry(*place, error), end; !error && entry != end; entry.increment(error))
    {
        // An entry of unknown kind is still listed, as something other than a folder, and the loop
        // goes on.
        std::error_code unknownKind;
        entries.push_back(
            {cp949::FromUtf8(entry->path().filename().string()), entry->is_directory(unknownKind)});
    }
    std::sort(entries.begin(), entries.end(), [](const FolderEntry& a, const FolderEntry& b) {
        // Case is ignored in the order, so "b.txt" comes between "A.txt" and "C.txt".
        return cp949::ToLower(a.name) < cp949::ToLower(b.name);
    });
    return entries;
}

}  // namespace platform
