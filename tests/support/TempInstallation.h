#pragma once

#include <filesystem>
#include <string_view>

// A private installation folder, which is the platform's installation for as long as this lives.
class TempInstallation
{
public:
    enum class Contents
    {
        Empty,
        Sample,  // hard links to the sample installation: replace its files, never write into them
    };

    explicit TempInstallation(Contents contents = Contents::Empty);
    TempInstallation(const TempInstallation&) = delete;
    TempInstallation& operator=(const TempInstallation&) = delete;
    ~TempInstallation();

    const std::filesystem::path& Folder() const { return m_folder; }

private:
    std::filesystem::path m_previous;
    std::filesystem::path m_folder;
};
