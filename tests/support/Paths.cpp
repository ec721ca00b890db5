/*
 * Derives the tests' folders from BUILD_DIR and SOURCE_DIR, which the build has to define.
 */
#include "tests/support/Paths.h"

std::filesystem::path SampleInstallation()
{
    return BuildFolder() / "game";
}

std::filesystem::path BuildFolder()
{
    return BUILD_DIR;
}

std::filesystem::path SourceFolder()
{
    return SOURCE_DIR;
}

std::filesystem::path ShotPath(const std::filesystem::path& name)
{
    // Pictures go beside the build folder, not into it.
    std::filesystem::path path = BuildFolder().parent_path() / "shots" / name;
    std::filesystem::create_directories(path.parent_path());
    return path;
}
