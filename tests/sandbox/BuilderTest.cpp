/*
 * Writes small faulty sources into the build folder, runs make_sample on them and checks that it
 * fails and names the file, the line and the mistake.
 */
#include "tests/support/Paths.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <fstream>
#include <sstream>

TEST(Builder, AMistakeIsReportedWithFileAndLine)
{
    struct Case
    {
        std::string_view kind;
        std::string source;
        const char* error;
    };
    // Six lines that are correct in themselves, so a line added behind them is the seventh, as the
    // expected bad.zone:7 says.
    const std::string ground =
        "zone a\n    layer 1\n    layer 2\n    layer 3\n    layer 4\n    kind tree t\n";
    const Case cases[] = {
        {"layout", "layout a.uif\n    Buton X\n", "bad.layout:2: Buton: no such control"},
        {"layout", "layout a.uif\n\n    Image colour=#ffffff\n",
         "bad.layout:3: Image: the option \"colour\""},
        {"layout", "layout a.uif\n  Image\n", "bad.layout:2: Image: indent by four"},
        {"layout", "layout a.uif w=10\n    row\n        for i 1..3\n            Icon A{i} w={i*2}\n",
         "bad.layout:1: layout: its contents need 20 x 0"},
        {"layout", "define red\n    Image tint=red\nlayout a.uif\n    red\n",
         "bad.layout:4: Image: \"red\" is not a colour"},
        {"layout", "include bad.layout\n", "bad.layout:1: include: the file includes itself"},
        {"zone", "zone a cells=0\n", "bad.zone:1: zone: cells must be greater than 0"},
        {"zone", ground + "    forest tree spacing=0\n",
         "bad.zone:7: forest: spacing must be greater than 0"},
    };

    const std::filesystem::path folder = BuildFolder() / "builder-test";
    for (const auto& [kind, source, error] : cases)
    {
        const std::string step = fmt::format("{}s", kind);
        std::filesystem::create_directories(folder / step);
        // The stream is a temporary and is closed at the end of this statement. The builder,
        // started below as a process of its own, therefore finds the complete file.
        std::ofstream(folder / step / fmt::format("bad.{}", kind)) << source;
        // One folder serves as both source and target. Errors go to a file there, which the shell
        // empties on each run, so no message from an earlier case is left in it.
        const std::string command =
            fmt::format("'{0}' {1} '{2}' '{2}' 2>'{2}/errors'", (BuildFolder() / "make_sample").string(),
                        step, folder.string());
        EXPECT_NE(std::system(command.c_str()), 0) << source;

        std::ostringstream errors;
        errors << std::ifstream(folder / "errors").rdbuf();
        // Looks for a part of the output, which leaves room for a path in front of the file name.
        EXPECT_THAT(errors.str(), testing::HasSubstr(error));
    }
}
