#include "sandbox/builder/Build.h"

#include <algorithm>
#include <fstream>
#include <sstream>

namespace fs = std::filesystem;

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
    std::sort(files.begin(), files.end());
    return files;
}

void Build::Write(std::string_view name, ByteSpan bytes) const
{
    std::string relative(name);
    std::replace(relative.begin(), relative.end(), '\\', '/');
    const fs::path path = m_installation / relative;
    fs::create_directories(path.parent_path());

    std::ofstream file(path, std::ios::binary);
    if (!(file << AsText(bytes) << std::flush))
        throw BuildError(path.string() + ": cannot be written");
}

std::string ReadSource(const fs::path& file)
{
    std::ifstream in(file, std::ios::binary);
    if (!in)
        throw BuildError(file.string() + ": cannot be read");
    std::ostringstream text;
    text << in.rdbuf();
    return text.str();
}
