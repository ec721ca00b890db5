#include "tests/support/TempInstallation.h"

#include "platform/Files.h"
#include "tests/support/Paths.h"

#include <cstdlib>
#include <stdexcept>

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

constexpr const char* kServers = "Server.ini";

// What playing in the sample installation leaves behind there.
bool IsLeftByPlaying(const std::string& name)
{
    return name == kServers || name == "userdata" || name == "ScreenShot" || name.ends_with("Log.txt");
}

}  // namespace

TempInstallation::TempInstallation(Contents contents)
    : m_previous(platform::InstallationFolder()), m_folder(MakeUniqueFolder())
{
    if (contents == Contents::Sample)
    {
        for (const fs::directory_entry& entry : fs::directory_iterator(SampleInstallation()))
        {
            const fs::path name = entry.path().filename();
            if (!IsLeftByPlaying(name.string()))
                fs::copy(entry, m_folder / name,
                         fs::copy_options::recursive | fs::copy_options::create_hard_links);
        }
        // As it is shipped. Whoever has played has a messenger there that is gone.
        fs::copy(SourceFolder() / "sandbox/content/files" / kServers, m_folder / kServers);
    }
    platform::SetInstallationFolder(m_folder);
}

TempInstallation::~TempInstallation()
{
    platform::SetInstallationFolder(m_previous);
    std::error_code error;
    fs::remove_all(m_folder, error);
}
