/*
 * Lists folders and reads files by their real place on the disk, without the path resolver of the
 * game's own files. OnDisk turns a path in code page 949 with backslashes into a UTF-8 one with
 * slashes.
 */
#include "platform/Browse.h"

#include "base/CodePage.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;

namespace
{
fs::path OnDisk(std::string_view path)
{
    std::string name = cp949::ToUtf8(path);
    std::ranges::replace(name, '\\', '/');
    return name;
}
}  // namespace

std::vector<platform::FolderEntry> platform::BrowseFolder(std::string_view folder)
{
    std::vector<FolderEntry> entries;
    std::error_code error;
    for (fs::directory_iterator entry(OnDisk(folder), error), end; !error && entry != end;
         entry.increment(error))
    {
        // Kept apart from the loop's own error, so an entry whose kind cannot be told is skipped
        // without ending the listing.
        std::error_code unknown;
        const std::string onDisk = entry->path().filename().string();
        // A name with a backslash is left out below as well, because OnDisk would make a folder
        // separator of it.
        const std::string name = cp949::FromUtf8(onDisk);
        const bool isFolder = entry->is_directory(unknown);
        // What the code page cannot name could not be opened later.
        if ((isFolder || entry->is_regular_file(unknown)) && cp949::ToUtf8(name) == onDisk &&
            name.find('\\') == std::string::npos)
            entries.push_back({name, isFolder});
    }
    std::ranges::sort(entries, {}, &FolderEntry::name);
    return entries;
}

std::optional<Bytes> platform::ReadBrowsedFile(std::string_view path, size_t maxSize)
{
    std::error_code error;
    const fs::path place = OnDisk(path);
    if (!fs::is_regular_file(place, error))
        return std::nullopt;
    std::ifstream file(place, std::ios::binary);
    if (!file)
        return std::nullopt;

    // If the size cannot be told, file_size gives the largest number and maxSize wins. The buffer
    // is then cut to what was really read.
    Bytes contents(std::min<uintmax_t>(fs::file_size(place, error), maxSize));
    file.read(reinterpret_cast<char*>(contents.data()), static_cast<std::streamsize>(contents.size()));
    contents.resize(static_cast<size_t>(file.gcount()));
    return contents;
}
