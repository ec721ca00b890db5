#include "tests/support/TempInstallation.h"

#include "platform/Files.h"
#include "tests/support/Paths.h"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include <string_view>

namespace fs = std::filesystem;

namespace
{

// Beside the sample installation, since hard links cannot cross file systems.
fs::path MakeUniqueFolder()
{
    const fs::path parent = BuildFolder() / "scratch";
    fs::create_directories(parent);
    std::string name = (parent / "XXXXXX").string();
    if (!mkdtemp(name.data()))
        throw std::runtime_error("Cannot make a folder in " + parent.string());
    return fs::canonical(name);
}

// What playing in the sample installation leaves behind there.
bool IsLeftByPlaying(const fs::path& name)
{
    return name == "userdata" || name == "ScreenShot" || name.string().ends_with("Log.txt");
}

// Playing changes these there: the options, and the address of the messenger that somebody may be using now.
constexpr std::string_view kSettings[] = {"RED_Izidoriv.ini", "Server.ini"};

}  // namespace

TempInstallation::TempInstallation(Contents contents)
    : m_previous(platform::InstallationFolder()), m_folder(MakeUniqueFolder())
{
    if (contents == Contents::Sample)
    {
        for (const fs::directory_entry& entry : fs::directory_iterator(SampleInstallation()))
        {
            const fs::path name = entry.path().filename();
            if (!IsLeftByPlaying(name) && std::ranges::count(kSettings, name.string()) == 0)
                fs::copy(entry, m_folder / name,
                         fs::copy_options::recursive | fs::copy_options::create_hard_links);
        }
        for (const std::string_view name : kSettings)
            fs::copy(SourceFolder() / "sandbox" / "content" / "files" / name, m_folder / name);
    }
    platform::SetInstallationFolder(m_folder);
}

TempInstallation::~TempInstallation()
{
    platform::SetInstallationFolder(m_previous);
    std::error_code error;
    fs::remove_all(m_folder, error);
}
