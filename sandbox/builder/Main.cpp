// Builds one step of the sample installation from the folder of the same name in sandbox/content.

#include "sandbox/builder/Build.h"

#include <fmt/format.h>

#include <map>

// These are declared by hand, so a changed signature has to be changed here as well as where the
// step is defined.
void BuildEffects(const Build& build);
void BuildFiles(const Build& build);
void BuildTables(const Build& build);
void BuildLayouts(const Build& build);
void BuildPictures(const Build& build);
void BuildZones(const Build& build);
void BuildModels(const Build& build);
void BuildRecords(const Build& build);
void BuildSkies(const Build& build);
void BuildSounds(const Build& build);

namespace
{
const std::map<std::string_view, void (*)(const Build&)> kSteps = {
    {"effects", BuildEffects}, {"files", BuildFiles},       {"layouts", BuildLayouts},
    {"models", BuildModels},   {"pictures", BuildPictures}, {"records", BuildRecords},
    {"skies", BuildSkies},     {"sounds", BuildSounds},     {"tables", BuildTables},
    {"zones", BuildZones},
};
}  // namespace

// Returns 2 for a wrong command line and 1 for a build that failed.
int main(int argc, char** argv)
{
    // The count is tested before argv[1] is read, and the name before at() looks it up.
    if (argc != 4 || !kSteps.contains(argv[1]))
    {
        fmt::print(stderr, "usage: make_sample STEP CONTENT-FOLDER INSTALLATION\n");
        return 2;
    }

    try
    {
        // The step's name doubles as the folder name: "make_sample layouts content out" reads
        // content/layouts.
        kSteps.at(argv[1])(Build(std::filesystem::path(argv[2]) / argv[1], argv[3]));
        return 0;
    }
    catch (const std::exception& error)
    {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
