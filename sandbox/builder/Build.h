#pragma once

#include "base/Bytes.h"

#include <filesystem>
#include <stdexcept>
#include <string>

// A mistake in the content. It ends the builder with its text, which starts with file and line.
struct BuildError : std::runtime_error
{
    using runtime_error::runtime_error;
};

// One step of the builder: it reads its own folder of sandbox/content and writes into the installation.
class Build
{
public:
    Build(std::filesystem::path sourceFolder, std::filesystem::path installation);

    const std::filesystem::path& SourceFolder() const { return m_sourceFolder; }
    // The step's files with this extension (".tsv"; empty for all), subfolders included, in name order.
    std::vector<std::filesystem::path> Sources(std::string_view extension) const;

    // Writes a file under the name that the client asks for, such as "UI\\tooltip.uif".
    void Write(std::string_view name, ByteSpan bytes) const;

private:
    std::filesystem::path m_sourceFolder;
    std::filesystem::path m_installation;
};

std::string ReadSource(const std::filesystem::path& file);
