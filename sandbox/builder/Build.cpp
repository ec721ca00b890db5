/*
 * Finds and reads the source files of a builder step and writes its results into the installation.
 * Names given by the client's rules are mapped onto a disk that tells upper from lower case: each
 * folder on the way is matched without regard to case and created if there is none. A folder is
 * locked while it is searched, because several steps may write at once. Failures to read or write
 * end in a BuildError that names the path.
 */
#include "sandbox/builder/Build.h"

#include "base/CodePage.h"

#include <algorithm>
#include <fcntl.h>
#include <fstream>
#include <sstream>
#include <sys/file.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace
{
// To the client "FX" and "fx" are one folder, and of several spellings on disk it sees only the first.
fs::path SubFolder(const fs::path& parent, const std::string& name)
{
    // Steps run side by side.
    const int lock = open(parent.c_str(), O_RDONLY);
    // Without the lock, two steps could both find the folder missing and create it in two
    // spellings. Search and creation have to happen under the same lock.
    flock(lock, LOCK_EX);
    fs::path folder;
    for (const auto& entry : fs::directory_iterator(parent))
    {
        // The directory is listed in no fixed order, so the smallest path is taken: "FX" wins over
        // "fx" in every run.
        if (cp949::EqualsNoCase(entry.path().filename().string(), name) &&
            (folder.empty() || entry.path() < folder))
            folder = entry;
    }
    if (folder.empty())
        fs::create_directory(folder = parent / name);
    // Closing the descriptor also gives up the lock.
    close(lock);
    return folder;
}
}  // namespace

Build::Build(fs::path sourceFolder, fs::path installation)
    : m_sourceFolder(std::move(sourceFolder)), m_installation(std::move(installation))
{}

std::vector<fs::path> Build::Sources(std::string_view extension) const
{
    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(m_sourceFolder))
    {
        if (entry.is_regular_file() && (extension.empty() || entry.path().extension() == extension))
            files.push_back(entry.path());
    }
    // Makes the result independent of the order in which the disk lists its entries.
    std::sort(files.begin(), files.end());
    return files;
}

void Build::Write(std::string_view name, ByteSpan bytes) const
{
    std::string relative(name);
    // On this platform a backslash is an ordinary character of a name and would not part the
    // folders.
    std::replace(relative.begin(), relative.end(), '\\', '/');
    fs::path path = m_installation;
    // SubFolder opens and lists its parent, so the root has to exist first.
    fs::create_directories(path);
    for (const fs::path& folder : fs::path(relative).parent_path())
        path = SubFolder(path, folder.string());
    path /= fs::path(relative).filename();

    std::ofstream file(path, std::ios::binary);
    // The flush brings a late error, such as a full disk, into this check; the destructor would
    // swallow it.
    if (!(file << AsText(bytes) << std::flush))
        throw BuildError(path.string() + ": cannot be written");
}

std::string ReadSource(const fs::path& file)
{
    std::ifstream in(file, std::ios::binary);
    if (!in)
        throw BuildError(file.string() + ": cannot be read");
    std::ostringstream text;
    // An empty file sets the fail bit of the text stream here, but the result is still an empty
    // string.
    text << in.rdbuf();
    return text.str();
}
