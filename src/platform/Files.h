#pragma once

#include "base/Bytes.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Every file the client touches is named by a game path: code page 949, either kind of slash, any
// letter case, relative to the installation folder (a leading InstallationPrefix() is allowed). A path
// that would leave the installation, by ".." or by a link, names nothing.
namespace platform
{

// The folder that holds the running program.
std::filesystem::path ProgramFolder();

// The installation is the program's folder until this is called.
void SetInstallationFolder(const std::filesystem::path& folder);
const std::filesystem::path& InstallationFolder();
// The installation folder as the start of a game path: "\opt\game\".
const std::string& InstallationPrefix();

bool FileExists(std::string_view path);
bool FolderExists(std::string_view path);

// Nothing when the file is missing or unreadable; the caller knows best what to log.
std::optional<Bytes> ReadFile(std::string_view path);
std::optional<std::string> ReadTextFile(std::string_view path);

// Replaces the file whole or not at all, making its folders if need be. Logs a failure.
bool SaveFile(std::string_view path, ByteSpan contents);
bool SaveFile(std::string_view path, std::string_view contents);

// Makes the folder and those above it; true when it exists afterwards.
bool MakeFolder(std::string_view path);
// Also for folders. Replaces a file that already has the new name, but no folder with anything in it.
bool RenameFile(std::string_view from, std::string_view to);
bool RemoveFile(std::string_view path);

struct FolderEntry
{
    std::string name;
    bool isFolder = false;
};

// Sorted by name without regard to case; empty for a missing folder. "" is the installation itself.
std::vector<FolderEntry> ListFolder(std::string_view path);

}  // namespace platform
