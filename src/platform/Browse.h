#pragma once

#include "base/Bytes.h"
#include "platform/Files.h"

// For windows in which the player looks for a file of his own, anywhere on the computer. Paths are like
// InstallationPrefix(): code page 949, from the root, with backslashes. A folder's ends in one.
namespace platform
{

// Folders and ordinary files, by name; empty for a folder that may not be read.
std::vector<FolderEntry> BrowseFolder(std::string_view folder);
// As much of the file as there is up to that size; nothing when it cannot be opened.
std::optional<Bytes> ReadBrowsedFile(std::string_view path, size_t maxSize);

}  // namespace platform
